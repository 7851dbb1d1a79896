/*
 * Keeps an event's invite designs and turns a chosen one into a PDF, which is handed back as a
 * link or sent to the event's people over WhatsApp. Every route opens the event first, and a
 * design is looked up within that event, so a design id counts only together with the event it
 * belongs to. Both PDF routes publish through publishPdf, so the link they give out stops working
 * once its lifetime has passed.
 */
import * as v from 'valibot';
import { optionalLongText, requiredName } from '#contract/field-shapes.ts';
import type { DesignInput } from '#contract/solvane/card-catalogue.ts';
import { serve } from '#server/platform/serve.ts';
import { locale, optionalShortText, shillings } from '../input-shapes.ts';
import { inLocale } from '../messages.ts';
import { defineEventRecords, openEvent } from '../records.ts';
import { peopleOf, reachable } from '../sms/audiences.ts';
import { designPdf, photoInput } from './card-pdf.ts';
import { whatsAppOutcome } from './card-sending.ts';
import { publishPdf } from './public-routes.ts';

const FILE_NAME = 'mwaliko.pdf';

const designs = defineEventRecords<DesignInput>('invite-designs', 'design');

const designInput = v.object({
  name: requiredName(),
  source: v.optional(v.picklist(['generated', 'uploaded'])),
  ...v.entriesFromList(
    [
      'category',
      'size',
      'theme',
      'hostFamily',
      'honoreeName',
      'contactPhones',
      'dressCode',
      'whatsappTemplateName',
      'whatsappTemplateLang',
      'headlineSw',
      'headlineEn',
      'pledgeDeadline',
      'photoMimeType',
      'photoStyle',
    ],
    optionalShortText,
  ),
  ...v.entriesFromList(['bodySw', 'bodyEn', 'purposeSw', 'purposeEn'], optionalLongText),
  ...v.entriesFromList(['pledgeSingleTzs', 'pledgeDoubleTzs'], v.optional(shillings)),
  photoBase64: v.optional(photoInput),
});

export const designRoutes = [
  serve('GET /solvane/events/:eventId/invite-designs', (context) => ({
    designs: designs.of(context, openEvent(context)),
  })),

  serve('POST /solvane/events/:eventId/invite-designs', { body: designInput }, (context) => ({
    id: designs.insert(context, { ...context.body, eventId: openEvent(context).id }).id,
  })),

  serve('DELETE /solvane/events/:eventId/invite-designs/:designId', (context) => {
    designs.remove(context, designs.within(context, openEvent(context), context.params.designId).id);
    return { ok: true };
  }),

  serve('POST /solvane/events/:eventId/invite-designs/:designId/pdf', { body: v.object({ locale }) }, (context) => {
    const event = openEvent(context);
    const design = designs.within(context, event, context.params.designId);
    return publishPdf(context, event, FILE_NAME, designPdf(event, design, context.body.locale));
  }),

  serve(
    'POST /solvane/events/:eventId/invite-designs/:designId/send',
    { body: v.object({ locale, guestGroup: optionalShortText }) },
    (context) => {
      const event = openEvent(context);
      const { locale: language, guestGroup } = context.body;
      const design = designs.within(context, event, context.params.designId);
      // Published once, before any message goes out, so everyone gets the same link and a single
      // file is stored however many people are invited.
      const { downloadUrl } = publishPdf(context, event, FILE_NAME, designPdf(event, design, language));
      const people = peopleOf(context, event, { audience: 'all', guestGroup });
      // The filter does the sending: each pass sends one message and keeps the person only if the
      // outcome was ok, so the length is the number of successes.
      const sent = reachable(people).filter(({ phone, fullName }) => {
        const greeting = inLocale(language)(
          `Dear ${fullName}, you are invited to ${event.title}.`,
          `Ndugu ${fullName}, karibu ${event.title}.`,
        );
        return whatsAppOutcome(context, phone, `${greeting}\n${downloadUrl}`, FILE_NAME).ok;
      }).length;
      // Skipped counts those whom reachable left out as well as those whose message failed. With
      // 50 people, 45 of them reachable and 3 failures, sent is 42 and skipped is 8.
      return { sent, skipped: people.length - sent };
    },
  ),
];
