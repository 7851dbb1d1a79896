/*
 * Lets a firm keep its document templates and run the requests that are made from them. A template
 * is saved under a slug that no other template has, and openJob turns one into a request with a
 * draft text. From there each transition goes through moveJob, which checks it against jobMoves
 * before anything happens. Payment is handed to bookSale, while the other moves write the new
 * status here. The draft can be edited only in review, and the download is built from whatever
 * draft is stored at that moment.
 */
import * as v from 'valibot';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { type DocJob, type JobMove, jobMoves } from '#contract/attorneys/shop/shop.ts';
import { slugify } from '#contract/attorneys/website/site.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { amount, optionalLongText, optionalText, requiredName } from '#contract/field-shapes.ts';
import { isOpenTo } from '#contract/status-actions.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { defineArea } from '#server/platform/area.ts';
import { can } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { storeFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { fileBytes } from '../file-bytes.ts';
import { FIRM_AREA } from '../firm-records.ts';
import { bookSale, docJobs, docTemplates, jobFileReply, jobInput, openJob, type StoredJob } from './shop-records.ts';

/**
 * One limit serves both the body of a template and the draft that is edited in review.
 */
const documentText = v.pipe(v.string(), v.maxLength(200_000));

/**
 * The key has to fit the placeholder pattern that fills the body of a template: partyName and
 * lease.start pass, while “1st” and “party name” do not.
 */
const question = v.object({
  key: v.pipe(
    v.string(),
    v.regex(
      /^[A-Za-z][\w.-]*$/u,
      inBoth(['A question’s key is one word, such as partyName.', 'Ufunguo wa swali ni neno moja, kama partyName.']),
    ),
  ),
  label: optionalText,
  type: optionalText,
  required: v.optional(v.boolean()),
  placeholder: optionalText,
});

/**
 * A field with a default is written as that default on an update too. A save that leaves out
 * active stores true, and one that leaves out priceTzs stores 0.
 */
const templateInput = v.object({
  templateId: optionalText,
  title: requiredName(inBoth(['Title is required.', 'Kichwa kinahitajika.'])),
  slug: optionalText,
  description: v.optional(optionalLongText.wrapped, ''),
  jurisdiction: v.optional(v.pipe(v.string(), v.picklist(['TZ', 'KE', 'RW'])), 'TZ'),
  priceTzs: v.optional(amount, 0),
  interviewSchema: v.optional(v.object({ fields: v.pipe(v.array(question), v.maxLength(100)) })),
  bodyTemplate: v.optional(documentText),
  promptPack: v.optional(v.unknown()),
  sortOrder: v.optional(v.number()),
  active: v.optional(v.boolean(), true),
});

/**
 * The templateId is split off because it only chooses between update and insert and is not among
 * the values to store.
 */
function saveTemplate(context: TenantContext, { templateId, ...input }: v.InferOutput<typeof templateInput>) {
  // An empty slug counts as none, so the title supplies the address.
  const template = { ...input, slug: slugify(input.slug || input.title) };
  // On an update the template finds itself under its own slug, which is why the ids are compared.
  // A new template has no id, so a match of any kind refuses it.
  if (docTemplates.list(context, { slug: template.slug }).some((other) => other.templateId !== templateId))
    refuse(409, 'slug_taken', [
      'Another template has this address. Change the slug.',
      'Kiolezo kingine kina anwani hii. Badilisha anwani.',
    ]);
  return templateId ? docTemplates.update(context, templateId, template) : docTemplates.insert(context, template);
}

function moveJob(context: TenantContext, job: StoredJob, move: JobMove) {
  // This comes before every effect, so a refused move books no sale and sends no message.
  if (!isOpenTo<DocJob>(jobMoves[move], job))
    refuse(409, 'invalid_status', [
      'This request has changed since. Open it again.',
      'Hali ya ombi hili imebadilika. Lifungue tena.',
    ]);
  // bookSale writes the status and paidAt itself, so this returns before the general update below.
  if (move === 'pay') return bookSale(context, job, 'cash');
  // A request without an email address is still marked as delivered; only the message is left out.
  if (move === 'deliver' && job.submitterEmail) {
    dispatchMessage(context, {
      channel: 'email',
      to: job.submitterEmail,
      subject: job.templateName,
      text: inBoth([
        `Dear ${job.submitterName}, your document has been reviewed and sealed. It is attached.`,
        `Ndugu ${job.submitterName}, waraka wako umekaguliwa na kuwekwa muhuri. Umeambatishwa.`,
      ]),
      attachments: [`${job.templateName}.pdf`],
    });
  }
  // Spreading false adds nothing, so sealedAt is written by the seal move alone and a later
  // delivery does not touch it. The download prints its seal line from that value.
  return docJobs.update(context, job.jobId, {
    status: jobMoves[move].to,
    ...(move === 'seal' && { sealedAt: now().toISOString() }),
  });
}

const named = (context: TenantContext & { params: { jobId: string } }) => docJobs.get(context, context.params.jobId);
const sampleInput = v.object({ name: requiredName(), dataBase64: v.string() });
/**
 * The word is used as a key of jobMoves, so a move outside this list must not get past the input
 * check.
 */
const moveInput = v.object({ move: v.picklist(['pay', 'review', 'seal', 'deliver', 'cancel']) });
const permission = firmRoles.right('diy.write');

export const shopArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/doc-templates', (context) => ({ templates: docTemplates.list(context) })),
    serve('POST /attorneys/doc-templates', { body: templateInput, permission }, (context) =>
      saveTemplate(context, context.body),
    ),
    serve('POST /attorneys/doc-templates/:templateId/samples', { body: sampleInput, permission }, (context) => {
      // A template that has had no sample yet has no list, so it starts from an empty one.
      const { templateId, samples = [] } = docTemplates.get(context, context.params.templateId);
      const { name, dataBase64 } = context.body;
      const storedName = storeFile(context, { name, bytes: fileBytes(dataBase64) }).fileName;
      // The whole list is written back with the new sample at its end. The typed name stays beside
      // the stored one because only the stored one finds the file.
      return docTemplates.update(context, templateId, { samples: [...samples, { name, storedName }] });
    }),
    serve('GET /attorneys/doc-jobs', (context) => {
      // Members without the writing right still see the requests, but without the answers and the
      // draft text.
      const jobs = docJobs.list(context, {}, { descending: true });
      return {
        jobs: can(context, permission) ? jobs : jobs.map(({ answers: _answers, draftText: _text, ...job }) => job),
      };
    }),
    serve('POST /attorneys/doc-jobs', { body: jobInput, permission }, (context) => openJob(context, context.body)),
    serve(
      'PATCH /attorneys/doc-jobs/:jobId',
      { body: v.object({ draftText: documentText }), permission },
      (context) => {
        if (named(context).status !== 'in_review')
          refuse(409, 'invalid_status', [
            'Only a request in review can be edited.',
            'Ni ombi linalokaguliwa pekee linaloweza kuhaririwa.',
          ]);
        // The body holds draftText and nothing else, so this route cannot change the status or the
        // price.
        return docJobs.update(context, context.params.jobId, context.body);
      },
    ),
    serve('POST /attorneys/doc-jobs/:jobId/transition', { body: moveInput, permission }, (context) =>
      moveJob(context, named(context), context.body.move),
    ),
    serve('GET /attorneys/doc-jobs/:jobId/download', { permission }, (context) =>
      jobFileReply(context, named(context), context.query.format),
    ),
  ],
});
