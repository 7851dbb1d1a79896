/*
 * Defines the financial reports as descriptors, each with an id, texts in English and Swahili, and
 * a build function that turns a Scope into summary figures, table rows or signatures. The income
 * and revenue descriptors are mapped from small lists when the module loads, while their build
 * functions run later, once a scope is handed in. Income and revenue tables draw on the scope's
 * earnings, but reconciliation and the insurance figures start from its payments. The balance
 * figures come from loans, and the balance sheet also looks up repayments in the wider data.
 */
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { moneyCell } from '#documents/reports/report.ts';
import { asWords, paymentMethods } from '#features/microfinance/terms.ts';
import { type ReportPayment, standing } from '../report-records.ts';
import {
  collectedCell,
  figure,
  owedCell,
  onTheBooks,
  owedOn,
  portfolioCell,
  portfolioOf,
  paidIn,
  type PaymentPart,
  principalOf,
  type ReportDescriptor,
  revenueCell,
  running,
  type Scope,
  table,
  withStatus,
} from './builders.ts';
import { BY, loanTable, PAYMENT, paymentGroups } from './columns.ts';

/** A reversed repayment keeps its row, which says why it is not in the total. */
function methodOf({ method, status }: ReportPayment): string {
  const word = paymentMethods.label(method);
  return status === 'reversed' ? `${word} (${lang('reversed', 'imebatilishwa')})` : word;
}

/**
 * The same part picks the rows and fills the Amount column, so a listed payment has an amount
 * above zero. A payment without that part counts as 0 and drops out.
 */
function incomeTable({ data, earnings }: Scope, part: PaymentPart) {
  const earning = earnings.filter((payment) => (payment[part] ?? 0) > 0);
  return table(data, earning, [
    PAYMENT.date,
    PAYMENT.loan,
    ['Amount', 'Kiasi', (payment) => payment[part]],
    ['Method', 'Njia', methodOf],
  ]);
}

/**
 * The kind ends up in the report id and the English description, so 'interest' gives
 * 'fin.income_interest'. Changing a kind changes the id that callers use.
 */
const INCOMES: [kind: string, english: string, swahili: string, part: PaymentPart][] = [
  ['interest', 'Interest Income Report', 'Mapato ya Riba', 'interestApplied'],
  ['fees', 'Fees Income Report', 'Mapato ya Ada', 'feesApplied'],
  ['penalty', 'Penalty Income Report', 'Mapato ya Faini', 'penaltyApplied'],
  ['processing', 'Loan Processing Fee Report', 'Ada ya Kuchakata', 'feesApplied'],
];

const incomeReports = INCOMES.map(([kind, english, swahili, part]): ReportDescriptor => ({
  id: `fin.income_${kind}`,
  title: [english, swahili],
  description: [`Itemized ${kind} income.`, 'Mapato.'],
  build: (scope) => ({
    summary: [
      figure('Total', 'Jumla', moneyCell(paidIn(scope.earnings, part))),
      figure('Payments', 'Malipo', standing(scope.payments).length),
    ],
    ...incomeTable(scope, part),
  }),
}));

/**
 * A new entry in BY adds a report here without further work, and its key becomes part of the id.
 * The Swahili title borrows the second word of the grouping's column, so that column must keep its
 * order of English, Swahili, value.
 */
const revenueReports = Object.entries(BY).map(([key, grouping]): ReportDescriptor => ({
  id: `fin.revenue_by_${key}`,
  title: [`Revenue by ${asWords(key)}`, `Mapato kwa ${grouping.column[1]}`],
  description: [`Interest + fees + penalty revenue grouped by ${key}.`, 'Mapato kwa kundi.'],
  // The earnings replace the scope's payments before grouping. The override has to follow the
  // spread, or the scope's own payments would be grouped instead.
  build: (scope) =>
    table(scope.data, paymentGroups({ ...scope, payments: scope.earnings }, grouping), [
      grouping.column,
      ['Revenue', 'Mapato', ({ rows }) => revenueCell(rows)],
    ]),
}));

