/*
 * Describes the dashboards for places, activities, plants and vibarua as data, with their figures
 * and lists written as expressions in text. In an expression `e` is the record shown, and in a
 * column's template `it` is the row. `place`, `lands` and `activities` build the parts that
 * several dashboards share, and `FARM_SPECS` puts them together. The type checker does not look
 * inside these texts, so a misspelt field or function goes unnoticed by it.
 */
import type { FarmList } from '#contract/farming/manage/farm-records.ts';
import type { Joined } from '#core/requests/joined.ts';
import type { Result } from '#core/requests/request.ts';
import type { Tone } from '#ui/theme/tone.ts';

/**
 * Both halves are plain texts, so the type checker cannot notice a pair given in the wrong order.
 */
type Words = readonly [english: string, swahili: string];

export interface Tile {
  label: Words;
  /**
   * Gives the text as it is to be shown, so money, dates and quantities are formatted within the
   * expression itself.
   */
  valueExpr: string;
  color?: Tone;
  hint?: Words;
}

export interface ListSection {
  title: Words;
  /**
   * Has to yield the rows of the list; each of them becomes `it` in the templates below.
   */
  listExpr: string;
  /** Each column's heading with the template of its cells. */
  columns: [heading: Words, template: string][];
}

export interface EditField {
  /**
   * The name of a field of the record, such as `sizeAcres`, so it has to be spelt as the record
   * has it.
   */
  key: string;
  label: Words;
  /**
   * Given where the field holds something other than text, as `number` for acres or `boolean` for
   * the company default.
   */
  coerce?: 'string' | 'number' | 'boolean';
}

/**
 * Stands in for `list` where the server keeps the records. Since `patch` is optional, code that
 * saves has to allow for records that can only be read.
 */
export interface ServerRecords {
  read: (id: string) => Joined<object | undefined>;
  patch?: (id: string, fields: object) => Promise<Result>;
}

/** A dashboard told in expressions and templates: see `expressions/`, and `dashboard-scope.ts` for the functions. */
export interface DashboardSpec {
  /**
   * Links name a dashboard by this text, so the `subplot` in `fmDashLink('subplot', id, label)`
   * has to be spelt the same here.
   */
  entityType: string;
  /** Its records are kept in a list of the farm's own, or by the server. */
  list?: FarmList;
  server?: ServerRecords;
  titleExpr: string;
  subtitleExpr: string;
  kpis: Tile[];
  sections: ListSection[];
  /**
   * These expressions do something, such as `fmPayKibarua(e.id)`, while the tiles, titles and
   * lists only read.
   */
  actions?: { label: Words; actionExpr: string }[];
  edit: EditField[];
  /** The printed page has this heading over the figures and the lists. */
  printSpec?: { heading: Words };
}

/**
 * `lands` also uses this label as a column heading, so a new wording changes the lists as well as
 * the edit fields.
 */
const NAME: EditField = { key: 'name', label: ['Name', 'Jina'] };
const COST: Words = ['Cost', 'Gharama'];

/**
 * The caller's `listExpr` decides whose activities are listed, while the columns stay the same.
 * The cost comes from `fmActivityCost` and not from a field of the row. A paid activity shows
 * `Paid` whatever its status says. The templates stand in ordinary quotes on purpose: with
 * backticks, `${}` would be filled in here, where there is no `it`.
 */
function activities(listExpr: string): ListSection {
  return {
    title: ['Activities', 'Shughuli'],
    listExpr,
    columns: [
      [['Activity', 'Shughuli'], "${fmDashLink('activity', it.id, practice(it.action))}"],
      [['Place', 'Mahali'], '${placeName(it)}'],
      [['Date', 'Tarehe'], '${day(it.activityDate)}'],
      [COST, '${fmtTsh(fmActivityCost(it))}'],
      [['Status', 'Hali'], "${it.paid ? say('Paid', 'Imelipwa') : statusName(it.status)}"],
    ],
  };
}

/**
 * Serves plots and subplots with the same columns. A row that has a `plotId` lies within a plot
 * and links to the `subplot` dashboard; one without links to `plot`. The invested sum is looked up
 * in the ledger by the row's id.
 */
function lands(title: Words, listExpr: string): ListSection {
  return {
    title,
    listExpr,
    columns: [
      [NAME.label, "${fmDashLink(it.plotId ? 'subplot' : 'plot', it.id, it.name)}"],
      [['Acres', 'Ekari'], '${figure(it.sizeAcres)}'],
      [['Invested', 'Imewekezwa'], '${fmtTsh(ledger(it.id).invested)}'],
    ],
  };
}

