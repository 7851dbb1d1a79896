/*
 * Records the money received for an event, who gave it and who holds it. The import also goes
 * through recordPayment, so payments from both ways get the same holder, date and recorder fields.
 * A payment may declare its guest paid in full although the sum falls short; closePledge then
 * stores that mark on the guest, together with the payment that caused it. Edits and removals
 * require a reason, which goes into the activity trail.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { longText, optionalDay, optionalLongText, shortText } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { ownStatus, pledgeOf } from '#contract/solvane/guest.ts';
import type { Holder, Payment, PaymentInput } from '#contract/solvane/payment.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { optionalShortText, shillings, someShillings } from './input-shapes.ts';
import { admins, guests, openEvent, payments } from './records.ts';
import { isMarkedPaid } from './standing.ts';
import { changesOf, noteActivity } from './trail.ts';

const reason = v.pipe(longText, v.nonEmpty(inBoth(['Give a reason.', 'Toa sababu.'])));

/**
 * The defaults hold for edits too: a PATCH without a method writes "mpesa".
 */
const paymentFields = {
  guestId: v.string(),
  method: v.optional(shortText, 'mpesa'),
  paidAt: optionalDay,
  notes: optionalLongText,
  collectorGuestId: optionalShortText,
  collectorUserId: optionalShortText,
  collectorName: optionalShortText,
};

/**
 * The declaration can be made only with a new payment, which must be at least 1 shilling. An edit
 * has no such minimum, hence the check for an amount above 0 in the PATCH handler.
 */
const newPayment = v.object({ ...paymentFields, amountTzs: someShillings, markPaidFull: v.optional(v.boolean()) });
const paymentEdit = v.object({ ...paymentFields, amountTzs: shillings, reason });

/** All three holder fields, with the holder's name as it is now. */
function namedHolder(context: TenantContext, event: FamilyEvent, holder: Holder): Required<Holder> {
  // A guest wins over an admin, and an admin over a typed name. The fields not used come back as
  // empty texts, so that changing the holder from a guest to an admin clears the old guest id on
  // update.
  const { collectorGuestId = '', collectorUserId = '', collectorName = '' } = holder;
  if (collectorGuestId) {
    return {
      collectorGuestId,
      collectorUserId: '',
      collectorName: guests.within(context, event, collectorGuestId).fullName,
    };
  }
  // With neither id, the typed name is kept as it is; it may be empty, which means no holder is
  // named.
  if (!collectorUserId) return { collectorGuestId, collectorUserId, collectorName };
  const admin =
    admins.findBy(context, { eventId: event.id, userId: collectorUserId }) ??
    refuse(400, 'unknown_holder', [
      'The holder is not an admin of this event.',
      'Aliyeshika fedha si msimamizi wa tukio hili.',
    ]);
  return { collectorGuestId, collectorUserId, collectorName: admin.displayName ?? '' };
}

export function recordPayment(context: MemberContext, event: FamilyEvent, input: PaymentInput): Payment {
  // Looked up before the insert, so that a payment is tied to a guest of this event. The name is
  // needed for the trail.
  const { fullName } = guests.within(context, event, input.guestId);
  // The order of the spreads matters: namedHolder replaces the holder fields of the input, and an
  // empty date gives way to today.
  const payment = payments.insert(context, {
    ...input,
    ...namedHolder(context, event, input),
    eventId: event.id,
    paidAt: input.paidAt || today(),
    recordedByUserId: context.userId,
    recordedByName: context.member.fullName,
  });
  noteActivity(context, event, 'payment.create', { fullName, amountTzs: payment.amountTzs });
  return payment;
}

