/*
 * Defines every automatic message of an event: its default wording, its timing and the function
 * that says who is due. Such a function gets a scene, a picture of the event at one day and hour,
 * and returns occasions, each with a key, people and values for the text. It does not know who has
 * been told already; the caller turns the keys into message ids and filters by them. The same
 * functions therefore serve for sending now, for previews and for looking at days ahead.
 */
import { calendarDay, dayAndTimeOf, daysBetween, formatDayFirst } from '#contract/calendar-day.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import type { RuleKey, RuleWording } from '#contract/solvane/automation.ts';
import { owedBy } from '#contract/solvane/event-totals.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import {
  COMMITTEE_GROUP,
  groupOf,
  type Guest,
  guestAudienceTest,
  isFamily,
  paidOf,
  pledgeOf,
} from '#contract/solvane/guest.ts';
import { isLive, type Meeting } from '#contract/solvane/meeting.ts';
import type { JobAudience } from '#contract/solvane/sms-job.ts';
import { shillingsText } from '../messages.ts';

/** What a rule looks at to say who is due. */
export interface Scene {
  event: FamilyEvent;
  /**
   * A calendar day as text with the year first, so that it can be compared and joined with a time.
   */
  day: string;
  /**
   * The hour in East Africa. Forecasts pass at least 7, so they show what a morning run would
   * find.
   */
  hour: number;
  /** Until the event; not a number while it has no date. */
  daysLeft: number;
  inCardDays: boolean;
  guests: Guest[];
  totals: { pledged: number; outstanding: number };
  /**
   * Picks an audience from this scene's guests.
   */
  people: (audience: JobAudience) => Guest[];
}

/** Each of the people hears of an occasion once. */
export interface Occasion {
  /**
   * Distinguishes this occasion from others of the same rule and event. It becomes part of the
   * stored run id, so changing how a key is built makes people who were already told look untold.
   */
  key: string;
  people: Guest[];
  /**
   * Fills placeholders in the text, and wins over the event's and the person's own values of the
   * same name.
   */
  values?: Record<string, string>;
}

/**
 * The offset and the start time are those in force for the event, which may differ from the
 * table's defaults. An empty result means that nothing is due.
 */
type Due = (scene: Scene, rule: { offsetDays: number; activeSince: string }) => Occasion[];
type Words = [swahili: string, english: string];

export interface RuleKind extends RuleWording {
  trigger: string;
  /** The set-up step without which it finds nobody. */
  needs?: string;
  due: Due;
}

function rule(trigger: string, offsetDays: number, [bodySw, bodyEn]: Words, due: Due, needs?: string): RuleKind {
  return { trigger, offsetDays, bodySw, bodyEn, due, needs };
}

/**
 * The key is fixed, so a guest is invited once per event, even if the date moves. Guests added
 * before the rule was switched on are left out, and so are those without a creation time, as ''
 * sorts before any start time. An event without a date still invites, because a comparison with
 * NaN is false.
 */
const newGuests: Due = ({ guests, daysLeft }, { activeSince }) =>
  daysLeft < 0 ? [] : [{ key: 'invite', people: guests.filter(({ createdAt = '' }) => createdAt >= activeSince) }];

/**
 * The start time is part of the key, so a meeting that is moved is announced again to people who
 * heard of the old time.
 */
function meetingOccasion({ people, day }: Scene, meeting: Meeting): Occasion {
  const { committeeIds = [], guestGroups = [], startsAt } = meeting;
  const members = committeeIds.length > 0 ? people({ audience: 'committee', committeeId: committeeIds.join(',') }) : [];
  // Committees alone mean their members, guest groups alone mean those groups, and both mean both.
  // A meeting that names neither is for all guests.
  const isForGuests = guestGroups.length > 0 || committeeIds.length === 0;
  const guests = isForGuests ? people({ audience: 'all', guestGroup: guestGroups.join(',') || undefined }) : [];
  return {
    key: `${meeting.id}@${startsAt}`,
    people: [...members, ...guests],
    values: {
      kikao: `Kikao cha ${meeting.title}`,
      tarehe: formatDayFirst(calendarDay(startsAt)),
      saa: dayAndTimeOf(startsAt).slice(11),
      mahali: meeting.location ?? '',
      siku: String(daysBetween(day, calendarDay(startsAt))),
    },
  };
}

/**
 * Drops meetings that are no longer live or have already begun. Times are compared as text, hence
 * the padding: unpadded, '9' would sort after '10'. The scene knows whole hours, so a meeting at
 * 09:30 still counts as ahead during hour 9 and no longer at hour 10.
 */
