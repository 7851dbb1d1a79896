import * as v from 'valibot';
import { optionalLongText, requiredLongText, requiredName, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { defineArea } from '#server/platform/area.ts';
import { can } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { fileReply, uploadedFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { createRecord } from '../change-log.ts';
import { documents, isOwnerInScope, keepFile, mediaFiles, requireOwner } from './stored-files.ts';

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

function requireFiling(context: MemberContext): void {
  if (can(context, lending.right('manage_clients')) || can(context, lending.right('appraise_loan'))) return;
  refuse(403, 'permission_denied', 'Your role does not allow this.');
}

export const lendingFilesArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('POST /mf/media/upload', { body: upload }, (context) => {
      requireFiling(context);
      const { file, ...of } = context.body;
      return reply(201, keepFile(context, of, file));
    }),

    serve('GET /mf/media/:fileName', (context) => {
      const file = mediaFiles.get(context, context.params.fileName);
      return isOwnerInScope(context, file) ? fileReply(context, file.fileName) : refuseAsMissing(mediaFiles.noun);
    }),

    serve('GET /mf/documents', (context) => {
      const { entityType, entityId } = context.query;
      const filed = documents.list(context, { entityType, entityId }, { descending: true });
      return { documents: filed.filter((document) => isOwnerInScope(context, document)) };
    }),

    serve('POST /mf/documents', { body: newDocument }, (context) => {
      requireFiling(context);
      requireOwner(context, context.body);
      // Nobody files a document as verified.
      const status = context.body.status === 'active' ? 'active' : 'pending';
      return reply(
        201,
        createRecord(context, documents, { ...context.body, status, uploadedByUserId: context.userId }),
      );
    }),
  ],
});
