/*
 * Declares, as plain data, how the dashboards of labour records, expenses and projects are read,
 * edited, laid out and printed. A spec's server part turns an id into a Joined record: detailed
 * requests that one record and folds its side lists into it, while listed looks the id up in a
 * list resource. The strings ending in Expr and the column texts are code kept as text, in which e
 * is the record and it is a row of the section's list. The type checker doesn't look inside them,
 * so a renamed field has to be followed there by hand.
 */
import { joined, type Joined } from '#core/requests/joined.ts';
import { advances, expenseGroups, pieceRateJobs } from '../labour/labour-data.ts';
import { mirrorWorker } from '../manage/workers/worker-sync.ts';
import { manageData } from '../store/farm-requests.ts';
import { workLogs } from '../store/farm-view.ts';
import type { DashboardSpec, ListSection, ServerRecords, Tile } from './dashboard-specs.ts';

/**
 * A label as an English and Swahili pair, in that order, typed after Tile so that the two stay in
 * step.
 */
type Words = Tile['label'];

/** One resource for each record that has been opened. */
function each(read: (id: string) => Joined<object | undefined>): ServerRecords['read'] {
  // Belongs to one spec, since each spec calls this helper once as the module loads. Entries are
  // never removed, so a record once opened keeps its resource until the page is reloaded.
  const opened = new Map<string, Joined<object | undefined>>();
  return (id) => {
    // The first call for an id makes the resource and later calls return the same object. Without
    // this, asking again for the same id would build a new resource every time.
    const record = opened.get(id) ?? read(id);
    opened.set(id, record);
    return record;
  };
}

/** A detail reply holds the record beside its side lists. The record's own fields win. */
function detailed<Reply extends object>(key: keyof Reply, read: (id: string) => Joined<Reply>) {
  // For a reply such as { worker: { fullName }, logs }, the record ends up with fullName and logs
  // side by side, so expressions can say e.fullName and e.logs alike. While the reply has no data,
  // or nothing under the key, the record is undefined.
  return each((id) => {
    // Taken outside the callback, so that a repeated run of the callback reads the same reply and
    // doesn't request another.
    const reply = read(id);
    return joined([reply], () => (reply.data?.[key] ? { ...reply.data, ...reply.data[key] } : undefined));
  });
}

/**
 * Makes no request per record: the row comes out of the list given, so it has only the fields that
 * the list's rows carry. The result is undefined while the list has no data or when no row
 * matches. The comparison is strict, so idField must name a field that holds text, as a numeric id
 * would never equal the id passed in.
 */
function listed<Row extends object>(list: Joined<Row[]>, idField: keyof Row) {
  return each((id) => joined([list], () => list.data?.find((row) => row[idField] === id)));
}

/**
 * The amount is an expression, not a number. For example, 'e.amountTzs' becomes the text
 * fmtTsh(e.amountTzs), and a difference of two totals works just as well because the call's
 * parentheses enclose it.
 */
const money = (label: Words, amount: string): Tile => ({ label, valueExpr: `fmtTsh(${amount})` });
/**
 * The argument names the set of terms in which the status is looked up, so 'entry' gives
 * term('entry', e.status). It is pasted between single quotes and must not contain one.
 */
const status = (terms: string): Tile => ({ label: ['Status', 'Hali'], valueExpr: `term('${terms}', e.status)` });

/**
 * These pairs serve both as tile labels and as column headers, so a change of wording shows up in
 * several dashboards at once.
 */
const AMOUNT: Words = ['Amount', 'Kiasi'];
const DATE: Words = ['Date', 'Tarehe'];
const JOB: Words = ['Job', 'Kazi'];
const QUANTITY: Words = ['Quantity', 'Idadi'];
const NET: Words = ['Net', 'Halisi'];
/**
 * Without as const the label would widen to a plain array of strings and no longer count as a
 * pair.
 */
const NOTES = { key: 'notes', label: ['Notes', 'Maelezo'] } as const;
/**
 * Needs e.logs, so it suits only records whose detail reply brings the logs along. The piece rate
 * job has no such list and sums fm.workLogs instead.
 */
const EARNED = money(['Earned', 'Mapato'], 'earned(e.logs)');

/**
 * The caller chooses the source: 'e.logs' for logs that came with the record, or a matching(...)
 * expression that filters fm.workLogs. The columns must stay in ordinary quotes, because in
 * backticks the ${...} parts would be evaluated here, where it does not exist.
 */
const entries = (listExpr: string): ListSection => ({
  title: ['Work Log', 'Kumbukumbu za Kazi'],
  listExpr,
  columns: [
    [JOB, "${fmDashLink('work_log', it.logId, it.pieceRateJobName)}"],
    [DATE, '${day(it.workDate)}'],
    [QUANTITY, '${figure(it.unitQty)} ${it.unit}'],
    [AMOUNT, '${fmtTsh(it.computedAmountTzs)}'],
    [['Status', 'Hali'], "${term('entry', it.status)}"],
  ],
});