function meetingsAhead(scene: Scene, isDue: (daysAway: number) => boolean): Occasion[] {
  const moment = `${scene.day}T${String(scene.hour).padStart(2, '0')}:00`;
  return (scene.event.settings?.maandalizi?.meetings ?? [])
    .filter((meeting) => isLive(meeting) && dayAndTimeOf(meeting.startsAt) > moment)
    .filter(({ startsAt }) => isDue(daysBetween(scene.day, calendarDay(startsAt))))
    .map((meeting) => meetingOccasion(scene, meeting));
}

/**
 * Shared by the announcement and the day reminders. When both fall due in one run the texts come
 * out identical, which is how `runAutomations` recognises the repeat.
 */
const MEETING_WORDS: Words = [
  'Ndugu {jina}, {kikao} ni {tarehe} saa {saa}, {mahali}. Karibu.',
  'Dear {jina}, {kikao} is on {tarehe} at {saa}, {mahali}. Welcome.',
];

/**
 * `days` is just the default. The test uses the offset handed in at run time, so an event's own
 * setting takes effect.
 */
const beforeMeeting = (days: number) =>
  rule(
    'before_meeting',
    days,
    MEETING_WORDS,
    (scene, { offsetDays }) => meetingsAhead(scene, (away) => away === offsetDays),
    'meetings',
  );

/** The card days have reminders of their own, so the countdown pauses for them. */
const countdown: Due = ({ event, guests, daysLeft, inCardDays }, { offsetDays }) =>
  daysLeft === offsetDays && !inCardDays ? [{ key: event.eventDate ?? '', people: guests }] : [];

const COUNTDOWN_WORDS: Words = [
  'Ndugu {jina}, zimebaki siku {siku} kufikia {tukio}, tarehe {tarehe}, {mahali}. Karibu sana.',
  'Dear {jina}, {siku} days to go to {tukio} on {tarehe}, {mahali}. You are most welcome.',
];

/**
 * The countdown is due on the exact day, so a day without a run is not made up for later. An event
 * with no date has NaN days left, which equals no offset. The event date is the key, so a
 * postponed event counts down afresh.
 */
const beforeEvent = (days: number, words = COUNTDOWN_WORDS, due = countdown) =>
  rule('before_event', days, words, due, 'eventDate');

/**
 * Splits the day into two occasions by giving them different keys: nothing before 7, one key from
 * 7 to 14, another from 15. If the first run of the day is at 16, people get the afternoon message
 * and the morning one is not made up. The pause for card days applies here too, through
 * `countdown`.
 */
const twiceOnTheDay: Due = (scene, timing) =>
  (scene.hour < 7 ? [] : countdown(scene, timing)).map((occasion) => ({
    ...occasion,
    key: `${occasion.key}@${scene.hour < 15 ? 7 : 15}`,
  }));

/**
 * Days left turn negative after the event, so an offset of 1 matches -1, the day after. An offset
 * of 0 means the day itself, since -0 equals 0.
 */
const afterEvent: Due = ({ event, guests, daysLeft }, { offsetDays }) =>
  daysLeft === -offsetDays ? [{ key: event.eventDate ?? '', people: guests }] : [];

/** Every so many days from the day on which it was switched on, until the event. */
function recurring(
  days: number,
  words: Words,
  find: (scene: Scene) => Omit<Occasion, 'key'>,
  needs?: string,
): RuleKind {
  // With an offset of 2, a rule switched on on the 1st is due on the 1st, 3rd and 5th. The floor
  // of 1 turns an offset of 0 into daily; the remainder by 0 is NaN and would never match. The
  // event day itself is already too late, while an event without a date keeps going. With the day
  // as key, a person hears once a day however often the rules run.
  const due: Due = (scene, { offsetDays, activeSince }) =>
    scene.daysLeft <= 0 || daysBetween(calendarDay(activeSince), scene.day) % Math.max(1, offsetDays) !== 0
      ? []
      : [{ key: scene.day, ...find(scene) }];
  return rule('recurring_days', days, words, due, needs);
}

const inCommittee = (guest: Guest) => groupOf(guest) === COMMITTEE_GROUP;
/**
 * Leaves out committee members and family because they have contribution requests of their own, in
 * other words.
 */
const isInvitee = (guest: Guest) => !inCommittee(guest) && !isFamily(guest);
/**
 * Someone marked as paid counts as having given, even when no amount is recorded.
 */
const hasGivenNothing = (guest: Guest) => paidOf(guest) <= 0 && guest.paymentStatus !== 'paid';

/**
 * Builds a finder for `recurring` that keeps the guests who pass every test given.
 */
