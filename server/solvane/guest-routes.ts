/*
 * Keeps the guest list of an event: guests are added, corrected and removed, given the minimum
 * pledge, or moved between groups. What a guest has paid is not edited here; standingOf works it
 * out, and the PUT handler needs that view to tell a declared "paid in full" from one that
 * payments earned. A correction also reaches committee members picked from the guests, and the
 * keys a person was known by are kept for later recognition. Group keys are checked before the
 * first write, and texts to guests go out after it.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { emailAddress, optionalLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { DEFAULT_GROUP, groupOf, type Guest, guestGroups, hasPhone, pledgeOf } from '#contract/solvane/guest.ts';
import { personKey } from '#contract/solvane/same-guest.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { phoneNumber, shillings } from './input-shapes.ts';
import { shillingsText, textPerson } from './messages.ts';
import { committeeMembers, guests, openEvent, payments } from './records.ts';
import { standingOf } from './standing.ts';
import { changesOf, noteActivity } from './trail.ts';

const flag = v.optional(v.boolean(), false);
/**
 * Missing and empty differ: without a list chosenGuests falls back on the group, while an empty
 * list names nobody.
 */
const guestIds = v.optional(v.array(v.string()));

/**
 * Shared by POST and PUT. The defaults hold for an edit too, so a PUT without pledge or group
 * writes 0 and DEFAULT_GROUP instead of keeping the stored values. The empty text is allowed for
 * the email so that a cleared form field passes.
 */
const guestInput = v.object({
  fullName: requiredName(inBoth(['Enter the full name.', 'Weka jina kamili.'])),
  phone: v.optional(phoneNumber),
  email: v.optional(
    v.union([v.literal(''), emailAddress], inBoth(['Not a valid email address.', 'Barua pepe si sahihi.'])),
  ),
  pledgeAmountTzs: v.optional(shillings, 0),
  notes: optionalLongText,
  guestGroup: v.optional(shortText, DEFAULT_GROUP),
  companionName: v.optional(shortText),
  companionPhone: v.optional(phoneNumber),
  notifyGuest: flag,
});

const newGuest = v.object({ ...guestInput.entries, ticketType: v.optional(v.picklist(['single', 'double'])) });
const guestEdit = v.object({ ...guestInput.entries, markedPaidFull: flag, welcomeGuest: flag });

const move = v.object({
  guestGroup: shortText,
  guestIds,
  fromGuestGroup: v.optional(shortText),
  onlyNoPledge: flag,
});

/**
 * Handlers call this before they write, so that a guest is not stored under a key that the event's
 * settings do not list.
 */
function requireGroup(event: FamilyEvent, key: string): void {
  if (guestGroups(event.settings, 'en').some((group) => group.key === key)) return;
  refuse(400, 'unknown_group', ['This event has no such guest group.', 'Tukio hili halina kundi hilo la waalikwa.']);
}

/**
 * The pledge sentence is left out at zero. A pledge of 50000 adds "Ahadi yako ni TSh 50,000."
 */
function pledgeText(event: FamilyEvent, guest: Guest): string {
  const pledge = pledgeOf(guest) > 0 ? ` Ahadi yako ni ${shillingsText(pledgeOf(guest))}.` : '';
  return `Ndugu ${guest.fullName}, taarifa zako za ${event.title} zimehifadhiwa.${pledge} Asante.`;
}

const welcomeText = (event: FamilyEvent, guest: Guest) =>
  `Ndugu ${guest.fullName}, karibu! Umeongezwa kwenye orodha ya waalikwa wa ${event.title}.`;

/** The guests named by id, else those of one group. */
function chosenGuests(context: TenantContext, event: FamilyEvent, ids: string[] | undefined, group?: string): Guest[] {
  if (!ids && !group)
    refuse(400, 'invalid_request', ['Name the guests or their group.', 'Taja waalikwa au kundi lao.']);
  // Ids win over the group when both are sent. The filter runs over the guests of this event, so
  // an id from elsewhere matches nothing instead of failing.
  const named = new Set(ids);
  return guests.of(context, event).filter((guest) => (ids ? named.has(guest.id) : groupOf(guest) === group));
}

/** A committee member who was picked from the guests holds a copy of the name and number, which a correction reaches too. */
function correctMembers(context: TenantContext, before: Guest, { fullName, phone }: Guest): void {
  // Name and number are judged separately, and each follows only while it still equals the guest's
  // old value. If the guest Asha becomes Aisha, a member still called Asha is renamed, but one
  // entered as Mama Asha keeps that name. A missing and an empty phone count as equal.
  for (const member of committeeMembers.list(context, { guestId: before.id })) {
    committeeMembers.update(context, member.id, {
      ...(member.fullName === before.fullName && { fullName }),
      ...((member.phone ?? '') === (before.phone ?? '') && { phone: phone ?? '' }),
    });
  }
}

/** Whoever is again called what they were called before bore the name since then by a slip: that person may be another. */
function formerKeys(before: Guest, after: Guest): string[] {
  // With former keys A and B and the current key C, a change to D gives A, B, C. A change back to
  // B finds it at place 1 and keeps only A, so B and the later C are dropped.
  const known = [...(before.formerKeys ?? []), personKey(before)];
  const place = known.indexOf(personKey(after));
  return place < 0 ? known : known.slice(0, place);
}

