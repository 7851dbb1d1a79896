/*
 * Fills a demo company with a loan book that looks lived in. For each story the lending steps run
 * in order: an application is posted, secured, appraised, approved, moved into the past and paid
 * out, then the due instalments are repaid and the loan is given its ending, if it has one. The
 * stored loan links these steps, and later ones read it again because each repayment changes it.
 * Once all the stories are told, a few late loans are chased and two payments corrected, which
 * needs the loans and payments to be there. Days count back from today, so the picture stays
 * current whenever it is filled.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { Collateral, Guarantor, Purpose } from '#contract/microfinance/applications/application.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { type CollectionCase, priorityFor } from '#contract/microfinance/loans/collection.ts';
import type { Loan, Payment, PayoutMethod, ScheduleLine } from '#contract/microfinance/loans/loan.ts';
import { backdate, defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { borrowersDemo } from './borrowers-demo.ts';
import { writeOff } from './loans/arrears.ts';
import { settlementQuote } from './loans/loan-book.ts';
import { loans } from './loans/loan-records.ts';
import { payOutLoan } from './loans/payout.ts';
import { receiveRepayment, settleLoan } from './loans/repayments.ts';
import { applications, clients, products } from './records.ts';

/**
 * Each ending takes its own way in `conclude`: a write-off and a settlement call the loan
 * functions with a past day, and a reschedule goes through the API.
 */
type Fate = 'settled' | 'rescheduled' | 'written_off';

/** `paid` limits the instalments that were paid; without it, all that have fallen due were. */
type Story = [product: string, amount: number, term: number, daysAgo: number, outcome?: { paid?: number; fate?: Fate }];

/** One borrower each, and the last is the first one's second loan. */
const STORIES: Story[] = [
  ['Biashara', 900_000, 3, 215],
  ['Biashara', 400_000, 4, 210, { paid: 1, fate: 'written_off' }],
  ['Mshahara', 2_400_000, 12, 200],
  ['Biashara', 1_200_000, 6, 170, { paid: 3, fate: 'settled' }],
  ['Biashara', 500_000, 6, 165, { paid: 1 }],
  ['Mali', 4_500_000, 18, 150],
  ['Mshahara', 1_500_000, 12, 135, { paid: 2, fate: 'rescheduled' }],
  ['Kilimo', 800_000, 6, 110, { paid: 1 }],
  ['Biashara', 3_000_000, 9, 100],
  ['Mshahara', 1_200_000, 6, 88],
  ['Kikundi', 300_000, 16, 70],
  ['Biashara', 1_800_000, 6, 76, { paid: 1 }],
  ['Kilimo', 1_600_000, 8, 55],
  ['Kikundi', 400_000, 20, 42, { paid: 5 }],
  ['Biashara', 600_000, 3, 41, { paid: 0 }],
  ['Mshahara', 2_000_000, 12, 36],
  ['Biashara', 2_200_000, 8, 28],
  ['Kikundi', 250_000, 12, 14],
  ['Biashara', 1_000_000, 6, 6],
  ['Mshahara', 1_400_000, 9, 0],
  ['Biashara', 350_000, 4, 240, { paid: 0 }],
  ['Biashara', 1_100_000, 6, 95],
];

/**
 * Keyed by the first word of a story. Biashara and Kikundi have no entry, so `lend` falls back to
 * stock for the business.
 */
const PURPOSES: Partial<Record<string, [Purpose, string]>> = {
  Mshahara: ['education', 'School fees'],
  Kilimo: ['agriculture', 'Seed and fertiliser'],
  Mali: ['business', 'A three-wheeler for deliveries'],
};

/**
 * One guarantor serves all the loans that need one; `lend` posts a fresh copy for each
 * application.
 */
const GUARANTOR = {
  firstName: 'Hawa',
  lastName: 'Mfinanga',
  nationalId: '19830417141120000317',
  phoneNumber: '0713904418',
  relationship: 'friend',
  occupation: 'Nurse',
  monthlyIncome: 980_000,
};

