/*
 * Lets people report a pledge or a payment through an event's public link, and lets members
 * approve or reject what came in. A claim waits as pending and changes no guest until it is
 * reviewed. On approval applyClaim finds or creates the guest and then sets the pledge or records
 * the payment, unless a later pledge has overtaken the claim. Submissions and reviews are both
 * noted in the event's activity.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { optionalLongText, requiredName } from '#contract/field-shapes.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import type { Claim, FamilyEvent } from '#contract/solvane/event.ts';
import { DEFAULT_GROUP } from '#contract/solvane/guest.ts';
import { isOutdated, personKey, recogniseGuests } from '#contract/solvane/same-guest.ts';
import { forTenant, type MemberContext, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { answerClaim } from './automations/run-rules.ts';
import { optionalShortText, requiredPhone, shillings, WRONG_PHONE } from './input-shapes.ts';
import { recordPayment } from './payment-routes.ts';
import { claims, events, guests, openEvent, paymentOptions } from './records.ts';
import { noteActivity } from './trail.ts';

/** After this long, the same sum is another payment, also while the first still waits for the committee. */
const SAME_CLAIM_FOR_MS = 10 * MINUTE_MS;

const newClaim = v.object({
  kind: v.picklist(['pledge', 'payment']),
  claimantName: requiredName(inBoth(['Enter the full name.', 'Andika jina kamili.'])),
  phone: v.pipe(
    requiredPhone,
    v.check((typed) => isReachablePhone(typed), WRONG_PHONE),
  ),
  claimedAmountTzs: v.pipe(
    shillings,
    v.minValue(1000, inBoth(['The smallest amount is TSh 1,000.', 'Kiasi cha chini ni TSh 1,000.'])),
  ),
  method: optionalShortText,
  reference: optionalShortText,
  notes: optionalLongText,
});

const review = v.object({ decision: v.picklist(['approved', 'rejected']) });

/** A trashed event is not found, which closes its links. */
function linkedEvent(services: Services & { params: { token: string } }) {
  const event = events.acrossTenants(services, { publicToken: services.params.token })[0] ?? refuseAsMissing('event');
  return { event, context: forTenant(services, event.tenantId) };
}

/**
 * A pledge replaces the guest's earlier one: after 30,000, an approved claim of 50,000 leaves
 * 50,000 and not 80,000. A payment is recorded as an entry of its own and leaves the pledge alone.
 */
function applyClaim(context: MemberContext, event: FamilyEvent, claim: Claim): void {
  const { claimantName: fullName, phone, claimedAmountTzs: amountTzs } = claim;
  const person = { fullName, phone };
  // The claimant is matched to the event's guests by name and phone. Someone who is not recognised
  // becomes a new guest in the default group, so the sum has a person to belong to.
  const guest =
    recogniseGuests(guests.of(context, event), [person]).get(personKey(person)) ??
    guests.insert(context, { eventId: event.id, fullName, phone, guestGroup: DEFAULT_GROUP });
  // The phone from the claim overwrites the stored one for both kinds, also when the guest was
  // recognised under another number.
  guests.update(context, guest.id, { phone, ...(claim.kind === 'pledge' && { pledgeAmountTzs: amountTzs }) });
  if (claim.kind === 'pledge') return;
  const notes = [claim.reference, claim.notes].filter(Boolean).join(' · ');
  // The payment counts from the day it was reported, not the day of approval. Reported on Friday
  // and approved on Monday, it is dated Friday.
  const paidAt = calendarDay(claim.createdAt);
  recordPayment(context, event, { guestId: guest.id, amountTzs, method: claim.method || 'other', paidAt, notes });
}

export const claimRoutes = [
  servePublic('GET /solvane/public/:token', (services) => {
    const { event, context } = linkedEvent(services);
    const { title, coupleNames, eventDate, venue } = event;
    const options = paymentOptions
      .of(context, event)
      .map(({ method, accountName, accountNumber }) => ({ method, accountName, accountNumber }));
    return { event: { title, coupleNames, eventDate, venue, paymentOptions: options } };
  }),

  servePublic('POST /solvane/public/:token/claims', { body: newClaim }, (services) => {
    const { event, context } = linkedEvent(services);
    const { kind, phone, claimantName, claimedAmountTzs } = services.body;
    // This object is both the search for an earlier claim and the fixed part of the stored one, so
    // a new claim is sure to fit the search that a repeat will make.
    const waiting = { eventId: event.id, kind, phone, claimedAmountTzs, status: 'pending' } as const;
    // A form that is sent twice is one claim. A family may report several payments of one sum from one phone.
    const isSame = (claim: Claim) =>
      now().getTime() - Date.parse(claim.createdAt) < SAME_CLAIM_FOR_MS &&
      (['claimantName', 'method', 'reference', 'notes'] as const).every(
        (field) => (claim[field] ?? '') === (services.body[field] ?? ''),
      );
    // A repeat is answered like a success, so the sender of a double click sees no error. The same
    // form three minutes later is dropped, while one with another reference, or one sent after ten
    // minutes, becomes a claim of its own.
    if (claims.list(context, waiting).some(isSame)) return { ok: true };
    claims.insert(context, { ...services.body, ...waiting });
    noteActivity(context, event, 'claim.create', { claimantName, claimedAmountTzs });
    return { ok: true };
  }),

  serve('GET /solvane/events/:eventId/claims', (context) => ({
    claims: claims.of(context, openEvent(context)).toReversed(),
  })),

  serve('POST /solvane/events/:eventId/claims/:claimId/review', { body: review }, (context) => {
    const event = openEvent(context);
    const { decision } = context.body;
    const { id, status, claimantName, claimedAmountTzs } = claims.within(context, event, context.params.claimId);
    // Approval is final, because the sum has been dealt with by then and a second approval could
    // book a payment twice. A rejected claim can still be approved, but repeating the same
    // decision is refused.
    if (status === 'approved' || status === decision)
      refuse(409, 'already_reviewed', ['This claim was already reviewed.', 'Dai hili limeshakaguliwa.']);
    // Stored before the comparison below, so the list that isOutdated reads already holds this
    // claim with its new decision.
    const claim = claims.update(context, id, { status: decision });
    // Approved in whatever order, the pledge that was made last stands.
    const isPast = decision === 'approved' && isOutdated(claim, claims.of(context, event));
    // An overtaken pledge is kept as approved and noted in the activity, but it changes no guest
    // and returns no notice.
    if (decision === 'approved' && !isPast) applyClaim(context, event, claim);
    noteActivity(context, event, 'claim.review', { claimantName, claimedAmountTzs, decision });
    return { notice: isPast ? undefined : answerClaim(context, event, claim) };
  }),
];
