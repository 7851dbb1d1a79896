/*
 * Keeps the papers of cases and clients: they are uploaded, linked or copied from a stored upload,
 * then shown to the client, read or deleted. Every new paper passes through `addDocument`, which
 * settles whose it is and notes it on the case's timeline; when there are bytes, `storeUpload`
 * stores them first. Every route that names an existing document fetches it through `named`, so
 * that the check of who may see it applies alike to changing, deleting and reading.
 */
import * as v from 'valibot';
import { type CaseDocument, documentLinkInput, documentUploadInput } from '#contract/attorneys/case-records.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { readUpload } from '#server/filing-pro/uploads-area.ts';
import { defineArea } from '#server/platform/area.ts';
import { requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { readStoredFile, removeFile, storeFile } from '#server/platform/files.ts';
import { serve } from '#server/platform/serve.ts';
import type { Draft } from '#server/platform/store/collection.ts';
import { getMatter, requireInSight } from '../case-access.ts';
import { fileBytes } from '../file-bytes.ts';
import { clients, documents, FIRM_AREA } from '../firm-records.ts';
import { noteOnTimeline } from './case-file-records.ts';

/**
 * `storedName` is the name under which the bytes were stored. `storeUpload` sets it; a paper that
 * is only linked has none.
 */
type StoredDocument = CaseDocument & { storedName?: string };

/** A paper on a case belongs to that case's client, whichever client the request names. */
function addDocument(
  context: MemberContext,
  draft: Draft<CaseDocument, 'documentId'> & { storedName?: string },
): CaseDocument {
  // A paper without a case gets no timeline entry, and its client must then be found by the id in
  // the draft.
  const matter = draft.matterId ? getMatter(context, draft.matterId) : undefined;
  // The case decides even when it has no client: the paper then has none either, whatever the
  // draft says.
  const clientId = matter ? matter.clientId : clients.get(context, draft.clientId ?? '').clientId;
  if (matter)
    noteOnTimeline(context, matter.matterId, {
      kind: 'document',
      title: draft.title,
      clientVisible: draft.clientVisible,
    });
  // The case and the client stand after the draft's own fields so that they replace what the
  // request sent. The uploader's name is copied as it is now.
  return documents.insert(context, {
    ...draft,
    matterId: matter?.matterId,
    clientId,
    uploadedByName: context.member.fullName,
  });
}

/**
 * The base64 text is split off, so that only the facts about the file reach the record and not its
 * content.
 */
export function storeUpload(
  context: MemberContext,
  { fileData, ...facts }: v.InferOutput<typeof documentUploadInput>,
): CaseDocument {
  const bytes = fileBytes(fileData);
  // The file is stored before the record is made, because the record takes its name and size from
  // the result and not from the request.
  const stored = storeFile(context, { name: facts.fileName, bytes });
  return addDocument(context, { ...facts, storedName: stored.fileName, sizeBytes: stored.size });
}

/** A case's evidence is not for whoever may only add to it. */
function deleteDocument(context: MemberContext, { documentId, matterId, storedName, title }: StoredDocument) {
  // A paper on a case needs the right to change cases on top of the right to documents that the
  // route asks for. The check comes before anything is noted or removed. A paper that belongs only
  // to a client needs no more than the route's right.
  if (matterId) {
    requirePermission(context, firmRoles.right('matters.write'));
    const { fullName } = context.member;
    // This entry is what remains on the case once the record is gone, so it carries the title and
    // who deleted the paper.
    noteOnTimeline(context, matterId, {
      kind: 'document',
      title: inBoth([`Document deleted: ${title}`, `Waraka umefutwa: ${title}`]),
      summary: inBoth([`By ${fullName}`, `Na ${fullName}`]),
    });
  }
  // A linked paper has no file of its own to remove.
  if (storedName) removeFile(context, storedName);
  documents.remove(context, documentId);
  return { ok: true };
}

/**
 * Finds the document that the path names and passes it on only if `requireInSight` lets it
 * through. New routes for a single document should start here.
 */
const named = (context: MemberContext & { params: { documentId: string } }) =>
  requireInSight(context, documents.get(context, context.params.documentId));

/**
 * Asked of every route here that writes. Reading a file asks for no such right and relies on
 * `named` alone.
 */
const permission = firmRoles.right('documents.write');

export const caseDocumentsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('POST /attorneys/matters/:matterId/documents', { body: documentLinkInput, permission }, (context) => {
      // With a file id the upload's content and facts are spread last and replace what the body
      // says of them. In both cases the path's matterId replaces one in the body, so a paper
      // cannot land on another case than the one in the address.
      const { filingProFileId } = context.body;
      const facts = { ...context.body, ...context.params };
      // The case keeps a copy, which outlives the stored file and stays behind the case's walls.
      return filingProFileId
        ? storeUpload(context, { ...facts, ...readUpload(context, filingProFileId) })
        : addDocument(context, facts);
    }),
    serve('POST /attorneys/matters/:matterId/documents/upload', { body: documentUploadInput, permission }, (context) =>
      storeUpload(context, { ...context.body, ...context.params }),
    ),
    serve('POST /attorneys/documents/upload', { body: documentUploadInput, permission }, (context) =>
      storeUpload(context, context.body),
    ),
    serve(
      'PATCH /attorneys/documents/:documentId',
      { body: v.object({ clientVisible: v.boolean() }), permission },
      (context) => documents.update(context, named(context).documentId, context.body),
    ),
    serve('POST /attorneys/documents/:documentId/publish', { permission }, (context) =>
      documents.update(context, named(context).documentId, { clientVisible: true }),
    ),
    serve('DELETE /attorneys/documents/:documentId', { permission }, (context) =>
      deleteDocument(context, named(context)),
    ),
    serve('GET /attorneys/documents/:documentId/file', (context) => {
      // The content goes out as base64 inside the answer, the same form in which uploads bring it
      // in.
      const { storedName = '', fileName, contentType } = named(context);
      return { fileName, contentType, fileData: Buffer.from(readStoredFile(context, storedName)).toString('base64') };
    }),
  ],
});
