/*
 * Describes the dashboards of the records that the farm keeps itself: farms, plots, subplots,
 * activities, plants and vibarua. The parts are mostly functions of a record, run when a
 * dashboard's content is asked for, so they read the farm index and the farm blob as they stand at
 * that moment. Farms, plots and subplots share their tiles and money sections, because those need
 * nothing but an id. Cells made with wayTo lead from one dashboard to another by the entity type
 * given here.
 */
import { idsOf, namesOf, placeOf, placePath } from '#contract/farming/manage/farm-index.ts';
import {
  type Activity,
  DAY_RATE,
  type Farm,
  live,
  type Plot,
  type SubPlot,
} from '#contract/farming/manage/farm-records.ts';
import { activityCost, landsGrowing, ledgerOf } from '#contract/farming/manage/roll-ups.ts';
import { inOrder } from '#contract/in-order.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { costKindLabel } from '#features/financial-data/cost-kinds.ts';
import { subjectName } from '../labour/labour-data.ts';
import { openPayKibarua } from '../manage/open.ts';
import { practiceText } from '../manage/practice-text.ts';
import { activityStatuses } from '../manage/terms.ts';
import { openAuditDrawer } from '../oversight/audit-drawer.tsx';
import { farmBlob } from '../store/farm-store.ts';
import { farmIndex } from '../store/farm-view.ts';
import { farmDashboard, section, type Tile, type Words, wayTo } from './dashboard.ts';

/**
 * The constant type keeps the key as the literal 'name'. Widened to any string, it would no longer
 * fit the edit lists, which take only keys of the record.
 */
const NAME = { key: 'name', label: ['Name', 'Jina'] } as const;
const COST: Words = ['Cost', 'Gharama'];
const DATE: Words = ['Date', 'Tarehe'];
const ACRES: Words = ['Acres', 'Ekari'];

export const HISTORY: Words = ['History', 'Historia'];

/**
 * A missing date is passed on as an empty string, so callers need no check of their own.
 */
export const day = (date: string | undefined) => formatCalendarDate(date ?? '');
/** "3 bags" */
export const measured = (quantity: number | undefined, unit = '') => `${formatQuantity(quantity)} ${unit}`.trimEnd();

/**
 * The index is fetched on each call rather than once at load, so a place is looked up in the
 * current one.
 */
const placeOfActivity = (activity: Activity) => placeOf(farmIndex(), activity);
const placeName = (activity: Activity) => placePath(namesOf(placeOfActivity(activity)));
/**
 * The paid mark outranks the status: a paid activity reads as paid even if its status says
 * otherwise. An empty status counts as pending.
 */
const statusOf = ({ paid, status }: Activity) =>
  paid ? lang('Paid', 'Imelipwa') : activityStatuses.label(status || 'pending');

/**
 * Shared by the places and by a kibarua, which differ only in how they find their rows. The
 * practice name is the link that opens the activity.
 */
const activities = <Entity>(rowsOf: (entity: Entity) => readonly Activity[]) =>
  section<Entity, Activity>(['Activities', 'Shughuli'], rowsOf, [
    [['Activity', 'Shughuli'], ({ id, action }) => wayTo('activity', id, practiceText(action))],
    [['Place', 'Mahali'], placeName],
    [DATE, ({ activityDate }) => day(activityDate)],
    [COST, (activity) => formatMoney(activityCost(activity))],
    [['Status', 'Hali'], statusOf],
  ]);

/**
 * A row with a plotId belongs to a plot and is therefore a subplot; that alone decides which kind
 * of dashboard its name opens. The invested sum comes from the ledger of the row's own id.
 */
const lands = <Entity>(title: Words, rowsOf: (entity: Entity) => readonly (Plot | SubPlot)[]) =>
  section<Entity, Plot | SubPlot>(title, rowsOf, [
    [NAME.label, (land) => wayTo('plotId' in land ? 'subplot' : 'plot', land.id, land.name)],
    [ACRES, ({ sizeAcres }) => formatQuantity(sizeAcres)],
    [['Invested', 'Imewekezwa'], ({ id }) => formatMoney(ledgerOf(farmIndex(), id).invested)],
  ]);

/** All that the invested sum is made of beside the activities, and what was sold. */
const PLACE_MONEY = [
  section(['Work Log', 'Kumbukumbu za Kazi'], ({ id }: { id: string }) => farmIndex().workLogsIn(id), [
    [['Job', 'Kazi'], (entry) => entry.pieceRateJobName],
    [['Worker', 'Mfanyakazi'], subjectName],
    [DATE, (entry) => day(entry.workDate)],
    [COST, (entry) => formatMoney(entry.computedAmountTzs)],
  ]),
  section(['Expenses', 'Matumizi'], ({ id }: { id: string }) => farmIndex().expensesIn(id), [
    [['Description', 'Maelezo'], ({ description, category }) => description || (category && costKindLabel(category))],
    [DATE, ({ date }) => day(date)],
    [COST, ({ amount }) => formatMoney(amount)],
  ]),
  section(['Sales', 'Mauzo'], ({ id }: { id: string }) => farmIndex().salesIn(id), [
    [['Buyer', 'Mnunuzi'], ({ buyer }) => buyer],
    [['Quantity', 'Idadi'], ({ qtySold, unit }) => measured(qtySold, unit)],
    [DATE, ({ date }) => day(date)],
    [['Amount', 'Kiasi'], ({ totalAmount }) => formatMoney(totalAmount)],
  ]),
];

