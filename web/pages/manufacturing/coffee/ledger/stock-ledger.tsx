/*
 * Shows the stock ledger for a chosen period and location, and prints or exports what is shown.
 * The view reads the ledger twice, for the period and for the season up to its end, and gridsOf
 * merges the replies into one grid for each commodity with lines. The screen and the paper draw
 * those grids through GridTable, while the workbook takes the same figures as plain rows. The
 * period and location choices live in signals outside the view, so they outlast it when the member
 * leaves the screen and comes back.
 */
import { signal } from '@preact/signals';
import { FileSpreadsheet, Printer } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { periodAround } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { chosenPeriod, initialPeriod, periodLabel, PERIODS } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Toolbar } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { locationFullName } from '../../locations/location-words.ts';
import { currentLocation, locations } from '../../locations/locations.ts';
import { printRegister } from '../../reports/print-table.tsx';
import { tabName } from '../frame/tab-names.ts';
import { commodities, HEADS } from '../frame/terms.ts';
import { saveCoffeeWorkbook } from './coffee-workbook.ts';
import { type Grid, gridsOf, readLedger, seasonUpTo } from './ledger-data.ts';
import './stock-ledger.css';

const period = signal(initialPeriod('month'));

/** Until the member chooses, the ledger follows the active location. Empty is all of them. */
const chosenSite = signal<string>();

/**
 * The order must match the pairs that gridsOf puts in figures, since cells are placed by position
 * alone. It is a function so that the words follow the language at the time of drawing.
 */
const groupHeads = () => [
  lang('OPENING STOCK', 'STOKI YA AWALI'),
  lang('TALLY IN', 'ILIYOINGIA'),
  lang('TALLY OUT', 'ILIYOTOKA'),
  lang('TOTAL DISPATCHES', 'JUMLA ZILIZOSAFIRISHWA'),
  lang('CLOSING STOCK', 'STOKI YA MWISHO'),
  lang('CUMULATIVE', 'JUMLA KUU'),
];

/**
 * Six heads with bags and kilograms each give twelve columns, in the order of figures. GridTable
 * also counts its totals by this list, so a column added to gridsOf needs its head here too.
 */
const SHEET_HEADS = ['Opening', 'In', 'Out', 'Dispatch', 'Closing', 'Cumulative'].flatMap((head) => [
  `${head} Bags`,
  `${head} Kg`,
]);

const figureCells = (figures: number[]) => figures.map((figure) => <td class="figure">{formatQuantity(figure)}</td>);