export const guestRoutes = [
  serve('GET /solvane/events/:eventId/guests', (context) => ({
    guests: standingOf(context, openEvent(context)).guests.toReversed(),
  })),

  serve('POST /solvane/events/:eventId/guests', { body: newGuest }, (context) => {
    const event = openEvent(context);
    const { notifyGuest, ...input } = context.body;
    requireGroup(event, input.guestGroup);
    const guest = guests.insert(context, { ...input, eventId: event.id });
    // A zero pledge becomes undefined, so the entry shows no amount rather than 0.
    noteActivity(context, event, 'guest.create', { fullName: guest.fullName, amountTzs: pledgeOf(guest) || undefined });
    return { guest, notice: notifyGuest ? textPerson(context, guest.phone, pledgeText(event, guest)) : undefined };
  }),

  serve('PUT /solvane/events/:eventId/guests/:guestId', { body: guestEdit }, (context) => {
    const event = openEvent(context);
    const before = guests.within(context, event, context.params.guestId);
    const { notifyGuest, welcomeGuest, ...edit } = context.body;
    requireGroup(event, edit.guestGroup);
    // The form sends back a status that the payments earned. That is no declaration, and must go on following them.
    const shown = standingOf(context, event).guests.find(({ id }) => id === before.id);
    // Example: a guest pledged 100000 and paid it all, so the form shows "paid" and sends the mark
    // back as true. Stored as it came, it would hold even after a payment was removed.
    if (!shown?.markedPaidFull && shown?.paymentStatus === 'paid') edit.markedPaidFull = false;

    // Nor is a mark that a payment left, so a pledge that was raised beside it is open.
    const isDeclared = edit.markedPaidFull && !shown?.markedPaidFull;
    // A payment can be moved to another guest by an edit in payment-routes.ts. Its id stays with
    // the mark only while that payment still names this guest.
    const isTheirs = payments.find(context, before.closedByPaymentId)?.guestId === before.id;
    // Until that pledge is corrected the form shows no mark, so it takes none back.
    edit.markedPaidFull ||= !shown?.markedPaidFull && before.markedPaidFull === true;
    // The closing fields are written only for a new declaration: the pledge as it stands in this
    // edit, and 0 for the amount, since no payment made the declaration. For other edits they stay
    // out of the update.
    const guest = guests.update(context, before.id, {
      ...edit,
      ...(isDeclared && {
        closedPledgeTzs: edit.pledgeAmountTzs,
        closedByTzs: 0,
        closedByPaymentId: isTheirs ? before.closedByPaymentId : undefined,
      }),
    });
    // The key is compared on the stored guest, which is why the former keys need a second update.
    if (personKey(before) !== personKey(guest))
      guests.update(context, guest.id, { formerKeys: formerKeys(before, guest) });
    correctMembers(context, before, guest);
    noteActivity(context, event, 'guest.update', { fullName: guest.fullName, changes: changesOf(before, edit) });
    // At most one text goes out, and this one comes before the welcome.
    if (notifyGuest) return { notice: textPerson(context, guest.phone, pledgeText(event, guest)) };
    // The welcome is for a guest who had no usable phone until this edit; someone who had one is
    // not welcomed again.
    if (welcomeGuest && !hasPhone(before))
      return { notice: textPerson(context, guest.phone, welcomeText(event, guest)) };
    return {};
  }),

  serve('DELETE /solvane/events/:eventId/guests/:guestId', (context) => {
    const event = openEvent(context);
    const { id: guestId, fullName } = guests.within(context, event, context.params.guestId);
    // Payments point to their guest by id, and payment-routes.ts reads the name through it, so a
    // guest with payments has to stay.
    if (payments.count(context, { eventId: event.id, guestId }) > 0) {
      refuse(409, 'guest_has_payments', [
        'This guest has payments. Delete those first.',
        'Mwalikwa huyu ana malipo. Yafute kwanza.',
      ]);
    }
    // The members remain on their committees with their own copy of name and number; only the link
    // to the guest is cleared.
    for (const { id } of committeeMembers.list(context, { guestId })) {
      committeeMembers.update(context, id, { guestId: undefined });
    }
    guests.remove(context, guestId);
    noteActivity(context, event, 'guest.delete', { fullName });
    return { ok: true };
  }),

  serve(
    'POST /solvane/events/:eventId/guests/apply-min-pledge',
    { body: v.object({ guestIds, guestGroup: v.optional(shortText) }) },
    (context) => {
      const event = openEvent(context);
      // A minimum of 0 counts as not set, just like a missing one.
      const amountTzs =
        event.settings?.committeeMinPledgeTzs ||
        refuse(409, 'minimum_not_set', ['Set the committee minimum first.', 'Weka kwanza kima cha chini cha kamati.']);
      const chosen = chosenGuests(context, event, context.body.guestIds, context.body.guestGroup);
      // Existing pledges are left alone, even below the minimum: with 50000 as minimum, a guest at
      // 0 gets 50000 and one at 20000 keeps 20000. Running it twice therefore changes nobody a
      // second time.
      const unpledged = chosen.filter((guest) => pledgeOf(guest) <= 0);
      for (const { id } of unpledged) guests.update(context, id, { pledgeAmountTzs: amountTzs });
      noteActivity(context, event, 'guest.apply_minimum', { label: String(unpledged.length), amountTzs });
      return { applied: unpledged.length, amountTzs };
    },
  ),

  serve('POST /solvane/events/:eventId/guests/move-group', { body: move }, (context) => {
    const event = openEvent(context);
    const { guestGroup, fromGuestGroup, onlyNoPledge } = context.body;
    requireGroup(event, guestGroup);
    // Guests already in the target group are left out, so the count returned tells real moves.
    // With onlyNoPledge, a guest with a pledge above 0 stays too.
    const moving = chosenGuests(context, event, context.body.guestIds, fromGuestGroup).filter(
      (guest) => groupOf(guest) !== guestGroup && !(onlyNoPledge && pledgeOf(guest) > 0),
    );
    for (const { id } of moving) guests.update(context, id, { guestGroup });
    noteActivity(context, event, 'guest.move', { moved: moving.length, guestGroup });
    return { moved: moving.length };
  }),
];
