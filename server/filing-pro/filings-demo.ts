/*
 * Fills a demo company through the API with filings and their tasks, business documents and
 * uploaded certificates. Dates are counted from today, so whenever it runs, some returns lie in
 * the past and the next ones are still to come. The filings step files the past returns except
 * one, which is left overdue, and the documents step saves a recipient and a witness beside three
 * drafts.
 */
import { addDays, addMonths, endOfMonth, startOfMonth, today } from '#contract/calendar-day.ts';
import type { DocumentInput } from '#contract/filing-pro/business-document.ts';
import { periodOfFiling } from '#contract/filing-pro/filing.ts';
import { textPdf } from '#server/outside/text-pdf.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import { defineDemo } from '#server/platform/demo.ts';

const API = '/api/filing-pro';
/**
 * A plain day parses as midnight UTC, so formatting in a zone west of it would name the month
 * before.
 */
const MONTH = new Intl.DateTimeFormat('en-GB', { month: 'long', year: 'numeric', timeZone: 'UTC' });

/** A month's return is due by this day of the next month, or by its last. */
const RETURNS: [type: string, system: string, day: number, amount: number, task?: string][] = [
  ['VAT', 'TRA', 20, 3_120_000, 'Collect the EFD receipts of purchases'],
  ['PAYE', 'TRA', 7, 1_240_000, 'Check the payroll before PAYE is filed'],
  ['SDL', 'TRA', 7, 308_000],
  ['NSSF', 'NSSF', 31, 1_760_000],
  ['WCF', 'WCF', 31, 43_000, 'Ask for the WCF control number'],
];

/**
 * Gives the due dates from two months back to next month, oldest first.
 */
function dueDays(day: number): string[] {
  return [-2, -1, 0, 1].map((months) => {
    const first = addMonths(startOfMonth(today()), months);
    // Day strings sort as dates, so the first is the earlier one. For day 31 in April the choice
    // is between 1 May and 30 April, and 30 April wins.
    return [addDays(first, day - 1), endOfMonth(first)].toSorted()[0] ?? first;
  });
}

async function addFilings(api: ApiClient, assignedToUserId: string) {
  function add(filing: { filingType: string; filingSystem: string; dueDate: string; amount: number; period: string }) {
    const periodType = filing.filingSystem === 'BRELA' ? 'annual' : 'monthly';
    const { start: periodStart, end: periodEnd } = periodOfFiling(periodType, filing.dueDate);
    return api.post<{ filingId: string }>(`${API}/filings`, { ...filing, periodType, periodStart, periodEnd });
  }

  for (const [place, [filingType, filingSystem, day, latest, title]] of RETURNS.entries()) {
    const all = dueDays(day);
    // Next month's date is always ahead, so a match is certain. For a return due on the 7th, the
    // 5th gives index 2 and the 10th gives index 3.
    const next = all.findIndex((dueDate) => dueDate >= today());
    for (const [index, dueDate] of all.slice(0, next + 1).entries()) {
      // Each step back takes 7% off the latest amount, rounded to thousands: VAT goes from
      // 3,120,000 to 2,902,000.
      const amount = Math.round((latest * (1 - 0.07 * (next - index))) / 1000) * 1000;
      // A return covers the month before the one in which it falls due.
      const period = MONTH.format(new Date(addMonths(startOfMonth(dueDate), -1)));
      const { filingId } = await add({ filingType, filingSystem, dueDate, amount, period });
      // The latest past WCF return stays unfiled, so the demo has something overdue.
      const isForgotten = filingType === 'WCF' && index === next - 1;
      if (index < next && !isForgotten) {
        const status = `${API}/filings/${filingId}/status`;
        const filedOn = addDays(dueDate, -1 - (place % 3));
        // Four places add at most 2,452, less than one index step of 4,271, so no two references
        // are alike.
        const reference = `99841${20_417 + place * 613 + index * 4_271}`;
        await api.patch(status, { status: 'submitted', filedOn, reference });
        // Acceptance has to follow submission. The most recent past return stops at submitted, so
        // both states can be seen.
        if (index < next - 1) await api.patch(status, { status: 'accepted' });
      } else if (title && (isForgotten || filingType !== 'WCF')) {
        // WCF's task belongs to its overdue return, while other returns with a title get theirs on
        // the next one due.
        const priority = isForgotten ? 'high' : 'normal';
        await api.post(`${API}/tasks`, { title, filingId, assignedToUserId, dueDate: addDays(dueDate, -2), priority });
      }
    }
  }
  const dueDate = addDays(today(), 48);
  // An annual return covers the year before its due date.
  const period = String(Number(dueDate.slice(0, 4)) - 1);
  await add({ filingType: 'Annual Return', filingSystem: 'BRELA', dueDate, amount: 22_000, period });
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
  // The shared signatory is spread first, so a document's own input could replace it.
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
      // The upload route checks content as well as name, so each sample has to be a real PDF, sent
      // as base64.
      const fileData = Buffer.from(textPdf([title, 'Sample copy'])).toString('base64');
      await api.post(`${API}/uploaded-docs`, { fileName: `${title}.pdf`, contentType: 'application/pdf', fileData });
    }
  },
});
