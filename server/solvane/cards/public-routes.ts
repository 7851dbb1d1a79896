/*
 * Publishes PDFs for a limited time and answers the public links to files, cards and invitations.
 * Such a request brings no tenant of its own, so a record is first sought across tenants by the
 * secret in the link, and opened then derives the tenant's context and the event from it. Whatever
 * is missing on the way ends in the same refusal as an unknown link. Published files lose their
 * link at the expiry time, and dropExpiredMedia clears away the files and entries afterwards.
 */
import { randomBytes } from 'node:crypto';
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import type { Noun } from '#contract/record-names.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { fileReply, removeFile, storeFile } from '#server/platform/files.ts';
import { only } from '#server/platform/only.ts';
import { downloadReply } from '#server/platform/reports/table-report.ts';
import { servePublic } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { events } from '../records.ts';
import { standingOf } from '../standing.ts';
import { cardBook, issuedCards, originOf } from './card-book.ts';
import { cardPdf } from './card-pdf.ts';
import { arrivalOf } from './card-settings.ts';

const LINK_LIFETIME_MS = 2 * DAY_MS;

/**
 * These entries stay out of backups; each is of use for two days only.
 */
const cardMedia = defineCollection<{ id: string; eventId: string; storedName: string; expiresAt: string }, 'id'>({
  name: 'solvane-card-media',
  module: 'solvane',
  noun: 'file',
  idField: 'id',
  inBackups: false,
});

/** Keeps a PDF behind an unguessable link that needs no session. */
export function publishPdf(
  context: TenantContext & { request: Request },
  event: FamilyEvent,
  fileName: string,
  bytes: Uint8Array,
) {
  // The id is 18 random bytes written as 36 hex characters. The file is stored while the entry is
  // being built, so a failure to store it leaves no entry behind. A link made on Monday at 10:00
  // works until Wednesday at 10:00.
  const { id: mediaId } = cardMedia.insert(context, {
    id: randomBytes(18).toString('hex'),
    eventId: event.id,
    storedName: storeFile(context, { name: fileName, bytes }).fileName,
    expiresAt: new Date(now().getTime() + LINK_LIFETIME_MS).toISOString(),
  });
  return { mediaId, fileName, downloadUrl: `${originOf(context)}/api/solvane/public/card-media/${mediaId}` };
}

export function dropExpiredMedia(context: TenantContext): void {
  for (const { id, storedName } of cardMedia.list(context, { expiresAt: { to: now().toISOString() } })) {
    // The file goes before its entry. If removing it throws, the entry is still there to lead a
    // later run to the file.
    removeFile(context, storedName);
    cardMedia.remove(context, id);
  }
}

/** The links of an event in the trash are closed. */
function opened<Found extends { tenantId: string; eventId: string }>(services: Services, [found]: Found[], noun: Noun) {
  // Only the first match is used. A missing record and a missing event are refused with the same
  // noun, so the caller cannot tell which of the two it was.
  if (!found) refuseAsMissing(noun);
  const context = forTenant(services, found.tenantId);
  return { found, context, event: events.find(context, found.eventId) ?? refuseAsMissing(noun) };
}

function linkedCard(services: Services & { request: Request; params: { code: string } }) {
  // A code such as K12-ab is read as card number K12 and signature ab. Both go into the search, so
  // a card number with another card's signature finds nothing.
  const [cardNumber = '', signature = ''] = services.params.code.split('-');
  const { found, context, event } = opened(
    services,
    issuedCards.acrossTenants(services, { cardNumber, signature }),
    'card',
  );
  return { context, event, card: cardBook(context, event, originOf(services)).read(found) ?? refuseAsMissing('card') };
}

export const publicCardRoutes = [
  servePublic('GET /solvane/public/card-media/:mediaId', (services) => {
    const { found, context } = opened(
      services,
      cardMedia.acrossTenants(services, { id: services.params.mediaId }),
      'file',
    );
    // Expiry is tested on each request, so a link closes on time even if the clean-up has not run.
    // Both sides are UTC strings from toISOString, which sort in order of time.
    return found.expiresAt > now().toISOString() ? fileReply(context, found.storedName) : refuseAsMissing('file');
  }),

  servePublic('GET /solvane/public/cards/:code', (services) => {
    // The fields are picked by name, which keeps the card's phone and amount paid out of the
    // public answer. A new field on the card stays private until it is added here.
    const { context, event, card } = linkedCard(services);
    return {
      card: {
        ...only(
          card,
          'displayName',
          'companionName',
          'cardNumberDisplay',
          'shortNo',
          'type',
          'persons',
          'kind',
          'link',
        ),
        ...only(card, 'eventTitle', 'eventDate', 'venue'),
        arrival: arrivalOf(context, event),
      },
    };
  }),

  servePublic('GET /solvane/public/cards/:code/pdf', (services) => {
    const { context, event, card } = linkedCard(services);
    return downloadReply({
      name: `kadi-${card.cardNumber}.pdf`,
      type: 'application/pdf',
      bytes: Buffer.from(cardPdf(context, event, card, 'sw')),
    });
  }),

  servePublic('GET /solvane/public/invite/:token', (services) => {
    const { found, context, event } = opened(
      services,
      issuedCards.acrossTenants(services, { inviteToken: services.params.token }),
      'invitation',
    );
    // An issued card carries the id of its guest, which links the token to the guest's standing
    // with the pledge and payments. Without such a guest the invitation is refused as missing.
    const guest = standingOf(context, event).guests.find(({ id }) => id === found.id) ?? refuseAsMissing('invitation');
    // The card tells how many go in, whatever ticket was first planned.
    const cardType = cardBook(context, event).read(found)?.type;
    return {
      guest: {
        ...only(guest, 'fullName', 'companionName', 'pledgeAmountTzs', 'amountPaidTzs', 'paymentStatus'),
        ticketType: cardType || guest.ticketType,
      },
      event: only(event, 'title', 'coupleNames', 'eventDate', 'venue'),
    };
  }),
];
