/*
 * Brings activities and work-log entries together in one list of rows, in crop-calendar order.
 * `flowOf` picks the work of one entity or of the whole company, turns each record into a row and
 * sorts the rows. Places and linked activities are looked up in the farm index, which is only read
 * here. The remaining functions count progress, step a status onwards and draft an activity from a
 * practice and a plot's size.
 */
import { inOrder } from '#contract/in-order.ts';
import { toAmount } from '../../money.ts';
import type { Labour, WorkLogEntry } from '../labour/labour-records.ts';
import { type FarmIndex, type Place, placeOf, placeOfEntry } from './farm-index.ts';
import { type Activity, DAY_RATE, live, type Plot, type Practice } from './farm-records.ts';
import { activityCost, landsGrowing } from './roll-ups.ts';

export type EntityKind = 'farm' | 'plot' | 'subplot' | 'activity' | 'plant';

export interface Entity {
  kind: EntityKind;
  id: string;
}

/** An activity or a work-log entry, in the shape that lets one list hold both. */
export interface FlowRow {
  /**
   * Entries carry the prefix `worklog:`, so an activity and an entry with the same id do not
   * collide in one list.
   */
  key: string;
  /** The activity itself, or the one that the entry was logged against. */
  activity: Activity | undefined;
  /**
   * Set only on rows made from a work-log entry, so its presence tells the two sorts apart.
   */
  entry?: WorkLogEntry;
  title: string;
  kind: string;
  /**
   * The first thing rows are sorted by. An entry has no such day of its own and borrows that of
   * its activity.
   */
  day: number;
  date: string;
  place: Place;
  who: string;
  quantity: number;
  unit: string;
  cost: number;
  status: string;
  isPaid: boolean;
}

/**
 * A name on the entry wins, then the worker's record, then the group's. Empty names are skipped
 * like missing ones: a nameless worker with number `07` is shown as `07`, and without a number by
 * the id.
 */
function whoWorked({ workers, groups }: Labour, entry: WorkLogEntry): string {
  const worker = workers?.find(({ workerId }) => workerId === entry.workerId);
  const group = groups?.find(({ groupId }) => groupId === entry.groupId);
  return (
    entry.workerName ||
    entry.groupName ||
    (worker && (worker.fullName || worker.name || worker.workerNumber || worker.workerId)) ||
    (group && (group.groupName || group.name || group.groupNumber || group.groupId)) ||
    'Worker / group'
  );
}

/**
 * The date is the first one filled in, cut to ten characters so that an ISO timestamp shrinks to
 * its day; with none it is empty. `unitQty` supplies the unit here, not the quantity. Only an
 * exact `true` counts as paid.
 */
export function activityRow(index: FarmIndex, activity: Activity): FlowRow {
  return {
    key: activity.id,
    activity,
    title: activity.action || activity.kind || 'Activity',
    kind: activity.kind ?? '',
    day: toAmount(activity.day),
    date: (activity.activityDate || activity.date || activity.loggedAt || '').slice(0, 10),
    place: placeOf(index, activity),
    who: activity.workerName || activity.workerId || '',
    quantity: toAmount(activity.qty ?? activity.quantity),
    unit: activity.unitQty || activity.unit || '',
    cost: activityCost(activity),
    status: activity.status || 'pending',
    isPaid: activity.paid === true,
  };
}

function entryRow(index: FarmIndex, entry: WorkLogEntry): FlowRow {
  // May be undefined, when the entry has no link or the activity is not in the index, so each use
  // below has a fallback.
  const activity = index.activities.get(entry.linkedActivityId);
  // Lower-cased so that `Settled` and `settled` count alike, with a missing status taken as
  // `logged`. In the row, `logged` becomes `in-progress` and any other status `done`; only
  // `settled` counts as paid.
  const status = entry.status?.toLowerCase() || 'logged';
  return {
    key: `worklog:${entry.logId}`,
    activity,
    entry,
    title: entry.pieceRateJobName || activity?.action || 'Work log',
    kind: activity?.kind || 'Work Log labor',
    day: toAmount(activity?.day),
    date: (entry.workDate || entry.activityDate || entry.createdAt || entry.updatedAt || '').slice(0, 10),
    place: placeOfEntry(index, entry),
    who: whoWorked(index.labour, entry),
    quantity: toAmount(entry.unitQty ?? entry.quantity),
    unit: entry.unit ?? '',
    cost: toAmount(entry.computedAmountTzs),
    status: status === 'logged' ? 'in-progress' : 'done',
    isPaid: status === 'settled',
  };
}