/** The loss on a loan is its principal, less the principal that its repayments brought back. */
function balanceSheet({ data, loans }: Scope) {
  const writtenOff = withStatus(loans, 'written_off');
  const lostIds = new Set(writtenOff.map(({ loanId }) => loanId));
  // These come from data.payments, not from the scope's payments, so a narrower choice of payments
  // does not make the loss look larger.
  const repayments = data.payments.filter(({ loanId }) => lostIds.has(loanId));
  // Written-off principals of 1,000 and 500 with 300 of principal repaid give a loss of 1,200.
  const loss = principalOf(writtenOff) - paidIn(repayments, 'principalApplied');
  // Assets cover the running loans, and the gross figure adds the loss back on top: 5,000 in
  // assets and 1,200 lost show as 6,200.
  const assets = owedOn(running(loans));
  return {
    summary: [
      figure('Loan portfolio (gross)', 'Portfolio', moneyCell(assets + loss)),
      figure('Active loans (assets)', 'Mali', moneyCell(assets)),
      figure('Written-off (loss)', 'Hasara', moneyCell(loss)),
      figure('Note', 'Kumbuka', lang('See full balance sheet in Accounting module', 'Ona uhasibu.')),
    ],
    signatures: ['Accountant', 'CFO'],
  };
}

function reconciliation({ data, payments }: Scope) {
  // Either a date or a reference is enough to count as reconciled; a payment is open when it has
  // neither.
  const open = payments.filter(({ reconciledAt, reconciliationRef }) => !reconciledAt && !reconciliationRef);
  // Reconciled is found by subtraction, so it and the open amount add up to the whole: 900
  // collected with 200 open leaves 700.
  const reconciled = paidIn(payments, 'totalAmount') - paidIn(open, 'totalAmount');
  return {
    summary: [
      figure('System total (collected)', 'Mfumo', collectedCell(payments)),
      figure('Reconciled', 'Iliyolinganishwa', moneyCell(reconciled)),
      figure('Unreconciled', 'Haijalinganishwa', collectedCell(open)),
      figure('Unreconciled count', 'Idadi', standing(open).length),
    ],
    ...table(data, open, [
      PAYMENT.date,
      PAYMENT.number,
      ['Method', 'Njia', methodOf],
      PAYMENT.amount,
      ['External ref', 'Kumb. nje', (payment) => payment.externalRef || payment.reference || '—'],
    ]),
    signatures: ['Accountant'],
  };
}

export const financialReports: ReportDescriptor[] = [
  ...incomeReports,
  {
    id: 'fin.portfolio_balance',
    title: ['Active Portfolio Balance', 'Salio la Mikopo Hai'],
    description: ['What each active loan still owes.', 'Deni lililobaki la kila mkopo hai.'],
    // The figure and the table share one list of running loans, so the total matches the rows
    // beneath it.
    build({ data, loans }) {
      const active = running(loans);
      return { summary: [figure('Outstanding', 'Deni', owedCell(active))], ...loanTable(data, active) };
    },
  },
  {
    id: 'fin.receivables',
    title: ['Receivables', 'Madai'],
    description: ['Principal and interest still to come.', 'Mtaji na riba ambavyo havijalipwa.'],
    // The total is the sum of the two figures below it, for example 800 of principal and 50 of
    // interest make 850. Interest is summed over the loans that onTheBooks keeps.
    build({ loans }) {
      const interest = sumBy(onTheBooks(loans), (loan) => loan.outstandingInterest);
      return {
        summary: [
          figure('Total receivable', 'Jumla', moneyCell(portfolioOf(loans) + interest)),
          figure('Outstanding principal', 'Deni la mtaji', portfolioCell(loans)),
          figure('Outstanding interest', 'Riba', moneyCell(interest)),
        ],
      };
    },
  },
  ...revenueReports,
  {
    id: 'fin.insurance_income',
    title: ['Insurance Income', 'Mapato ya Bima'],
    description: ['Insurance collected with repayments.', 'Bima iliyokusanywa pamoja na marejesho.'],
    // Both figures rest on the insured list, so the count covers payments with insurance above
    // zero. The default of 0 lets payments without the field fall out of the filter.
    build(scope) {
      const insured = standing(scope.payments).filter(({ insuranceApplied = 0 }) => insuranceApplied > 0);
      return {
        summary: [
          figure('Total insurance income', 'Jumla', moneyCell(paidIn(insured, 'insuranceApplied'))),
          figure('Payments', 'Malipo', insured.length),
        ],
        ...incomeTable(scope, 'insuranceApplied'),
      };
    },
  },
  {
    id: 'fin.balance_sheet',
    title: ['Loan Portfolio for the Balance Sheet', 'Mikopo kwa Ajili ya Mizania'],
    description: ['Loans as assets, and what was written off.', 'Mikopo kama mali, na iliyofutwa.'],
    build: balanceSheet,
  },
  {
    id: 'fin.reconciliation',
    title: ['Collections Reconciliation', 'Ulinganisho wa Makusanyo'],
    description: ['Repayments not yet matched to a statement.', 'Marejesho ambayo hayajalinganishwa na benki.'],
    build: reconciliation,
  },
];
