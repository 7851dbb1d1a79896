/*
 * Types the card and invitation requests by merging them into the shared `Requests` interface, so
 * it adds no code that runs. Each key is a method and a path, and its value gives the query, the
 * body and the reply, mostly through `Read`, `Write` and `Removal`. Marks such as `OurPath` are
 * intersected onto that value. The public routes spell out their `reply` alone, so their types ask
 * for no company.
 */
import type { DesignInput, InviteDesign } from './card-catalogue.ts';
import type {
  Admission,
  Attendance,
  Card,
  CardChannel,
  CardEdit,
  CardList,
  CardSettings,
  CardStatus,
  FamilyCardInput,
  GateReport,
  RosterEntry,
  SendOutcome,
} from './card.ts';
import type { OurPath, Read, Removal, Write } from './event-requests.ts';
import type { EventDetails } from './event.ts';
import type { Guest, Locale } from './guest.ts';

type Localised = { locale: Locale };
/**
 * These fields go in the query when the list is read, but in the body when it becomes a PDF or
 * goes out by WhatsApp. A field added here changes all three requests.
 */
type ListChoice = Localised & { type: string };
type Download = { downloadUrl: string };

/**
 * Names the fields one by one, so a field added to `Card` stays out until it is listed here.
 * `arrival` is no field of `Card` and must be supplied separately.
 */
export type PublicCard = Pick<
  Card,
  | 'displayName'
  | 'companionName'
  | 'cardNumberDisplay'
  | 'shortNo'
  | 'type'
  | 'persons'
  | 'kind'
  | 'link'
  | 'eventTitle'
  | 'eventDate'
  | 'venue'
> & { arrival: string };

export interface PublicInvitation {
  /**
   * Unlike `PublicCard`, this leaves out one field and takes the rest, so a new field of `Guest`
   * becomes part of this reply's type at once.
   */
  guest: Omit<Guest, 'id'>;
  /**
   * The narrower event type, without the `settings` and `publicToken` that `FamilyEvent` adds.
   */
  event: EventDetails;
}

declare module '#contract/requests.ts' {
  // It has to stay an interface, because a type alias cannot be merged. The event requests extend
  // the same one, and a key declared in both with different types does not compile.
  interface Requests {
    'GET /solvane/events/:eventId/cards': Read<{ cards: Card[]; familyCards: Card[]; status: CardStatus }> & OurPath;
    'GET /solvane/events/:eventId/cards/guest/:guestId': Read<{ card: Card }>;
    'PUT /solvane/events/:eventId/cards/guest/:guestId': Write<CardEdit> & OurPath;
    'POST /solvane/events/:eventId/cards/pdf': Write<Localised & { guestId: string }, Download>;
    'GET /solvane/events/:eventId/cards/family': Read<{ familyCards: Card[] }> & OurPath;
    'POST /solvane/events/:eventId/cards/family': Write<FamilyCardInput> & OurPath;
    'PUT /solvane/events/:eventId/cards/family/:guestId': Write<FamilyCardInput> & OurPath;
    'DELETE /solvane/events/:eventId/cards/family/:guestId': Removal & OurPath;
    'POST /solvane/events/:eventId/cards/family/:guestId/pdf': Write<Localised, Download>;
    /** Production: a card whose holder's number was corrected since has no `sentAt`, and goes out with the unsent ones. */
    'POST /solvane/events/:eventId/cards/send': Write<{ guestId: string; channels: CardChannel[] }, SendOutcome> & {
      /**
       * Stands beside the body and the reply, not within them. Sending the list by WhatsApp and
       * sending a design carry the same mark.
       */
      sends: true;
    };
    /** Without `cancel` it starts. */
    'POST /solvane/events/:eventId/cards/sms-all': Write<{ cancel?: true; onlyUnsent?: boolean }>;
    'PUT /solvane/events/:eventId/cards/settings': Write<CardSettings>;
    /** Without `photoBase64` only the style changes. */
    'PUT /solvane/events/:eventId/cards/photo': Write<{ photoBase64?: string; photoStyle: string }> & OurPath;
    'DELETE /solvane/events/:eventId/cards/photo': Removal & OurPath;
    'POST /solvane/events/:eventId/cards/short-numbers/auto': Write<
      { from: number },
      { assigned: number; from?: number; to?: number }
    >;
    'GET /solvane/events/:eventId/cards/list': Read<CardList, ListChoice>;
    'POST /solvane/events/:eventId/cards/list-pdf': Write<
      ListChoice,
      Download & { mediaId: string; fileName: string; count: number; title: string }
    >;
    'POST /solvane/events/:eventId/cards/list-pdf/whatsapp': Write<
      ListChoice & { phones: string[] },
      { sent: number; results?: { phone: string; ok: boolean }[] }
    > & { sends: true };
    'GET /solvane/events/:eventId/cards/attendance': Read<Attendance> & OurPath;
    'GET /solvane/events/:eventId/cards/roster': Read<{ cards: RosterEntry[] }>;
    'POST /solvane/events/:eventId/cards/verify': Write<{ code: string }, GateReport>;
    /** A refusal may carry the card's present `report`. */
    'POST /solvane/events/:eventId/cards/admit': Write<Admission>;
    'POST /solvane/events/:eventId/cards/sync': Write<
      { items: Admission[] },
      { results?: { clientId: string; status: 'ok' | 'conflict' | 'rejected' }[] }
    >;

    'GET /solvane/events/:eventId/invite-designs': Read<{ designs: InviteDesign[] }> & OurPath;
    'POST /solvane/events/:eventId/invite-designs': Write<DesignInput>;
    'DELETE /solvane/events/:eventId/invite-designs/:designId': Removal & OurPath;
    'POST /solvane/events/:eventId/invite-designs/:designId/pdf': Write<Localised, Download> & OurPath;
    'POST /solvane/events/:eventId/invite-designs/:designId/send': Write<
      Localised & { guestGroup?: string },
      { sent: number; skipped: number }
    > &
      OurPath & { sends: true };

    'GET /solvane/public/card-media/:mediaId': { reply: Blob };
    'GET /solvane/public/cards/:code': { reply: { card: PublicCard } } & OurPath;
    'GET /solvane/public/cards/:code/pdf': { reply: Blob } & OurPath;
    /** Production: once the guest has a card, `ticketType` is the card's, also where an organiser set it by hand. */
    'GET /solvane/public/invite/:token': { reply: PublicInvitation };
  }
}
