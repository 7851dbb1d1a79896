/*
 * Fills a demo company with office work for up to nine active clients: papers, savings accounts
 * with movements, complaints and credit reports, followed by three end-of-day runs. The tables are
 * matched to clients by position, so the order of the client list decides who gets what. Nearly
 * everything goes through the API as a user's request would, and only the timestamps that the API
 * sets itself are changed directly in the store afterwards. Dates are counted from today, which
 * keeps the demo looking recent whenever it is filled.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import type { Complaint } from '#contract/microfinance/office/complaint.ts';
import type { SavingsAccount, SavingsTerms } from '#contract/microfinance/office/savings.ts';
import { backdate, defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { reportFile } from '#server/platform/reports/table-report.ts';
import { complaints } from './complaints/complaints-area.ts';
import { keepFile } from './files/stored-files.ts';
import { lendingDemo } from './loans-demo.ts';
import { clients } from './records.ts';

/**
 * The first two items are the account's terms, and the rest are signed amounts in booking order.
 * At most four movements fit, as a fifth would be dated 14 days ahead.
 */
type Saver = [kind: SavingsTerms['accountType'], rate: number, ...movements: number[]];

/** A movement every three weeks; a negative one is a withdrawal. */
const SAVERS: Saver[] = [
  ['voluntary', 4, 150_000, 80_000, -60_000, 120_000],
  ['compulsory', 3, 20_000, 20_000, 20_000, 20_000],
  ['fixed_deposit', 9, 2_000_000],
  ['voluntary', 4, 300_000, -100_000, 45_000],
  ['group', 5, 240_000, 240_000, 180_000],
  ['compulsory', 3, 50_000, 50_000],
];

/**
 * `dueIn` is the target date in days from today, negative once it has passed. The other dates of a
 * complaint are derived from it.
 */
const COMPLAINTS: (Partial<Complaint> & { dueIn: number })[] = [
  {
    category: 'repayment',
    subject: 'M-Pesa payment not shown',
    description: 'Paid on Friday evening, and the balance had not changed by Monday.',
    status: 'resolved',
    resolution: 'The payment was traced and entered with its true date.',
    dueIn: -6,
  },
  {
    category: 'fees_and_interest',
    subject: 'Penalty during a hospital stay',
    description: 'Was admitted at Amana for two weeks, and asks that the penalty be removed.',
    status: 'investigating',
    dueIn: -2,
  },
  {
    category: 'staff_conduct',
    subject: 'Calls to a neighbour',
    description: 'Says that the arrears were discussed with a neighbour who is no guarantor.',
    status: 'escalated',
    dueIn: 5,
  },
  {
    category: 'service',
    subject: 'Long wait at the counter',
    description: 'Waited two hours on market day to make a deposit.',
    status: 'open',
    dueIn: 12,
  },
];

async function save(
  { api }: DemoCompany,
  { clientId }: Client,
  [accountType, interestRatePerAnnum, ...movements]: Saver,
) {
  // Each withdrawal in the table leaves more than this minimum. The first saver goes 150,000,
  // 230,000, 170,000, 290,000.
  const terms = { clientId, accountType, interestRatePerAnnum, minimumBalance: 10_000 };
  const { savingsAccountId } = await api.post<SavingsAccount>('/api/mf/savings/accounts', terms);
  // Awaited one at a time, so that a withdrawal finds the earlier deposits already booked. The
  // dates fall 70, 49, 28 and 7 days ago.
  for (const [index, amount] of movements.entries()) {
    await api.post('/api/mf/savings/transactions', {
      savingsAccountId,
      amount: Math.abs(amount),
      transactionType: amount > 0 ? 'deposit' : 'withdrawal',
      transactionDate: addDays(today(), index * 21 - 70),
      method: index % 2 === 0 ? 'mobile_money' : 'cash',
    });
  }
}

async function complain(
  { api, context }: DemoCompany,
  { clientId }: Client,
  { dueIn, ...story }: (typeof COMPLAINTS)[number],
) {
  const logged = await api.post<Complaint>('/api/mf/complaints', {
    ...story,
    clientId,
    assignedToUserId: context.userId,
  });
  // Later spreads win: the story's status and resolution replace those of the logged record, and a
  // story without a resolution sends an empty one.
  await api.put(`/api/mf/complaints/${logged.complaintId}`, {
    ...logged,
    resolution: '',
    ...story,
    escalatedToUserId: story.status === 'escalated' ? context.userId : '',
    targetResolutionDate: addDays(today(), dueIn),
    editReason: 'Followed up with the client',
  });
  // Counts from the due date and not from today. With `dueIn` -6 the complaint is logged 20 days
  // ago and resolved 14 days ago; with 12 it is logged 2 days ago.
  const at = (days: number) => `${addDays(today(), dueIn + days)}T08:40:00.000Z`;
  if (story.status === 'resolved') complaints.update(context, logged.complaintId, { resolvedAt: at(-8) });
  backdate(context, logged.complaintId, at(-14));
}

const PAPERS = [
  ['business_license', 'Business licence'],
  ['introduction_letter', 'Letter from the ward office'],
  ['bank_statement', 'Bank statement'],
  ['salary_slip', 'Salary slip'],
] as const;

async function filePaper(
  { api, context }: DemoCompany,
  client: Client,
  [documentType, title]: (typeof PAPERS)[number],
) {
  const owner = { entityType: 'client', entityId: client.clientId };
  const file = reportFile(
    { title, headers: ['Holder', 'Phone'], rows: [[client.fullName, client.phoneNumber]] },
    'pdf',
    title,
  );
  const { fileUrl, fileName } = keepFile(context, owner, file);
  await api.post('/api/mf/documents', { ...owner, documentType, fileUrl, fileName, mimeType: file.type });
}

export const lendingOfficeDemo = defineDemo({
  name: 'microfinance-office',
  needs: [lendingDemo],
  async fill(company) {
    const { api, context } = company;
    for (const [index, client] of clients.list(context, { status: 'active' }).slice(0, 9).entries()) {
      // Beyond the end of a table, or at a negative index, the value is undefined and that step is
      // skipped. The fourth client gets a paper, an account and the first complaint; the eighth
      // and ninth get a credit report only.
      const [saver, complaint, paper] = [SAVERS[index], COMPLAINTS[index - 3], PAPERS[index]];
      if (paper) await filePaper(company, client, paper);
      if (saver) await save(company, client, saver);
      if (complaint) await complain(company, client, complaint);
      await api.post('/api/mf/credit-reports/generate', client);
    }
    // Oldest first, and once for each date, since a repeated date is refused. Today is left open,
    // so it can still be run by hand.
    for (const daysAgo of [3, 2, 1]) await api.post('/api/mf/eod/run', { runDate: addDays(today(), -daysAgo) });
  },
});