/** All that the invested sum is made of beside the activities, and what was sold. */
const PLACE_MONEY: ListSection[] = [
  {
    title: ['Work Log', 'Kumbukumbu za Kazi'],
    listExpr: 'workLogsIn(e.id)',
    columns: [
      [['Job', 'Kazi'], '${it.pieceRateJobName}'],
      [['Worker', 'Mfanyakazi'], '${subjectName(it)}'],
      [['Date', 'Tarehe'], '${day(it.workDate)}'],
      [COST, '${fmtTsh(it.computedAmountTzs)}'],
    ],
  },
  {
    title: ['Expenses', 'Matumizi'],
    listExpr: 'fmPlotExpenses(e.id)',
    columns: [
      [['Description', 'Maelezo'], '${it.description || kindName(it.category)}'],
      [['Date', 'Tarehe'], '${day(it.date)}'],
      [COST, '${fmtTsh(it.amount)}'],
    ],
  },
  {
    title: ['Sales', 'Mauzo'],
    listExpr: 'fmPlotRevenues(e.id)',
    columns: [
      [['Buyer', 'Mnunuzi'], '${it.buyer}'],
      [['Quantity', 'Idadi'], '${figure(it.qtySold)} ${it.unit}'],
      [['Date', 'Tarehe'], '${day(it.date)}'],
      [['Amount', 'Kiasi'], '${fmtTsh(it.totalAmount)}'],
    ],
  },
];

/**
 * Builds the farm, plot and subplot dashboards, which share their tiles, activities and money
 * lists. `acres` is the name of the field that holds the size, not the size itself. It goes both
 * into the subtitle's expression and into the edit field's key, so that the size shown and the
 * size edited are the same field. The sections given by the caller come before the shared ones.
 */
function place(
  entityType: string,
  list: FarmList,
  heading: Words,
  acres: string,
  sections: ListSection[],
): DashboardSpec {
  // A farm without a size of its own is as large as its plots.
  const size = `e.${acres} || total(plotsOf(e.id), 'sizeAcres')`;
  // For a farm, `size` reads `e.totalSize || total(plotsOf(e.id), 'sizeAcres')`: a `totalSize` of
  // 12 shows 12, while 0 or none with plots of 2 and 3 acres shows 5. The brackets of `figure`
  // around it are needed, since a bare `||` would otherwise apply to the whole joined subtitle.
  return {
    entityType,
    list,
    titleExpr: 'e.name',
    subtitleExpr: `(e.location ? e.location + ' · ' : '') + say('Acres: ', 'Ekari: ') + figure(${size})`,
    kpis: [
      { label: ['Invested', 'Imewekezwa'], valueExpr: 'fmtTsh(ledger(e.id).invested)', color: 'danger' },
      { label: ['Sales', 'Mauzo'], valueExpr: 'fmtTsh(ledger(e.id).revenue)', color: 'success' },
      { label: ['Expected revenue', 'Mapato yanayotarajiwa'], valueExpr: 'fmtTsh(ledger(e.id).expected)' },
    ],
    sections: [...sections, activities('fmAllPlotActivities(e.id)'), ...PLACE_MONEY],
    edit: [NAME, { key: acres, label: ['Acres', 'Ekari'], coerce: 'number' }],
    printSpec: { heading },
  };
}

/**
 * For a plant, the revenue is the yield times the price, so 20 units an acre at 1,500 give 30,000.
 * Its steps come from `practices`, and from `defaultActivities` only if that is null or missing;
 * an empty list stays empty. The work of a kibarua is split by `paid` into two sums, so each
 * activity from `workOf` counts in exactly one of them. An activity finds the farm to open through
 * `placeIds`, and its input tile stays empty when no input is recorded.
 */
