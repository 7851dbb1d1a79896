import { addDays, today, formatDayFirst } from '#contract/calendar-day.ts';
import type { Collateral, Guarantor } from '#contract/microfinance/applications/application.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import type { LoanDocumentType } from '#contract/microfinance/loans/loan-document.ts';
import { chargeOn, repaymentPlan } from '#contract/microfinance/loans/loan-schedule.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import { refuse } from '#server/platform/refuse.ts';
import { shillings } from '../client-messages.ts';
import type { LoanTerms } from '../loans/loan-book.ts';
import { clauses, facts, figure, paragraph, signatures, table } from './typesetting.ts';

/** All that is on file about one loan. */
export interface LoanFile {
  lender: string;
  loan: Loan;
  terms: LoanTerms;
  client: Client;
  /** The confirmed ones, oldest first. */
  payments: Payment[];
  guarantors: Guarantor[];
  collateral: Collateral[];
}

const PERIODS = { daily: 'daily', weekly: 'weekly', bi_weekly: 'fortnightly', monthly: 'monthly' };

const spaced = (word = '') => word.replaceAll('_', ' ');
const nameOf = ({ firstName, lastName }: Guarantor) => `${firstName} ${lastName}`;
const owed = ({ schedule = [] }: Loan) => sumBy(schedule, ({ total, totalPaid = 0 }) => total - totalPaid);

function notYet(reason: string): never {
  refuse(409, 'document_not_applicable', reason);
}

function borrower({ client, loan }: LoanFile): string {
  return facts(
    ['Borrower', `${loan.clientName} (${client.clientNumber})`],
    ['Identity number', client.nationalId],
    ['Phone', `+${client.phoneNumber}`],
    ['Address', [client.village, client.ward, client.district, client.region].filter(Boolean).join(', ')],
    ['Loan', `${loan.loanNumber}, ${loan.productName}`],
  );
}

function penaltyClause({ penaltyType, penaltyValue, penaltyGraceDays }: LoanTerms): string | false {
  if (!penaltyType || !penaltyValue) return false;
  const charge = {
    flat: `${shillings(penaltyValue)}, charged on the oldest late instalment`,
    flat_per_installment: `${shillings(penaltyValue)} for each late instalment`,
    percentage_arrears: `${penaltyValue}% of the late amount for each month or part of a month`,
    percentage_principal: `${penaltyValue}% of the late principal for each month or part of a month`,
  }[penaltyType];
  const grace = penaltyGraceDays ? `more than ${penaltyGraceDays} days after` : 'after';
  return `Payment ${grace} the due date bears a penalty of ${charge}.`;
}

function agreement(file: LoanFile): string[] {
  const { lender, loan, terms, guarantors, collateral } = file;
  const plan = repaymentPlan(terms, terms);
  const cost = (amount: number) => amount > 0 && `${shillings(amount)}, paid to the provider`;
  const method = terms.interestMethod === 'flat_rate' ? 'flat' : 'on the reducing balance';
  return [
    paragraph(
      `This agreement is made on ${formatDayFirst(loan.disbursedAt)} between ${lender} (the Lender) and the Borrower:`,
    ),
    borrower(file),
    facts(
      ['Amount lent', shillings(terms.amount)],
      ['Interest', `${terms.interestRatePerAnnum}% a year, ${method}: ${shillings(plan.totalInterest)} in all`],
      ['Processing fee', plan.processingFee > 0 && shillings(plan.processingFee)],
      ['Insurance', cost(chargeOn(terms.amount, terms.insuranceFeeType, terms.insuranceFeeValue))],
      ['Legal costs', cost(chargeOn(terms.amount, terms.legalFeeType, terms.legalFeeValue))],
      ['Amount received', shillings(plan.received)],
      ['Total to repay', shillings(plan.totalRepayable)],
      ['Collateral', collateral.map(({ description }) => description).join('; ')],
      ['Guarantors', guarantors.map(nameOf).join(', ')],
    ),
    clauses(
      `The Borrower shall repay the loan in ${plan.installments.length} ${PERIODS[terms.repaymentFrequency]} instalments, as the schedule below sets out.`,
      'A payment goes to the oldest instalment first: to its penalty, then its fees, its interest and its principal.',
      penaltyClause(terms),
      'The Borrower may repay the loan early at any time without a charge, and then pays interest only up to that day.',
      'If the Borrower fails to pay, the Lender may, after written notice of fourteen days, demand all that is owed and enforce the security.',
      "The Lender may share the Borrower's repayment record with a licensed credit reference bureau.",
      'The laws of the United Republic of Tanzania govern this agreement.',
    ),
    table(
      ['Due date', 'Principal', 'Interest', 'Fees', 'Total'],
      plan.installments.map((line) => [
        formatDayFirst(line.dueDate),
        ...[line.principal, line.interest, line.fees, line.total].map(figure),
      ]),
    ),
    signatures(`Borrower: ${loan.clientName}`, `For ${lender}`, 'Witness'),
  ];
}

