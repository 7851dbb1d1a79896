/*
 * Issues the entrance cards of an event and turns the stored records into the cards that the rest
 * of the server shows, prints and sends. A stored card holds little: its number, signature, token,
 * chosen type and last sending. Names, payments, type, persons and admissions are joined on at
 * each reading, so a card follows its guest without being rewritten. Guest cards are found by the
 * guest's id, while family cards carry their holder's data themselves.
 */
import { randomBytes, randomInt } from 'node:crypto';
import { sumBy } from '#contract/money.ts';
import { cardLinkPath, formatCardNumber, isValidCardNumber, withCheckDigits } from '#contract/solvane/card-number.ts';
import { cardCutsFromSettings, contributionCardType } from '#contract/solvane/card-rule.ts';
import type { Admission, Card, CardType, FamilyCardInput } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { groupOf, type Guest } from '#contract/solvane/guest.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { defineEventRecords, guests, type OfEvent } from '../records.ts';
import { paidSoFar, standingOf } from '../standing.ts';

const SIGNATURE_MARKS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ';
/**
 * The empty type admits nobody, and cards with 0 persons are left out of `holders`.
 */
const PERSONS = { single: 1, double: 2, '': 0 };

/** A guest's card has the guest's id. */
interface IssuedCard extends Pick<Card, 'cardNumber' | 'shortNo' | 'typeChoice' | 'sentAt' | 'sentChannel'> {
  /**
   * Goes into the card's link beside the number.
   */
  signature: string;
  inviteToken: string;
  /** The number that it went to. */
  sentTo?: string;
  /**
   * Set on family cards alone; its presence is what tells the two kinds apart in `read` and
   * `ofFamilies`.
   */
  family?: FamilyCardInput;
}

export type StoredCard = IssuedCard & OfEvent;

export const issuedCards = defineEventRecords<IssuedCard>('cards', 'card', true, ['cardNumber', 'inviteToken']);
export const admissions = defineEventRecords<Admission & { status: 'ok' | 'conflict' }>(
  'admissions',
  'admission',
  true,
  ['cardNumber'],
);

/**
 * Draws nine digits from 100000000 to 999999999, adds the check digits, and draws again when the
 * result is not valid or another card has it.
 */
function freeNumber(context: TenantContext): string {
  const cardNumber = withCheckDigits(String(randomInt(1e8, 1e9)));
  return isValidCardNumber(cardNumber) && !issuedCards.findBy(context, { cardNumber })
    ? cardNumber
    : freeNumber(context);
}

/**
 * A guest holder passes the guest's id on to the card, which is how `read` and `get` find the
 * guest again; a family holder passes its data instead.
 */
export function issueCard(
  context: TenantContext,
  event: FamilyEvent,
  holder: { id: string } | { family: FamilyCardInput },
): StoredCard {
  return issuedCards.insert(context, {
    ...holder,
    eventId: event.id,
    cardNumber: freeNumber(context),
    signature: Array.from({ length: 8 }, () => SIGNATURE_MARKS[randomInt(SIGNATURE_MARKS.length)]).join(''),
    inviteToken: randomBytes(18).toString('base64url'),
  });
}

/**
 * A card without a choice counts as 'auto', which goes by the guest's contribution and the event's
 * cuts. A choice made by hand wins over the contribution, and 'none' becomes the empty type.
 */
function typeOf(event: FamilyEvent, guest: Guest, choice: Card['typeChoice'] = 'auto'): CardType {
  if (choice === 'auto') return contributionCardType(guest, cardCutsFromSettings(event.settings));
  return choice === 'none' ? '' : choice;
}

/**
 * Reads all choices once, for callers with many guests. A guest without a card yet is typed as
 * 'auto', and no card is issued here.
 */
export function cardTypeReader(context: TenantContext, event: FamilyEvent): (guest: Guest) => CardType {
  const choices = new Map(issuedCards.of(context, event).map(({ id, typeChoice }) => [id, typeChoice]));
  return (guest) => typeOf(event, guest, choices.get(guest.id));
}

