/*
 * Supplies the names and functions that dashboard expressions can use. `dashboardScope` puts the
 * record shown under `e` and the farm's data under `fm`, and adds one table of functions that all
 * dashboards share. Arguments come in as unknown values, so the functions first turn them into
 * texts, lists or amounts. The farm's index and blob are asked for at each call and not kept here.
 * Expressions name the functions inside strings, so renaming a key means changing those strings
 * too.
 */
import { idsOf, namesOf, placeOf, placePath } from '#contract/farming/manage/farm-index.ts';
import { type Activity, DAY_RATE, live } from '#contract/farming/manage/farm-records.ts';
import { activityCost, landsGrowing, ledgerOf, plotPlants } from '#contract/farming/manage/roll-ups.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { costKindLabel } from '#features/financial-data/cost-kinds.ts';
import { activeMode } from '#shell/current-page.ts';
import { subjectName } from '../labour/labour-data.ts';
import {
  advanceMethods,
  advancePurposes,
  advanceStatuses,
  entryStatuses,
  expenseCategories,
  postingStatuses,
} from '../labour/labour-terms.ts';
import { practiceText } from '../manage/practice-text.ts';
import { activityStatuses } from '../manage/terms.ts';
import { farmBlob } from '../store/farm-store.ts';
import { farmIndex } from '../store/farm-view.ts';
import type { Scope } from './expressions/compile.ts';
import { DashboardLink, listOf, memberOf, textOf } from './expressions/values.ts';

/**
 * Lets an expression pass any value where a text id is needed. Functions made with it take the id,
 * not the record.
 */
const byId = (read: (id: string) => unknown) => (id: unknown) => read(textOf(id));
const idOf = (record: unknown) => textOf(memberOf(record, 'id'));
const ids = (records: readonly { id: string }[]) => records.map(({ id }) => id);
/**
 * Goes by whether the field counts as true, so a row where it is missing, `0` or empty is taken as
 * lacking it. `where(list, 'deleted', false)` therefore keeps the rows that were never marked.
 */
const where = (list: unknown, field: unknown, wanted = true) =>
  listOf(list).filter((row) => Boolean(memberOf(row, textOf(field))) === wanted);

/**
 * Uses only the id of the given record and takes the activity itself from the index; one that is
 * not found there costs 0.
 */
function costOf(record: unknown): number {
  const activity = farmIndex().activities.get(idOf(record));
  return activity ? activityCost(activity) : 0;
}

/**
 * An activity that is not in the index is passed on as an empty one, so it counts as having no
 * place given.
 */
function placeOfActivity(record: unknown) {
  return placeOf(farmIndex(), farmIndex().activities.get(idOf(record)) ?? {});
}

/** The latest first. */
function workOf(kibaruaId: string) {
  // The days are compared as text, which gives the right order for dates written year first. An
  // activity without any day has an empty text and comes last.
  const dayOf = ({ activityDate, date, loggedAt = '' }: Activity) => activityDate || date || loggedAt;
  // A worker id matches with or without its prefix: both `vibarua:k1` and `k1` belong to `k1`.
  return live(farmBlob().activities)
    .filter(({ workerId }) => workerId?.replace('vibarua:', '') === kibaruaId)
    .toSorted((one, other) => dayOf(other).localeCompare(dayOf(one)));
}

const activitiesIn = byId((id) => farmIndex().activitiesIn(id));
const expensesIn = byId((id) => farmIndex().expensesIn(id));
const salesIn = byId((id) => farmIndex().salesIn(id));
/**
 * Serves farms, plots and subplots alike, since the ledger is found by the id alone.
 */
const totalCost = byId((id) => ledgerOf(farmIndex(), id).invested);

/**
 * The short names are what `term` takes first: `term('advance', value)` gets its label from
 * `advanceStatuses`.
 */
const TERMS = new Map(
  Object.entries({
    entry: entryStatuses,
    advance: advanceStatuses,
    posting: postingStatuses,
    purpose: advancePurposes,
    method: advanceMethods,
    category: expenseCategories,
  }),
);

const textIn = (record: unknown, field: string) => textOf(memberOf(record, field));
const total = (list: unknown, field: unknown) => sumBy(listOf(list), (row) => toAmount(memberOf(row, textOf(field))));

