/*
 * Serves the entrance of an event: it hands out the card roster, checks a scanned or typed code,
 * records who goes in and sums up attendance. Lookups of single cards run through reportOn, which
 * reads the card from the event's book and says how many persons it still admits. The admit route
 * may refuse an entry beforehand, while sync takes entries that already happened and stores them,
 * marking an overuse as a conflict. Both store through record, where the event id and the clientId
 * together keep a repeated entry from counting twice.
 */
import * as v from 'valibot';
import { requiredText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { parseCard } from '#contract/solvane/card-number.ts';
import { type Admission, type Card, type GateReport, gateReportOf, type RosterEntry } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { moment } from '../input-shapes.ts';
import { openEvent } from '../records.ts';
import { admissions, cardBook, issuedCards } from './card-book.ts';
import { openBook } from './card-routes.ts';

const admission = v.object({
  cardNumber: v.string(),
  persons: wholeNumber(1, 2000),
  method: v.picklist(['qr', 'number', 'manual']),
  clientId: v.pipe(requiredText(), v.maxLength(100)),
  scannedAt: moment,
  deviceLabel: v.optional(shortText),
  override: v.optional(v.boolean()),
});

const rosterEntry = (card: Card): RosterEntry => ({
  ...only(card, 'guestId', 'cardNumber', 'signature', 'shortNo', 'type', 'kind', 'persons', 'admitted'),
  ...only(card, 'displayName', 'phone', 'companionName', 'companionPhone', 'amountPaidTzs', 'guestGroup'),
});

function reportOn(
  context: TenantContext,
  event: FamilyEvent,
  match: { cardNumber: string } | { shortNo: number },
  signature?: string,
): GateReport {
  // The event id is part of the search, so a card number or short number from another event finds
  // nothing here. Check-ins are read only when the report holds a card.
  const book = cardBook(context, event);
  const card = book.read(issuedCards.findBy(context, { ...match, eventId: event.id }));
  const report = gateReportOf(card && rosterEntry(card), signature);
  return { ...report, checkins: report.card ? book.enteredOn(report.card) : [] };
}

/**
 * With one place left on a card, an entry for two persons is an overuse and an entry for one is
 * not. An entry marked as override never is.
 */
const isOveruse = (entry: Admission, report: GateReport) => !entry.override && entry.persons > report.remainingPersons;

/** What has already happened at a door is recorded, whatever the card allows. An id counts once. */
function record(context: TenantContext, event: FamilyEvent, entry: Admission): 'ok' | 'conflict' | 'rejected' {
  const id = `${event.id}:${entry.clientId}`;
  const known = admissions.find(context, id);
  // A repeat gets the status of its first recording, so a device that sends a conflict again is
  // told of the conflict again.
  if (known) return known.status;
  const report = reportOn(context, event, { cardNumber: entry.cardNumber });
  // A rejected entry is not stored, so the same clientId is judged afresh if it is sent again.
  if (!report.card) return 'rejected';
  return admissions.insert(context, {
    ...entry,
    id,
    eventId: event.id,
    status: isOveruse(entry, report) ? 'conflict' : 'ok',
  }).status;
}

export const gateRoutes = [
  serve('GET /solvane/events/:eventId/cards/roster', (context) => {
    const { book } = openBook(context);
    return { cards: [...book.ofGuests(), ...book.ofFamilies()].map(rosterEntry) };
  }),

  serve('POST /solvane/events/:eventId/cards/verify', { body: v.object({ code: shortText }) }, (context) => {
    const { code } = context.body;
    const read = parseCard(code);
    // One to five digits are taken as the short number, so both 417 and 00417 look for card 417.
    // Anything else is searched by the card number that parseCard reads from it.
    const match = /^\d{1,5}$/.test(code) ? { shortNo: Number(code) } : { cardNumber: read?.cardNumber ?? '' };
    return reportOn(context, openEvent(context), match, read?.signature);
  }),

  serve('POST /solvane/events/:eventId/cards/admit', { body: admission }, (context) => {
    const event = openEvent(context);
    const entry = context.body;
    // A retry is answered before the remaining places are checked, so it is neither refused as an
    // overuse nor stored a second time.
    if (admissions.find(context, `${event.id}:${entry.clientId}`)) return { ok: true };
    const report = reportOn(context, event, { cardNumber: entry.cardNumber });
    if (!report.card) refuse(404, 'card_not_found', ['The card was not found.', 'Kadi haikupatikana.'], { report });
    if (isOveruse(entry, report))
      refuse(409, 'card_used', ['The card does not admit so many people.', 'Kadi hairuhusu watu wengi hivyo.'], {
        report,
      });
    record(context, event, entry);
    return { ok: true };
  }),

  serve('POST /solvane/events/:eventId/cards/sync', { body: v.object({ items: v.array(admission) }) }, (context) => {
    const event = openEvent(context);
    return {
      results: context.body.items.map((entry) => ({ clientId: entry.clientId, status: record(context, event, entry) })),
    };
  }),

  serve('GET /solvane/events/:eventId/cards/attendance', (context) => {
    const { book } = openBook(context);
    // A card that allows nobody is left out, unless somebody came in on it.
    const rows = [...book.ofFamilies(), ...book.ofGuests()]
      .map(({ guestId, displayName, shortNo, kind, persons, admitted = 0 }) => ({
        guestId,
        displayName,
        shortNo,
        kind,
        allowed: persons,
        attended: admitted,
      }))
      .filter(({ allowed, attended }) => allowed > 0 || attended > 0);
    const used = rows.filter(({ attended }) => attended > 0);
    // Only cards without a kind can be partial. A guest card used by 1 of 2 persons is partial,
    // while a family card used by 3 of 10 counts as having come. With 5 rows, 3 of them used and 1
    // partial, the totals are 2 came, 1 partial and 2 absent, which add up to the 5 cards.
    const cardsPartial = used.filter(({ kind, attended, allowed }) => !kind && attended < allowed).length;
    const totals = {
      attendedPersons: sumBy(rows, (row) => row.attended),
      allowedPersons: sumBy(rows, (row) => row.allowed),
      cards: rows.length,
      cardsCame: used.length - cardsPartial,
      cardsPartial,
      cardsAbsent: rows.length - used.length,
    };
    return { totals, rows };
  }),
];
