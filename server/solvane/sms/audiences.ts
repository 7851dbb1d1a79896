/*
 * Turns the audience chosen for an SMS into people and the values for their placeholders. Callers
 * go from peopleOf, which also returns those without a phone, to reachable, which drops and
 * merges, and then to variablesOf for each person left. Committee members are given the shape of a
 * guest, so the later steps treat both alike.
 */
import { formatDayFirst } from '#contract/calendar-day.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { addedIn } from '#contract/solvane/added-window.ts';
import { owedBy } from '#contract/solvane/event-totals.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { groupOf, type Guest, guestAudienceTest, isAudience, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { isCommitteeLeader } from '#contract/solvane/organisers.ts';
import { personKey } from '#contract/solvane/same-guest.ts';
import { type JobAudience, SMS_AUDIENCES, type SMS_VARS } from '#contract/solvane/sms-job.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { cardTypeReader } from '../cards/card-book.ts';
import { shillingsText } from '../messages.ts';
import { committeeMembers } from '../records.ts';
import { standingOf } from '../standing.ts';

export const isJobAudience = (key: string) =>
  key === 'guest' || isAudience(key) || SMS_AUDIENCES.some((one) => one === key);

function guestTest(
  context: TenantContext,
  event: FamilyEvent,
  { audience, guestId }: JobAudience,
): (guest: Guest) => boolean {
  // Without a guestId this matches nobody.
  if (audience === 'guest') return ({ id }) => id === guestId;
  // Someone marked as paid is left out even when no money is recorded for them.
  if (audience === 'unpaid') return (guest) => paidOf(guest) <= 0 && guest.paymentStatus !== 'paid';
  if (!audience.startsWith('card_')) return guestAudienceTest(audience === 'familia_owing' ? 'familia' : audience);
  // The reader is made once and shared by the test of every guest. It gives an empty string for a
  // guest without a card, which is what 'card_holders' looks for; a type 'x' answers to 'card_x'.
  const typeOf = cardTypeReader(context, event);
  return (guest) => (audience === 'card_holders' ? typeOf(guest) !== '' : audience === `card_${typeOf(guest)}`);
}

/** Everyone in an audience, with or without a phone. */
export function peopleOf(
  context: TenantContext,
  event: FamilyEvent,
  chosen: JobAudience,
  guests = standingOf(context, event).guests,
): Guest[] {
  const { audience, committeeId = '*', committeeRole = 'all', guestGroup, addedWindow } = chosen;
  // The guest group, a comma-separated list, and the added window apply only on this side. A
  // committee audience is narrowed by committee and role instead.
  if (audience !== 'committee') {
    const groups = guestGroup?.split(',');
    return guests
      .filter(guestTest(context, event, chosen))
      .filter(addedIn(addedWindow))
      .filter((guest) => groups?.includes(groupOf(guest)) ?? true);
  }
  // Any role other than 'all' and 'leaders' selects the members who are not leaders.
  return committeeMembers
    .of(context, event)
    .filter((member) => committeeId === '*' || committeeId.split(',').includes(member.committeeId))
    .filter((member) => committeeRole === 'all' || isCommitteeLeader(member) === (committeeRole === 'leaders'))
    .map((member): Guest => {
      const guest = guests.find(({ id }) => id === member.guestId);
      // The guest's fields overwrite the member's, so pledge and payments come from the guest
      // record. The phone is the exception: the member's own goes first. A member with no matching
      // guest keeps just the member fields.
      return { ...member, ...guest, phone: member.phone || guest?.phone };
    });
}

export type Reachable = Guest & { phone: string };

/** Those who can be reached, each once: a couple may share a number. */
export function reachable(people: readonly Guest[]): Reachable[] {
  const found = people.flatMap((person): [string, Reachable][] => {
    const { phone } = person;
    return phone && isReachablePhone(phone) ? [[personKey(person), { ...person, phone }]] : [];
  });
  // When two share a key, the later person's details are kept, in the earlier one's place.
  return [...new Map(found).values()];
}

/**
 * The return type ties the keys to SMS_VARS, so a variable added there will not compile until it
 * gets a value here.
 */
export function variablesOf(event: FamilyEvent, person: Guest): Record<keyof typeof SMS_VARS, string> {
  return {
    jina: person.fullName,
    tukio: event.title,
    tarehe: formatDayFirst(event.eventDate),
    mahali: event.venue ?? '',
    ahadi: shillingsText(pledgeOf(person)),
    salio: shillingsText(owedBy(person)),
    kima: shillingsText(event.settings?.committeeMinPledgeTzs ?? 0),
    simu: person.phone ?? '',
  };
}
