/*
 * Works out when a vehicle's next service is due and how urgent it is. A schedule can run by days,
 * by kilometres or by both, and each gets its own count. The kilometre count compares the due
 * mileage with the highest one noted for the vehicle, which is gathered once from several record
 * types. The list of schedules uses the text and the badge, and must request the types in
 * `MILEAGE_TYPES` for the count to be right.
 */
import { addDays } from '#contract/calendar-day.ts';
import { isCounted, MILEAGE_NOTED_IN, SERVICE_WARNING_KM, serviceMileage } from '#contract/fleet/fleet-rules.ts';
import { numberIn, type RecordOf, textIn } from '#contract/fleet/record-types.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { expiryBadge } from '../../register/display.ts';
import { fromRecords, rowsOf, settingValue } from '../../register/records.ts';

type Schedule = RecordOf<'maintenance_schedule'>;

/**
 * The source list pairs a type with a field, so a type may occur in it more than once; the set
 * keeps each type once.
 */
export const MILEAGE_TYPES = [...new Set(MILEAGE_NOTED_IN.map(([type]) => type))];

/** By vehicle, the highest mileage that any record notes. */
const latestMileages = fromRecords(MILEAGE_TYPES, () => {
  const latest = new Map<string, number>();
  for (const [type, field] of MILEAGE_NOTED_IN) {
    // Records that no longer count are passed over, so a cancelled entry with a mistyped reading
    // cannot push the mileage up.
    for (const record of rowsOf(type).filter(isCounted)) {
      const vehicleId = textIn(record, 'vehicleId');
      // The highest reading wins, whatever order the records come in: 80,000, then 82,500, then
      // 81,000 leaves 82,500.
      latest.set(vehicleId, Math.max(latest.get(vehicleId) ?? 0, numberIn(record, field)));
    }
  }
  return latest;
});

/** The day that was worked out for the schedule, else the one that its last service gives. */
function dueDay({ nextDueDate, lastServiceDate, intervalDays }: Schedule): string | undefined {
  // The stored date may carry a time, so only its first ten characters, the calendar day, go into
  // the sum. A last service on 1 March with an interval of 90 days falls due on 30 May. Without a
  // date or an interval there is no due day.
  return (
    nextDueDate ?? (lastServiceDate && intervalDays ? addDays(lastServiceDate.slice(0, 10), intervalDays) : undefined)
  );
}

export function nextServiceText(schedule: Schedule): string {
  const dueAt = serviceMileage(schedule);
  // A schedule without a due mileage adds no kilometre part, so the text never reads as due at 0
  // km.
  return dotted(formatCalendarDate(dueDay(schedule)), dueAt && `${formatNumber(dueAt)} km`);
}

function mileageBadge(schedule: Schedule): BadgeLook | undefined {
  const dueAt = serviceMileage(schedule);
  if (!dueAt) return undefined;
  // A vehicle with no noted mileage counts from zero, so the whole due mileage is shown as left.
  const left = dueAt - (latestMileages.data?.get(schedule.vehicleId) ?? 0);
  // Due at 100,000 km and now at 100,300 km gives 300 km over. Exactly at the due mileage nothing
  // is over yet; that case goes on to the warning below.
  if (left < 0)
    return { label: lang(`${formatNumber(-left)} km over`, `km ${formatNumber(-left)} zaidi`), tone: 'danger' };
  // The limit itself is still near. The constant is passed along as the value for when the setting
  // is absent.
  const isNear = left <= settingValue('fleet', 'maintenanceReminderKm', SERVICE_WARNING_KM);
  return {
    label: lang(`${formatNumber(left)} km left`, `bado km ${formatNumber(left)}`),
    tone: isNear ? 'warning' : 'success',
  };
}

/** The graver of the two counts, by day and by mileage. */
export function serviceBadge(schedule: Schedule): BadgeLook | undefined {
  const day = dueDay(schedule);
  const byDay = day && expiryBadge(day, settingValue('fleet', 'maintenanceReminderDays', 7));
  const counts = [byDay || undefined, mileageBadge(schedule)];
  // Looks for danger first, then for a warning, then takes whichever count exists. A green day
  // count beside 300 km over therefore shows the kilometres. When both are equally grave the day
  // count wins, as it stands first. A schedule with neither count gets no badge.
  return (
    counts.find((count) => count?.tone === 'danger') ??
    counts.find((count) => count?.tone === 'warning') ??
    counts.find(Boolean)
  );
}
