import { defineArea } from '#server/platform/area.ts';
import { type Attachment, attachmentRoutes, defineAttachments } from '#server/platform/attachments.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { purchaseOrders } from '#server/procurement/procurement-records.ts';
import { documents } from './document-store.ts';

const attachments = defineAttachments({ name: 'accounting-attachments', module: 'accounting', maxMegabytes: 10 });

type Context = MemberContext & Pick<RequestParts, 'query'>;

/** A file hangs on a document, named by its own id or that of its source record, or on a purchase order as `po-<id>`. */
function invoiceIdOf(context: Context): string {
  const id = context.query.invoiceId ?? '';
  if (id.startsWith('po-')) return `po-${getInScope(context, purchaseOrders, id.slice(3)).purchaseOrderId}`;
  const document = documents.find(context, id) ?? (id ? documents.findBy(context, { sourceRecordId: id }) : undefined);
  return getInScope(context, documents, document?.invoiceId ?? id).invoiceId;
}

function withAddress({ ownerId: invoiceId, ...attachment }: Attachment) {
  const query = new URLSearchParams({ invoiceId, fileName: attachment.fileName }).toString();
  return { ...attachment, invoiceId, fileId: attachment.storedName, url: `/api/accounting/attachments/file?${query}` };
}

export const removeAttachments = attachments.removeAll;

export const attachmentsArea = defineArea({
  prefix: '/api/accounting/attachments',
  modules: ['accounting', 'procurement'],
  routes: attachmentRoutes(attachments, {
    ownerOf: invoiceIdOf,
    present: withAddress,
    access: { remove: { modules: ['accounting'] } },
  }),
});
