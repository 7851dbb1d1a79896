import { addDays, addMonths, today } from '#contract/calendar-day.ts';
import type { DocumentInput } from '#contract/filing-pro/business-document.ts';
import { periodOfFiling } from '#contract/filing-pro/filing.ts';
import { textPdf } from '#server/outside/text-pdf.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import { defineDemo } from '#server/platform/demo.ts';

const API = '/api/filing-pro';
const MONTH = new Intl.DateTimeFormat('en-GB', { month: 'long', year: 'numeric', timeZone: 'UTC' });

const FILINGS: [type: string, system: string, dueInDays: number, amount: number, filedDaysLate?: number][] = [
  ['VAT', 'TRA', -85, 2_140_000, -2],
  ['PAYE', 'TRA', -66, 1_180_000, -1],
  ['VAT', 'TRA', -55, 2_465_000, 0],
  ['NSSF', 'NSSF', -44, 1_720_000, 3],
  ['PAYE', 'TRA', -36, 1_205_000, -3],
  ['VAT', 'TRA', -25, 2_890_000, -1],
  ['SDL', 'TRA', -6, 301_000, -1],
  ['WCF', 'WCF', -3, 43_000],
  ['VAT', 'TRA', 5, 3_120_000],
  ['NSSF', 'NSSF', 9, 1_760_000],
  ['PAYE', 'TRA', 24, 1_240_000],
  ['SDL', 'TRA', 24, 308_000],
  ['Annual Return', 'BRELA', 48, 22_000],
];

async function addFilings(api: ApiClient, assignedToUserId: string) {
  for (const [index, [filingType, filingSystem, dueInDays, amount, late]] of FILINGS.entries()) {
    const dueDate = addDays(today(), dueInDays);
    const periodType = filingSystem === 'BRELA' ? 'annual' : 'monthly';
    const period = periodType === 'annual' ? dueDate.slice(0, 4) : MONTH.format(new Date(addMonths(dueDate, -1)));
    const { start: periodStart, end: periodEnd } = periodOfFiling(periodType, dueDate);
    const filing = { filingType, filingSystem, dueDate, amount, period, periodType, periodStart, periodEnd };
    const { filingId } = await api.post<{ filingId: string }>(`${API}/filings`, filing);
    const status = `${API}/filings/${filingId}/status`;
    if (late !== undefined) {
      await api.patch(status, {
        status: 'submitted',
        filedOn: addDays(dueDate, late),
        reference: `99841${20_417 + index * 613}`,
      });
      if (dueInDays < -20) await api.patch(status, { status: 'accepted' });
    } else if (dueInDays < 10) {
      const title =
        filingType === 'VAT' ? 'Collect the EFD receipts of purchases' : `Reconcile ${filingType} with the payroll`;
      await api.post(`${API}/tasks`, {
        title,
        filingId,
        assignedToUserId,
        dueDate: addDays(dueDate, -2),
        priority: dueInDays < 6 ? 'high' : 'normal',
      });
    }
  }
}

async function addDocuments(api: ApiClient, name: string) {
  const recipient = {
    institution: 'CRDB Bank',
    rawBlock: 'The Branch Manager\nCRDB Bank\nKariakoo Branch\nP.O. Box 268\nDar es Salaam',
  };
  await api.post(`${API}/recipients`, { displayName: 'CRDB Bank, Kariakoo', rawBlock: recipient.rawBlock });
  await api.post(`${API}/signatures`, {
    kind: 'witness',
    personName: 'Adv. Rehema Mushi',
    title: 'Commissioner for Oaths',
    qualification: 'Commissioner for Oaths',
    postalAddress: 'P.O. Box 7410, Dar es Salaam',
  });
  const signatory = { signatories: [{ name, title: 'Managing Director' }] };
  const loan = { purpose: 'Stock for the Arusha branch', lenderName: 'CRDB Bank' };
  const details = {
    lenderName: loan.lenderName,
    loanPurpose: loan.purpose,
    loanAmount: '80000000',
    loanMonths: '24',
    meetingDate: addDays(today(), -7),
  };
  const meeting = { directorsPresent: [name, 'Godfrey Massawe'] };
  const add = (documentType: string, templateDesign: string, input: DocumentInput) =>
    api.post(`${API}/documents`, { documentType, templateDesign, input: { signatory, ...input } });

  await add('loan_application_resolution', 'formal', { loan, details, meeting });
  await add('loan_application_letter', 'executive', { loan, details, recipient });
  await add('authorization_letter', 'letterhead_wave', {
    recipient: {
      institution: 'Tanzania Revenue Authority',
      title: 'The Regional Manager',
      address: 'P.O. Box 25216, Ilala',
    },
    subject: { subject: 'Collection of our tax clearance certificate' },
    details: {
      authorizedName: 'Zawadi Kileo',
      authorizedId: '19900412-11101-00003-24',
      authorizedScope: 'to collect our tax clearance certificate',
    },
  });
}

export const filingsDemo = defineDemo({
  name: 'statutory-filings',
  async fill({ api, member }) {
    await addFilings(api, member.userId);
    await addDocuments(api, member.fullName);
    for (const title of ['Certificate of incorporation', 'Business licence', 'TIN certificate']) {
      const fileData = Buffer.from(textPdf([title, 'Sample copy'])).toString('base64');
      await api.post(`${API}/uploaded-docs`, { fileName: `${title}.pdf`, contentType: 'application/pdf', fileData });
    }
  },
});
