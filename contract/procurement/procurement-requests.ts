import type { NewVendor, SavedVendor } from '../accounting/supplier-requests.ts';
import type { PerBranch, ListedOrBare, OfTenant, PageFacts, PageQuery } from '../requests.ts';
import type { ConversionInput, OrderRequestInput } from './order-request.ts';
import type { LandedCost, PurchaseInvoice, PurchaseInvoiceInput } from './purchase-invoice.ts';
import type { OrderInput, OrderLineInput, OrderPaymentInput, ReceiptInput } from './purchase-order.ts';
import type { ServedOrder, ServedPayment, ServedReceipt, ServedRequest } from './served-records.ts';

/** A writer without a branch of its own says "main". */
type OfBranch = OfTenant & { branchId: string };

type NewOrder = OfBranch &
  Omit<OrderInput, 'branchId' | 'lines'> & {
    createdByUserId: string;
    /** The same as `supplierId`, from accounting's own form. */
    supplierCode?: string;
    lines: Omit<OrderLineInput, 'purchaseOrderLineId'>[];
  };

type NewInvoice = OfBranch &
  Omit<PurchaseInvoiceInput, 'charges'> & { createdByUserId: string; charges?: PurchaseInvoiceInput['charges'] };

type SavedRequest = OfBranch & Omit<OrderRequestInput, 'branchId'>;

declare module '#contract/requests.ts' {
  interface Requests {
    /** Production: `summed` is our own, for one order for each status, supplier, currency and rate, with their `count`. */
    'GET /procurement/purchase-orders': {
      query: OfTenant & PerBranch & { summed?: 1 };
      reply: { purchaseOrders?: ServedOrder[]; items?: ServedOrder[] };
    };
    'GET /procurement/purchase-orders/trash': { query: OfTenant; reply: { purchaseOrders?: ServedOrder[] } };
    'GET /procurement/purchase-orders/:purchaseOrderId': { query: OfTenant; reply: ServedOrder };
    'POST /procurement/purchase-orders': { body: NewOrder };
    /** Changes a draft. An empty text clears its field. */
    'PUT /procurement/purchase-orders/:purchaseOrderId': {
      body: OfTenant & Omit<OrderInput, 'branchId'>;
      reply: ServedOrder;
      own: true;
    };
    /** Production: `X-Record-Version` counts here too, with the order's `updatedAt`: what is approved is what was read. */
    'POST /procurement/purchase-orders/:purchaseOrderId/approve': { body: OfTenant & { approvedByUserId: string } };
    /** Production: keeps the moment as the order's `lastSentAt`, as `/email/send-document` does when it mails one. */
    'POST /procurement/purchase-orders/:purchaseOrderId/send': { body: OfTenant };
    /**
     * Production: once goods have come, this gives up only what has not. What came can still be invoiced and paid, and
     * `restore` brings the rest back. The local server then says `cancelled`.
     */
    'POST /procurement/purchase-orders/:purchaseOrderId/cancel': { body: {} };
    'POST /procurement/purchase-orders/:purchaseOrderId/restore': { body: { reinstate: true } };
    /** To the trash, or for ever. */
    'DELETE /procurement/purchase-orders/:purchaseOrderId': { query: { permanent?: 1 } };

    /**
     * Production: goods for another branch than the order's are owed by the one that has ordered them, and the two owe each
     * other their value, as after a transfer. A negative quantity takes back what was received by mistake and is not yet
     * invoiced, from the place where it arrived, at the cost at which it came and on the day when it came.
     * `X-Record-Version` counts here too, with the order's `updatedAt`, so that two members who record one delivery do not
     * book it twice. The goods came on the day of Accounting's goods received note, where one was saved just before: its
     * `subject` is the order's number. A line that was typed comes in as the item that bears its name by then, unless some
     * of it was received or invoiced before, and so does a line whose item was deleted: as long as no item has its name, it
     * is refused. With the first goods of an item, what invoices since that day have sold by its typed name leaves the
     * stock.
     */
    'POST /procurement/purchase-orders/:purchaseOrderId/receive': {
      body: OfBranch & ReceiptInput & { receivedByUserId: string };
    };
    /** Latest first. */
    'GET /procurement/receipts': { query: OfTenant & PageQuery; reply: { receipts?: ServedReceipt[] } & PageFacts };

    /**
     * Production: charges, a price difference, VAT that cannot be claimed and a supplier's credit change what the
     * goods have cost since they came, wherever they are now. A credit changes only the items that its lines name. An
     * invoice whose bill was credited in full counts as never recorded, so its goods can be invoiced again.
     */
    'POST /procurement/purchase-orders/:purchaseOrderId/invoices': {
      body: NewInvoice;
      reply: { purchaseInvoice?: { landedCost?: LandedCost }; purchaseOrder?: Partial<ServedOrder> };
    };
    /** The invoices recorded against orders, of one order, of one bill or of all. */
    'GET /procurement/purchase-invoices': {
      query: OfTenant & { purchaseOrderId?: string; accountingBillId?: string };
      reply: { purchaseInvoices: PurchaseInvoice[] };
      own: true;
    };
    'POST /procurement/purchase-invoices/:purchaseInvoiceId/landed-cost': {
      body: OfTenant & { userId: string };
      reply: { landedCost?: LandedCost };
    };

    'GET /procurement/purchase-orders/:purchaseOrderId/payments': {
      query: OfTenant;
      reply: ListedOrBare<'payments?', ServedPayment>;
    };
    'POST /procurement/purchase-orders/:purchaseOrderId/pay': {
      body: OfBranch & OrderPaymentInput & { paymentMethod: string; paidByUserId: string };
    };

    'GET /procurement/order-requests': { query: OfTenant; reply: { orderRequests?: ServedRequest[] } };
    'GET /procurement/order-requests/:orderRequestId': { query: OfTenant; reply: ServedRequest };
    'POST /procurement/order-requests': { body: SavedRequest; own: true };
    'PUT /procurement/order-requests/:orderRequestId': { body: SavedRequest; own: true };
    'POST /procurement/order-requests/:orderRequestId/purchase-orders': {
      body: OfBranch & ConversionInput & { supplierName: string };
      reply: { orderRequest?: ServedRequest };
    };
    'POST /procurement/order-requests/:orderRequestId/cancel': { body: OfTenant };

    /** Sends one message, as plain text. */
    'POST /messaging/send': {
      body: OfTenant & { channel: 'email'; to: string; subject: string; body: string };
      sends: true;
    };

    'POST /procurement/suppliers': { body: NewVendor; reply: SavedVendor };
  }
}
