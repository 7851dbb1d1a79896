/*
 * Serves the files and documents kept about clients, guarantors, applications and collateral.
 * Writing asks for the right to file and for an owner in the member's scope, while reading asks
 * for the scope alone. An upload stores bytes and answers a URL; filing a document is a separate
 * request that records a URL with its details. A document filed as pending can then be verified or
 * rejected once, through decide.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  documentDay,
  longText,
  optionalLongText,
  requiredLongText,
  requiredName,
  shortText,
  wholeNumber,
} from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { FiledDocument } from '#contract/microfinance/office/filed-document.ts';
import { defineArea } from '#server/platform/area.ts';
import { can } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { fileReply, uploadedFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { withReason } from '../input-shapes.ts';
import { documents, isOwnerInScope, keepFile, mediaFiles, requireOwner } from './stored-files.ts';

/**
 * Spread into both shapes below, so that an upload and a document name their owner alike.
 */
const owner = { entityType: requiredName(), entityId: requiredName() };
const upload = v.object({ ...owner, file: uploadedFile });

const newDocument = v.object({
  ...owner,
  documentType: requiredName(),
  fileName: requiredName(),
  fileUrl: requiredLongText,
  mimeType: v.optional(shortText),
  fileSizeBytes: v.optional(wholeNumber(0)),
  status: v.optional(shortText),
  description: optionalLongText,
});

/**
 * Neither owner nor status is in this shape: a correction is not the way to move a document to
 * another owner or to decide on it.
 */
const correction = v.object({
  ...withReason,
  documentType: requiredName(),
  fileName: requiredName(inBoth(['File name is required.', 'Jina la faili linahitajika.'])),
  expiryDate: documentDay,
  description: longText,
});

const rejection = v.object({ rejectionReason: requiredLongText });

type AboutDocument = MemberContext & { params: { documentId: string } };

/**
 * Also serves as the handler of the GET route. A document out of scope is refused as missing, so
 * the answer does not tell that it exists.
 */
function documentInPath(context: AboutDocument): FiledDocument {
  const document = documents.get(context, context.params.documentId);
  return isOwnerInScope(context, document) ? document : refuseAsMissing(documents.noun);
}

/**
 * The right is checked before the document is looked up, so a member without it learns nothing
 * about the id. The new status doubles as the action in the change log.
 */
function decide(context: AboutDocument, decision: Partial<FiledDocument> & { status: string }): FiledDocument {
  requireFiling(context);
  const { documentId, status } = documentInPath(context);
  // A second decision is refused, and so is one on a document filed as active.
  if (status !== 'pending')
    refuse(409, 'invalid_status', [
      'This document no longer waits for verification.',
      'Hati hii haisubiri tena uthibitisho.',
    ]);
  return changeRecord(context, documents, documentId, decision, {
    action: decision.status,
    reason: decision.rejectionReason,
  });
}

/**
 * Either right is enough.
 */
function requireFiling(context: MemberContext): void {
  if (can(context, lending.right('manage_clients')) || can(context, lending.right('appraise_loan'))) return;
  refuse(403, 'permission_denied', ['Your role does not allow this.', 'Jukumu lako haliruhusu hili.']);
}

export const lendingFilesArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('POST /mf/media/upload', { body: upload }, (context) => {
      requireFiling(context);
      const { file, ...of } = context.body;
      requireOwner(context, of);
      return reply(201, keepFile(context, of, file));
    }),

    serve('GET /mf/media/:fileName', (context) => {
      // The record has to come first, for it names the owner that decides who may open the file.
      const file = mediaFiles.get(context, context.params.fileName);
      return isOwnerInScope(context, file) ? fileReply(context, file.fileName) : refuseAsMissing(mediaFiles.noun);
    }),

    serve('GET /mf/documents', (context) => {
      const { entityType, entityId } = context.query;
      // Scope hangs on the owner of each document, so the rows are tested one by one after the
      // query.
      const filed = documents.list(context, { entityType, entityId }, { descending: true });
      return { documents: filed.filter((document) => isOwnerInScope(context, document)) };
    }),

    serve('POST /mf/documents', { body: newDocument }, (context) => {
      requireFiling(context);
      // A request that sends 'verified', or no status, ends up as 'pending'.
      requireOwner(context, context.body);
      // Nobody files a document as verified.
      const status = context.body.status === 'active' ? 'active' : 'pending';
      // Here status comes after the spread so that it overrides the one in the body.
      return reply(
        201,
        createRecord(context, documents, { ...context.body, status, uploadedByUserId: context.userId }),
      );
    }),

    serve('GET /mf/documents/:documentId', documentInPath),

    serve('PUT /mf/documents/:documentId', { body: correction }, (context) => {
      requireFiling(context);
      // The reason goes to the change log and not into the document.
      const { editReason: reason, ...changes } = context.body;
      return changeRecord(context, documents, documentInPath(context).documentId, changes, { reason });
    }),

    serve('PATCH /mf/documents/:documentId/verify', (context) =>
      decide(context, { status: 'verified', verifiedByUserId: context.userId }),
    ),

    serve('PATCH /mf/documents/:documentId/reject', { body: rejection }, (context) =>
      decide(context, { ...context.body, status: 'rejected' }),
    ),
  ],
});