function among(...tests: ((guest: Guest) => boolean)[]) {
  return ({ guests }: Scene) => ({ people: guests.filter((guest) => tests.every((test) => test(guest))) });
}

/**
 * The larger of pledge and payment counts: with a minimum of 50,000, someone who pledged 30,000
 * but paid 60,000 is not reminded. Without a minimum the limit is 0, so nobody falls below it.
 */
function belowMinimum({ event, guests }: Scene) {
  const minimum = event.settings?.committeeMinPledgeTzs ?? 0;
  return { people: guests.filter((guest) => inCommittee(guest) && Math.max(pledgeOf(guest), paidOf(guest)) < minimum) };
}

/**
 * Here the two amounts are the totals of the whole event, not the reader's own. They replace the
 * personal ones because an occasion's values are applied last.
 */
const progressFor =
  (audience: JobAudience) =>
  ({ people, totals }: Scene) => ({
    people: people(audience),
    values: { ahadi: shillingsText(totals.pledged), salio: shillingsText(totals.outstanding) },
  });

/** An open task's contact is its owner when they sit on a committee, and else its vendor. */
function openTasks(contact: 'owner' | 'vendor'): Due {
  // Both task rules run this on the same tasks, and each keeps its own kind of contact. For the
  // other kind the occasion has no people, so nothing is sent.
  return ({ event, daysLeft, people }, { offsetDays }) => {
    if (daysLeft !== offsetDays) return [];
    const members = people({ audience: 'committee' });
    const tasks = (event.settings?.maandalizi?.items ?? []).filter(
      ({ status }) => status !== 'done' && status !== 'cancelled',
    );
    return tasks.map((task) => {
      const fullName = task.contactName ?? task.vendorName ?? '';
      // A phone decides the match when there is one, and the name is compared only without it. Two
      // people with the same name but different numbers are therefore not confused.
      const phone = normalizePhone(task.contactPhone ?? task.vendorPhone);
      const owner = members.find((member) => (phone ? member.phone === phone : member.fullName === fullName));
      // A vendor is not on the guest list, so a person is made up from the task, with the task's
      // id standing in for a guest's.
      const [owners, vendors] = owner ? [[owner], []] : [[], [{ id: task.id, fullName, phone }]];
      return {
        key: `${task.id}@${event.eventDate}`,
        people: contact === 'owner' ? owners : vendors,
        values: { kazi: task.title },
      };
    });
  };
}

/** These go out when a claim is reviewed, not on a day. */
const onClaim = (words: Words) => rule('on_claim', 0, words, () => []);

/**
 * The keys are stored with each event's choices and in run ids, so renaming one loses both. Order
 * matters as well: when two rules produce the same text for one phone, the earlier one sends it
 * and the later is noted as skipped. How often a recurring rule goes out follows from its number,
 * not its key: `balance_weekly` starts at every 2 days, `progress_weekly` at every 7. The last
 * argument names a step of `setupSteps`.
 */
