/*
 * Lists the recorded bank reconciliations under the locking screen, with the gap between statement
 * and books for each. Whether a row is reconciled is worked out here from its two balances rather
 * than read from a stored status. The card appears only once rows have arrived and there is at
 * least one.
 */
import type { Reconciliation } from '#contract/accounting/reconciliation-requests.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { accountingData } from '../accounting-api.ts';

const recorded = accountingData.list('GET /accounting/reconciliations', 'reconciliations?');

/**
 * A balance that is absent counts as 0. The result is positive when the statement shows more than
 * the books: 500 against 480 gives 20.
 */
const difference = ({ statementBalance = 0, bookBalance = 0 }: Reconciliation) => statementBalance - bookBalance;

/** Within a cent. Rounded first, since 100.01 less 100 is not exactly 0.01. */
const isReconciled = (row: Reconciliation) => Math.abs(Number(difference(row).toFixed(6))) < 0.01;

function ReconciliationsCard({ rows }: { rows: Reconciliation[] }) {
  return (
    <Card id="acctReconGrid" title={lang('Bank reconciliations', 'Ulinganisho wa benki')} flush>
      <Table<Reconciliation>
        cards
        rows={rows}
        columns={[
          textColumn(WORDS.account(), (row) => row.accountName || row.accountCode),
          dateColumn(lang('Statement Date', 'Tarehe ya Taarifa'), (row) => row.statementDate),
          amountColumn(lang('Statement Balance', 'Salio la Taarifa'), (row) => row.statementBalance),
          amountColumn(lang('Book Balance', 'Salio la Vitabu'), (row) => row.bookBalance),
          amountColumn(lang('Difference', 'Tofauti'), difference, {
            // Colour and status badge ask the same function, so a row cannot show a green
            // difference beside a pending badge.
            tone: (row) => (isReconciled(row) ? 'success' : 'danger'),
          }),
          badgeColumn(WORDS.status(), (row) =>
            isReconciled(row)
              ? { label: lang('Reconciled', 'Imelingana'), tone: 'success' }
              : { label: lang('Pending', 'Inasubiri'), tone: 'warning' },
          ),
        ]}
      />
    </Card>
  );
}

/** Shown only to a company that has some: they tell which periods are ready to be locked. */
export function Reconciliations() {
  // The empty fragment replaces the usual loading display, so a company without reconciliations
  // sees no placeholder come and go. An empty list yields false, which renders nothing.
  return (
    <Loaded resource={recorded} loading={<></>}>
      {(rows) => rows.length > 0 && <ReconciliationsCard rows={rows} />}
    </Loaded>
  );
}