/** Each only reads. */
const FUNCTIONS: Record<string, (...values: unknown[]) => unknown> = {
  fmEnsure: farmBlob,
  fmtTsh: (amount, currency) => formatMoney(toAmount(amount), textOf(currency)),
  // A dashboard draws no text as markup, so there is nothing to escape.
  escapeHtml: textOf,
  fmLive: (list) => where(list, 'deleted', false),
  fmDead: (list) => where(list, 'deleted'),
  fmAllPlotActivities: activitiesIn,
  fmPlotActivities: byId((id) =>
    farmIndex()
      .activitiesIn(id)
      .filter(({ subPlotId }) => !subPlotId),
  ),
  fmSubPlotActivities: activitiesIn,
  fmActivityCost: costOf,
  fmPlotTotalCost: totalCost,
  fmSubPlotTotalCost: totalCost,
  fmSubPlotsOfPlot: byId((id) => farmIndex().subPlotsOf(id)),
  fmPlantById: byId((id) => farmIndex().plants.get(id) ?? null),
  // Without a kind or an id there is nothing to link to, so just the label's text remains. A link
  // without a label shows its id.
  fmDashLink: (kind, id, label) =>
    kind && id ? new DashboardLink(textOf(kind), textOf(id), textOf(label || id)) : textOf(label),
  fmPlotPlantIds: byId((id) => ids(plotPlants(farmIndex(), id))),
  fmPlotPrimaryPlant: byId((id) => plotPlants(farmIndex(), id)[0] ?? null),
  fmPlotPlants: byId((id) => plotPlants(farmIndex(), id)),
  // Takes the record and reads its id, unlike the plot functions around it, which take the id.
  fmPlotExpectedRevenueDeep: (plot) => ledgerOf(farmIndex(), idOf(plot)).expected,
  fmPlotExpenses: expensesIn,
  fmPlotRevenues: salesIn,
  fmFarmPlotIds: byId((id) => ids(farmIndex().plotsOf(id))),
  fmFarmSubPlotIds: byId((id) =>
    farmIndex()
      .plotsOf(id)
      .flatMap((plot) => ids(farmIndex().subPlotsOf(plot.id))),
  ),
  fmFarmExpenses: expensesIn,
  fmFarmRevenues: salesIn,
  fmFarmTotalCost: totalCost,

  say: (english, swahili) => lang(textOf(english), textOf(swahili)),
  day: (date) => formatCalendarDate(textOf(date)),
  figure: (value) => formatQuantity(toAmount(value)),
  statusName: (status) => activityStatuses.label(textOf(status) || 'pending'),
  practice: (text) => practiceText(textOf(text)),
  kindName: (kind) => kind && costKindLabel(textOf(kind)),
  // A daily rate of 0 falls back to `DAY_RATE` just as a missing one does.
  dayRate: (kibarua) => toAmount(memberOf(kibarua, 'dailyRate')) || DAY_RATE,
  having: (list, field) => where(list, field),
  lacking: (list, field) => where(list, field, false),
  costOfAll: (activities) => sumBy(listOf(activities), costOf),
  ledger: byId((id) => ledgerOf(farmIndex(), id)),
  plotsOf: byId((id) => farmIndex().plotsOf(id)),
  landsGrowing: byId((id) => landsGrowing(farmBlob(), id)),
  workOf: byId(workOf),
  workLogsIn: byId((id) => farmIndex().workLogsIn(id)),
  placeName: (activity) => placePath(namesOf(placeOfActivity(activity))),
  dotted: (...parts) => dotted(...parts.map(textOf)),
  term: (terms, value) => TERMS.get(textOf(terms))?.label(textOf(value)),
  total,
  // Disputed entries are left out: one of 10,000 and a disputed one of 5,000 give 10,000. An entry
  // without a status still counts.
  earned: (entries) =>
    total(
      listOf(entries).filter((entry) => textIn(entry, 'status') !== 'disputed'),
      'computedAmountTzs',
    ),
  // `wanted` is compared as it comes while the field is turned into text, so a number passed here
  // matches nothing.
  matching: (list, field, wanted) => listOf(list).filter((row) => textIn(row, textOf(field)) === wanted),
  subjectName: (record) =>
    subjectName({
      workerId: textIn(record, 'workerId'),
      groupId: textIn(record, 'groupId'),
      workerName: textIn(record, 'workerName'),
    }),
  placeIds: (activity) => idsOf(placeOfActivity(activity)),
};

/**
 * Looking a name up in a map finds only what was put in, whereas a plain object would also answer
 * to inherited names such as `constructor`.
 */
const functions = new Map(Object.entries(FUNCTIONS));

export function dashboardScope(e: object): Scope {
  // A shallow copy, so that the two added lists do not end up on the stored blob. The lists inside
  // it are still the store's own and must not be changed.
  const fm = { ...farmBlob(), workLogs: farmIndex().labour.logs, workers: farmIndex().labour.workers ?? [] };
  const state = { mode: activeMode.value?.id };
  return { names: { e, fm, state, ctx: { fm, state } }, functions };
}