/** A farm without a size of its own is as large as its plots. */
function sizeText(id: string, acres: number | undefined): string {
  // Zero is treated like a missing size. With no size given and plots of 2 and 3 acres, the text
  // shows 5.
  const size = acres || sumBy(farmIndex().plotsOf(id), ({ sizeAcres }) => toAmount(sizeAcres));
  return lang('Acres: ', 'Ekari: ') + formatQuantity(size);
}

/**
 * Takes anything with an id, which lets the same three tiles serve a farm, a plot and a subplot.
 */
const placeLedger = ({ id }: { id: string }) => ledgerOf(farmIndex(), id);

const PLACE_TILES: Tile<{ id: string }>[] = [
  { label: ['Invested', 'Imewekezwa'], value: (place) => formatMoney(placeLedger(place).invested), color: 'danger' },
  { label: ['Sales', 'Mauzo'], value: (place) => formatMoney(placeLedger(place).revenue), color: 'success' },
  {
    label: ['Expected revenue', 'Mapato yanayotarajiwa'],
    value: (place) => formatMoney(placeLedger(place).expected),
  },
];

/**
 * Spread into the place dashboards. An empty name is no trouble here, since the content reader
 * then falls back on the entity type.
 */
const place = {
  title: ({ name }: Farm | Plot | SubPlot) => name,
  tiles: PLACE_TILES,
};
/**
 * The array is built once and shared by three dashboards. That works because a section holds no
 * rows, only the function that finds them for the record being shown.
 */
const placeSections = [activities(({ id }: { id: string }) => farmIndex().activitiesIn(id)), ...PLACE_MONEY];

/**
 * What a plot and a subplot have in common. A farm stays apart because its size lies in totalSize
 * and not in sizeAcres.
 */
const landParts = {
  ...place,
  subtitle: ({ id, sizeAcres }: Plot | SubPlot) => sizeText(id, sizeAcres),
  edit: [NAME, { key: 'sizeAcres', label: ACRES, coerce: 'number' } as const],
};

/** The latest first. */
function workOf(kibaruaId: string) {
  // The first date that is not empty decides. An activity with none of the three sorts by an empty
  // string instead of failing.
  const dayOf = ({ activityDate, date, loggedAt = '' }: Activity) => activityDate || date || loggedAt;
  // A worker id may carry the list's name in front, so 'vibarua:k1' and 'k1' both match the
  // kibarua k1. The two sides are swapped in the comparison to turn the order round, and toSorted
  // leaves the array it is called on as it was.
  return live(farmBlob().activities)
    .filter(({ workerId }) => workerId?.replace('vibarua:', '') === kibaruaId)
    .toSorted((one, other) => inOrder(dayOf(other), dayOf(one)));
}

/**
 * A missing paid mark counts as not paid, so each piece of work falls into exactly one of the two
 * tiles. Work of 5,000 marked paid and 3,000 without a mark gives 5,000 paid and 3,000 not paid.
 */
const costOf = (kibaruaId: string, isPaid: boolean) =>
  formatMoney(
    sumBy(
      workOf(kibaruaId).filter(({ paid }) => Boolean(paid) === isPaid),
      activityCost,
    ),
  );

/**
 * The first argument names the list that is searched and changed, while entityType is the kind
 * that links and openers use. The two differ, as with 'plots' and 'plot', and have to be kept
 * matched by hand.
 */