export const RULES: Record<RuleKey, RuleKind> = {
  guest_invite: rule(
    'on_guest_added',
    0,
    [
      'Ndugu {jina}, unakaribishwa kwenye {tukio}, tarehe {tarehe}, {mahali}.',
      'Dear {jina}, you are invited to {tukio} on {tarehe}, {mahali}.',
    ],
    newGuests,
    'guests',
  ),
  meeting_announce: rule(
    'on_meeting_scheduled',
    0,
    MEETING_WORDS,
    (scene) => meetingsAhead(scene, () => true),
    'meetings',
  ),
  meeting_4d: beforeMeeting(4),
  meeting_3d: beforeMeeting(3),
  meeting_2d: beforeMeeting(2),
  meeting_1d: beforeMeeting(1),
  meeting_0d: beforeMeeting(0),
  event_14d: beforeEvent(14),
  event_4d: beforeEvent(4),
  event_3d: beforeEvent(3),
  event_2d: beforeEvent(2),
  event_1d: beforeEvent(1, [
    'Ndugu {jina}, {tukio} ni kesho {tarehe}, {mahali}. Karibu sana.',
    'Dear {jina}, {tukio} is tomorrow, {tarehe}, at {mahali}.',
  ]),
  event_0d: beforeEvent(
    0,
    [
      'Ndugu {jina}, {tukio} ni leo, {mahali}. Tunakusubiri.',
      'Dear {jina}, {tukio} is today at {mahali}. See you there.',
    ],
    twiceOnTheDay,
  ),
  event_thankyou_1d: rule(
    'after_event',
    1,
    [
      'Ndugu {jina}, asante sana kwa kufanikisha {tukio}. Mungu akubariki.',
      'Dear {jina}, thank you for making {tukio} a success.',
    ],
    afterEvent,
    'eventDate',
  ),
  balance_weekly: recurring(
    2,
    [
      'Ndugu {jina}, ahadi yako kwa {tukio} ni {ahadi}; bado {salio}. Tunaomba uikamilishe.',
      'Dear {jina}, you pledged {ahadi} for {tukio}; {salio} remains.',
    ],
    among(inCommittee, (guest) => owedBy(guest) > 0),
    'committee',
  ),
  no_pledge_weekly: recurring(
    2,
    [
      'Ndugu {jina}, kama mwanakamati wa {tukio} tunaomba uweke ahadi yako. Asante.',
      'Dear {jina}, as a committee member of {tukio}, please make your pledge.',
    ],
    among(inCommittee, guestAudienceTest('no_pledge')),
    'committee',
  ),
  gave_no_pledge_weekly: recurring(
    2,
    [
      'Ndugu {jina}, asante kwa mchango wako kwa {tukio}. Karibu pia uweke ahadi yako.',
      'Dear {jina}, thank you for giving to {tukio}. You are welcome to pledge too.',
    ],
    among(inCommittee, guestAudienceTest('gave_no_pledge')),
    'committee',
  ),
  guest_contribution_weekly: recurring(
    2,
    [
      'Ndugu {jina}, tunaomba mchango wako kufanikisha {tukio}, tarehe {tarehe}. Asante.',
      'Dear {jina}, we ask for your contribution to {tukio} on {tarehe}.',
    ],
    among(isInvitee, hasGivenNothing),
    'guests',
  ),
  guest_topup_weekly: recurring(
    2,
    [
      'Ndugu {jina}, asante kwa mchango wako kwa {tukio}. Bado {salio} kukamilisha ahadi.',
      'Dear {jina}, thank you for giving to {tukio}. {salio} completes your pledge.',
    ],
    among(isInvitee, guestAudienceTest('partial')),
    'guests',
  ),
  familia_weekly: recurring(
    2,
    [
      'Ndugu {jina}, familia inaomba mchango wako kwa {tukio}, tarehe {tarehe}.',
      'Dear {jina}, the family asks for your contribution to {tukio} on {tarehe}.',
    ],
    among(isFamily, hasGivenNothing),
    'guests',
  ),
  committee_min: recurring(
    2,
    [
      'Ndugu {jina}, kima cha chini cha mwanakamati wa {tukio} ni {kima}. Tunaomba ukifikie.',
      'Dear {jina}, the committee minimum for {tukio} is {kima}.',
    ],
    belowMinimum,
    'minimum',
  ),
  progress_weekly: recurring(
    7,
    [
      '{tukio}: ahadi zimefikia {ahadi}, bado {salio}. Asante kwa ushirikiano.',
      '{tukio}: pledges stand at {ahadi}, with {salio} to come. Thank you.',
    ],
    progressFor({ audience: 'all' }),
    'guests',
  ),
  claim_approved: onClaim([
    'Ndugu {jina}, tumethibitisha {ahadi} kwa ajili ya {tukio}. Asante sana.',
    'Dear {jina}, we have confirmed {ahadi} for {tukio}. Thank you.',
  ]),
  claim_rejected: onClaim([
    'Ndugu {jina}, hatujathibitisha {ahadi}. Tafadhali wasiliana na kamati ya {tukio}.',
    'Dear {jina}, we could not confirm {ahadi}. Please contact the committee of {tukio}.',
  ]),
  task_vendor_7d: rule(
    'before_event',
    7,
    [
      'Habari {jina}, tunakukumbusha {kazi} kwa {tukio}, tarehe {tarehe}, {mahali}.',
      'Hello {jina}, a reminder of {kazi} for {tukio} on {tarehe}, {mahali}.',
    ],
    openTasks('vendor'),
    'eventDate',
  ),
  task_owner_10d: rule(
    'before_event',
    10,
    [
      'Ndugu {jina}, zimebaki siku {siku}. Jukumu lako: {kazi}. Tafadhali likamilishe.',
      'Dear {jina}, {siku} days to go. Your task: {kazi}.',
    ],
    openTasks('owner'),
    'eventDate',
  ),
  leaders_weekly: recurring(
    7,
    [
      'Viongozi wa {tukio}: ahadi {ahadi}, bado {salio}. Zimebaki siku {siku}.',
      'Leaders of {tukio}: pledged {ahadi}, outstanding {salio}. {siku} days to go.',
    ],
    progressFor({ audience: 'committee', committeeRole: 'leaders' }),
    'committee',
  ),
};