/** A card that went to a number that was corrected since has not reached its holder. */
const sendingOf = ({ sentAt, sentChannel, sentTo }: StoredCard, { phone = '' }: Pick<Card, 'phone'>) =>
  sentTo === undefined || sentTo === phone ? { sentAt, sentChannel } : {};

/** The cards of one event, with links that begin with `origin`. */
export function cardBook(context: TenantContext, event: FamilyEvent, origin = '') {
  function printed(issued: StoredCard, holder: Pick<Card, 'phone'>, entered: readonly Admission[] = []) {
    const { id, cardNumber, signature, shortNo = null } = issued;
    return {
      guestId: id,
      cardNumber,
      cardNumberDisplay: formatCardNumber(cardNumber),
      signature,
      link: origin + cardLinkPath(cardNumber, signature),
      shortNo,
      ...sendingOf(issued, holder),
      admitted: sumBy(entered, ({ persons }) => persons),
      eventTitle: event.title,
      eventDate: event.eventDate,
      venue: event.venue,
    };
  }

  function guestCard(issued: StoredCard, guest: Guest, entered?: Admission[]): Card {
    const { fullName: displayName, phone, companionName, companionPhone, amountPaidTzs } = guest;
    const { typeChoice, inviteToken } = issued;
    const type = typeOf(event, guest, typeChoice);
    const holder = { displayName, phone, companionName, companionPhone, amountPaidTzs, guestGroup: groupOf(guest) };
    // This link carries the invite token, not the card number or signature.
    const invitationLink = `${origin}/solvane/public/invite/${inviteToken}`;
    return { ...printed(issued, guest, entered), ...holder, type, typeChoice, persons: PERSONS[type], invitationLink };
  }

  const enteredOn = ({ cardNumber }: { cardNumber: string }) => admissions.list(context, { cardNumber });

  /** Nothing for the card of a guest who was deleted. */
  function read(issued: StoredCard | undefined): Card | undefined {
    // This one test turns away both a missing card and a card of another event.
    if (issued?.eventId !== event.id) return undefined;
    const { family } = issued;
    if (family)
      return {
        ...printed(issued, family, enteredOn(issued)),
        ...family,
        kind: 'family',
        companionName: family.holderName,
      };
    // The paid amount is worked out first, because an 'auto' type depends on it.
    const guest = guests.find(context, issued.id);
    return (
      guest && guestCard(issued, { ...guest, amountPaidTzs: paidSoFar(context, event, guest.id) }, enteredOn(issued))
    );
  }

  /** A guest's card is issued when it is first looked at, so that every way of adding guests gives cards. */
  function ofGuests(): Card[] {
    // Cards and admissions are read once and looked up by key, instead of once more for each
    // guest.
    const issued = new Map<string, StoredCard>(issuedCards.of(context, event).map((card) => [card.id, card]));
    const entered = Map.groupBy(admissions.of(context, event), ({ cardNumber }) => cardNumber);
    return context.db.transaction(() =>
      standingOf(context, event).guests.map((guest) => {
        const card = issued.get(guest.id) ?? issueCard(context, event, { id: guest.id });
        return guestCard(card, guest, entered.get(card.cardNumber));
      }),
    );
  }

  // Takes the id of a family card too, since `read` handles both kinds. Only when no card has the
  // id is it taken for a guest of this event and a card issued.
  function get(guestId: string): Card {
    const issued =
      issuedCards.find(context, guestId) ??
      issueCard(context, event, { id: guests.within(context, event, guestId).id });
    return read(issued) ?? refuseAsMissing('card');
  }

  const ofFamilies = () => issuedCards.of(context, event).flatMap((issued) => (issued.family && read(issued)) ?? []);
  const holders = () => [...ofGuests(), ...ofFamilies()].filter(({ persons }) => persons > 0);
  return { read, get, enteredOn, ofGuests, ofFamilies, holders };
}

export const originOf = ({ request }: { request: Request }) => new URL(publicLink('/', request)).origin;
