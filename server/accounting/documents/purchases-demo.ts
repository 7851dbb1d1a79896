/*
 * Fills a demo company with a year of purchases: monthly rent bills and small expenses, a few
 * haulage bills in different states, a vendor credit and an expense awaiting payment. Everything
 * is posted through the company's API, so the documents pass the same checks as typed ones. Dates
 * are counted back from today, which keeps the demo current whenever it is filled.
 */
import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { addDays, addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { partiesDemo } from '../parties/parties-demo.ts';

const DOCUMENTS = '/api/accounting/invoices';
const MONTHS_BACK = 11;
const BANK = 'account:1100';

type Cost = [supplier: string, description: string, accountCode: string, amount: number];

const RENT: Cost = ['Mwenge Properties Ltd', 'Shop and yard rent', '6100', 1_200_000];
const HAULAGE: Cost = ['Safari Haulage Ltd', 'Haulage, Dar es Salaam to Arusha', '6710', 480_000];

const MONTHLY_EXPENSES: [...Cost, paymentMethod: string][] = [
  ['Mwenge Service Station', 'Diesel for the delivery lorry', '6710', 265_000, 'cash'],
  ['Umeme Vending Point', 'Prepaid electricity', '6110', 140_000, 'mobile_money'],
  ['Mtandao Fibre Ltd', 'Office internet', '6720', 95_000, 'bank_transfer'],
];

function purchase([customerName, description, accountCode, amount]: Cost, taxRate: number, scale = 1): DocumentInput {
  // Rounds to steps of 500 so that scaled prices still look like real ones. Haulage of 480,000 at
  // a scale of 0.125 becomes 60,000.
  const unitPrice = Math.round((amount * scale) / 500) * 500;
  return { customerName, lines: [{ description, accountCode, unitPrice, taxRate, quantity: 1 }] };
}

/**
 * Fields in the given bill come last and win over the defaults set here.
 */
function addBill({ api }: DemoCompany, bill: DocumentInput, issueDate: string) {
  const dates = { issueDate, dueDate: addDays(issueDate, 30) };
  return api.post<AccountingDocument>(DOCUMENTS, { documentType: 'bill', status: 'received', ...dates, ...bill });
}

/**
 * Pays on the bill's own issue date, in full unless a smaller share is given.
 */
function pay({ api }: DemoCompany, { invoiceId, issueDate, totalAmount }: AccountingDocument, share = 1) {
  return api.post(`${DOCUMENTS}/${invoiceId}/pay`, {
    paidAmount: totalAmount * share,
    paymentMethod: BANK,
    paymentDate: issueDate,
    paymentReference: `FT${issueDate.replaceAll('-', '')}`,
  });
}

async function addMonth(company: DemoCompany, age: number): Promise<void> {
  const first = addMonths(startOfMonth(today()), -age);
  // Varies the expenses from month to month without chance, so each fill gives the same pattern:
  // ages 0 to 4 give 1, 1.1, 1.2, 1.05 and 1.15, then it repeats. Rent is not scaled.
  const scale = 1 + ((age * 7) % 5) / 20;
  const rent = await addBill(company, { ...purchase(RENT, 0.18), subject: 'Mwenge premises' }, first);
  await pay(company, rent);
  // Only the current month's bill is made recurring; doing so for each month would set up twelve
  // schedules for one rent.
  if (age === 0) await company.api.post(`${DOCUMENTS}/${rent.invoiceId}/recurring`, { billingCycle: 'monthly' });

  for (const [place, [supplier, description, accountCode, amount, paymentMethod]] of MONTHLY_EXPENSES.entries()) {
    const issueDate = addDays(first, 3 + place * 7);
    // The expenses fall on the 4th, 11th and 18th, in rising order, so once one lies in the future
    // the later ones do too.
    if (issueDate > today()) break;
    const expense = purchase([supplier, description, accountCode, amount], 0, scale);
    await company.api.post(DOCUMENTS, {
      ...expense,
      documentType: 'expense',
      status: 'paid',
      issueDate,
      paymentMethod,
    });
  }
}

export const purchasesDemo = defineDemo({
  name: 'bills-and-expenses',
  needs: [partiesDemo],
  async fill(company) {
    const { api } = company;
    await api.post('/api/accounting/vendors', {
      displayName: RENT[0],
      contactPerson: 'Neema Kimaro',
      phone: '+255 713 402 118',
    });
    for (let age = MONTHS_BACK; age >= 0; age -= 1) await addMonth(company, age);

    const haulage = (scale: number, referenceNumber: string, age: number) =>
      addBill(company, { ...purchase(HAULAGE, 0.18, scale), referenceNumber }, addDays(today(), -age));
    // Due after 30 days and left unpaid, so this one is 14 days overdue.
    await haulage(1, 'SH-2207', 44);
    // Half paid: 720,000 before tax, of which the payment covers 50 percent of the total with tax.
    await pay(company, await haulage(1.5, 'SH-2281', 19), 0.5);
    const latest = await haulage(1.25, 'SH-2316', 6);
    await api.post(DOCUMENTS, {
      ...purchase(HAULAGE, 0.18, 0.125),
      documentType: 'vendor_credit',
      linkedDocumentId: latest.invoiceId,
      notes: 'Late delivery',
    });
    await api.post(DOCUMENTS, {
      ...purchase(['Fundi Mrisho', 'Repair of the yard gate', '6120', 180_000], 0),
      documentType: 'expense',
      status: 'approved',
    });
  },
});