/**
 * The estimate is what the client states. `lend` then posts a valuation of 7,200,000, and that
 * becomes the item's value.
 */
const THREE_WHEELER = {
  type: 'vehicle',
  description: 'Three-wheeler',
  registrationNumber: 'MC 913 DPR',
  location: 'Buguruni, Dar es Salaam',
  estimatedValue: 7_800_000,
};
/**
 * The part of the appraisal that is alike for all borrowers. `lend` adds the client's income and
 * the amount.
 */
const APPRAISAL = { monthlyDebtPayments: 0, cashFlowScore: 78, officerRecommendation: 'approve', riskGrade: 'low' };

/**
 * The limit itself still goes by mobile money: 1,000,000 is sent to the phone, 1,100,000 to the
 * bank.
 */
const methodFor = (amount: number): PayoutMethod => (amount > 1_000_000 ? 'bank_transfer' : 'mobile_money');

/**
 * Takes a story from application to payout and answers with the loan. The outcome in the story's
 * fifth place is not read here; `fill` acts on it afterwards.
 */
export async function lend(
  { api, context }: DemoCompany,
  client: Client,
  [kind, amount, term, daysAgo]: Story,
): Promise<Loan> {
  // Products are found by their full name, so renaming one stops the demo here instead of leaving
  // a loan out.
  const product = products.findBy(context, { name: `Mkopo wa ${kind}` }) ?? refuseAsMissing('product');
  const [purposeCategory, purpose] = PURPOSES[kind] ?? ['business', 'Stock for the business'];
  const { applicationId } = await api.post<{ applicationId: string }>('/api/mf/applications', {
    clientId: client.clientId,
    productId: product.productId,
    requestedAmount: amount,
    requestedDuration: term,
    requestedDurationUnit: product.durationUnit,
    purposeCategory,
    purpose,
  });
  // The day of the payout, from which the other dates of the application are reckoned. With
  // `daysAgo` 0 it is today.
  const day = addDays(today(), -daysAgo);
  // An asset loan gets a guarantor even where its product does not ask for one.
  if (product.requiresGuarantor || kind === 'Mali') {
    const { guarantorId } = await api.post<Guarantor>('/api/mf/guarantors', { ...GUARANTOR, applicationId });
    await api.patch(`/api/mf/guarantors/${guarantorId}/status`, { status: 'confirmed' });
  }
  if (product.requiresCollateral) {
    const { collateralId } = await api.post<Collateral>('/api/mf/collateral', { ...THREE_WHEELER, applicationId });
    // The valuation is dated two days before the payout. Posting it also turns an item that awaits
    // valuation into a verified one.
    const valuation = { newValue: 7_200_000, reason: 'Valued before the loan', valuationDate: addDays(day, -2) };
    await api.post('/api/mf/collateral-revaluations', { ...valuation, collateralId, valuedByUserId: context.userId });
  }
  // The full requested amount is recommended, so the payout matches the figure in the story.
  const findings = { ...APPRAISAL, monthlyIncome: client.monthlyIncome, recommendedAmount: amount };
  await api.post(`/api/mf/applications/${applicationId}/appraise`, findings);
  await api.post(`/api/mf/applications/${applicationId}/approve`, {});

  // Approval and decision share one moment, on the morning of the payout.
  const decidedAt = `${day}T07:00:00.000Z`;
  // One to five days before the payout, so that applications do not all wait equally long. With
  // `daysAgo` 28 the remainder is 3, and the application came in four days before.
  const submittedAt = `${addDays(day, -1 - (daysAgo % 5))}T09:00:00.000Z`;
  // The API calls above run now, so their times are overwritten here, before the payout, to fit
  // the story.
  applications.update(context, applicationId, { submittedAt, approvedAt: decidedAt, decidedAt });
  backdate(context, applicationId, submittedAt);
  // Nobody borrows before they are a client.
  const { createdAt } = clients.get(context, client.clientId);
  // Moves a client back, never forward. The first borrower's second loan, 95 days ago, leaves the
  // date that the first loan set, 215 days ago. Comparing as text works because ISO times in UTC
  // sort by time.
  if (createdAt > submittedAt) backdate(context, client.clientId, submittedAt);
  if (kind === 'Mshahara') {
    // The standing order starts on the day of the payout, ahead of the first instalment that
    // `methodOf` marks as paid by it.
    const order = { bankStandingOrderStatus: 'active', bankStandingOrderEffectiveDate: day };
    clients.update(context, client.clientId, order);
  }
  return payOutLoan(context, applicationId, { method: methodFor(amount), day });
}

