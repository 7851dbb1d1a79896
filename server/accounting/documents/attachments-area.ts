/*
 * Serves the files that hang on accounting documents and purchase orders: listing, reading,
 * uploading and deleting. Each route first passes through `invoiceIdOf`, which checks the member's
 * rights and turns the id in the query into the one under which files are kept. Purchase orders
 * are found by a function that another module hands in through `attachToOrders`.
 */
import * as v from 'valibot';
import { defineArea } from '#server/platform/area.ts';
import { type Attachment, defineAttachments } from '#server/platform/attachments.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { fileReply, uploadedFile } from '#server/platform/files.ts';
import { reply, type RequestParts } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { requireSale } from './cashiers.ts';
import { documents } from './document-store.ts';

const attachments = defineAttachments({ name: 'accounting-attachments', module: 'accounting', maxMegabytes: 10 });

const MODULES = ['accounting', 'procurement'] as const;

type Context = MemberContext & Pick<RequestParts, 'query'>;

/**
 * Until a finder is handed in, an id with `po-` is refused as missing.
 */
let findOrder = (_context: MemberContext, _purchaseOrderId: string): { purchaseOrderId: string } =>
  refuseAsMissing('purchase order');

/** Whoever keeps the purchase orders finds the one on which a file hangs, if the member may see it. */
export function attachToOrders(find: typeof findOrder): void {
  findOrder = find;
}

/** A file hangs on a document, named by its own id or that of its source record, or on a purchase order as `po-<id>`. */
function invoiceIdOf(context: Context): string {
  const id = context.query.invoiceId ?? '';
  if (id.startsWith('po-')) {
    // Comes before the lookup, so a cashier is refused whether or not the order exists.
    requireSale(context, { documentType: 'purchase_order' }, MODULES);
    return `po-${findOrder(context, id.slice(3)).purchaseOrderId}`;
  }
  // A document's own id goes before a source record's. Both lead to the same `invoiceId`, so a
  // file added under one is found under the other.
  const document = documents.find(context, id) ?? (id ? documents.findBy(context, { sourceRecordId: id }) : undefined);
  const owner = getInScope(context, documents, document?.invoiceId ?? id);
  requireSale(context, owner, MODULES);
  return owner.invoiceId;
}

/**
 * The address leads back to the file route above the same owner, and `URLSearchParams` escapes
 * names with spaces or `&`.
 */
function withAddress({ ownerId: invoiceId, ...attachment }: Attachment) {
  const query = new URLSearchParams({ invoiceId, fileName: attachment.fileName }).toString();
  return { ...attachment, invoiceId, fileId: attachment.storedName, url: `/api/accounting/attachments/file?${query}` };
}

function named(context: Context): Attachment {
  return attachments.get(context, invoiceIdOf(context), context.query.fileName ?? '');
}

export const removeAttachments = attachments.removeAll;

export const attachmentsArea = defineArea({
  modules: MODULES,
  routes: [
    serve('GET /accounting/attachments', (context) => ({
      attachments: attachments.list(context, invoiceIdOf(context)).map(withAddress),
    })),
    serve('GET /accounting/attachments/file', (context) => fileReply(context, named(context).storedName)),
    serve('POST /accounting/attachments/upload', { body: v.object({ file: uploadedFile }) }, (context) =>
      reply(201, withAddress(attachments.add(context, invoiceIdOf(context), context.body.file))),
    ),
    serve('DELETE /accounting/attachments', { modules: ['accounting'], closedToCashiers: true }, (context) => {
      // `named` checks the owner before anything is removed.
      attachments.remove(context, named(context));
      return { ok: true };
    }),
  ],
});