export const FARM_DASHBOARDS = [
  farmDashboard('farms', {
    ...place,
    entityType: 'farm',
    subtitle: ({ id, location, totalSize }) => dotted(location, sizeText(id, totalSize)),
    sections: [lands(['Plots', 'Vitalu'], ({ id }) => farmIndex().plotsOf(id)), ...placeSections],
    edit: [NAME, { key: 'totalSize', label: ACRES, coerce: 'number' }],
    paper: ['Farm Summary', 'Muhtasari wa Shamba'],
  }),
  farmDashboard('plots', {
    ...landParts,
    entityType: 'plot',
    sections: [lands(['Subplots', 'Vitalu vidogo'], ({ id }) => farmIndex().subPlotsOf(id)), ...placeSections],
    paper: ['Plot Summary', 'Muhtasari wa Kitalu'],
  }),
  farmDashboard('subPlots', {
    ...landParts,
    entityType: 'subplot',
    sections: placeSections,
    paper: ['Subplot Summary', 'Muhtasari wa Kitalu Kidogo'],
  }),
  farmDashboard('activities', {
    entityType: 'activity',
    title: ({ action }) => practiceText(action),
    subtitle: (activity) => dotted(placeName(activity), activity.workerName),
    tiles: [
      { label: COST, value: (activity) => formatMoney(activityCost(activity)), color: 'danger' },
      {
        label: ['Input', 'Pembejeo'],
        // Without an input the text is empty, which the content reader shows as a dash. The
        // quantity alone would say nothing.
        value: ({ input, qty, unitQty }) => (input ? `${practiceText(input)}, ${measured(qty, unitQty)}` : ''),
      },
      { label: ['Status', 'Hali'], value: statusOf },
      { label: DATE, value: ({ activityDate }) => day(activityDate) },
    ],
    sections: [],
    actions: [
      {
        label: ['Open farm', 'Fungua shamba'],
        // An activity has no farm link of its own in this list of parts, so the farm is found
        // through its place in the index.
        run: (_id, activity, open) => open('farm', idsOf(placeOfActivity(activity)).farmId),
      },
      { label: HISTORY, run: (id) => openAuditDrawer('activity', id) },
    ],
    edit: [
      { key: 'action', label: ['Activity', 'Shughuli'] },
      { key: 'totalCost', label: COST, coerce: 'number' },
    ],
    paper: ['Activity Record', 'Rekodi ya Shughuli'],
  }),
  farmDashboard('plants', {
    entityType: 'plant',
    title: ({ name }) => name,
    subtitle: ({ seasonDays }) => lang('Days in a season: ', 'Siku za msimu: ') + formatQuantity(seasonDays),
    tiles: [
      {
        label: ['Yield', 'Mavuno'],
        // The hint below belongs to the figure: both this tile and the revenue are for one acre,
        // not for the land where the plant grows.
        value: ({ yieldPerAcre, unit }) => measured(yieldPerAcre, unit),
        hint: ['an acre', 'kwa ekari'],
      },
      {
        label: ['Revenue', 'Mapato'],
        // Worked out from the two fields, not stored. A yield of 10 at a price of 50,000 gives
        // 500,000, and if either is missing the product is 0.
        value: ({ yieldPerAcre = 0, pricePerUnit = 0 }) => formatMoney(yieldPerAcre * pricePerUnit),
        color: 'success',
        hint: ['an acre', 'kwa ekari'],
      },
    ],
    sections: [
      section(['Formula', 'Fomula'], ({ practices, defaultActivities }) => practices ?? defaultActivities, [
        [['Step', 'Hatua'], ({ action }) => practiceText(action)],
        [['Day', 'Siku'], (step) => step.day?.toString()],
        [
          ['Input for an acre', 'Pembejeo kwa ekari'],
          ({ input, qtyPerAcre, unitQty }) => input && `${practiceText(input)}, ${measured(qtyPerAcre, unitQty)}`,
        ],
      ]),
      lands(['Grown on', 'Linalimwa kwenye'], ({ id }) => landsGrowing(farmBlob(), id)),
    ],
    edit: [
      NAME,
      { key: 'pricePerUnit', label: ['Price per unit', 'Bei kwa kipimo'], coerce: 'number' },
      { key: 'isTenantDefault', label: ['Company default', 'Chaguo-msingi la kampuni'], coerce: 'boolean' },
    ],
    paper: ['Plant Formula', 'Fomula ya Zao'],
  }),
  farmDashboard('vibarua', {
    entityType: 'kibarua',
    title: ({ name }) => name,
    // The first word is the same in both languages, so it is not passed through lang.
    subtitle: ({ phone }) => dotted('Kibarua', phone || lang('No phone', 'Hana simu')),
    tiles: [
      {
        label: ['Daily rate', 'Ujira wa siku'],
        // A rate that comes to zero is shown as the standard day rate, so an unset rate never
        // appears as work for nothing.
        value: ({ dailyRate }) => formatMoney(toAmount(dailyRate) || DAY_RATE),
      },
      { label: ['Paid', 'Amelipwa'], value: ({ id }) => costOf(id, true), color: 'success' },
      { label: ['Not paid', 'Hajalipwa'], value: ({ id }) => costOf(id, false), color: 'warning' },
    ],
    sections: [activities(({ id }) => workOf(id))],
    actions: [
      { label: ['Pay', 'Lipa'], run: openPayKibarua, pays: true },
      { label: HISTORY, run: (id) => openAuditDrawer('kibarua', id) },
    ],
    edit: [
      NAME,
      { key: 'phone', label: ['Phone', 'Simu'] },
      { key: 'dailyRate', label: ['Daily rate', 'Ujira wa siku'], coerce: 'number' },
    ],
    paper: ['Kibarua Statement', 'Taarifa ya Kibarua'],
  }),
];
