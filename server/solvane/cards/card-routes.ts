/*
 * Serves the card pages of an event: listing and editing cards, short numbers, family cards, PDFs,
 * sending, settings and the photo. Most handlers open the event and its card book with `openBook`,
 * change the stored records, and answer with the card read afresh, since its type and persons are
 * worked out on reading. Sending to everybody is only queued here; the scheduled work in the
 * sending module takes the queue from there.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, optionalDay, requiredName, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import type { CardStatus, FamilyCardInput } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import type { Locale } from '#contract/solvane/guest.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { locale, moment, phoneNumber } from '../input-shapes.ts';
import { guests, openEvent } from '../records.ts';
import { requireCreditsFor } from '../sms/sms-link.ts';
import { cardBook, issueCard, issuedCards, originOf } from './card-book.ts';
import { cardPdf, photoInput } from './card-pdf.ts';
import { cardMessage, sendCard, smsAllProgress, smsPartsOf, smsToAll } from './card-sending.ts';
import { cardPhoto, cardSettings, seasonOf } from './card-settings.ts';
import { publishPdf } from './public-routes.ts';

/** The gate finds an easy number of at most four digits in its list. */
const shortNumber = wholeNumber(1, 9999);
/**
 * At least one channel must be named.
 */
const channels = v.pipe(v.array(v.picklist(['whatsapp', 'sms'])), v.minLength(1));

/**
 * A `shortNo` of null takes the number off the card. The companion fields belong to the guest and
 * are stored there, not on the card.
 */
const cardEdit = v.object({
  typeChoice: v.picklist(['auto', 'single', 'double', 'none']),
  shortNo: v.nullable(shortNumber),
  companionName: shortText,
  companionPhone: phoneNumber,
});

/**
 * The number of persons is given by hand, as a family card has no type to derive it from.
 */
const familyInput = v.object({
  displayName: requiredName(),
  persons: wholeNumber(1, 2000),
  holderName: v.optional(shortText, ''),
  phone: v.optional(phoneNumber, ''),
  notes: v.optional(longText, ''),
  side: v.picklist(['bibi', 'bwana', 'other']),
});

/**
 * Every field may be left out. The time may be empty, and its hour may have one digit: '9:30' and
 * '23:59' pass, '24:00' does not.
 */
const settingsInput = v.object({
  auto: v.optional(v.boolean()),
  channels: v.optional(channels),
  startAt: v.optional(v.union([v.literal(''), moment])),
  arrivalDate: optionalDay,
  arrivalTime: v.optional(
    v.pipe(
      v.string(),
      v.regex(/^(([01]?\d|2[0-3]):[0-5]\d)?$/, inBoth(['Expected a time as HH:MM.', 'Weka saa kama HH:MM.'])),
    ),
  ),
});

type CardContext = MemberContext & { request: Request; params: { eventId: string } };

/**
 * The links in this book begin with the origin worked out from the request.
 */
export function openBook(context: CardContext) {
  const event = openEvent(context);
  return { event, book: cardBook(context, event, originOf(context)) };
}

/**
 * Serves guests and families alike, because `book.get` takes either id. A guest without a card
 * gets one here. `deliver` attaches the PDF to WhatsApp messages under the same file name, so the
 * two names must change together.
 */
function pdfLink(context: CardContext, guestId: string, language: Locale) {
  const { event, book } = openBook(context);
  const card = book.get(guestId);
  return publishPdf(context, event, `kadi-${card.cardNumber}.pdf`, cardPdf(context, event, card, language));
}

/**
 * A guest's card is refused as missing, so the family routes cannot change or remove it.
 */
function familyCard(context: TenantContext, event: FamilyEvent, id: string) {
  const card = issuedCards.within(context, event, id);
  return card.family ? card : refuseAsMissing('card');
}

/**
 * The sides 'bibi' and 'bwana' may have one card each in an event, while 'other' may have many.
 * `ownId` leaves out the card being edited, which would otherwise collide with itself.
 */
function requireFreeSide(context: TenantContext, event: FamilyEvent, { side }: FamilyCardInput, ownId?: string): void {
  const isTaken = issuedCards.of(context, event).some(({ id, family }) => id !== ownId && family?.side === side);
  if (side !== 'other' && isTaken)
    refuse(409, 'family_side_taken', ['This family already has a card.', 'Familia hii tayari ina kadi.']);
}

