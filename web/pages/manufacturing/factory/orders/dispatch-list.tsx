/*
 * Lists the recorded dispatches, newest first, and prints the rows that the list hands over.
 * Screen and paper are built from the same set of columns, so a column added to it appears in
 * both. The date is the exception: it is added separately, last on screen and first on paper.
 */
import { Printer } from 'lucide-preact';
import { detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { ActionList } from '../../corrections/correctable-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { detailColumn, figureColumn, momentOf, newestFirst, recordDateColumn } from '../../history/detail-columns.ts';
import { printTable } from '../../reports/print-table.tsx';

const dispatches = newestFirst('dispatch-confirm');

export function View() {
  useFresh(dispatches);
  const title = lang('Dispatch', 'Usafirishaji');
  // Built inside the view, so that the headers follow the current language.
  const columns = [
    detailColumn('Product', 'Bidhaa', { strong: true }),
    figureColumn('Quantity', 'Kiasi'),
    detailColumn('Customer', 'Mteja', { detail: ({ details }) => detailText(details, 'Destination') }),
    detailColumn('Vehicle reg', 'Namba ya gari', { detail: ({ details }) => detailText(details, 'Driver') }),
  ];
  // Takes only the header and the value of each column. The second lines shown on screen,
  // destination and driver, are not part of the value and so are not printed. The date is put
  // first in the headers and in each row alike, which keeps the two aligned.
  const print = (rows: readonly ManufacturingAction[]) =>
    printTable(title, {
      headers: [WORDS.date(), ...columns.map(({ header }) => header)],
      rows: rows.map((row) => [formatCalendarDate(momentOf(row)), ...columns.map(({ value }) => value?.(row))]),
    });

  return (
    <Screen title={title} mainAction={flowAction('dispatch-confirm', lang('New dispatch', 'Usafirishaji mpya'))}>
      <ActionList
        source={dispatches}
        columns={[...columns, recordDateColumn()]}
        empty={lang('No dispatches recorded yet.', 'Bado hakuna usafirishaji uliorekodiwa.')}
        moreActions={(rows) => [{ label: WORDS.print(), icon: Printer, run: () => print(rows) }]}
      />
    </Screen>
  );
}