/**
 * Gives the activities first and the entries second. Farms, plots and sub-plots need only their id
 * for the index, while an activity and a plant have their own ways.
 */
function workOf(index: FarmIndex, { kind, id }: Entity): [readonly Activity[], readonly WorkLogEntry[]] {
  if (kind === 'activity') {
    // An unknown id gives no activity, yet entries that still point to it are returned.
    const activity = index.activities.get(id);
    return [activity ? [activity] : [], index.workLogs.filter((entry) => entry.linkedActivityId === id)];
  }
  if (kind !== 'plant') return [index.activitiesIn(id), index.workLogsIn(id)];

  // Work is not recorded against a plant, so it is gathered from the lands where the plant grows.
  const lands = landsGrowing(index.blob, id);
  const landIds = new Set(lands.map((land) => land.id));
  // The sub-plot decides where one is named, and the plot only otherwise, so work on a sub-plot is
  // not counted merely because its plot grows the plant. The set keeps an entry once when several
  // lands return it.
  return [
    live(index.blob.activities).filter(({ plotId = '', subPlotId }) => landIds.has(subPlotId || plotId)),
    [...new Set(lands.flatMap((land) => index.workLogsIn(land.id)))],
  ];
}

/** In the order of the crop calendar. Without an entity, all the company's work. */
export function flowOf(index: FarmIndex, entity?: Entity): FlowRow[] {
  const [activities, entries] = entity ? workOf(index, entity) : [live(index.blob.activities), index.workLogs];
  // The spread makes a new array, so sorting leaves the index's own lists in their order. Rows on
  // the same day give a difference of 0, and the date then decides.
  return [
    ...activities.map((activity) => activityRow(index, activity)),
    ...entries.map((entry) => entryRow(index, entry)),
  ].sort((first, second) => first.day - second.day || inOrder(first.date, second.date));
}

/**
 * With no rows, done equals the total as well, so the empty list is tested separately and gives
 * `plan`. Two done of three is `active`, three of three is `done`.
 */
export function progressOf(rows: readonly { status?: string }[]) {
  const done = rows.filter(({ status }) => status === 'done').length;
  const stage = done === rows.length ? 'done' : 'active';
  return { total: rows.length, done, stage: rows.length === 0 ? 'plan' : stage };
}

/**
 * Goes round from pending to in-progress to done and back. A missing status is treated as pending,
 * and an unknown one returns to pending.
 */
export function nextStatus(status: string | undefined): string {
  if (!status || status === 'pending') return 'in-progress';
  return status === 'in-progress' ? 'done' : 'pending';
}

/** 50 kg an acre at 1,200 and 3 labour days an acre are, on 2.5 acres, 125 kg for 150,000 and labour for 60,000. */
export function plannedActivity(plot: Plot, step: Practice): Omit<Activity, 'id'> {
  // A size of 0 is planned as one acre too, which is why this is `||`; otherwise every quantity
  // and cost would come to nothing.
  const acres = toAmount(plot.sizeAcres) || 1;
  const qty = toAmount(step.qtyPerAcre) * acres;
  // The id is left for the caller to add, as the return type says. Nobody is assigned yet, so the
  // worker fields start empty.
  return {
    plotId: plot.id,
    day: step.day,
    action: step.action,
    kind: step.kind,
    input: step.input ?? '',
    qty,
    unitQty: step.unitQty ?? '',
    inputCost: qty * toAmount(step.costPerUnit),
    labourCost: toAmount(step.labourDaysPerAcre) * acres * DAY_RATE,
    workerId: '',
    workerName: '',
    paidBy: '',
    status: 'pending',
    images: [],
  };
}