/** Where the payments cover the pledge anyway nothing is declared, so that the status goes on following them. */
function closePledge(context: TenantContext, event: FamilyEvent, { id, guestId, amountTzs }: Payment): void {
  const stored = guests.get(context, guestId);
  // The payment must be stored before closePledge is called, since its amount is counted through
  // this list.
  const received = payments.list(context, { eventId: event.id, guestId });
  const amountPaidTzs = sumBy(received, (payment) => payment.amountTzs);
  // With a pledge of 100000, payments of 60000 and 40000 already make the guest paid and no mark
  // is set. With 60000 and 20000 the mark is stored with closedByTzs 20000 and closedPledgeTzs
  // 100000.
  if (ownStatus({ ...stored, markedPaidFull: isMarkedPaid(stored, received), amountPaidTzs }) === 'paid') return;
  const closed = { closedByPaymentId: id, closedByTzs: amountTzs, closedPledgeTzs: pledgeOf(stored) };
  guests.update(context, guestId, { markedPaidFull: true, ...closed });
}

export const paymentRoutes = [
  serve('GET /solvane/events/:eventId/payments', (context) => ({
    payments: payments.of(context, openEvent(context)).toReversed(),
  })),

  serve('POST /solvane/events/:eventId/payments', { body: newPayment }, (context) => {
    const event = openEvent(context);
    const { markPaidFull, ...input } = context.body;
    const payment = recordPayment(context, event, input);
    if (markPaidFull) closePledge(context, event, payment);
    return { payment };
  }),

  serve('PATCH /solvane/events/:eventId/payments/:paymentId', { body: paymentEdit }, (context) => {
    const event = openEvent(context);
    const before = payments.within(context, event, context.params.paymentId);
    const { guestId, amountTzs, method, notes, collectorGuestId, collectorUserId, collectorName } = context.body;
    const { fullName } = guests.within(context, event, guestId);
    // An empty text counts as naming a holder, so sending one clears the holder. Only when the
    // three fields are absent does the stored holder stay.
    const namesHolder = (collectorGuestId ?? collectorUserId ?? collectorName) !== undefined;
    const holder = namesHolder ? namedHolder(context, event, context.body) : undefined;
    // Empty notes clear the old ones, but an empty date keeps the old date.
    const edit = { amountTzs, method, notes: notes ?? before.notes, paidAt: context.body.paidAt || before.paidAt };

    const payment = payments.update(context, before.id, { ...edit, ...holder, guestId });
    // Without a pledge no sum tells whether a gift finishes anything, so what was said of it goes along.
    const { markedPaidFull, closedByPaymentId } = guests.get(context, before.guestId);
    // The mark is read from the guest who had the payment before the edit, and it counts only if
    // this very payment set it.
    const isDeclared = markedPaidFull && closedByPaymentId === before.id && amountTzs > 0;
    // Example: a gift of 20000 closed guest A and is moved to guest B, who has no pledge, so B is
    // now marked by it. If B has a pledge, the sum decides and nothing is carried over.
    if (isDeclared && pledgeOf(guests.get(context, guestId)) === 0) closePledge(context, event, payment);
    // The guests are compared by name, so that moving a payment to another guest shows in the
    // trail as a readable change.
    const changes = changesOf(
      { ...before, guest: guests.get(context, before.guestId).fullName },
      { ...edit, guest: fullName, collectorName: holder?.collectorName },
    );
    // This is whoever first recorded the payment, not the one editing it.
    const { recordedByName } = before;
    noteActivity(context, event, 'payment.update', {
      fullName,
      amountTzs,
      changes,
      recordedByName,
      reason: context.body.reason,
    });
    return { ok: true };
  }),

  serve('DELETE /solvane/events/:eventId/payments/:paymentId', { body: v.object({ reason }) }, (context) => {
    const event = openEvent(context);
    const payment = payments.within(context, event, context.params.paymentId);
    const { amountTzs, recordedByName } = payment;
    payments.remove(context, payment.id);
    // The guest is still there to be read, because guest-routes.ts refuses to remove a guest who
    // has payments.
    const { fullName } = guests.get(context, payment.guestId);
    noteActivity(context, event, 'payment.delete', {
      fullName,
      amountTzs,
      recordedByName,
      reason: context.body.reason,
    });
    return { ok: true };
  }),
];
