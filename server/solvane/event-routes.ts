/*
 * Creates, edits, trashes, restores and purges events, and adds the meetings that fall due from
 * the schedules in an event's plan. An edit runs in a fixed order: the changes are noted against
 * the event as it was, the new values are stored, the card days are moved along with the date, and
 * due meetings are made from the stored result. makeScheduledMeetings makes due meetings for a
 * whole tenant without an edit. Trashed events are reached through trashOf, which limits them to
 * those the member may open.
 */
import { randomBytes } from 'node:crypto';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { day, optionalDay, requiredName, wholeNumber } from '#contract/field-shapes.ts';
import type { EventSettings, FamilyEvent } from '#contract/solvane/event.ts';
import { nextMeetingOf } from '#contract/solvane/meeting.ts';
import type { Plan } from '#contract/solvane/plan.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { smsToAll } from './cards/card-sending.ts';
import { moveCardDays } from './cards/card-settings.ts';
import { optionalShortText, shillings } from './input-shapes.ts';
import { activity, admins, events, mayOpen, openEvent, purgeEvent } from './records.ts';
import { summaryOf } from './standing.ts';
import { changesOf, noteActivity } from './trail.ts';

const details = v.object({
  title: requiredName(inBoth(['Enter the name of the event.', 'Weka jina la tukio.'])),
  coupleNames: optionalShortText,
  eventDate: optionalDay,
  venue: optionalShortText,
  eventType: optionalShortText,
});

/** The plan is the page's own document. Only what the server acts on is checked. */
const planParts = v.looseObject({
  meetings: v.optional(v.array(v.looseObject({ id: v.string() }))),
  meetingSeries: v.optional(
    v.array(
      v.looseObject({
        id: v.string(),
        weekday: wholeNumber(0, 6),
        intervalWeeks: wholeNumber(1, 52),
        timeOfDay: v.pipe(v.string(), v.isoTime()),
        firstOrdinal: wholeNumber(1),
        startsOn: day,
        until: day,
      }),
    ),
  ),
});

const cardCut = v.optional(v.union([shillings, v.literal('')]));
const groupName = optionalShortText;

/**
 * The plan is only tested against planParts and passed on as it was sent, so keys that the server
 * does not know survive. The other settings are cut down to the keys listed here.
 */
const settingsInput = v.object({
  guestGroups: v.optional(v.array(v.object({ key: groupName, name: groupName, nameSw: groupName, nameEn: groupName }))),
  familyPledgeAmountTzs: v.optional(shillings),
  familyPaidAmountTzs: v.optional(shillings),
  committeeMinPledgeTzs: v.optional(shillings),
  cardSingleFromTzs: cardCut,
  cardDoubleFromTzs: cardCut,
  maandalizi: v.optional(
    v.custom<Partial<Plan>>((plan) => v.is(planParts, plan), inBoth(['The plan is not valid.', 'Mpango si sahihi.'])),
  ),
});

function makeDueMeetings(context: TenantContext, event: FamilyEvent): void {
  const plan = event.settings?.maandalizi;
  const schedules = plan?.meetingSeries ?? [];
  // Each schedule keeps its place in this list, with a gap where nothing is due. If only the
  // second of schedules A, B and C is due, one meeting is added and the schedules become A, the
  // returned B and C.
  const due = schedules.map(nextMeetingOf);
  const made = due.flatMap((next) => next?.meeting ?? []);
  if (made.length === 0) return;
  const maandalizi = {
    ...plan,
    meetings: [...(plan?.meetings ?? []), ...made],
    meetingSeries: schedules.map((series, place) => due[place]?.series ?? series),
  };
  // Meetings and their schedules are written in one update, so a meeting is not stored without the
  // schedule that came back with it. The whole settings object is written from the event passed
  // in, so that event has to be the current one.
  events.update(context, event.id, { settings: { ...event.settings, maandalizi } });
  for (const { title } of made) noteActivity(context, event, 'meeting.create', { title });
}

export function makeScheduledMeetings(context: TenantContext): void {
  for (const event of events.list(context)) makeDueMeetings(context, event);
}

/**
 * Has to be given the event as it was before the edit, since its settings are the old side of each
 * comparison.
 */
