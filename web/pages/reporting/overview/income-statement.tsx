/*
 * Shows the income statement of the chosen year twice: by quarter from the reporting service, and
 * by account from the ledger snapshot through statementOf. The two cards load apart from each
 * other. In the quarterly table the English row label does double duty, as the key for the Swahili
 * wording and as the sign that a row is a cost.
 */
import { INCOME_LINES, type IncomeRow } from '#contract/reporting/executive-dashboard.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { fiscalQuarters } from '#core/time/fiscal-year.ts';
import { statementOf } from '#features/financial-data/statement-export.ts';
import { StatementTable } from '#features/financial-data/statement-tables.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { fiscalYear, yearFigures } from '../chosen-year.ts';
import { YearScreen } from '../year-screen.tsx';
import { yearOnYearColumn } from './year-on-year.ts';

/** A debit is shown in brackets, as accountants write it. */
const bracketed = (amount: number) => (amount < 0 ? `(${formatNumber(-amount)})` : formatNumber(amount));

/**
 * Takes the amount by way of a function so that quarters and total share one look: -1500 appears
 * in brackets with the danger tone. A missing amount counts as 0 for the tone and gets none.
 */
function amountsColumn(header: string, amountOf: (row: IncomeRow) => number | undefined) {
  return numberColumn(header, amountOf, { format: bracketed, tone: (row) => (amountOf(row) ?? 0) < 0 && 'danger' });
}

/**
 * Widened to any string key, because a row's label may not be among the known lines. The lookup
 * then gives undefined and the label is shown as it came.
 */
const inSwahili: Partial<Record<string, string>> = INCOME_LINES;

/**
 * Tests the untranslated label, in either case: "Cost of sales" and "Operating expenses" both
 * match. Renaming a line can thus flip its year-on-year arrow.
 */
const isCost = ({ label }: IncomeRow) => /cost|expense/i.test(label);

function QuarterTable({ rows }: { rows: IncomeRow[] }) {
  // The first row decides how many quarters get a column: with two amounts in it, only the first
  // two quarters are shown. With no rows the end of the slice is undefined and all quarters stay
  // as headers.
  const quarters = fiscalQuarters(fiscalYear()).slice(0, rows[0]?.columns.length);
  // Zeros do not count as figures. A statement made of nothing but zeros is passed on as no rows,
  // which brings up the empty text.
  const hasFigures = rows.some((row) => row.columns.some(Boolean));
  return (
    <Table
      rows={hasFigures ? rows : []}
      columns={[
        textColumn('TSh', ({ label }: IncomeRow) => lang(label, inSwahili[label] ?? label), { nowrap: true }),
        ...quarters.map(({ label }, place) => amountsColumn(label, (row) => row.columns[place])),
        amountsColumn(WORDS.total(), (row) => row.total),
        yearOnYearColumn(isCost),
      ]}
      rowKind={({ isTotal }) => isTotal && 'total'}
      empty={lang('No financial data yet.', 'Bado hakuna data ya fedha.')}
    />
  );
}

export function View() {
  const { books, executive } = yearFigures.value;
  return (
    <YearScreen title={lang('Income Statement', 'Taarifa ya Mapato')}>
      <Card flush title={lang('By Quarter', 'Kwa Robo Mwaka')}>
        <Loaded resource={executive}>{({ incomeStatement }) => <QuarterTable rows={incomeStatement} />}</Loaded>
      </Card>
      <Card flush title={lang('By Account', 'Kwa Akaunti')}>
        <Loaded resource={partOf(books, (snapshot) => statementOf('pnl', snapshot))}>
          {(statement) => statement && <StatementTable statement={statement} />}
        </Loaded>
      </Card>
    </YearScreen>
  );
}
