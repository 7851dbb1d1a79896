/*
 * Describes the dashboards of the labour records that the server holds: workers, groups, jobs,
 * work log entries, advances, settlements, expenses and projects. Readers come first: some ask for
 * one record by its id, others pick a row out of a list that is loaded as a whole. Each reader is
 * then joined with its tiles, sections and edit fields by serverDashboard. Worker, group and
 * settlement entries come with the record, while jobs and projects take theirs from the farm
 * index. The small tile and section builders must be defined before the list at the end, which
 * calls them while the module loads.
 */
import type { WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import { outstandingOf } from '#contract/farming/labour/pay.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { joined, type Joined } from '#core/requests/joined.ts';
import { advances, expenseGroups, pieceRateJobs, subjectName } from '../labour/labour-data.ts';
import {
  advanceMethods,
  advancePurposes,
  advanceStatuses,
  entryStatuses,
  expenseCategories,
  postingStatuses,
  rateText,
} from '../labour/labour-terms.ts';
import { mirrorWorker } from '../manage/workers/worker-sync.ts';
import { openAuditDrawer } from '../oversight/audit-drawer.tsx';
import { manageData } from '../store/farm-requests.ts';
import { farmIndex, workLogs } from '../store/farm-view.ts';
import { section, serverDashboard, type ServerRecords, type Tile, type Words, wayTo } from './dashboard.ts';
import { day, HISTORY, measured } from './farm-dashboards.ts';

/** One resource for each record that has been opened. */
function each<Entity>(read: (id: string) => Joined<Entity | undefined>): ServerRecords<Entity>['read'] {
  // Belongs to one reader, since each is called once for every kind of record. Ids of different
  // kinds therefore cannot meet in the same map.
  const opened = new Map<string, Joined<Entity | undefined>>();
  return (id) => {
    // A dashboard calls its reader once to load and again for the data. Both calls have to get the
    // same object, and only the first one for an id makes it.
    const record = opened.get(id) ?? read(id);
    opened.set(id, record);
    return record;
  };
}

/** A detail reply holds the record beside its side lists. The record's own fields win. */
function detailed<Reply extends object, Key extends keyof Reply>(key: Key, read: (id: string) => Joined<Reply>) {
  return each((id) => {
    const reply = read(id);
    // The merge gives a flat entity: { worker: { role }, logs } is read as role and logs side by
    // side, with worker still there. Without a reply or without the record in it the result is
    // undefined, which the content reader takes as no dashboard to show.
    return joined([reply], () => {
      const record = reply.data?.[key];
      return reply.data && record ? { ...reply.data, ...record } : undefined;
    });
  });
}

function listed<Row extends object>(list: Joined<Row[]>, idField: keyof Row) {
  // An id that is not in the list gives undefined, just as a list without data does. The
  // comparison is strict, so the id must be text as it is in the rows.
  return each((id) => joined([list], () => list.data?.find((row) => row[idField] === id)));
}

/**
 * The amount may be undefined, so callers can hand over an optional field as it is and leave its
 * display to formatMoney.
 */
const money = <Entity>(label: Words, amountOf: (entity: Entity) => number | undefined): Tile<Entity> => ({
  label,
  value: (entity) => formatMoney(amountOf(entity)),
});

/**
 * STATUS is declared further down. This works because status is first called by the list at the
 * end; a call above that declaration would throw.
 */
const status = (terms: { label: (status?: string) => string }): Tile<{ status?: string }> => ({
  label: STATUS,
  value: (entity) => terms.label(entity.status),
});

/**
 * Null, undefined and 0 all give an empty text, which a tile shows as a dash; 80 gives "80%".
 */
const percent = (value: number | null | undefined) => (value ? `${value}%` : '');

/**
 * Disputed entries do not count. Of two entries worth 4,000 and 2,000, the second disputed, 4,000
 * is earned. A record without logs gives the sum of an empty list.
 */
const earned = (entries: readonly WorkLogEntry[] = []) =>
  sumBy(
    entries.filter((entry) => entry.status !== 'disputed'),
    ({ computedAmountTzs }) => toAmount(computedAmountTzs),
  );

const STATUS: Words = ['Status', 'Hali'];
const AMOUNT: Words = ['Amount', 'Kiasi'];
const DATE: Words = ['Date', 'Tarehe'];
const JOB: Words = ['Job', 'Kazi'];
const QUANTITY: Words = ['Quantity', 'Idadi'];
const NET: Words = ['Net', 'Halisi'];
/**
 * The constant type keeps the key as the literal 'notes', so the compiler can check it against the
 * fields of each record that uses it.
 */
const NOTES = { key: 'notes', label: ['Notes', 'Maelezo'] } as const;
/**
 * Fits only records that bring their logs along, which here are the worker and the group. Jobs and
 * projects sum their entries from the index instead.
 */
const EARNED = money(['Earned', 'Mapato'], ({ logs }: { logs?: WorkLogEntry[] }) => earned(logs));

/**
 * Disputed entries are listed here with their status although the earned sums skip them, so the
 * rows can add up to more than the tile. The job name is what opens the entry.
 */
const entries = <Entity>(rowsOf: (entity: Entity) => readonly WorkLogEntry[] | undefined) =>
  section<Entity, WorkLogEntry>(['Work Log', 'Kumbukumbu za Kazi'], rowsOf, [
    [JOB, ({ logId, pieceRateJobName }) => wayTo('work_log', logId, pieceRateJobName)],
    [DATE, ({ workDate }) => day(workDate)],
    [QUANTITY, ({ unitQty, unit }) => measured(unitQty, unit)],
    [AMOUNT, ({ computedAmountTzs }) => formatMoney(computedAmountTzs)],
    [STATUS, (entry) => entryStatuses.label(entry.status)],
  ]);

/**
 * Filters the farm index's labour logs on each call. The result feeds both a cost tile and, for a
 * job, the list of entries, so the two rest on the same rows.
 */
const entriesOf = (field: 'pieceRateJobId' | 'projectId', id: string) =>
  farmIndex().labour.logs.filter((entry) => entry[field] === id);

/**
 * The first argument is the property of the reply that holds the record itself. The same goes for
 * the three readers below, each with its own route and id.
 */
const workers = detailed('worker', (workerId: string) =>
  manageData.resource('GET /contract-farming/workers/:workerId', { params: { workerId } }),
);
const groups = detailed('group', (groupId: string) =>
  manageData.resource('GET /contract-farming/worker-groups/:groupId', { params: { groupId } }),
);
const settlements = detailed('settlement', (settlementId: string) =>
  manageData.resource('GET /contract-farming/weekly-settlements/:settlementId', { params: { settlementId } }),
);
const projects = detailed('project', (projectId: string) =>
  manageData.resource('GET /contract-farming/projects/:projectId', { params: { projectId } }),
);
/**
 * These four share lists that other labour code also imports, so opening one record makes no
 * request for that record alone.
 */
const jobs = listed(pieceRateJobs, 'jobId');
const logEntries = listed(workLogs, 'logId');
const openedAdvances = listed(advances, 'advanceId');
const expenses = listed(expenseGroups, 'expenseGroupId');

/**
 * The entity types here are the kinds that wayTo names in the cells, such as 'work_log' and
 * 'weekly_settlement'. A dashboard with no patch has an empty edit list as well, so its panel
 * offers no box.
 */
export const LABOUR_DASHBOARDS = [
  serverDashboard(
    {
      read: workers,
      async patch(workerId, body) {
        const reply = await manageData.call('PATCH /contract-farming/workers/:workerId', {
          params: { workerId },
          body,
        });
        // Only a successful change to a worker of the vibarua type is passed on. It hands over the
        // worker from the server's answer, not the typed fields, so the mirrored values are those
        // the server settled on.
        if (reply.ok && reply.data.worker.workerType === 'vibarua') mirrorWorker(reply.data.worker);
        // Handed back unchanged, failures included, because the edit panel reports success or
        // failure from it.
        return reply;
      },
    },
    {
      entityType: 'worker',
      title: ({ fullName }) => fullName,
      // The advances tile below adds up what is still outstanding on each advance, not the amounts
      // first paid out. A worker without a list of advances owes the sum of an empty one.
      subtitle: ({ workerNumber, role, phoneNumber }) => dotted(workerNumber, role, phoneNumber),
      tiles: [
        EARNED,
        money(['Advances owed', 'Deni la mikopo'], (worker) => sumBy(worker.advances ?? [], outstandingOf)),
      ],
      sections: [
        entries(({ logs }) => logs),
        section(['Recent settlements', 'Malipo ya karibuni'], ({ recentSettlements }) => recentSettlements, [
          [
            ['Number', 'Namba'],
            ({ settlementId, settlementNumber }) => wayTo('weekly_settlement', settlementId, settlementNumber),
          ],
          [DATE, ({ periodEndDate }) => day(periodEndDate)],
          [NET, ({ netPayableTzs }) => formatMoney(netPayableTzs)],
          [STATUS, (settlement) => postingStatuses.label(settlement.status)],
        ]),
      ],
      edit: [{ key: 'phoneNumber', label: ['Phone', 'Simu'] }, { key: 'role', label: ['Role', 'Jukumu'] }, NOTES],
      paper: ['Worker Statement', 'Taarifa ya Mfanyakazi'],
    },
  ),
  serverDashboard(
    {
      read: groups,
      // The body holds just the one field that was edited, as the edit panel saves box by box.
      patch: (groupId, body) =>
        manageData.call('PATCH /contract-farming/worker-groups/:groupId', { params: { groupId }, body }),
    },
    {
      entityType: 'worker_group',
      title: ({ groupName }) => groupName,
      // The default keeps the subtitle a string. In the members tile an empty list reads "0",
      // while a missing one gives no text and so a dash.
      subtitle: ({ groupNumber = '' }) => groupNumber,
      tiles: [
        EARNED,
        { label: ['Members', 'Wanachama'], value: ({ groupMembers }) => groupMembers?.length.toString() ?? '' },
      ],
      sections: [
        section(['Members', 'Wanachama'], ({ groupMembers }) => groupMembers, [
          [['Name', 'Jina'], (member) => wayTo('worker', member.workerId, subjectName(member))],
          [['Weight', 'Uzito'], ({ shareWeight }) => formatQuantity(shareWeight)],
        ]),
        entries(({ logs }) => logs),
      ],
      edit: [NOTES],
      paper: ['Group Statement', 'Taarifa ya Kikundi'],
    },
  ),
  serverDashboard(
    {
      read: jobs,
      // The rate arrives as a number and the active mark as a boolean, as the coerce settings in
      // the edit list below ask for.
      patch: (jobId, body) =>
        manageData.call('PATCH /contract-farming/piece-rate-jobs/:jobId', { params: { jobId }, body }),
    },
    {
      entityType: 'piece_rate_job',
      title: ({ jobName }) => jobName,
      // The second name may be missing, and the subtitle must still be a string.
      subtitle: ({ jobNameSw = '' }) => jobNameSw,
      tiles: [
        { label: ['Rate', 'Kiwango'], value: ({ rateTzs, unit }) => rateText(rateTzs, unit) },
        { label: ['Quality', 'Ubora'], value: ({ qualityThresholdPct }) => percent(qualityThresholdPct) },
        money(['Cost so far', 'Gharama hadi sasa'], ({ jobId }) => earned(entriesOf('pieceRateJobId', jobId))),
      ],
      sections: [entries(({ jobId }) => entriesOf('pieceRateJobId', jobId))],
      edit: [
        { key: 'rateTzs', label: ['Rate', 'Kiwango'], coerce: 'number' },
        NOTES,
        { key: 'isActive', label: ['Active', 'Hai'], coerce: 'boolean' },
      ],
    },
  ),
  serverDashboard(
    { read: logEntries },
    {
      entityType: 'work_log',
      title: ({ pieceRateJobName }) => pieceRateJobName,
      // The rate tile below reads the snapshot kept on the entry and not the job's present rate,
      // so a later change to the job does not alter what is shown here.
      subtitle: (entry) => dotted(subjectName(entry), day(entry.workDate), entry.scopeLabel, entry.notes),
      tiles: [
        { label: QUANTITY, value: ({ unitQty, unit }) => measured(unitQty, unit) },
        money(['Rate', 'Kiwango'], ({ rateTzsSnapshot }) => rateTzsSnapshot),
        money(AMOUNT, ({ computedAmountTzs }) => computedAmountTzs),
        { label: ['Quality', 'Ubora'], value: ({ qualityRating }) => percent(qualityRating) },
        status(entryStatuses),
      ],
      sections: [],
      actions: [{ label: HISTORY, run: (id) => openAuditDrawer('work_log', id) }],
      edit: [],
    },
  ),
  serverDashboard(
    { read: openedAdvances },
    {
      entityType: 'advance',
      title: subjectName,
      // The payment method is optional, so its label is looked up only when there is one. The
      // purpose is looked up in either case.
      subtitle: ({ purpose, advanceDate, paymentMethod, reference, notes }) =>
        dotted(
          advancePurposes.label(purpose),
          day(advanceDate),
          paymentMethod && advanceMethods.label(paymentMethod),
          reference,
          notes,
        ),
      tiles: [
        money(AMOUNT, ({ amountTzs }) => amountTzs),
        money(['Outstanding', 'Bado'], outstandingOf),
        status(advanceStatuses),
      ],
      sections: [],
      edit: [],
      paper: ['Advance Voucher', 'Vocha ya Mkopo wa Awali'],
    },
  ),
  serverDashboard(
    {
      read: settlements,
    },
    {
      entityType: 'weekly_settlement',
      // Read from the settlement's own field, whereas the advance above and the split rows below
      // pass the whole record to the function of the same name.
      title: (settlement) => settlement.subjectName,
      // The split section exists only where the breakdown has splits. Otherwise its rows are
      // undefined, which section turns into an empty list.
      subtitle: ({ settlementNumber, periodStartDate, periodEndDate }) =>
        dotted(settlementNumber, `${day(periodStartDate)} → ${day(periodEndDate)}`),
      tiles: [
        money(['Gross', 'Jumla'], ({ grossEarningsTzs }) => grossEarningsTzs),
        money(['Advances', 'Mikopo ya Awali'], ({ advancesRecoveredTzs }) => advancesRecoveredTzs),
        money(NET, ({ netPayableTzs }) => netPayableTzs),
        status(postingStatuses),
      ],
      sections: [
        entries(({ logs }) => logs),
        section(['Per-member split', 'Mgao wa kila mwanachama'], ({ breakdownJson }) => breakdownJson?.splits, [
          [['Name', 'Jina'], subjectName],
          [AMOUNT, ({ amountTzs }) => formatMoney(amountTzs)],
          [NET, ({ netTzs }) => formatMoney(netTzs)],
        ]),
      ],
      edit: [],
      paper: ['Weekly Settlement', 'Malipo ya Wiki'],
    },
  ),
  serverDashboard(
    { read: expenses },
    {
      entityType: 'expense_group',
      title: ({ subject }) => subject,
      // Each item's amount is worked out from its row, so 3 at 2,000 shows 6,000. The total tile
      // is the group's own stored figure and is not summed from those rows.
      subtitle: ({ expenseGroupNumber, vendorName, expenseDate, category, accountingInvoiceId }) =>
        dotted(
          expenseGroupNumber,
          vendorName,
          day(expenseDate),
          expenseCategories.label(category),
          accountingInvoiceId,
        ),
      tiles: [money(['Total', 'Jumla'], ({ totalAmountTzs }) => totalAmountTzs), status(postingStatuses)],
      sections: [
        section(['Items', 'Vipengele'], ({ items }) => items, [
          [['Item', 'Bidhaa'], ({ itemName }) => itemName],
          [QUANTITY, ({ quantity, unit }) => measured(quantity, unit)],
          [['Unit price', 'Bei ya kipimo'], ({ unitPriceTzs }) => formatMoney(unitPriceTzs)],
          [AMOUNT, ({ quantity, unitPriceTzs }) => formatMoney(quantity * unitPriceTzs)],
        ]),
      ],
      edit: [],
      paper: ['Itemized Expense', 'Matumizi kwa Vipengele'],
    },
  ),
  serverDashboard(
    {
      read: projects,
      // Covers the name and the budget, the only two fields in this dashboard's edit list. Tasks
      // and events are shown but not changed here.
      patch: (projectId, body) =>
        manageData.call('PATCH /contract-farming/projects/:projectId', { params: { projectId }, body }),
    },
    {
      entityType: 'project',
      title: ({ name }) => name,
      // A missing budget is shown as 0. Labour comes from the project's undisputed log entries and
      // the cost of tasks from the tasks themselves; the two stand side by side and are not added.
      // In the timeline agronomicEvents wins over events whenever it is present, even as an empty
      // list.
      subtitle: ({ code, cropName, seasonLabel }) => dotted(code, cropName, seasonLabel),
      tiles: [
        money(['Budget', 'Bajeti'], ({ budgetTzs }) => budgetTzs ?? 0),
        money(['Labour', 'Kazi'], ({ projectId }) => earned(entriesOf('projectId', projectId))),
        money(['Cost of tasks', 'Gharama za kazi'], ({ tasks = [] }) =>
          sumBy(tasks, ({ actualCostTzs }) => toAmount(actualCostTzs)),
        ),
      ],
      sections: [
        section(['Tasks', 'Kazi'], ({ tasks }) => tasks, [
          [['Task', 'Kazi'], ({ wbsCode, name }) => dotted(wbsCode, name)],
          [['Planned end', 'Kumaliza'], ({ plannedEndDate }) => day(plannedEndDate ?? '')],
          [['Done', 'Imekamilika'], ({ percentComplete }) => `${formatQuantity(percentComplete)}%`],
        ]),
        section(['Timeline', 'Ratiba'], ({ agronomicEvents, events }) => agronomicEvents ?? events, [
          [['Event', 'Tukio'], ({ title }) => title],
          [DATE, ({ eventDate }) => day(eventDate)],
        ]),
      ],
      edit: [
        { key: 'name', label: ['Name', 'Jina'] },
        { key: 'budgetTzs', label: ['Budget', 'Bajeti'], coerce: 'number' },
      ],
      paper: ['Project Summary', 'Muhtasari wa Mradi'],
    },
  ),
];
