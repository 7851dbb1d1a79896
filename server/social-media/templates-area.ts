/*
 * Serves the WhatsApp templates of a company: listing, submitting and deleting them, keeping
 * drafts, and a public sandbox page where a reviewer decides. A draft is only stored until it is
 * submitted; then it leaves the drafts and its payload goes to submitTemplate, the same path as
 * direct creation. The review page shows what nextForReview returns, and the posted decision goes
 * to reviewNext. Routes that list, submit or delete templates first demand a known line through
 * requireLine, while the public ones find their company by the connection id in the path.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, optionalLongText, optionalText, requiredText, shortText } from '#contract/field-shapes.ts';
import type { TemplateDraft } from '#contract/social-media/template-payload.ts';
import { describeTemplate } from '#contract/social-media/whatsapp-template.ts';
import { returnFromSandbox, sandboxLink, sandboxPage } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type TenantContext } from '#server/platform/context.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { deleteTemplate, nextForReview, reviewNext, submitTemplate, templatesOf } from './company-templates.ts';
import { findLine, sandboxLine } from './connections.ts';

const samples = v.optional(v.array(shortText));
/**
 * Shared by direct creation, which spreads its entries beside the phone number, and by drafts,
 * which nest it whole. A new field here reaches both.
 */
const payload = v.object({
  name: requiredText(inBoth(['The template needs a name.', 'Kiolezo kinahitaji jina.'])),
  category: shortText,
  language: shortText,
  bodyText: longText,
  bodyExample: samples,
  footerText: optionalLongText,
  headerType: optionalText,
  headerText: optionalLongText,
  headerExample: samples,
  headerSampleUrl: optionalLongText,
});

const drafts = defineCollection<TemplateDraft, 'draftId'>({
  name: 'whatsapp-template-drafts',
  module: 'social_media',
  noun: 'draft',
  idField: 'draftId',
});

/**
 * Gives a line or ends the request as a missing connection, so callers need no check of their own.
 */
const requireLine = (context: TenantContext, phoneNumberId = '') =>
  findLine(context, { phoneNumberId }) ?? refuseAsMissing('connection');

/**
 * The list route leaves components out unless the query asks for them. Its sandbox link needs the
 * connection id of the line, so an unknown number is refused there as well.
 */
export const whatsAppTemplatesArea = defineArea({
  modules: ['social_media'],
  routes: [
    serve('GET /social-media/whatsapp/templates', { modules: 'any-member' }, (context) => ({
      sandbox: true,
      sandboxUrl: sandboxLink(
        `/api/social-media/whatsapp/sandbox/${requireLine(context, context.query.phoneNumberId).connectionId}/review`,
      ),
      templates: templatesOf(context).map(({ components = [], ...template }) =>
        context.query.components ? { ...template, components } : template,
      ),
    })),

    serve(
      'POST /social-media/whatsapp/templates/create',
      { body: v.object({ ...payload.entries, phoneNumberId: v.string() }) },
      (context) => {
        // Called for its refusal alone: an unknown number stops the request before a template is
        // submitted.
        requireLine(context, context.body.phoneNumberId);
        return submitTemplate(context, context.body);
      },
    ),

    serve('DELETE /social-media/whatsapp/templates', (context) => {
      requireLine(context, context.query.phoneNumberId);
      deleteTemplate(context, context.query.name ?? '');
      return { ok: true };
    }),

    serve('GET /social-media/whatsapp/template-drafts', (context) => ({ drafts: drafts.list(context).toReversed() })),

    serve(
      'POST /social-media/whatsapp/template-drafts',
      { body: v.object({ payload, draftId: optionalText }) },
      (context) => {
        // What remains in draft is the payload. With a draftId the stored draft is updated,
        // without one a new draft is made.
        const { draftId, ...draft } = context.body;
        return { ...(draftId ? drafts.update(context, draftId, draft) : drafts.insert(context, draft)), ok: true };
      },
    ),

    serve('DELETE /social-media/whatsapp/template-drafts', (context) => {
      drafts.remove(context, context.query.draftId ?? '');
      return { ok: true };
    }),

    serve(
      'POST /social-media/whatsapp/template-drafts/submit',
      { body: v.object({ draftId: v.string(), phoneNumberId: v.string() }) },
      (context) => {
        const draft = drafts.get(context, context.body.draftId);
        // Checked before the removal, so a wrong number leaves the draft in place.
        requireLine(context, context.body.phoneNumberId);
        drafts.remove(context, draft.draftId);
        return submitTemplate(context, draft.payload);
      },
    ),

    servePublic('GET /social-media/whatsapp/sandbox/:connectionId/review', (context) => {
      // A public request belongs to no company, so the company is taken from the line that the
      // path names.
      const next = nextForReview(forTenant(context, sandboxLine(context, context.params.connectionId).tenantId));
      // With nothing waiting, the page has no buttons and so offers no decision to send.
      if (!next)
        return sandboxPage({
          title: inBoth(['No template waits for review', 'Hakuna kiolezo kinachosubiri ukaguzi']),
          facts: [],
          buttons: [],
        });
      // The first word of each button is the decision sent back and must be one that the picklist
      // of the POST route accepts.
      return sandboxPage({
        title: inBoth(['Review a template', 'Kagua kiolezo']),
        facts: [
          [inBoth(['Name', 'Jina']), next.name],
          [inBoth(['Text', 'Maandishi']), describeTemplate(next).bodyText],
        ],
        buttons: [
          ['APPROVED', inBoth(['Approve', 'Idhinisha'])],
          ['REJECTED', inBoth(['Reject', 'Kataa'])],
        ],
      });
    }),

    servePublic(
      'POST /social-media/whatsapp/sandbox/:connectionId/review',
      { body: v.object({ decision: v.picklist(['APPROVED', 'REJECTED']) }) },
      (context) => {
        // The request carries a decision but no template name; reviewNext settles which template
        // of the company it applies to.
        reviewNext(
          forTenant(context, sandboxLine(context, context.params.connectionId).tenantId),
          context.body.decision,
        );
        return returnFromSandbox(context.request.url);
      },
    ),
  ],
});