export const cardRoutes = [
  serve('GET /solvane/events/:eventId/cards', (context) => {
    const { event, book } = openBook(context);
    // This reading also issues cards to guests who have none yet.
    const cards = book.ofGuests();
    // The sample text is made for the first guest whose card admits somebody, and is left out when
    // there is none.
    const holder = cards.find(({ persons }) => persons > 0);
    const text = holder && cardMessage(context, event, holder);
    const { photoBase64, photoStyle } = cardPhoto.read(context, event);
    const status: CardStatus = {
      settings: cardSettings.read(context, event),
      season: seasonOf(context, event),
      smsAll: smsAllProgress(context, event),
      sample: text ? { text, length: text.length } : undefined,
      hasPhoto: Boolean(photoBase64),
      photoStyle,
    };
    return { cards, familyCards: book.ofFamilies(), status };
  }),

  serve('GET /solvane/events/:eventId/cards/guest/:guestId', (context) => ({
    card: openBook(context).book.get(context.params.guestId),
  })),

  serve('PUT /solvane/events/:eventId/cards/guest/:guestId', { body: cardEdit }, (context) => {
    const { event, book } = openBook(context);
    const { typeChoice, shortNo, ...companion } = context.body;
    // Refuses an unknown guest, and issues the card if needed, so that there is a record to update
    // below.
    const { guestId } = book.get(context.params.guestId);
    // Null is no number, so many cards can be without one.
    const namesake = shortNo === null ? undefined : issuedCards.findBy(context, { eventId: event.id, shortNo });
    if (namesake && namesake.id !== guestId) {
      // `read` gives nothing for the card of a deleted guest. Such a card loses its number to the
      // new holder instead of blocking it.
      if (book.read(namesake))
        refuse(409, 'short_no_taken', ['Another card has this number.', 'Kadi nyingine ina namba hii.']);
      issuedCards.update(context, namesake.id, { shortNo: null });
    }
    // Saved before the card is read again, so that the answer shows the new companion.
    guests.update(context, guestId, companion);
    issuedCards.update(context, guestId, { typeChoice, shortNo });
    return { card: book.get(guestId) };
  }),

  serve('POST /solvane/events/:eventId/cards/pdf', { body: v.object({ guestId: v.string(), locale }) }, (context) =>
    pdfLink(context, context.body.guestId, context.body.locale),
  ),

  serve(
    'POST /solvane/events/:eventId/cards/short-numbers/auto',
    { body: v.object({ from: shortNumber }) },
    (context) => {
      const { event, book } = openBook(context);
      // Comes before `used` is collected. Cards that have a number keep it, and cards that admit
      // nobody get none.
      const unnumbered = book.ofGuests().filter(({ persons, shortNo }) => persons > 0 && !shortNo);
      // Covers every stored card of the event, family cards and those of deleted guests included.
      const used = new Set(issuedCards.of(context, event).map(({ shortNo }) => shortNo));
      let next = context.body.from;
      const given = unnumbered.map(({ guestId }) => {
        // Starting from 5 with 5 and 7 in use, three cards get 6, 8 and 9.
        while (used.has(next)) next += 1;
        used.add(next);
        issuedCards.update(context, guestId, { shortNo: next });
        return next;
      });
      // With nothing to number, `assigned` is 0 and both ends are undefined.
      return { assigned: given.length, from: given[0], to: given.at(-1) };
    },
  ),

  serve('GET /solvane/events/:eventId/cards/family', (context) => ({
    familyCards: openBook(context).book.ofFamilies(),
  })),

  serve('POST /solvane/events/:eventId/cards/family', { body: familyInput }, (context) => {
    const { event, book } = openBook(context);
    // Must come before the card is issued, or the new card would itself take up the side.
    requireFreeSide(context, event, context.body);
    return { card: book.read(issueCard(context, event, { family: context.body })) };
  }),

  serve('PUT /solvane/events/:eventId/cards/family/:guestId', { body: familyInput }, (context) => {
    const { event, book } = openBook(context);
    const { id } = familyCard(context, event, context.params.guestId);
    requireFreeSide(context, event, context.body, id);
    return { card: book.read(issuedCards.update(context, id, { family: context.body })) };
  }),

  serve('DELETE /solvane/events/:eventId/cards/family/:guestId', (context) => {
    const { event, book } = openBook(context);
    const card = familyCard(context, event, context.params.guestId);
    // A card with admissions stays, because they are tied to it by its card number.
    if (book.enteredOn(card).length > 0)
      refuse(409, 'card_in_use', ['People have already gone in on this card.', 'Watu wameshaingia kwa kadi hii.']);
    issuedCards.remove(context, card.id);
    return { ok: true };
  }),

  serve('POST /solvane/events/:eventId/cards/family/:guestId/pdf', { body: v.object({ locale }) }, (context) =>
    pdfLink(context, context.params.guestId, context.body.locale),
  ),

  serve(
    'POST /solvane/events/:eventId/cards/send',
    { body: v.object({ guestId: v.string(), channels }) },
    (context) => {
      const { event, book } = openBook(context);
      const card = book.get(context.body.guestId);
      // Guests whose type is empty do have a card record, but it must not be sent.
      if (card.persons === 0)
        refuse(409, 'no_card', ['This card admits nobody yet.', 'Kadi hii bado haimruhusu mtu yeyote kuingia.']);
      return sendCard(context, event, card, context.body.channels);
    },
  ),

  serve(
    'POST /solvane/events/:eventId/cards/sms-all',
    { body: v.object({ cancel: v.optional(v.boolean()), onlyUnsent: v.optional(v.boolean()) }) },
    (context) => {
      const { event, book } = openBook(context);
      const { cancel, onlyUnsent = false } = context.body;
      if (cancel) {
        // Cancelling empties the list, which is what ends the run; the counts of what went out
        // remain.
        smsToAll.merge(context, event, { waiting: [] });
        return smsAllProgress(context, event);
      }
      // A second start would overwrite the list and the counts of the run in progress.
      if (smsAllProgress(context, event).running)
        refuse(409, 'already_running', ['The card SMS is already going out.', 'SMS za kadi tayari zinatumwa.']);
      // Guests and families are both included. With `onlyUnsent`, a card whose holder's phone was
      // corrected after sending is due again, since the book then shows no `sentAt`.
      const due = book.holders().filter(({ phone, sentAt }) => isReachablePhone(phone) && !(onlyUnsent && sentAt));
      const waiting = due.map(({ guestId }) => guestId);
      if (waiting.length === 0)
        refuse(409, 'no_recipients', [
          'No card holder with a phone is waiting for a card.',
          'Hakuna mwenye kadi na simu anayesubiri kadi.',
        ]);
      // The whole run must be covered before anything is queued. The parts for reachable
      // companions count too: 40 cards of 2 parts each need 80.
      requireCreditsFor(
        context,
        sumBy(due, (card) => smsPartsOf(context, event, card)),
      );
      // The scheduled batches have no request to take an origin from, so the one for their links
      // is stored now.
      cardSettings.merge(context, event, { origin: originOf(context) });
      // `nextAt` is not set here, so a pause left by an earlier batch still holds.
      smsToAll.merge(context, event, { waiting, onlyUnsent, total: waiting.length, sent: 0, failed: 0 });
      return smsAllProgress(context, event);
    },
  ),

  serve('PUT /solvane/events/:eventId/cards/settings', { body: settingsInput }, (context) => ({
    settings: cardSettings.merge(context, openEvent(context), { ...context.body, origin: originOf(context) }),
  })),

  serve(
    'PUT /solvane/events/:eventId/cards/photo',
    { body: v.object({ photoBase64: v.optional(photoInput), photoStyle: shortText }) },
    (context) => {
      cardPhoto.merge(context, openEvent(context), context.body);
      return { ok: true };
    },
  ),

  serve('DELETE /solvane/events/:eventId/cards/photo', (context) => {
    // Takes away the picture only; the chosen style is not touched.
    cardPhoto.merge(context, openEvent(context), { photoBase64: undefined });
    return { ok: true };
  }),
];
