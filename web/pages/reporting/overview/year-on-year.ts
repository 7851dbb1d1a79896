import { lang } from '#core/language.ts';
import type { Column } from '#ui/table/columns.tsx';
import { gainTone } from '#ui/theme/tone.ts';

export function yearOnYearColumn<Row extends { yoyChange: number | null }>(): Column<Row> {
  return {
    header: lang('Year on year', 'Mwaka hadi mwaka'),
    align: 'end',
    nowrap: true,
    cell: ({ yoyChange }) => (yoyChange ? `${yoyChange > 0 ? '↑' : '↓'} ${Math.abs(yoyChange)}%` : '—'),
    tone: ({ yoyChange }) => (yoyChange ? gainTone(yoyChange) : undefined),
  };
}