function voucher(file: LoanFile): string[] {
  const { principalAmount, netDisbursed = principalAmount, disbursedAt, disbursementMethod, clientName } = file.loan;
  return [
    borrower(file),
    facts(
      ['Paid out on', formatDayFirst(disbursedAt)],
      ['Paid by', spaced(disbursementMethod)],
      ['Amount lent', shillings(principalAmount)],
      ['Less processing fee', shillings(principalAmount - netDisbursed)],
      ['Amount handed over', shillings(netDisbursed)],
    ),
    paragraph(`I confirm that I have received ${shillings(netDisbursed)} in full.`),
    signatures(`Received by: ${clientName}`, 'Paid by', 'Authorised by'),
  ];
}

function receipt(file: LoanFile): string[] {
  const payment = file.payments.at(-1) ?? notYet('No payment has been received on this loan yet.');
  return [
    borrower(file),
    facts(
      ['Payment', `${payment.paymentNumber} of ${formatDayFirst(payment.paymentDate)}`],
      ['Paid by', spaced(payment.method)],
      ['Reference', payment.reference],
      ['Amount received', shillings(payment.totalAmount)],
    ),
    table(
      ['Principal', 'Interest', 'Fees', 'Penalty'],
      [[payment.principalApplied, payment.interestApplied, payment.feesApplied, payment.penaltyApplied].map(figure)],
    ),
    facts(['Principal still owed', shillings(file.loan.outstandingPrincipal)]),
    signatures(`For ${file.lender}`),
  ];
}

/** Each letter gives less time than the last, and warns of more. */
function demand(daysToPay: number, warning: string) {
  return (file: LoanFile): string[] => {
    const { loan, lender, guarantors } = file;
    if (loan.daysInArrears === 0) notYet('This loan is not in arrears.');
    return [
      borrower(file),
      `Dear ${loan.clientName},`,
      paragraph(
        `Your loan has been in arrears since ${formatDayFirst(loan.dueNowSince)}, which is ${loan.daysInArrears} days. ` +
          `Please pay ${shillings(loan.dueNowAmount)} within ${daysToPay} days, by ${formatDayFirst(addDays(today(), daysToPay))}.`,
      ),
      facts(
        ['Principal overdue', shillings(loan.arrearsPrincipal)],
        ['Interest overdue', shillings(loan.arrearsInterest)],
        ['Penalty', shillings(loan.accruedPenalty)],
        ['Now due', shillings(loan.dueNowAmount)],
        ['Owed on the whole loan', shillings(owed(loan))],
      ),
      paragraph(warning),
      paragraph('If you have paid in the meantime, please show us your receipt.'),
      signatures(`For ${lender}`),
      facts(['Copy to', guarantors.map(nameOf).join(', ')]),
    ];
  };
}

function certificate(file: LoanFile): string[] {
  const { loan, lender, payments } = file;
  if (loan.status !== 'completed') notYet('A no-objection certificate is issued once the loan is repaid in full.');
  return [
    borrower(file),
    paragraph(
      `${lender} certifies that the loan of ${shillings(loan.principalAmount)}, paid out on ${formatDayFirst(loan.disbursedAt)}, ` +
        `was repaid in full on ${formatDayFirst(payments.at(-1)?.paymentDate)}. Nothing is owed on it.`,
    ),
    paragraph(
      'Its guarantors and collateral are released, and we have no objection to the Borrower borrowing elsewhere.',
    ),
    signatures(`For ${lender}`),
  ];
}

