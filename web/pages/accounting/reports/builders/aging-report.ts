/*
 * Builds the aged report of what customers owe or suppliers are owed. Open items of the documents,
 * restated into one currency, are joined by one line for whatever the ledger holds beyond them, so
 * the total meets the ledger's balance. That list is then grouped by party and spread over columns
 * by how late each amount is. The remainder is worked out last, because it needs the sum of the
 * document items.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { openItems } from '#contract/accounting/open-items.ts';
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { isTradeReceivableLine, filterByRange } from '#contract/ledger/account-bands.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { moneyCell, type Report, type StyledCell } from '#documents/reports/report.ts';
import { restate } from '#features/financial-data/restate.ts';
import { WORDS } from '#ui/common-words.ts';
import { partyHeader, partyKey, partyName, type Side } from './party-reports.ts';
import { largestFirst, sumCell, summaryTable, type Measure } from './summary-table.ts';

const notDue = () => lang('No due date', 'Haina Tarehe ya Mwisho');

/**
 * Kept in rising order, since `agingBucket` takes the first limit that is not exceeded. At 45 days
 * late, 0 and 30 fail and 60 holds, so the label is that of 31-60 days. An amount due later has a
 * negative count and lands in the first bucket.
 */
const buckets = () => [
  { mostDaysLate: 0, label: lang('Current', 'Ndani ya Muda') },
  { mostDaysLate: 30, label: lang('1-30 days', 'Siku 1-30') },
  { mostDaysLate: 60, label: lang('31-60 days', 'Siku 31-60') },
  { mostDaysLate: 90, label: lang('61-90 days', 'Siku 61-90') },
  { mostDaysLate: Infinity, label: lang('90+ days', 'Siku 90+') },
];

export function agingBucket(dueDate: string | undefined, day: string): string {
  const daysLate = daysBetween(calendarDay(dueDate), day);
  // Even the Infinity bucket refuses NaN, as no comparison with NaN holds. Only then does the
  // search find nothing and the label for a missing due date apply.
  return buckets().find(({ mostDaysLate }) => daysLate <= mostDaysLate)?.label ?? notDue();
}

/** By its due date. One that is paid in part is late all the same, though its status no longer says so. */
export const isLate = ({ dueDate }: { dueDate?: string | undefined }) =>
  Boolean(dueDate) && calendarDay(dueDate) < today();

/** Seven amounts stand side by side, so only the total names its currency. */
function bucketCell(amount: number): StyledCell {
  const cell = moneyCell(amount);
  // Only the text changes; `value` stays as `moneyCell` set it. Zero shows as a dash.
  return { ...cell, text: cell.value ? formatQuantity(cell.value) : '—' };
}

interface Owing {
  party: string;
  /**
   * Missing on the ledger's remainder, which is then grouped by its `party` text instead.
   */
  key?: string;
  dueDate?: string | undefined;
  amount: number;
}

/** What the ledger holds beyond the documents: sales on credit at the tills, and journals. */
export function withoutDocument(side: Side, { rows }: TrialBalance, onDocuments: number): Owing[] {
  const accounts = side === 'sales' ? rows.filter(isTradeReceivableLine) : filterByRange(rows, 2000, 2009);
  // Balances are debit positive, so what is owed to suppliers stands below zero: -500,000 in the
  // ledger becomes 500,000 owed.
  const balance = sumBy(accounts, (row) => row.signedBalance) * (side === 'sales' ? 1 : -1);
  // With 1,000,000 in the ledger and 850,000 on documents, 150,000 is left; the result may also be
  // negative. When no account row is found the amount is 0, or else the remainder would cancel out
  // the documents.
  const amount = accounts.length > 0 ? roundMoney(balance - onDocuments) : 0;
  // Less than a shilling is the rounding of foreign amounts.
  if (Math.abs(amount) < 1) return [];
  const party =
    side === 'sales'
      ? lang('Without an invoice (tills, journals)', 'Bila ankara (mauzo ya kaunta, jarida)')
      : lang('Without a bill (journals)', 'Bila bili (jarida)');
  return [{ party, amount }];
}

/** Adds up to the customers' or the suppliers' account: what a party has in credit counts against what it owes. */
export function agingReport(documents: AccountingDocument[], side: Side, ledger: TrialBalance): Report {
  const onDocuments = openItems(documents, side, restate).map(({ document, amount }) => ({
    party: partyName(document),
    key: partyKey(document),
    dueDate: document.dueDate,
    amount,
  }));
  const amountOf = (owing: Owing) => owing.amount;
  const open: Owing[] = [...onDocuments, ...withoutDocument(side, ledger, sumBy(onDocuments, amountOf))];
  // Credits, being negative, are left out, so this figure is not reduced by them as the total is.
  // The ledger's remainder has no due date and cannot be late.
  const late = onDocuments.filter((owing) => owing.amount > 0 && isLate(owing));
  const columns = [notDue(), ...buckets().map(({ label }) => label)].map((label): Measure<Owing> => [
    label,
    (own) => {
      // Columns and amounts are matched by label text, so two buckets must never share a label.
      const inBucket = own.filter(({ dueDate }) => agingBucket(dueDate, today()) === label);
      return bucketCell(sumBy(inBucket, amountOf));
    },
  ]);
  const [totalLabel, lateLabel] =
    side === 'sales'
      ? [lang('Receivable', 'Madeni ya Wateja'), lang('Overdue Receivable', 'Madeni ya Wateja Yaliyochelewa')]
      : [lang('Payable', 'Madeni ya Wasambazaji'), lang('Overdue Payable', 'Madeni ya Wasambazaji Yaliyochelewa')];
  const holds =
    side === 'sales'
      ? lang('less credits not yet used', 'baada ya kutoa salio lao')
      : lang('bills and expenses', 'bili na matumizi');
  return {
    kpis: [
      { label: totalLabel, value: moneyCell(sumBy(open, amountOf)), caption: holds },
      { label: lateLabel, value: moneyCell(sumBy(late, amountOf)), tone: 'danger' },
    ],
    ...summaryTable(
      partyHeader(side),
      largestFirst(
        open,
        ({ party }) => party,
        amountOf,
        ({ key, party }) => key ?? party,
      ),
      [...columns, [WORDS.total(), sumCell(amountOf)]],
    ),
  };
}