/** The bank sends a salary loan's instalments by itself. */
function methodOf({ productName }: Loan, { installmentNumber }: ScheduleLine): Payment['method'] {
  // Compares the whole product name, as the loan carries it, and not the short kind of the story.
  // Other loans pay instalments 3, 6, 9 and so on in cash.
  if (productName === 'Mkopo wa Mshahara') return 'standing_order';
  return installmentNumber % 3 === 0 ? 'cash' : 'mobile_money';
}

/**
 * Pays instalments in full on their due dates, so none of these repayments is late. For the asset
 * loan of 4,500,000 the insurance share is 3,750 each time.
 */
export function repay({ context }: DemoCompany, loan: Loan, paid?: number) {
  const { loanId, loanOfficerUserId, principalAmount, productName, schedule = [] } = loan;
  // A month's share of the 1% a year that insures what an asset loan has bought.
  const insuranceApplied = productName === 'Mkopo wa Mali' ? Math.round(principalAmount / 1200) : undefined;
  // `slice` with an undefined end keeps all the due lines, while 0 keeps none. A `paid` above the
  // number of due lines pays just those that are due.
  for (const line of schedule.filter(({ dueDate }) => dueDate <= today()).slice(0, paid)) {
    // The loan is fetched anew for each instalment, since the one passed in does not know the
    // repayments made by this loop.
    receiveRepayment(context, loans.get(context, loanId), {
      amount: line.total,
      paymentDate: line.dueDate,
      method: methodOf(loan, line),
      receivedByUserId: loanOfficerUserId,
      insuranceApplied,
    });
  }
}

async function conclude({ api, context }: DemoCompany, loanId: string, fate: Fate) {
  const loan = loans.get(context, loanId);
  // The loans with a fate were paid out 210, 170 and 135 days ago, so this day falls well after
  // each payout. A reschedule does not use it.
  const day = addDays(today(), -50);
  // No `afterDays` is passed, which marks this as a decision by hand: a changed write-off limit
  // leaves it standing.
  if (fate === 'written_off') writeOff(context, loan, day, 'The client has moved away and cannot be traced');
  if (fate === 'settled') {
    // Quote and payment must use the same day, as the amount that settles a loan depends on it.
    const amount = settlementQuote(loan.lines, day).totalSettlementAmount;
    settleLoan(context, loan, { amount, paymentDate: day, method: 'bank_transfer', receivedByUserId: context.userId });
  }
  if (fate === 'rescheduled') {
    // The yearly rate is carried over, so the reschedule changes the term alone.
    const terms = { duration: 15, durationUnit: 'months', interestRatePerAnnum: loan.interestRatePerAnnum };
    await api.post(`/api/mf/loans/${loanId}/reschedule`, { ...terms, reason: 'Salary delayed after a transfer' });
  }
}