function statement(file: LoanFile): string[] {
  const { loan, payments } = file;
  return [
    borrower(file),
    facts(
      ['Amount lent', `${shillings(loan.principalAmount)} on ${formatDayFirst(loan.disbursedAt)}`],
      ['Status', spaced(loan.status)],
      ['Repaid so far', shillings(loan.totalRepaid)],
      ['Principal still owed', shillings(loan.outstandingPrincipal)],
      ['Now due', shillings(loan.dueNowAmount)],
    ),
    'SCHEDULE',
    table(
      ['Due date', 'Principal', 'Interest', 'Total', 'Paid', 'Status'],
      (loan.schedule ?? []).map((line) => [
        formatDayFirst(line.dueDate),
        ...[line.principal, line.interest, line.total, line.totalPaid].map(figure),
        line.status,
      ]),
    ),
    'PAYMENTS',
    payments.length === 0
      ? 'None yet.'
      : table(
          ['Date', 'Number', 'Principal', 'Interest', 'Penalty', 'Total'],
          payments.map((one) => [
            formatDayFirst(one.paymentDate),
            one.paymentNumber,
            ...[one.principalApplied, one.interestApplied, one.penaltyApplied, one.totalAmount].map(figure),
          ]),
        ),
  ];
}

function guarantee(file: LoanFile): string[] {
  const { loan, lender, guarantors } = file;
  if (guarantors.length === 0) notYet('This loan has no guarantor.');
  return [
    borrower(file),
    ...guarantors.map((guarantor) =>
      facts(
        ['Guarantor', `${nameOf(guarantor)} (${spaced(guarantor.relationship)})`],
        ['Identity number', guarantor.nationalId],
        ['Phone', guarantor.phoneNumber],
        ['Pledges', guarantor.collateralDescription],
      ),
    ),
    clauses(
      `Each Guarantor guarantees to ${lender} the repayment of this loan of ${shillings(loan.principalAmount)}, with its interest, fees and penalties.`,
      'If the Borrower fails to pay, each Guarantor shall pay what is owed within fourteen days of a written demand.',
      'The Guarantors are liable together and each alone, until the loan is repaid in full.',
      'Each Guarantor has read the loan agreement, or has had it explained, and signs freely.',
    ),
    signatures(...guarantors.map((guarantor) => `Guarantor: ${nameOf(guarantor)}`), `For ${lender}`),
  ];
}

/** Each answers its blocks of text, or refuses where the document would say something untrue. */
export const TEMPLATES: Record<LoanDocumentType, [title: string, write: (file: LoanFile) => string[]]> = {
  loan_agreement: ['Loan Agreement', agreement],
  disbursement_voucher: ['Disbursement Voucher', voucher],
  payment_receipt: ['Payment Receipt', receipt],
  demand_letter_1: [
    'Demand Letter 1',
    demand(
      14,
      'If something keeps you from paying, please visit your loan officer, so that we can agree on a way forward.',
    ),
  ],
  demand_letter_2: [
    'Demand Letter 2',
    demand(
      10,
      'This is our second demand. If you do not pay, we will call on your guarantors and report the arrears to the credit reference bureau.',
    ),
  ],
  demand_letter_final: [
    'Final Demand Letter',
    demand(7, 'This is our final demand. If you do not pay, the whole loan falls due and we will begin to recover it.'),
  ],
  legal_notice: [
    'Legal Notice',
    demand(
      14,
      'TAKE NOTICE that unless you pay in this time, we will without further notice enforce the security and sue you and your guarantors for all that is owed, with costs.',
    ),
  ],
  noc_certificate: ['NOC Certificate', certificate],
  loan_statement: ['Loan Statement', statement],
  guarantor_agreement: ['Guarantor Agreement', guarantee],
};
