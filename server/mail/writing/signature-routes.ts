/*
 * Stores each person's mail signatures and serves the routes that list, save, remove, copy and
 * preview them. Saving and copying both end in `store`, which renders the markup, refuses an empty
 * result, takes the default mark and the mailbox away from the person's other signatures, and then
 * writes the row. A signature named by id is fetched through ownSignature, and a mailbox is bound
 * only after ownMailbox has found it among the caller's.
 */
import * as v from 'valibot';
import { longText, requiredName, shortText } from '#contract/field-shapes.ts';
import { sameMailbox } from '#contract/mail/account.ts';
import { resolveSigColors, type Signature, SIGNATURE_KINDS, SIGNATURE_TEMPLATES } from '#contract/mail/signature.ts';
import { restoreBy } from '#server/backup/restore-rules.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { type MailContext, mailPeople, mailRoute } from '../mail-people.ts';
import { safeSignatureHtml } from '../safe-html.ts';
import { ownMailbox } from '../seats.ts';
import { disclaimerText, renderSignature } from './signature-templates.ts';

export const signatures = defineCollection<Signature & { personId: string }, 'id'>({
  name: 'mail-signatures',
  module: 'mail',
  noun: 'signature',
  idField: 'id',
});

/** Whoever signed in to mail again before the restore has a new id. */
restoreBy(signatures.name, {
  // Goes from the row's old person to whoever now has the same email and role. When either lookup
  // finds nobody, the row keeps the id it had.
  afterwards(context, id) {
    const former = mailPeople.find(context, signatures.get(context, id).personId);
    const person = former && mailPeople.findBy(context, { email: former.email, role: former.role });
    if (person) signatures.update(context, id, { personId: person.personId });
  },
});

const markup = v.pipe(v.string(), v.maxLength(1_000_000));
/**
 * A field left out becomes an empty string, so later code need not deal with undefined.
 */
const text = v.optional(shortText, '');

const colours = v.pipe(
  v.object({ accent: text, heading: text, body: text, disclaimer: text }),
  v.transform((given) => resolveSigColors(given)),
);

const person = { fullName: text, title: text, company: text, phone: text, email: text, website: text, extraLine: text };

/**
 * Shared by saving and previewing. The entries are optional without a default, so one left out
 * stays absent from the parsed body, and `save` relies on this to keep the stored value.
 */
const design = {
  kind: v.optional(v.picklist(SIGNATURE_KINDS)),
  templateId: v.optional(shortText),
  accentColor: v.optional(shortText),
  disclaimer: v.optional(longText),
  imageHtml: v.optional(v.pipe(markup, v.transform(safeSignatureHtml))),
  fields: v.optional(v.object({ ...person, colors: v.optional(colours) })),
};

const signatureInput = v.object({
  ...design,
  id: v.optional(v.string()),
  name: requiredName(),
  html: markup,
  isDefault: v.boolean(),
  mailboxEmail: v.optional(v.string()),
});

const callersSignatures = (context: MailContext) =>
  signatures.list(context, { personId: context.subject.personId }, { orderBy: 'createdAt' });

/**
 * The empty default sends a request without an id through the same ownership check as any other.
 */
const ownSignature = (context: MailContext, id = '') => context.own(signatures, id, 'personId');

/** A person has one default, and a mailbox one signature: the one that held the place stays, as an ordinary one. */
function store(context: MailContext, { id, ...signature }: Omit<Signature, 'id'> & { id?: string | undefined }) {
  const html = renderSignature(signature);
  // Content means an image or some text outside the tags: `<p> </p>` is refused, while a lone img
  // passes. The test runs on the rendered markup, so what the sanitiser removed does not count,
  // but a disclaimer does.
  if (!/<img\b/.test(html) && !html.replaceAll(/<[^<>]*>/g, '').trim()) {
    refuse(400, 'signature_empty', ['The signature is empty.', 'Sahihi haina kitu.']);
  }
  const mailboxEmail = signature.mailboxEmail ?? '';
  // This has to run before the row is written, or it would clear the new signature too. When an
  // existing signature is saved it may clear that one as well, and the write below sets its values
  // again.
  for (const other of callersSignatures(context)) {
    if (signature.isDefault && other.isDefault) signatures.update(context, other.id, { isDefault: false });
    if (mailboxEmail && other.mailboxEmail === mailboxEmail) signatures.update(context, other.id, { mailboxEmail: '' });
  }
  // The rendered html, the bound mailbox and the caller's id come after the spread, so they win
  // over whatever the request or the stored row carried.
  const row = { kind: 'plain' as const, ...signature, html, mailboxEmail, personId: context.subject.personId };
  return { signature: id ? signatures.update(context, id, row) : signatures.insert(context, row) };
}

const list = mailRoute('GET /mail/signatures', (context) => {
  const { reuseFor } = context.query;
  const isOfAnother = ({ mailboxEmail }: Signature) => !!mailboxEmail && !sameMailbox(mailboxEmail, reuseFor);
  return { signatures: callersSignatures(context).filter((signature) => !reuseFor || isOfAnother(signature)) };
});

const save = mailRoute('POST /mail/signatures', { body: signatureInput }, (context) => {
  const { id, mailboxEmail } = context.body;
  const bound = mailboxEmail && { mailboxEmail: ownMailbox(context, mailboxEmail).address };
  // The order matters: the stored row, then the request over it, then the mailbox's stored
  // address. A request without mailboxEmail keeps the old binding, and one with an empty
  // mailboxEmail ends it.
  return store(context, { ...(id && ownSignature(context, id)), ...context.body, ...bound });
});

const remove = mailRoute('DELETE /mail/signatures', (context) => {
  signatures.remove(context, ownSignature(context, context.query.id).id);
  return { ok: true };
});

const reuseInput = v.object({ fromId: v.string(), toMailbox: v.string() });

const reuse = mailRoute('POST /mail/signatures/reuse', { body: reuseInput }, (context) => {
  const source = ownSignature(context, context.body.fromId);
  const { address } = ownMailbox(context, context.body.toMailbox);
  // When the signature shows the address of the mailbox it belongs to, the copy shows the new
  // mailbox's address. A different address, such as a shared sales one, is copied as it is.
  const showsOwnAddress = sameMailbox(source.fields?.email, source.mailboxEmail);
  const fields = { ...source.fields, ...(showsOwnAddress && { email: address }) };
  // No id and no isDefault are handed over, so a new row is inserted and the person's default
  // stays where it is.
  return store(context, {
    ...only(source, 'name', 'html', 'kind', 'disclaimer', 'templateId', 'accentColor', 'imageHtml'),
    fields,
    mailboxEmail: address,
  });
});

/**
 * Renders from the template whatever kind the request names, and stores nothing.
 */
const preview = mailRoute('POST /mail/signatures/preview', { body: v.object(design) }, ({ body }) => ({
  html: renderSignature({ ...body, kind: 'html', html: '' }),
}));

const disclaimerInput = v.object({ locale: v.string(), company: text, senderName: text });

const writeDisclaimer = mailRoute('POST /mail/signatures/disclaimer', { body: disclaimerInput }, ({ body }) => ({
  text: disclaimerText(body.locale, body.company || body.senderName),
}));

const listTemplates = mailRoute('GET /mail/signature-templates', () => ({ templates: SIGNATURE_TEMPLATES }));

export const signatureRoutes = [list, save, remove, reuse, preview, writeDisclaimer, listTemplates];
