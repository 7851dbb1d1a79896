/*
 * Lists the card holders of an event, for the page, as a PDF behind a link, or as that link sent
 * by WhatsApp to chosen phones. The three routes share cardList, which filters and sorts the cards
 * and separates guests from families, so the page and the PDF show the same selection in the same
 * order. The PDF routes add publishList, which lays both groups out in one table and publishes the
 * file.
 */
import * as v from 'valibot';
import { today, formatDayFirst } from '#contract/calendar-day.ts';
import { formatPhone, isReachablePhone, normalizePhone } from '#contract/phone-number.ts';
import type { Card, CardList } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import type { Locale } from '#contract/solvane/guest.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { tablePdf } from '#server/platform/reports/table-pdf.ts';
import { serve } from '#server/platform/serve.ts';
import { locale } from '../input-shapes.ts';
import { inLocale } from '../messages.ts';
import { openEvent } from '../records.ts';
import { cardBook } from './card-book.ts';
import { whatsAppOutcome } from './card-sending.ts';
import { publishPdf } from './public-routes.ts';

const listChoice = v.object({ type: v.string(), locale });

type ListChoice = { type: string; locale: Locale };

/**
 * Cards without a short number come last. Cards 12, 3 and two without a number are listed as 3, 12
 * and then those two by name, because equal numbers give a difference of 0 and the name decides.
 */
const byEasyNumber = (one: Card, other: Card) =>
  (one.shortNo ?? Number.MAX_SAFE_INTEGER) - (other.shortNo ?? Number.MAX_SAFE_INTEGER) ||
  one.displayName.localeCompare(other.displayName);

function cardList(
  context: TenantContext,
  event: FamilyEvent,
  { type, locale: language }: ListChoice,
): Required<CardList> {
  // The type is declared as a plain string in the query as well as in the body, so this is the one
  // place where an unknown list is turned away, for all three routes.
  if (!['all', 'single', 'double'].includes(type))
    refuse(400, 'invalid_request', ['Unknown list.', 'Orodha haijulikani.']);
  const listed = cardBook(context, event)
    .holders()
    .filter((card) => type === 'all' || card.type === type)
    .toSorted(byEasyNumber);
  // A card with a kind goes to the families and a card without one to the rows. Both keep the
  // order sorted above, since filtering does not reorder.
  return {
    title: `${inLocale(language)('Card holders', 'Wenye kadi')}: ${event.title}`,
    subtitle: [formatDayFirst(event.eventDate), event.venue, type !== 'all' && type.toUpperCase()]
      .filter(Boolean)
      .join(' · '),
    rows: listed
      .filter(({ kind }) => !kind)
      .map((card) => ({
        shortNo: card.shortNo,
        fullName: card.displayName,
        type: card.type,
        phone: card.phone,
        companion: card.type === 'double' ? card.companionName : undefined,
        cardNumber: card.cardNumberDisplay,
      })),
    families: listed
      .filter(({ kind }) => kind)
      .map((card) => ({
        label: card.displayName,
        persons: card.persons,
        holder: card.holderName,
        cardNumber: card.cardNumberDisplay,
      })),
  };
}

function publishList(context: TenantContext & { request: Request }, event: FamilyEvent, choice: ListChoice) {
  const say = inLocale(choice.locale);
  const { title, subtitle, rows, families } = cardList(context, event, choice);
  // Families follow the guests and share their six columns, so a family of 8 shows "FAMILY · 8"
  // under Card and the holder's name under Phone. Each row must keep six cells to stay in line
  // with the headers.
  const pdf = tablePdf({
    title,
    notes: [subtitle],
    headers: [
      'No',
      say('Full name', 'Jina kamili'),
      say('Card', 'Kadi'),
      say('Phone', 'Simu'),
      say('Second person', 'Mtu wa pili'),
      say('Card number', 'Namba ya kadi'),
    ],
    rows: [
      ...rows.map((row) => [
        String(row.shortNo ?? ''),
        row.fullName,
        row.type?.toUpperCase(),
        formatPhone(row.phone),
        row.companion,
        row.cardNumber,
      ]),
      ...families.map((row) => [
        '',
        row.label,
        `${say('FAMILY', 'FAMILIA')} · ${row.persons}`,
        row.holder,
        '',
        row.cardNumber,
      ]),
    ],
  });
  const fileName = `${say('card-holders', 'orodha-ya-wenye-kadi')}-${today()}.pdf`;
  // The count covers the guest rows and not the families: 40 guests and 3 families give 40.
  return { ...publishPdf(context, event, fileName, new Uint8Array(pdf)), title, count: rows.length };
}

/**
 * The page's list takes its choice from the query, where a missing type means all and any locale
 * other than en gives sw. The PDF routes take theirs from a checked body.
 */
export const cardListRoutes = [
  serve('GET /solvane/events/:eventId/cards/list', (context) =>
    cardList(context, openEvent(context), {
      type: context.query.type ?? 'all',
      locale: context.query.locale === 'en' ? 'en' : 'sw',
    }),
  ),

  serve('POST /solvane/events/:eventId/cards/list-pdf', { body: listChoice }, (context) =>
    publishList(context, openEvent(context), context.body),
  ),

  serve(
    'POST /solvane/events/:eventId/cards/list-pdf/whatsapp',
    {
      body: v.object({ ...listChoice.entries, phones: v.pipe(v.array(v.string()), v.minLength(1), v.maxLength(200)) }),
    },
    (context) => {
      const event = openEvent(context);
      // Every number is checked before the PDF is published or a message is sent. One wrong number
      // therefore stops the whole request with nobody written to, and the answer names the first
      // one found.
      const wrong = context.body.phones.find((phone) => !isReachablePhone(phone));
      if (wrong !== undefined)
        refuse(400, 'invalid_phone', ['The phone number is not valid.', 'Namba ya simu si sahihi.'], { phone: wrong });
      const { title, downloadUrl, fileName } = publishList(context, event, context.body);
      // Numbers are normalised before the Set removes duplicates, so one phone typed in two ways
      // gets one message if both come out the same. The results then hold one entry for each
      // distinct number, which can be fewer than were asked for.
      const results = Array.from(new Set(context.body.phones.map((phone) => normalizePhone(phone))), (phone) => ({
        phone,
        ...whatsAppOutcome(context, phone, `${title}\n${downloadUrl}`, fileName),
      }));
      return { sent: results.filter(({ ok }) => ok).length, results };
    },
  ),
];
