/*
 * Serves the hotel's office routes: overview, metric series, snapshots, audit log and cash shifts,
 * and registers the snapshot keeping as due work. Each route names the right it needs, then reads
 * or writes the tenant's records through the request context. Shifts carry state from call to
 * call: opening inserts a record without closedAt, and closing sets it, after which another shift
 * can be opened.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { daysBetween } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { amount, day, longText } from '#contract/field-shapes.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import type { AuditEvent } from '#contract/hotel/hotel-requests.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditRecords } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { validate } from '#server/platform/validate.ts';
import { figuresByDay, keepSnapshots, METRICS, overviewOf } from './figures.ts';
import { needs } from './hotel-rights.ts';
import { audit, guests, HOTEL_ENTITIES, remembered, rooms, shifts, snapshots, tasks } from './records.ts';

/**
 * Two years that take in a leap day: 2023-03-01 to 2025-03-01 is 366 + 365 = 731 days and still
 * passes.
 */
const LONGEST_RANGE_DAYS = 731;
const MOST_AUDIT_EVENTS = 2000;

const rangeInput = v.pipe(
  v.object({ from: day, to: day }),
  v.check(
    ({ from, to }) => from <= to,
    inBoth(['The range must not end before it starts.', 'Kipindi kisiishe kabla hakijaanza.']),
  ),
  v.check(
    ({ from, to }) => daysBetween(from, to) <= LONGEST_RANGE_DAYS,
    inBoth(['The range can be at most two years.', 'Kipindi kisizidi miaka miwili.']),
  ),
);

const opening = v.object({ openingCash: amount, note: v.optional(longText, '') });
const closing = v.object({ closingCash: amount, note: v.optional(longText, '') });

/**
 * Looks at the newest shift alone. That is enough as long as no shift is opened while another is
 * open, which the opening route checks.
 */
const openShift = (context: TenantContext) => shifts.latest(context, 1).find(({ closedAt }) => !closedAt);

function auditEvents(context: TenantContext): AuditEvent[] {
  // Tries the id as a room, then as a task, and takes the room number from either; without one,
  // the id is looked up as a guest.
  const nameOf = remembered(
    (id) => (rooms.find(context, id) ?? tasks.find(context, id))?.roomNumber ?? guestName(guests.find(context, id)),
  );
  // The stored summary wins, even an empty one; nameOf runs just for records whose summary is null
  // or undefined.
  return auditRecords.latest(context, MOST_AUDIT_EVENTS, { entityType: { in: HOTEL_ENTITIES } }).map((record) => ({
    auditId: record.auditId,
    timestamp: record.createdAt,
    userName: record.actorName,
    action: record.action,
    entity: record.entityType.replace('hotel_', ''),
    details: record.summary ?? nameOf(record.entityId),
  }));
}

export const officeArea = defineArea({
  modules: ['hotel'],
  dueWork: [keepSnapshots],
  routes: [
    serve('GET /hotel/overview', needs('overview.read'), overviewOf),

    serve('GET /hotel/metrics/:metric', needs('analytics.read'), (context) => {
      // A Map holds just the metrics' own keys, so a path such as "constructor" counts as missing
      // instead of finding an inherited function.
      const valueOf = new Map(Object.entries(METRICS)).get(context.params.metric) ?? refuseAsMissing('metric');
      const { from, to } = validate(rangeInput, context.query);
      return {
        series: figuresByDay(context, from, to).map((figures) => ({ date: figures.date, value: valueOf(figures) })),
      };
    }),

    serve('GET /hotel/snapshots', needs('snapshots.read'), (context) => ({
      snapshots: snapshots.list(context).toReversed(),
    })),

    serve('GET /hotel/audit-log', needs('audit-log.read'), (context) => ({ events: auditEvents(context) })),

    serve('GET /hotel/shifts', needs('shifts.read'), (context) => ({ shifts: shifts.list(context).toReversed() })),

    serve('GET /hotel/shifts/current', needs('shifts.read'), (context) => ({ shift: openShift(context) ?? null })),

    serve('POST /hotel/shifts', { ...needs('shifts.write'), body: opening }, (context) => {
      if (openShift(context)) refuse(409, 'shift_open', ['A shift is already open.', 'Kuna zamu iliyo wazi tayari.']);
      // The id and opening time come after the spread, so the body can't set them.
      const shift = shifts.insert(context, {
        ...context.body,
        shiftId: crypto.randomUUID(),
        openedAt: now().toISOString(),
      });
      audit(context, shifts, shift.shiftId, 'opened', shift.shiftId.slice(0, 8));
      return shift;
    }),

    serve('POST /hotel/shifts/:shiftId/close', { ...needs('shifts.write'), body: closing }, (context) => {
      const { shiftId, closedAt, note } = shifts.get(context, context.params.shiftId);
      // Closing twice would overwrite the counted cash and the closing time.
      if (closedAt) refuse(409, 'shift_closed', ['This shift is already closed.', 'Zamu hii imeshafungwa.']);
      audit(context, shifts, shiftId, 'closed', shiftId.slice(0, 8));
      // Keeps the opening note: "a" and "b" become "a · b", while an empty note leaves no stray
      // separator.
      return shifts.update(context, shiftId, {
        closingCash: context.body.closingCash,
        closedAt: now().toISOString(),
        note: [note, context.body.note].filter(Boolean).join(' · '),
      });
    }),
  ],
});
