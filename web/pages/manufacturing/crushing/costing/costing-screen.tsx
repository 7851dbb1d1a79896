/*
 * Shows what each quarry process costs, with the cost records listed below. The site's own records
 * come from `work` and `produced`, while `readBooks` fetches expenses, purchase orders, payroll
 * and tank prices for those who may see prices. `processCosts` merges both into rows, from which
 * the totals and the table are drawn. A source that fails to load does not stop the screen: it
 * stays undefined in the books and is named in a notice.
 */
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { detailText, entriesOf, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { isFleetCost, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { sumBy } from '#contract/money.ts';
import { orderFrom } from '#contract/procurement/served-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { useFresh, useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { processName } from '#features/crushing/process-name.ts';
import { employees } from '#features/hr/people.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { costName } from '../../forms/usual-costs.ts';
import { belowTitle } from '../../frame/trade-place.tsx';
import { usualTypeLabel } from '../../history/action-words.ts';
import { recordDateColumn } from '../../history/detail-columns.ts';
import { tankNamed } from '../fleet/fleet-postings.ts';
import { defaultTank, fleetTanks } from '../fleet/fleet-register.ts';
import { totalOutput } from '../frame/figures.ts';
import { tabs } from '../frame/names.ts';
import { seesPrices, settings, settingsStore } from '../frame/quarry.ts';
import { costDestinations, costGroups, headOf } from '../frame/terms.ts';
import { moneyColumn, processColumn, termColumn, TITLE, TypeList } from '../records/type-list.tsx';
import { type Books, costOf, ofOwnBranches, pricePerLitre, type ProcessCost, processCosts } from './process-costs.ts';

const work = readFrom([TYPE.cost, TYPE.fuel, TYPE.card, TYPE.activity], (records) => records);
/**
 * Tonnes are taken from the runs of the own branches only, and they divide the direct cost in
 * `Totals`.
 */
const produced = readFrom([TYPE.run], (runs) => totalOutput(ofOwnBranches(runs)));
const own = joined([work, produced, settingsStore.resource], () => work.data ?? []);

/**
 * A failed read becomes undefined, not an empty list. `UnreadSources` relies on that difference:
 * an empty list was read and holds nothing, so it needs no warning.
 */
const rowsOf = <Row,>(read: Result<Row[]>) => (read.ok ? read.data : undefined);

const ofProcesses = { documentType: 'expense', ofProcess: 1 } as const;

/**
 * Always succeeds, even when some reads fail, so that the costs which could be read are still
 * shown. Without the right to see prices it sends no request and gives empty books.
 */
async function readBooks(): Promise<Result<Books>> {
  if (!seesPrices()) return succeed({});
  // The reads do not depend on each other, so they run side by side. The names on the left follow
  // the order of the calls; the tanks come last and have no name, since they are loaded only for
  // `tankPrice` to look up afterwards.
  const [expenses, orders, runs, staff] = await Promise.all([
    companyData
      .rows('GET /accounting/invoices', 'invoices?', { query: ofProcesses, headers: EVERY_BRANCH })
      .then((read) =>
        rowsOf(read)
          ?.map(documentFrom)
          .filter((document) => !isRefund(document)),
      ),
    companyData
      .rows('GET /procurement/purchase-orders', 'purchaseOrders?', { headers: EVERY_BRANCH })
      .then((read) => rowsOf(read)?.map(orderFrom)),
    companyData.rows('GET /hr-payroll/payroll-runs', 'payrollRuns?').then(rowsOf),
    employees.reload().then(rowsOf),
    fleetTanks.load(),
  ]);
  // An unknown or missing tank name falls back to the default tank. A tank that is found but has
  // no average cost gives 0, not the default tank's price.
  const tankPrice = (name = '') => (tankNamed(name) ?? defaultTank())?.avgCostPerLitre ?? 0;
  return succeed({ expenses, orders, runs, employees: staff, tankPrice });
}

/**
 * Empty books would name all three sources here, so `ProcessTable` shows this only to those who
 * see prices.
 */
function UnreadSources({ books }: { books: Books }) {
  const unread = [
    !books.expenses && lang('Accounting expenses', 'Matumizi ya Uhasibu'),
    !books.orders && lang('purchase orders', 'oda za manunuzi'),
    !(books.runs && books.employees) && lang('payroll', 'mishahara'),
  ].filter(Boolean);
  if (unread.length === 0) return null;
  const lead = lang('Not counted, since they could not be read: ', 'Havijahesabiwa, kwa kuwa havikusomeka: ');
  return <Notice tone="warning">{lead + unread.join(', ')}.</Notice>;
}

function Totals({ rows, books }: { rows: ProcessCost[]; books: Books }) {
  // Rows of other groups add 0. The direct total is divided by the tonnes produced: 900,000 over
  // 300 tonnes shows 3,000 per tonne. With no output the card shows a dash instead of dividing by
  // zero.
  const totalOf = (wanted: string) => sumBy(rows, (row) => (row.group === wanted ? costOf(row) : 0));
  return (
    <KpiStrip>
      {costGroups.values.map((group) => (
        <KpiCard key={group} label={costGroups.label(group)} value={formatMoney(totalOf(group))} />
      ))}
      <KpiCard
        label={lang('Direct cost per tonne', 'Gharama kwa tani')}
        value={produced.data ? formatMoney(totalOf('direct') / produced.data) : '—'}
      />
      <KpiCard
        label={lang('Fuel per litre', 'Mafuta kwa lita')}
        value={formatMoney(pricePerLitre(work.data ?? [], books))}
      />
    </KpiStrip>
  );
}

function ProcessTable({ books }: { books: Books }) {
  const rows = processCosts(work.data ?? [], books, settings());
  // Gives false in place of a column to those who may not see prices, so hours and litres remain
  // for them while every money column goes.
  const shillings = (header: string, amountOf: (row: ProcessCost) => number, strong = false) =>
    seesPrices() && numberColumn(header, amountOf, { total: true, strong, format: (amount) => formatNumber(amount) });
  return (
    <>
      {seesPrices() && <Totals rows={rows} books={books} />}
      {seesPrices() && <UnreadSources books={books} />}
      <RecordList<ProcessCost>
        heading={lang('Cost by process', 'Gharama kwa mchakato')}
        source={rows}
        rowKey={({ id }) => id}
        search={false}
        paged={false}
        empty={lang('Nothing is booked to a process yet.', 'Bado hakuna kilichowekwa kwenye mchakato.')}
        emptyAction={false}
        columns={[
          textColumn(headOf('Process'), ({ name }) => processName(name) || lang('Untagged', 'Bila lebo'), {
            strong: true,
            detail: ({ group }) => costGroups.label(group),
          }),
          numberColumn(headOf('Hours'), ({ hours }) => hours, { total: true }),
          numberColumn(lang('Fuel (L)', 'Mafuta (L)'), ({ fuelL }) => fuelL, { total: true }),
          shillings(lang('Fuel cost', 'Gharama ya mafuta'), ({ fuelCost }) => fuelCost),
          shillings(lang('Expenses', 'Matumizi'), ({ expenses }) => expenses),
          shillings(lang('Purchase orders', 'Oda za manunuzi'), ({ po }) => po),
          shillings(lang('Labour', 'Mishahara'), ({ labour }) => labour),
          shillings(lang('Total (TZS)', 'Jumla (TZS)'), costOf, true),
        ]}
      />
    </>
  );
}

/**
 * Names the linked activity by its type and the last eight characters of its id, so an id ending
 * in `1234567890` shows `34567890`. An unknown type shows a dash beside the id, and a record
 * without a link leaves the cell empty.
 */
function linkedActivity({ details }: ManufacturingAction): string {
  const id = detailText(details, 'Linked activity id');
  return id && dotted(usualTypeLabel(detailText(details, 'Linked activity type')) || '—', id.slice(-8));
}

/**
 * Tells how the cost reached the books. Fleet costs are answered first, so their hand-off entries
 * are never looked at.
 */
function posting({ details }: ManufacturingAction): string {
  if (isFleetCost(details)) return lang('Tarvolt mirror', 'Nakala kwenye Tarvolt');
  // Without an entry for accounting the empty object stands in: it has no `ok`, so the status
  // becomes the text of a reason that is not there.
  const handOff = entriesOf(details._handoff).find(({ label }) => label === 'expense_accounting') ?? {};
  return handOff.ok ? lang('Posted', 'Imewekwa') : detailText(handOff, 'reason');
}

export function View() {
  useFresh(own, 30_000);
  // The right to see prices is the key here, because `readBooks` gives empty books without it and
  // those must not be kept once the right changes.
  const books = useResource(readBooks, [seesPrices()]);
  // The process table waits for both the own records and the books, since it combines them. The
  // list of cost records stands outside that wait and does not depend on the books.
  return (
    <Screen
      title={tabs.label('costing')}
      description={belowTitle()}
      mainAction={flowAction(TYPE.cost, usualTypeLabel(TYPE.cost))}
    >
      <Loaded resource={own}>
        {() => <Loaded resource={books}>{(read) => <ProcessTable books={read} />}</Loaded>}
      </Loaded>
      <TypeList
        type={TYPE.cost}
        heading={lang('Cost records', 'Rekodi za gharama')}
        columns={[
          recordDateColumn(),
          termColumn('Cost type', costName, TITLE),
          processColumn(),
          seesPrices() && moneyColumn('Amount (TZS)'),
          badgeColumn(lang('Posted to', 'Imewekwa kwenye'), ({ details }) =>
            costDestinations.look(isFleetCost(details) ? 'tarvolt' : 'accounting'),
          ),
          textColumn(lang('Linked activity', 'Shughuli inayohusika'), linkedActivity),
          textColumn(WORDS.status(), posting),
        ]}
      />
    </Screen>
  );
}
