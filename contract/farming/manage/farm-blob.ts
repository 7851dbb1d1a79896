/*
 * Turns stored farm data, which may be partial or malformed, into a blob with all its members
 * present. Lists are checked at run time, activities get their dates under both names, and missing
 * plants are replaced by the default library.
 */
import { calendarDay } from '../../calendar-day.ts';
import { securityOf } from '../roles.ts';
import type { Activity, FarmBlob } from './farm-records.ts';
import { PLANTS_DB_DEFAULT } from './plant-library.ts';

/**
 * The declared type is no proof of what was stored, so null or an object in place of a list gives
 * an empty one.
 */
function listOf<Row>(stored: Row[] | undefined): Row[] {
  return Array.isArray(stored) ? stored : [];
}

/**
 * `[null, 'x', { id: '1' }]` keeps only the last. Null needs its own test because its `typeof` is
 * also `object`, and reading a field of it later would throw.
 */
function recordsOf<Row>(stored: Row[] | undefined): Row[] {
  return listOf(stored).filter((record) => typeof record === 'object' && record !== null);
}

/** Each of the two dates has an older name, and readers may use either. */
export function withBothDates(activity: Activity): Activity {
  const activityDate = activity.activityDate || activity.date?.slice(0, 10);
  const loggedAt = activity.loggedAt || activity.createdAt;
  // The spread comes first so that the dates below it win. An empty date adds no key. With only
  // `createdAt` filled in, `loggedAt` copies it and `date` becomes its calendar day.
  return {
    ...activity,
    ...(activityDate && { activityDate }),
    ...(loggedAt && { loggedAt }),
    date: activity.date || activityDate || calendarDay(loggedAt),
    createdAt: activity.createdAt || loggedAt || activityDate || '',
  };
}

/** A whole blob from whatever was stored, with its members in the order in which they are sent. */
export function farmBlobFrom(stored: Partial<FarmBlob> = {}): FarmBlob {
  // Counted after filtering, so a list with no usable record also gets the default plants. Those
  // are cloned, because changes to this blob would otherwise reach the shared default.
  const plants = recordsOf(stored.plants);
  return {
    locations: listOf(stored.locations),
    farms: recordsOf(stored.farms),
    plots: recordsOf(stored.plots),
    subPlots: recordsOf(stored.subPlots),
    activities: recordsOf(stored.activities).map(withBothDates),
    vibarua: recordsOf(stored.vibarua),
    plants: plants.length > 0 ? plants : structuredClone(PLANTS_DB_DEFAULT),
    revenues: recordsOf(stored.revenues),
    expenses: recordsOf(stored.expenses),
    customCategories: listOf(stored.customCategories),
    approvalRequests: recordsOf(stored.approvalRequests),
    auditEvents: recordsOf(stored.auditEvents),
    security: securityOf(stored.security),
    selectedPlotId: stored.selectedPlotId ?? '',
    selectedSubPlotId: stored.selectedSubPlotId ?? '',
  };
}
