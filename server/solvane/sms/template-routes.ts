/*
 * Serves an event's messaging page and keeps the wording of its templates. The handlers first
 * resolve the event through openEvent and then work inside it, so a template id from the path
 * counts only within that event. Text messages have templates of their own that are stored,
 * changed and removed, while both WhatsApp routes go through rewordReport: PUT hands it new
 * wording, DELETE hands it undefined.
 */
import * as v from 'valibot';
import { requiredLongText, requiredName } from '#contract/field-shapes.ts';
import { SMS_AUDIENCES } from '#contract/solvane/sms-job.ts';
import type { SmsTemplate } from '#contract/solvane/sms-requests.ts';
import { serve } from '#server/platform/serve.ts';
import { defineEventRecords, openEvent, smsJobs } from '../records.ts';
import { reportTemplatesOf, rewordReport } from '../share-report.ts';
import { standingOf } from '../standing.ts';
import { peopleOf } from './audiences.ts';

const smsTemplates = defineEventRecords<SmsTemplate>('sms-templates', 'template');

/**
 * The WhatsApp routes take this shape without a name, because the path already picks the style by
 * its id.
 */
const wording = v.object({ bodySw: requiredLongText, bodyEn: requiredLongText });
const templateInput = v.object({ ...wording.entries, name: requiredName() });

export const templateRoutes = [
  serve('GET /solvane/events/:eventId/sms', (context) => {
    const event = openEvent(context);
    // The guests' standing is worked out once here and handed to peopleOf for each audience,
    // rather than again for every count.
    const { guests } = standingOf(context, event);
    const sizes = SMS_AUDIENCES.map(
      (audience) => [audience, peopleOf(context, event, { audience }, guests).length] as const,
    );
    return {
      jobs: smsJobs.of(context, event).toReversed(),
      templates: smsTemplates.of(context, event),
      waTemplates: reportTemplatesOf(context, event),
      audienceSizes: Object.fromEntries(sizes),
    };
  }),

  serve('POST /solvane/events/:eventId/sms/templates', { body: templateInput }, (context) => ({
    template: smsTemplates.insert(context, { ...context.body, eventId: openEvent(context).id }),
  })),

  serve('PUT /solvane/events/:eventId/sms/templates/:templateId', { body: templateInput }, (context) => {
    // The update uses the id that the lookup inside the event returns, not the raw value from the
    // path.
    const { id } = smsTemplates.within(context, openEvent(context), context.params.templateId);
    return { template: smsTemplates.update(context, id, context.body) };
  }),

  serve('DELETE /solvane/events/:eventId/sms/templates/:templateId', (context) => {
    smsTemplates.remove(context, smsTemplates.within(context, openEvent(context), context.params.templateId).id);
    return { ok: true };
  }),

  serve('PUT /solvane/events/:eventId/whatsapp-templates/:styleId', { body: wording }, (context) => ({
    templates: rewordReport(context, openEvent(context), context.params.styleId, context.body),
  })),

  serve('DELETE /solvane/events/:eventId/whatsapp-templates/:styleId', (context) => ({
    templates: rewordReport(context, openEvent(context), context.params.styleId, undefined),
  })),
];