/** The records that the server holds. */
export const LABOUR_SPECS: DashboardSpec[] = [
  {
    entityType: 'worker',
    server: {
      read: detailed('worker', (workerId) =>
        manageData.resource('GET /contract-farming/workers/:workerId', { params: { workerId } }),
      ),
      // The reply is returned whether or not the call succeeded, so the caller has to deal with a
      // failure.
      async patch(workerId, body) {
        const reply = await manageData.call('PATCH /contract-farming/workers/:workerId', {
          params: { workerId },
          body,
        });
        // The check on ok comes first because the data is read only from a successful reply. The
        // worker passed on is the one the server returned, since the body may hold just the edited
        // fields. Workers of other types are not mirrored.
        if (reply.ok && reply.data.worker.workerType === 'vibarua') mirrorWorker(reply.data.worker);
        return reply;
      },
    },
    titleExpr: 'e.fullName',
    subtitleExpr: 'dotted(e.workerNumber, e.role, e.phoneNumber)',
    kpis: [
      EARNED,
      money(
        ['Advances owed', 'Deni la mikopo'],
        "total(e.advances, 'amountTzs') - total(e.advances, 'recoveredAmountTzs')",
      ),
    ],
    sections: [
      entries('e.logs'),
      {
        title: ['Recent settlements', 'Malipo ya karibuni'],
        listExpr: 'e.recentSettlements',
        columns: [
          [['Number', 'Namba'], "${fmDashLink('weekly_settlement', it.settlementId, it.settlementNumber)}"],
          [DATE, '${day(it.periodEndDate)}'],
          [NET, '${fmtTsh(it.netPayableTzs)}'],
        ],
      },
    ],
    edit: [{ key: 'phoneNumber', label: ['Phone', 'Simu'] }, { key: 'role', label: ['Role', 'Jukumu'] }, NOTES],
    printSpec: { heading: ['Worker Statement', 'Taarifa ya Mfanyakazi'] },
  },
  {
    entityType: 'worker_group',
    server: {
      read: detailed('group', (groupId) =>
        manageData.resource('GET /contract-farming/worker-groups/:groupId', { params: { groupId } }),
      ),
      // The reply goes straight back to the caller, with no mirroring step as there is for
      // workers.
      patch: (groupId, body) =>
        manageData.call('PATCH /contract-farming/worker-groups/:groupId', { params: { groupId }, body }),
    },
    titleExpr: 'e.groupName',
    subtitleExpr: 'e.groupNumber',
    kpis: [EARNED, { label: ['Members', 'Wanachama'], valueExpr: 'e.groupMembers.length' }],
    sections: [
      {
        title: ['Members', 'Wanachama'],
        listExpr: 'e.groupMembers',
        columns: [
          [['Name', 'Jina'], "${fmDashLink('worker', it.workerId, subjectName(it))}"],
          [['Weight', 'Uzito'], '${figure(it.shareWeight)}'],
        ],
      },
      entries('e.logs'),
    ],
    edit: [NOTES],
    printSpec: { heading: ['Group Statement', 'Taarifa ya Kikundi'] },
  },
  {
    entityType: 'piece_rate_job',
    server: {
      read: listed(pieceRateJobs, 'jobId'),
      // The rate changed here is not what the work log dashboard shows: each log has its own
      // rateTzsSnapshot, and that tile reads the snapshot.
      patch: (jobId, body) =>
        manageData.call('PATCH /contract-farming/piece-rate-jobs/:jobId', { params: { jobId }, body }),
    },
    titleExpr: 'e.jobName',
    subtitleExpr: 'e.jobNameSw',
    kpis: [
      { label: ['Rate', 'Kiwango'], valueExpr: "fmtTsh(e.rateTzs) + '/' + e.unit" },
      { label: ['Quality', 'Ubora'], valueExpr: "e.qualityThresholdPct ? e.qualityThresholdPct + '%' : ''" },
      money(['Cost so far', 'Gharama hadi sasa'], "earned(matching(fm.workLogs, 'pieceRateJobId', e.id))"),
    ],
    sections: [entries("matching(fm.workLogs, 'pieceRateJobId', e.id)")],
    edit: [
      { key: 'rateTzs', label: ['Rate', 'Kiwango'], coerce: 'number' },
      NOTES,
      { key: 'isActive', label: ['Active', 'Hai'], coerce: 'boolean' },
    ],
  },
  {
    entityType: 'work_log',
    server: { read: listed(workLogs, 'logId') },
    titleExpr: 'e.pieceRateJobName',
    subtitleExpr: 'dotted(subjectName(e), day(e.workDate), e.scopeLabel, e.notes)',
    kpis: [
      { label: QUANTITY, valueExpr: "figure(e.unitQty) + ' ' + e.unit" },
      money(['Rate', 'Kiwango'], 'e.rateTzsSnapshot'),
      money(AMOUNT, 'e.computedAmountTzs'),
      { label: ['Quality', 'Ubora'], valueExpr: "e.qualityRating ? e.qualityRating + '%' : ''" },
      status('entry'),
    ],
    sections: [],
    actions: [{ label: ['History', 'Historia'], actionExpr: "fmOpenAuditDrawer('work_log', e.id)" }],
    edit: [],
  },
  {
    entityType: 'advance',
    server: { read: listed(advances, 'advanceId') },
    titleExpr: 'subjectName(e)',
    subtitleExpr:
      "dotted(term('purpose', e.purpose), day(e.advanceDate), e.paymentMethod && term('method', e.paymentMethod), e.reference, e.notes)",
    kpis: [
      money(AMOUNT, 'e.amountTzs'),
      money(['Outstanding', 'Bado'], 'e.amountTzs - (e.recoveredAmountTzs ?? 0)'),
      status('advance'),
    ],
    sections: [],
    edit: [],
    printSpec: { heading: ['Advance Voucher', 'Vocha ya Mkopo wa Awali'] },
  },
  {
    entityType: 'weekly_settlement',
    server: {
      read: detailed('settlement', (settlementId) =>
        manageData.resource('GET /contract-farming/weekly-settlements/:settlementId', { params: { settlementId } }),
      ),
    },
    titleExpr: 'e.subjectName',
    subtitleExpr: "dotted(e.settlementNumber, day(e.periodStartDate) + ' → ' + day(e.periodEndDate))",
    kpis: [
      money(['Gross', 'Jumla'], 'e.grossEarningsTzs'),
      money(['Advances', 'Mikopo ya Awali'], 'e.advancesRecoveredTzs'),
      money(NET, 'e.netPayableTzs'),
      status('posting'),
    ],
    sections: [
      entries('e.logs'),
      {
        title: ['Per-member split', 'Mgao wa kila mwanachama'],
        listExpr: 'e.breakdownJson.splits',
        columns: [
          [['Name', 'Jina'], '${subjectName(it)}'],
          [AMOUNT, '${fmtTsh(it.amountTzs)}'],
          [NET, '${fmtTsh(it.netTzs)}'],
        ],
      },
    ],
    edit: [],
    printSpec: { heading: ['Weekly Settlement', 'Malipo ya Wiki'] },
  },
  {
    entityType: 'expense_group',
    server: { read: listed(expenseGroups, 'expenseGroupId') },
    titleExpr: 'e.subject',
    subtitleExpr:
      "dotted(e.expenseGroupNumber, e.vendorName, day(e.expenseDate), term('category', e.category), e.accountingInvoiceId)",
    kpis: [money(['Total', 'Jumla'], 'e.totalAmountTzs'), status('posting')],
    sections: [
      {
        title: ['Items', 'Vipengele'],
        listExpr: 'e.items',
        columns: [
          [['Item', 'Bidhaa'], '${it.itemName}'],
          [QUANTITY, '${figure(it.quantity)} ${it.unit}'],
          [['Unit price', 'Bei ya kipimo'], '${fmtTsh(it.unitPriceTzs)}'],
          [AMOUNT, '${fmtTsh(it.quantity * it.unitPriceTzs)}'],
        ],
      },
    ],
    edit: [],
    printSpec: { heading: ['Itemized Expense', 'Matumizi kwa Vipengele'] },
  },
  {
    entityType: 'project',
    server: {
      read: detailed('project', (projectId) =>
        manageData.resource('GET /contract-farming/projects/:projectId', { params: { projectId } }),
      ),
      // The specs with a patch are the ones that list fields under edit, and those without one
      // leave edit empty. Keep the two in step when a record becomes editable or stops being so.
      patch: (projectId, body) =>
        manageData.call('PATCH /contract-farming/projects/:projectId', { params: { projectId }, body }),
    },
    titleExpr: 'e.name',
    subtitleExpr: 'dotted(e.code, e.cropName, e.seasonLabel)',
    kpis: [
      money(['Budget', 'Bajeti'], 'e.budgetTzs'),
      money(['Labour', 'Kazi'], "earned(matching(fm.workLogs, 'projectId', e.id))"),
      money(['Cost of tasks', 'Gharama za kazi'], "total(e.tasks, 'actualCostTzs')"),
    ],
    sections: [
      {
        title: ['Tasks', 'Kazi'],
        listExpr: 'e.tasks',
        columns: [
          [['Task', 'Kazi'], '${dotted(it.wbsCode, it.name)}'],
          [['Planned end', 'Kumaliza'], '${day(it.plannedEndDate)}'],
          [['Done', 'Imekamilika'], '${figure(it.percentComplete)}%'],
        ],
      },
      {
        title: ['Timeline', 'Ratiba'],
        listExpr: 'e.agronomicEvents ?? e.events',
        columns: [
          [['Event', 'Tukio'], '${it.title}'],
          [DATE, '${day(it.eventDate)}'],
        ],
      },
    ],
    edit: [
      { key: 'name', label: ['Name', 'Jina'] },
      { key: 'budgetTzs', label: ['Budget', 'Bajeti'], coerce: 'number' },
    ],
    printSpec: { heading: ['Project Summary', 'Muhtasari wa Mradi'] },
  },
];