/** One table for the screen and for paper. */
function GridTable({ commodity, rows }: Grid) {
  // Each total adds up one position across the rows. With closing stocks of 10 bags, 600 kg and 5
  // bags, 300 kg, the closing pair reads 15 and 900.
  const totals = SHEET_HEADS.map((_head, column) => sumBy(rows, ({ figures }) => figures[column]));
  return (
    <table>
      <thead>
        <tr>
          <th rowSpan={2}>{commodity === 'clean' ? lang('GRADE', 'DARAJA') : lang('CROP', 'ZAO')}</th>
          {groupHeads().map((head) => (
            <th colSpan={2} class="figure">
              {head}
            </th>
          ))}
        </tr>
        <tr>
          {groupHeads()
            .flatMap(() => [HEADS.bags(), 'Kgs'])
            .map((head) => (
              <th class="figure">{head}</th>
            ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(({ name, figures }) => (
          <tr>
            <td>
              <span class="ledger-name">{name}</span>
            </td>
            {figureCells(figures)}
          </tr>
        ))}
        <tr class="total">
          <td>{lang('TOTAL', 'JUMLA')}</td>
          {figureCells(totals)}
        </tr>
      </tbody>
    </table>
  );
}

function printGrids(grids: Grid[], covers: string): void {
  // Each commodity gives two neighbours in the flat list, its heading and then its table, so the
  // paper keeps them in that order.
  const tables = grids.flatMap((grid) => [<h2>{commodities.label(grid.commodity)}</h2>, <GridTable {...grid} />]);
  printRegister(tabName('coffee-batches'), [<p>{covers}</p>, ...tables], true);
}

function exportGrids(grids: Grid[], covers: string) {
  // The name comes before the twelve figures, just as the Item head comes before SHEET_HEADS.
  // Figures go in as numbers, without the formatting used on the screen.
  const sections = grids.map(({ commodity, rows }) => ({
    title: commodities.label(commodity),
    headers: [lang('Item', 'Kipengele'), ...SHEET_HEADS],
    rows: rows.map(({ name, figures }) => [name, ...figures]),
  }));
  return saveCoffeeWorkbook('StockLedger', 'Stock Ledger', sections, covers);
}

function drawGrids(grids: Grid[]) {
  // gridsOf drops commodities without lines, so an empty list means that nothing at all was found
  // for the period and location.
  if (grids.length === 0)
    return <EmptyState>{lang('No data for this period.', 'Hakuna data kwa kipindi hiki.')}</EmptyState>;
  return grids.map((grid) => (
    <Card flush key={grid.commodity} title={commodities.label(grid.commodity)}>
      <div class="ledger-grid" tabIndex={0}>
        <GridTable {...grid} />
      </div>
    </Card>
  ));
}

export function View() {
  const options = [PERIODS.anyMonth(), PERIODS.anyDay(), PERIODS.anyWeek(), PERIODS.anyYear()];
  // If the stored choice matches none of the options, the month around today is used, so the range
  // below is never missing.
  const range = chosenPeriod(options, period.value) ?? periodAround('month', today());
  // Only an undefined choice falls back to the active location. Choosing all locations stores an
  // empty id, which matches no location, so site stays undefined and the ledger is read without a
  // location.
  const site = locations().find(({ id }) => id === (chosenSite.value ?? currentLocation()?.id));
  const grids = useResource(async () => {
    // The two reads don't depend on each other and run together. For a period ending 2025-03-31
    // the second one covers 2024-07-01 to 2025-03-31, and its closing figures fill the Cumulative
    // columns.
    const [own, season] = await Promise.all([readLedger(range, site?.id), readLedger(seasonUpTo(range), site?.id)]);
    // A failed period read is returned as it is. Grids are built only when there are figures from
    // both reads.
    return own.ok ? mapResult(season, (cumulative) => gridsOf(own.data, cumulative)) : own;
  }, [range.start, range.end, site?.id]);
  useFollow(grids, '/manufacturing');
  // Wraps an action of the screen so that it runs on the grids already loaded. Until there are
  // some, the click shows an error message instead of printing or saving an empty ledger.
  const withGrids = (run: (shown: Grid[]) => unknown) => () =>
    grids.data ? run(grids.data) : toast(lang('Open the Stock Ledger first', 'Fungua Leja ya Stoki kwanza'), 'error');

  return (
    <Screen
      title={tabName('coffee-batches')}
      description={periodLabel(range)}
      moreActions={[
        { label: 'Excel', icon: FileSpreadsheet, run: withGrids((shown) => exportGrids(shown, periodLabel(range))) },
        {
          label: WORDS.print(),
          icon: Printer,
          run: withGrids((shown) => printGrids(shown, dotted(periodLabel(range), site?.name))),
        },
      ]}
    >
      <Toolbar>
        <PeriodPicker options={options} value={period.value} onChange={(choice) => (period.value = choice)} />
        <FilterSelect<string>
          id="coffeeLedgerLocation"
          label={lang('Location', 'Eneo')}
          options={[
            { value: '', label: lang('All locations', 'Maeneo yote') },
            ...locations().map((place) => ({ value: place.id, label: locationFullName(place) })),
          ]}
          value={site?.id ?? ''}
          onChange={(id) => (chosenSite.value = id)}
        />
      </Toolbar>
      <Loaded resource={grids}>{drawGrids}</Loaded>
    </Screen>
  );
}