export const FARM_SPECS: DashboardSpec[] = [
  place('farm', 'farms', ['Farm Summary', 'Muhtasari wa Shamba'], 'totalSize', [
    lands(['Plots', 'Vitalu'], 'plotsOf(e.id)'),
  ]),
  place('plot', 'plots', ['Plot Summary', 'Muhtasari wa Kitalu'], 'sizeAcres', [
    lands(['Subplots', 'Vitalu vidogo'], 'fmSubPlotsOfPlot(e.id)'),
  ]),
  place('subplot', 'subPlots', ['Subplot Summary', 'Muhtasari wa Kitalu Kidogo'], 'sizeAcres', []),
  {
    entityType: 'activity',
    list: 'activities',
    titleExpr: 'practice(e.action)',
    subtitleExpr: "placeName(e) + (e.workerName ? ' · ' + e.workerName : '')",
    kpis: [
      { label: COST, valueExpr: 'fmtTsh(fmActivityCost(e))', color: 'danger' },
      {
        label: ['Input', 'Pembejeo'],
        valueExpr: "e.input ? practice(e.input) + ', ' + figure(e.qty) + ' ' + e.unitQty : ''",
      },
      { label: ['Status', 'Hali'], valueExpr: "e.paid ? say('Paid', 'Imelipwa') : statusName(e.status)" },
      { label: ['Date', 'Tarehe'], valueExpr: 'day(e.activityDate)' },
    ],
    sections: [],
    actions: [
      { label: ['Open farm', 'Fungua shamba'], actionExpr: "fmOpenDashboard('farm', placeIds(e).farmId)" },
      { label: ['History', 'Historia'], actionExpr: "fmOpenAuditDrawer('activity', e.id)" },
    ],
    edit: [
      { key: 'action', label: ['Activity', 'Shughuli'] },
      { key: 'totalCost', label: COST, coerce: 'number' },
    ],
    printSpec: { heading: ['Activity Record', 'Rekodi ya Shughuli'] },
  },
  {
    entityType: 'plant',
    list: 'plants',
    titleExpr: 'e.name',
    subtitleExpr: "say('Days in a season: ', 'Siku za msimu: ') + figure(e.seasonDays)",
    kpis: [
      {
        label: ['Yield', 'Mavuno'],
        valueExpr: "figure(e.yieldPerAcre) + ' ' + e.unit",
        hint: ['an acre', 'kwa ekari'],
      },
      {
        label: ['Revenue', 'Mapato'],
        valueExpr: 'fmtTsh(e.yieldPerAcre * e.pricePerUnit)',
        color: 'success',
        hint: ['an acre', 'kwa ekari'],
      },
    ],
    sections: [
      {
        title: ['Formula', 'Fomula'],
        listExpr: 'e.practices ?? e.defaultActivities',
        columns: [
          [['Step', 'Hatua'], '${practice(it.action)}'],
          [['Day', 'Siku'], '${it.day}'],
          [
            ['Input for an acre', 'Pembejeo kwa ekari'],
            "${it.input ? practice(it.input) + ', ' + figure(it.qtyPerAcre) + ' ' + it.unitQty : ''}",
          ],
        ],
      },
      lands(['Grown on', 'Linalimwa kwenye'], 'landsGrowing(e.id)'),
    ],
    edit: [
      NAME,
      { key: 'pricePerUnit', label: ['Price per unit', 'Bei kwa kipimo'], coerce: 'number' },
      { key: 'isTenantDefault', label: ['Company default', 'Chaguo-msingi la kampuni'], coerce: 'boolean' },
    ],
    printSpec: { heading: ['Plant Formula', 'Fomula ya Zao'] },
  },
  {
    entityType: 'kibarua',
    list: 'vibarua',
    titleExpr: 'e.name',
    subtitleExpr: "'Kibarua · ' + (e.phone || say('No phone', 'Hana simu'))",
    kpis: [
      { label: ['Daily rate', 'Ujira wa siku'], valueExpr: 'fmtTsh(dayRate(e))' },
      { label: ['Paid', 'Amelipwa'], valueExpr: "fmtTsh(costOfAll(having(workOf(e.id), 'paid')))", color: 'success' },
      {
        label: ['Not paid', 'Hajalipwa'],
        valueExpr: "fmtTsh(costOfAll(lacking(workOf(e.id), 'paid')))",
        color: 'warning',
      },
    ],
    sections: [activities('workOf(e.id)')],
    actions: [
      { label: ['Pay', 'Lipa'], actionExpr: 'fmPayKibarua(e.id)' },
      { label: ['History', 'Historia'], actionExpr: "fmOpenAuditDrawer('kibarua', e.id)" },
    ],
    edit: [
      NAME,
      { key: 'phone', label: ['Phone', 'Simu'] },
      { key: 'dailyRate', label: ['Daily rate', 'Ujira wa siku'], coerce: 'number' },
    ],
    printSpec: { heading: ['Kibarua Statement', 'Taarifa ya Kibarua'] },
  },
];
