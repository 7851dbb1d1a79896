import { lang } from '#core/language.ts';
import type { Column } from '#ui/table/columns.tsx';
import { gainTone } from '#ui/theme/tone.ts';

/** The arrow follows the size and the colour says good or bad. A cost that grew makes a negative change: ↑ in red. */
export function yearOnYearColumn<Row extends { yoyChange: number | null }>(isCost = (_row: Row) => false): Column<Row> {
  return {
    header: lang('Year on year', 'Mwaka hadi mwaka'),
    align: 'end',
    nowrap: true,
    cell: (row) => {
      const { yoyChange } = row;
      return yoyChange ? `${yoyChange > 0 === isCost(row) ? '↓' : '↑'} ${Math.abs(yoyChange)}%` : '—';
    },
    tone: ({ yoyChange }) => (yoyChange ? gainTone(yoyChange) : undefined),
  };
}
