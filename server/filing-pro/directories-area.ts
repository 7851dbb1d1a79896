/*
 * Keeps two directories for filing documents, one of recipients and one of signatures with their
 * artwork, and serves them over HTTP. Each has a route to search, one to add and one to mark an
 * entry as used. Adding and touching both stamp the entry with the next number of a shared
 * counter, and the lists sort by that number, so what was used last is offered first. Input passes
 * a schema before it is stored; signatures pass further checks in addSignature.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { emailAddress, longText, requiredLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import type { Recipient, SignatureEntry } from '#contract/filing-pro/business-document.ts';
import { noticePhone } from '#contract/phone-number.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextCount } from '#server/platform/store/counters.ts';

/**
 * Applies to the decoded picture, not to its longer base64 text: 512,000 bytes arrive as about
 * 682,700 characters.
 */
const MOST_ARTWORK_BYTES = 500 * 1024;
const MOST_RESULTS = 20;

/** Rises with every use of an entry, so that the latest used comes first. */
interface Ranked {
  lastUse: number;
}

const recipients = defineCollection<Recipient & Ranked, 'recipientId'>({
  name: 'filing-pro-recipients',
  module: 'filing_pro',
  noun: 'recipient',
  idField: 'recipientId',
});

const signatures = defineCollection<SignatureEntry & Ranked, 'signatureId'>({
  name: 'filing-pro-signatures',
  module: 'filing_pro',
  noun: 'signature',
  idField: 'signatureId',
});

/**
 * The phone is converted first and checked afterwards, so the error appears when noticePhone
 * yields an empty string. Leaving the phone out skips both steps.
 */
const recipientInput = v.object({
  displayName: requiredName(),
  rawBlock: requiredLongText,
  email: v.optional(emailAddress),
  phone: v.optional(
    v.pipe(
      v.string(),
      v.transform((typed) => noticePhone(typed)),
      v.nonEmpty(inBoth(['Not a Tanzanian phone number.', 'Hiyo si namba ya simu ya Tanzania.'])),
    ),
  ),
});

/**
 * Leaving the picture out and sending an empty string both end as an empty string, so addSignature
 * can split the value without testing for undefined.
 */
const artwork = v.optional(
  v.pipe(
    v.string(),
    v.regex(
      /^$|^data:image\/(?:png|webp);base64,/u,
      inBoth(['Artwork must be a PNG or WebP picture.', 'Mchoro lazima uwe picha ya PNG au WebP.']),
    ),
  ),
  '',
);

/**
 * personName is optional here although an entry needs one: a missing name becomes an empty string,
 * and addSignature refuses it with its own error code.
 */
const signatureInput = v.object({
  kind: v.picklist(['signatory', 'witness']),
  personName: v.optional(shortText, ''),
  title: v.optional(shortText, ''),
  qualification: v.optional(shortText, ''),
  postalAddress: v.optional(longText, ''),
  signatureImage: artwork,
  sealImage: artwork,
});

/**
 * Both directories draw on the same counter, so numbers within one directory can have gaps; only
 * their order matters.
 */
const usedNow = (context: TenantContext): Ranked => ({ lastUse: nextCount(context, 'filing-pro-directory-use') });

function searching<Field extends string>(text: string | undefined, fields: Field[]) {
  return { orderBy: 'lastUse', descending: true, limit: MOST_RESULTS, search: { text: text ?? '', fields } } as const;
}

/**
 * Relies on refuse not returning, since the insert follows without an else. Stamping the new entry
 * at once puts it at the top of the list before its first touch.
 */
function addSignature(context: TenantContext, entry: v.InferOutput<typeof signatureInput>) {
  if (!entry.personName) refuse(400, 'missing_fields', ['Name is required.', 'Jina linahitajika.']);
  // Takes what follows the comma of the data address and works out its decoded size; four base64
  // characters stand for three bytes. An empty picture has no comma and counts as 0 bytes. The
  // limit holds for each picture separately, as the larger of the two is compared.
  const sizes = [entry.signatureImage, entry.sealImage].map((image) =>
    Buffer.byteLength(image.split(',')[1] ?? '', 'base64'),
  );
  if (Math.max(...sizes) > MOST_ARTWORK_BYTES)
    refuse(413, 'image_too_large', ['A picture may hold 500 KB at most.', 'Picha inaweza kuwa na KB 500 au chini.']);
  return signatures.insert(context, { ...entry, ...usedNow(context) });
}

export const directoriesArea = defineArea({
  modules: ['filing_pro'],
  routes: [
    serve('GET /filing-pro/recipients', (context) => ({
      recipients: recipients.list(context, {}, searching(context.query.q, ['displayName', 'rawBlock'])),
    })),
    serve('POST /filing-pro/recipients', { body: recipientInput }, (context) =>
      reply(201, recipients.insert(context, { ...context.body, ...usedNow(context) })),
    ),
    serve('POST /filing-pro/recipients/:recipientId/touch', (context) =>
      recipients.update(context, context.params.recipientId, usedNow(context)),
    ),
    serve('GET /filing-pro/signatures', (context) => {
      // Anything other than witness, including no kind at all, lists signatories, so a wrong value
      // is not an error here.
      const kind = context.query.kind === 'witness' ? 'witness' : 'signatory';
      return { signatures: signatures.list(context, { kind }, searching(context.query.q, ['personName', 'title'])) };
    }),
    serve('POST /filing-pro/signatures', { body: signatureInput }, (context) =>
      reply(201, addSignature(context, context.body)),
    ),
    serve('POST /filing-pro/signatures/:signatureId/touch', (context) => {
      // The result of the update is dropped and a plain confirmation sent, while the recipients'
      // route passes its result on.
      signatures.update(context, context.params.signatureId, usedNow(context));
      return { ok: true };
    }),
  ],
});
