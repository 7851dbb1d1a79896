/*
 * Sums up, party by party, what was billed, paid, credited and is still open, with deposits in a
 * column of their own. Each source gives partial entries that fill just the fields they know, and
 * the table adds these up per party. The ledger's remainder comes from the same helper as in the
 * ageing, so both reports reach the same balance.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { heldMoney } from '#contract/accounting/held-money.ts';
import { openItems } from '#contract/accounting/open-items.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { cellText, moneyCell, type Report, type ReportCell } from '#documents/reports/report.ts';
import { restate } from '#features/financial-data/restate.ts';
import { WORDS } from '#ui/common-words.ts';
import { withoutDocument } from './aging-report.ts';
import { inForce } from './document-sums.ts';
import { partyHeader, partyKey, partyName, type Side } from './party-reports.ts';
import { largestFirst, sumCell, summaryTable, type Measure } from './summary-table.ts';

/**
 * One contribution to a party's row. Fields left out count as zero in their columns.
 */
interface Share {
  party: string;
  key?: string;
  amount?: number;
  paid?: number;
  credited?: number;
  balance?: number;
  held?: number;
}

/**
 * What each customer owes, or each supplier is owed, from the same open items as the ageing. The columns add up: what
 * was billed, less what was paid and credited, is the balance. Deposits wait beside it, on an account of their own.
 */
export function balancesReport(documents: AccountingDocument[], side: Side, ledger: TrialBalance): Report {
  const of = (document: AccountingDocument) => ({ party: partyName(document), key: partyKey(document) });
  const billed = inForce(documents, side === 'sales' ? ['invoice'] : ['bill', 'expense']).map((document): Share => ({
    ...of(document),
    amount: restate(document, document.totalAmount),
    paid: restate(document, document.paidAmount),
  }));
  const money = heldMoney(documents);
  // What was drawn from a credit is taken off `paid`, so that it does not count twice. Take an
  // invoice of 100,000 with 40,000 paid, 10,000 of it from a credit note of 30,000: 100,000 -
  // (40,000 - 10,000) - 30,000 leaves 40,000, the same as 60,000 open less 20,000 of unused
  // credit.
  const credits = money
    .filter(({ holder }) => holder.documentType === (side === 'sales' ? 'credit_note' : 'vendor_credit'))
    .map(({ holder, drawn }): Share => ({
      ...of(holder),
      credited: restate(holder, holder.totalAmount),
      paid: -restate(holder, drawn),
    }));
  // Sales only. These entries carry no `balance`, so a deposit changes neither what a customer
  // owes nor the party's rank.
  const deposits = money
    .filter(({ holder }) => side === 'sales' && holder.documentType === 'customer_advance')
    .map(({ holder, left }): Share => ({ ...of(holder), held: restate(holder, left) }));
  const open = openItems(documents, side, restate).map(({ document, amount }): Share => ({
    ...of(document),
    balance: amount,
  }));
  // Taken from the open items alone: adding the billed amounts or deposits would distort the
  // remainder measured against the ledger.
  const onDocuments = sumBy(open, ({ balance }) => balance);
  // Has a balance but no billed, paid or credited amount, as no document stands behind it.
  const rest = withoutDocument(side, ledger, onDocuments).map(({ party, amount }): Share => ({
    party,
    balance: amount,
  }));
  const shares = [...billed, ...credits, ...open, ...deposits, ...rest];
  const column = (header: string, field: 'amount' | 'paid' | 'credited' | 'balance' | 'held'): Measure<Share> => [
    header,
    sumCell((share) => share[field] ?? 0),
  ];
  // Ranked by balance, so a party that has settled everything counts as 0. The deposits column
  // appears only if at least one deposit still holds money.
  const table = summaryTable(
    partyHeader(side),
    largestFirst(
      shares,
      ({ party }) => party,
      ({ balance = 0 }) => balance,
      ({ key, party }) => key ?? party,
    ),
    [
      column(WORDS.amount(), 'amount'),
      column(lang('Paid', 'Imelipwa'), 'paid'),
      column(lang('Credited', 'Imepunguzwa'), 'credited'),
      column(lang('Outstanding', 'Deni'), 'balance'),
      ...(deposits.some(({ held }) => held) ? [column(lang('Deposits held', 'Amana zilizoshikiliwa'), 'held')] : []),
    ],
  );
  /** A customer's name leads to their invoices, where they can be reminded. */
  function linked([first, ...amounts]: ReportCell[]): ReportCell[] {
    const name = cellText(first);
    // The ledger's remainder is no customer and has no invoices to search for, so its name stays
    // plain, as do all names on the purchases side.
    const hasInvoices = side === 'sales' && !rest.some(({ party }) => party === name);
    return [hasInvoices ? { text: name, open: () => showSection('invoices', { search: name }) } : first, ...amounts];
  }
  // `rows` must follow the spread of `table`, or the unlinked rows would replace the linked ones.
  return {
    kpis: [{ label: lang('Balance', 'Salio'), value: moneyCell(sumBy([...open, ...rest], ({ balance }) => balance)) }],
    ...table,
    rows: table.rows.map(linked),
  };
}
