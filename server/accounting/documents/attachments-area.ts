import * as v from 'valibot';
import type { DocumentAttachment } from '#contract/accounting/document.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { fileReply, removeFile, storeFile, uploadedFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply, type RequestParts, route } from '#server/platform/route.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { purchaseOrders } from '#server/procurement/procurement-records.ts';
import { documents } from './document-store.ts';

const MAX_BYTES = 10 * 1024 * 1024;

interface Attachment extends DocumentAttachment {
  /** The generated name under which the bytes are kept. */
  storedName: string;
  invoiceId: string;
}

const attachments = defineCollection<Attachment, 'storedName'>({
  name: 'accounting-attachments',
  module: 'accounting',
  noun: 'attachment',
  idField: 'storedName',
  indexes: ['invoiceId'],
});

type Context = MemberContext & Pick<RequestParts, 'query'>;

/** A file hangs on a document, named by its own id or that of its source record, or on a purchase order as `po-<id>`. */
function invoiceIdOf(context: Context): string {
  const id = context.query.invoiceId ?? '';
  if (id.startsWith('po-')) return `po-${getInScope(context, purchaseOrders, id.slice(3)).purchaseOrderId}`;
  const document = documents.find(context, id) ?? (id ? documents.findBy(context, { sourceRecordId: id }) : undefined);
  return getInScope(context, documents, document?.invoiceId ?? id).invoiceId;
}

function withAddress(attachment: Attachment) {
  const { invoiceId, fileName, storedName } = attachment;
  const query = new URLSearchParams({ invoiceId, fileName }).toString();
  return { ...attachment, fileId: storedName, url: `/api/accounting/attachments/file?${query}` };
}

function namedAttachment(context: Context): Attachment {
  const where = { invoiceId: invoiceIdOf(context), fileName: context.query.fileName ?? '' };
  return attachments.findBy(context, where) ?? refuseAsMissing('attachment');
}

/** Attachments are addressed by name, so a second receipt.pdf becomes receipt (2).pdf. */
function freeName(context: TenantContext, invoiceId: string, name: string, copy = 1): string {
  const fileName = copy === 1 ? name : name.replace(/(\.[^.]*)?$/, ` (${copy})$1`);
  return attachments.findBy(context, { invoiceId, fileName }) ? freeName(context, invoiceId, name, copy + 1) : fileName;
}

function remove(context: TenantContext, { storedName }: Attachment): void {
  removeFile(context, storedName);
  attachments.remove(context, storedName);
}

export function removeAttachments(context: TenantContext, invoiceId: string): void {
  for (const attachment of attachments.list(context, { invoiceId })) remove(context, attachment);
}

export const attachmentsArea = defineArea({
  prefix: '/api/accounting/attachments',
  modules: ['accounting', 'procurement'],
  routes: [
    route('GET /', (context) => ({
      attachments: attachments.list(context, { invoiceId: invoiceIdOf(context) }).map(withAddress),
    })),
    route('GET /file', (context) => fileReply(context, namedAttachment(context).storedName)),
    route('POST /upload', { body: v.object({ file: uploadedFile }) }, (context) => {
      const invoiceId = invoiceIdOf(context);
      const { file } = context.body;
      if (file.bytes.length > MAX_BYTES) refuse(413, 'file_too_large', 'File too large (max 10 MB).');
      const { fileName: storedName, type: contentType, size } = storeFile(context, file);
      const fileName = freeName(context, invoiceId, file.name);
      const uploadedAt = new Date().toISOString();
      return reply(
        201,
        withAddress(attachments.insert(context, { storedName, invoiceId, fileName, contentType, size, uploadedAt })),
      );
    }),
    route('DELETE /', { modules: ['accounting'] }, (context) => {
      remove(context, namedAttachment(context));
      return { ok: true };
    }),
  ],
});
