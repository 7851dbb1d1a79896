/*
 * Draws ledger statements as tables. A statement's first header names the label column and each
 * further header becomes an amount column, matched by position to the `amounts` of a row. A trial
 * balance is first turned into such a statement, drawn by the same table and followed by a verdict
 * on whether it balances. Without rows, only a hint to create entries appears.
 */
import { trialBalanceStatement, type Statement, type StatementRow } from '#contract/ledger/statement-rows.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { classNames } from '#ui/class-names.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { fmtNum } from './figure-formats.ts';
import './statement-tables.css';

/** A difference of up to one shilling is rounding. */
const BALANCE_TOLERANCE = 1;

export function StatementTable({ statement, id }: { statement: Statement; id?: string }) {
  const [labelHeader = '', ...amountHeaders] = statement.headers;
  // Plain rows get the `statement-line` class only where headings or subtotals exist to set them
  // apart from.
  const hasSections = statement.rows.some((row) => row.kind === 'subtotal' || row.kind === 'heading');
  const columns: Column<StatementRow>[] = [
    {
      header: labelHeader,
      cell: (row) => <div class={classNames(hasSections && !row.kind && 'statement-line')}>{row.label}</div>,
    },
    ...amountHeaders.map((header, place): Column<StatementRow> => ({
      header,
      align: 'end',
      nowrap: true,
      // The label header is already split off, so the second header reads `amounts[0]`. A missing
      // amount leaves the cell blank, while a zero is still formatted as a number.
      cell: ({ amounts }) => (amounts[place] == null ? '' : formatNumber(amounts[place])),
      tone: ({ amounts }) => (amounts[place] ?? 0) < 0 && 'danger',
    })),
  ];
  return <Table id={id} columns={columns} rows={statement.rows} rowKind={(row) => row.kind} />;
}

export function TrialBalanceTable({ trialBalance, id }: { trialBalance: TrialBalance; id?: string }) {
  if (trialBalance.rows.length === 0) {
    return (
      <EmptyState compact>
        {lang(
          'No trial balance data yet. Create journal entries to populate.',
          'Bado hakuna data ya urari. Ingiza maingizo ya jarida ili ionekane.',
        )}
      </EmptyState>
    );
  }
  const statement = trialBalanceStatement(trialBalance, lang);
  // A difference of 0.6 or exactly 1 counts as balanced; 1.5 gives the danger tone and shows the
  // figure.
  const isBalanced = statement.difference <= BALANCE_TOLERANCE;
  return (
    <>
      <StatementTable id={id} statement={statement} />
      <p class="statement-verdict" data-tone={isBalanced ? 'success' : 'danger'}>
        <strong>{isBalanced ? lang('Balanced', 'Imelingana') : lang('Imbalance', 'Hailingani')}</strong>
        <span>
          {isBalanced
            ? lang('Debits = Credits', 'Debiti = Krediti')
            : lang('Difference: ', 'Tofauti: ') + fmtNum(statement.difference)}
        </span>
      </p>
    </>
  );
}
