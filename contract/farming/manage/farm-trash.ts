import { DAY_MS } from '../../durations.ts';
import { TRASH_DAYS } from '../../trash-days.ts';
import {
  type FarmBlob,
  type FarmList,
  type FarmLists,
  type FarmRecord,
  type FarmRecords,
  isExpensePaid,
  isWorkOn,
} from './farm-records.ts';

const TRASHABLE: FarmList[] = ['farms', 'plots', 'subPlots', 'activities', 'vibarua', 'plants', 'revenues', 'expenses'];

export interface TrashEntry {
  list: FarmList;
  record: FarmRecords[FarmList];
}

function eachList(lists: FarmLists, change: <Row extends FarmRecord>(records: Row[]) => Row[]): FarmLists {
  return {
    farms: change(lists.farms),
    plots: change(lists.plots),
    subPlots: change(lists.subPlots),
    activities: change(lists.activities),
    vibarua: change(lists.vibarua),
    plants: change(lists.plants),
    revenues: change(lists.revenues),
    expenses: change(lists.expenses),
  };
}

/** The record's id, with those of the plots and sub-plots inside it when it is a place. */
function withLandInside({ plots, subPlots }: FarmLists, id: string): Set<string | undefined> {
  const ids = new Set<string | undefined>([id]);
  for (const plot of plots) if (plot.farmId === id) ids.add(plot.id);
  for (const subPlot of subPlots) if (ids.has(subPlot.plotId)) ids.add(subPlot.id);
  return ids;
}

/** A place takes its land and its activities with it, paid ones too. */
export function movedToTrash(lists: FarmLists, id: string, deletedAt: string): FarmLists {
  const ids = withLandInside(lists, id);
  const work = lists.activities.filter((activity) => isWorkOn(ids, activity));
  for (const activity of work) ids.add(activity.id);
  return eachList(lists, (records) =>
    records.map((record) => (ids.has(record.id) ? { ...record, deleted: true, deletedAt } : record)),
  );
}

/** A place brings back its land. Activities come back one by one. */
export function restored(lists: FarmLists, id: string): FarmLists {
  const ids = withLandInside(lists, id);
  return eachList(lists, (records) =>
    records.map((record) => (ids.has(record.id) ? { ...record, deleted: undefined, deletedAt: undefined } : record)),
  );
}

/** Deletes for good those records in the trash that `goes` picks. */
export function purged(lists: FarmLists, goes: (record: FarmRecord) => boolean): FarmLists {
  return eachList(lists, (records) => records.filter((record) => !(record.deleted && goes(record))));
}

/** A record without a valid time of deletion never expires. */
export function hasExpired({ deletedAt = '' }: FarmRecord, now = Date.now()): boolean {
  return Date.parse(deletedAt) < now - TRASH_DAYS * DAY_MS;
}

/** Whoever may not pay leaves in the trash what was paid, until its time there is over. */
export const mayPurge = (record: FarmRecord, mayPay: boolean) => mayPay || !isExpensePaid(record) || hasExpired(record);

export function trashOf(blob: FarmBlob): TrashEntry[] {
  return TRASHABLE.flatMap((list) => blob[list].flatMap((record) => (record.deleted ? { list, record } : [])));
}