function noteSettings(context: TenantContext, event: FamilyEvent, settings: EventSettings): void {
  const { maandalizi, guestGroups = [], ...amounts } = settings;
  const before = event.settings ?? {};
  const changes = changesOf(before, amounts);
  if (Object.keys(changes).length > 0) noteActivity(context, event, 'settings.update', { changes });
  if (JSON.stringify(maandalizi) !== JSON.stringify(before.maandalizi)) noteActivity(context, event, 'plan.update', {});
  // New groups are expected at the end of the list. With 3 groups before and 5 now, the last two
  // are noted, while renaming one of the 3 notes nothing. An event without groups so far has all
  // of them noted.
  for (const { name } of guestGroups.slice(before.guestGroups?.length)) {
    noteActivity(context, event, 'group.create', { label: name });
  }
}

const trashOf = (context: MemberContext) => events.listTrash(context).filter((event) => mayOpen(context, event));

function trashedEvent(context: MemberContext & { params: { trashId: string } }): FamilyEvent {
  // An event that the member may not open is refused exactly like an unknown id.
  return trashOf(context).find(({ id }) => id === context.params.trashId) ?? refuseAsMissing('event');
}

export const eventRoutes = [
  serve('GET /solvane/events', (context) => ({
    events: events.list(context).filter((event) => mayOpen(context, event)),
  })),

  serve('POST /solvane/events', { body: details }, (context) => {
    // Sixteen random bytes give a token of 22 characters that fits into a link. The public claim
    // routes find the event by it.
    const publicToken = randomBytes(16).toString('base64url');
    const event = events.insert(context, { ...context.body, publicToken, settings: {} });
    const { userId, fullName, email, phone } = context.member;
    admins.insert(context, { eventId: event.id, userId, displayName: fullName, email, phone, role: 'super_admin' });
    noteActivity(context, event, 'event.create', { title: event.title });
    return { event };
  }),

  serve('GET /solvane/events/:eventId', (context) => {
    const event = openEvent(context);
    return { event, summary: summaryOf(context, event) };
  }),

  serve(
    'PUT /solvane/events/:eventId',
    { body: v.partial(v.object({ ...details.entries, settings: settingsInput })) },
    (context) => {
      const event = openEvent(context);
      const { settings, ...edit } = context.body;
      const changes = changesOf(event, edit);
      if (Object.keys(changes).length > 0) noteActivity(context, event, 'event.update', { changes });
      if (settings) noteSettings(context, event, settings);
      // The update returns the new record and leaves the opened event as the old side, and
      // moveCardDays needs both to work out by how many days the event moved.
      const stored = events.update(context, event.id, context.body);
      moveCardDays(context, event, stored);
      // Takes the stored record, not the opened one, whose old settings would otherwise be written
      // over those just saved.
      makeDueMeetings(context, stored);
      return { ok: true };
    },
  ),

  serve('DELETE /solvane/events/:eventId', (context) => {
    const event = openEvent(context);
    noteActivity(context, event, 'event.delete', { title: event.title });
    // A restore must not go on with what was stopped long ago.
    smsToAll.merge(context, event, { waiting: [] });
    // The event only moves to the trash here, from where it can be restored until purgeEvent is
    // called for it.
    events.trash(context, event.id);
    return { ok: true };
  }),

  serve('GET /solvane/events/:eventId/activity', (context) => ({
    entries: activity.latest(context, pagingOf(context.query).limit, { eventId: openEvent(context).id }),
  })),

  serve('GET /solvane/trash', (context) => ({
    entries: trashOf(context).map(({ id, title, deletedAt }) => ({ id, title, deletedAt })),
  })),

  serve('POST /solvane/trash/empty', (context) => {
    // Emptying purges what this member may open, so other events of the tenant can remain in the
    // trash.
    for (const { id } of trashOf(context)) purgeEvent(context, id);
    return { ok: true };
  }),

  serve('POST /solvane/trash/:trashId/restore', (context) => {
    // trashedEvent runs first and refuses an id that is not in the member's view of the trash, so
    // nothing is restored by its bare id.
    const event = events.restore(context, trashedEvent(context).id);
    noteActivity(context, event, 'event.restore', { title: event.title });
    return { ok: true };
  }),

  serve('DELETE /solvane/trash/:trashId', (context) => {
    purgeEvent(context, trashedEvent(context).id);
    return { ok: true };
  }),
];