async function pursueArrears({ api }: DemoCompany) {
  const late = await api.get<{ loans: Loan[] }>('/api/mf/loans?status=arrears');
  // At most three loans are chased, each to a different point: the first gets a visit and a part
  // payment, the second a call and a promise, the third just a call.
  for (const [index, { loanId, loanOfficerUserId, daysInArrears, dueNowAmount }] of late.loans.slice(0, 3).entries()) {
    // Runs before the part payment below, so that late fees due by today are on the loan when the
    // money is divided.
    await api.post(`/api/mf/loans/${loanId}/update-arrears`, {});
    const handling = { assignedOfficerUserId: loanOfficerUserId, priority: priorityFor(daysInArrears) };
    const { caseId } = await api.post<CollectionCase>('/api/mf/collections/cases', { ...handling, loanId });
    await api.post('/api/mf/collections/actions', {
      caseId,
      actionType: index === 0 ? 'field_visit' : 'phone_call',
      actionDate: addDays(today(), -4),
      performedByUserId: loanOfficerUserId,
      description: 'Went through the overdue instalments with the client.',
      outcome: 'Trade has been slow since the rains.',
      followUpRequired: false,
    });
    const promise = { amount: dueNowAmount, promisedDate: addDays(today(), 5), notes: 'After selling the harvest' };
    if (index === 1) await api.post(`/api/mf/collections/cases/${caseId}/promises`, promise);
    // The visit brought in a part of it, which goes to the penalty first.
    const paid = { amount: 60_000, paymentDate: today(), method: 'cash', receivedByUserId: loanOfficerUserId };
    if (index === 0) await api.post('/api/mf/payments', { ...paid, loanId });
  }
  await api.post('/api/mf/reminders/send-dues', { channel: 'whatsapp' });
}

/** A cashier entered one repayment twice, and another without its reference. */
async function correctPayments({ api }: DemoCompany) {
  const { payments } = await api.get<{ payments: Payment[] }>('/api/mf/payments');
  // Takes the first two in the order the API lists them. The 60,000 from the visit was paid in
  // cash, so it is not among them.
  const [latest, earlier] = payments.filter(({ method }) => method === 'mobile_money');
  // Two payments are needed, one to repeat and one to complete; with fewer, nothing is corrected.
  if (!latest || !earlier) return;
  const { loanId, paymentDate, method, receivedByUserId } = latest;
  const again = { loanId, paymentDate, method, receivedByUserId, amount: 25_000 };
  const { payment } = await api.post<{ payment: Payment }>('/api/mf/payments', again);
  // The extra entry is reversed, not removed, so both the slip and its correction can be seen.
  await api.post(`/api/mf/payments/${payment.paymentId}/reverse`, { reason: 'Entered twice' });
  await api.put(`/api/mf/payments/${earlier.paymentId}`, {
    reference: 'CLR7K2M4XA',
    mobileMoneyTransactionId: 'CLR7K2M4XA',
    receivedByUserId: earlier.receivedByUserId,
    notes: '',
    editReason: 'The reference was missing',
  });
}

export const lendingDemo = defineDemo({
  name: 'microfinance-loans',
  needs: [borrowersDemo],
  async fill(company) {
    // Dated before the oldest payout, 240 days ago, so that the 27,000,000 is in the books before
    // any loan leaves them.
    await company.api.post('/api/mf/accounting/working-capital', {
      date: addDays(today(), -245),
      reference: "Directors' capital for lending",
      lines: [
        { accountCode: '1100', amount: 23_000_000 },
        { accountCode: '1120', amount: 4_000_000 },
      ],
    });
    const borrowers = clients.list(company.context, { status: 'active' });
    for (const [index, story] of STORIES.entries()) {
      // Needs one active client for each story but the last, 21 for the present 22; with fewer,
      // the demo stops here. A story added at the end becomes the first client's second loan in
      // place of the present one.
      const loan = await lend(company, borrowers[index % (STORIES.length - 1)] ?? refuseAsMissing('client'), story);
      // A story without an outcome pays all that is due and gets no special ending.
      const { paid, fate } = story[4] ?? {};
      repay(company, loan, paid);
      if (fate) await conclude(company, loan.loanId, fate);
    }
    await pursueArrears(company);
    await correctPayments(company);
  },
});
