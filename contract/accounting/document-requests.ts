import type { FarmDocument } from '../farming/manage/farm-documents.ts';
import type { PerBranch, ListedOrBare, OfTenant, PageFacts, PageQuery } from '../requests.ts';
import type {
  AccountingDocument,
  DocumentInput,
  DocumentStatus,
  DocumentType,
  PaymentInput,
  PaymentTrashEntry,
} from './document.ts';
import type { FiscalState } from './fiscal-state.ts';
import type { LedgerSide } from './open-items.ts';
import type { ServedDocument } from './served-document.ts';

/** The `status` of every document that is not voided. */
export const LISTED_BUT_VOIDED = 'not_voided';

/** The `status` of every document that counts in the books. */
export const IN_FORCE = 'in_force';

/** What a list can be sorted by, beside its usual order with the latest first. */
export type DocumentOrder = keyof Pick<
  AccountingDocument,
  'referenceNumber' | 'customerName' | 'issueDate' | 'dueDate' | 'totalAmount' | 'paidAmount' | 'outstandingAmount'
>;

/** What else the documents of a sum have in common. */
export type DocumentSums =
  | 'settled'
  | 'status'
  | 'customer'
  | 'salesperson'
  | 'day'
  | 'month'
  | 'fiscal'
  | 'category'
  | 'item'
  | 'sold'
  | 'account';

export interface DocumentQuery extends OfTenant, PerBranch, PageQuery {
  /** One kind. A server may ignore it, so the pages sift the reply again. */
  documentType?: DocumentType;
  /** Those that name this document, or this quotation. A server may ignore them too. */
  linkedDocumentId?: string;
  convertedFromQuoteId?: string;
  /**
   * Production: what follows is our own server's too, but for `includeLines` and `format`. With an `offset` and a period,
   * it also tells what lies `outside`.
   */
  status?: DocumentStatus | 'credited' | typeof LISTED_BUT_VOIDED | typeof IN_FORCE;
  /** Of one customer or supplier, with what names nobody by an id but bears the same name. */
  customerId?: string;
  /** Days of issue, both included. */
  periodStart?: string;
  periodEnd?: string;
  sortBy?: DocumentOrder;
  /** Leaves out the expenses that gave held money back. */
  refunds?: 0;
  descending?: 1;
  /** Those in force with a payment on one of these days. */
  paidStart?: string;
  paidEnd?: string;
  /** Only with payments from which tax was withheld. */
  withheld?: 1;
  /** Only what `openItems` and `heldMoney` need to tell what is owed and held. */
  open?: 1;
  /**
   * One document for each kind, status, currency and rate, with the sums. Of `settled` documents for each customer too,
   * beside the open ones as they are. `fiscal` ones are told apart by the month, the state of their receipts, and the
   * month since when they are late. A `month` begins with the period, and pay is told apart, with the bills that only
   * settle pay, pensions or taxes. A `category` is that of the first line, or its account. By `customer`,
   * `salesperson` and `day`, documents that are only owed from earlier books don't count. Only the kind, the branch and the
   * period narrow them, and refunds are no sums.
   * Three kinds are sums of what is in force, before tax and in shillings: the sales by `item`, each a line at its cost;
   * what was `sold`, with the cost on a line whose quantity counts the documents that had one; and the purchases by
   * `account`.
   */
  summed?: DocumentSums;
  /** Every kind that counts in the books of one side, or of both. */
  side?: LedgerSide | 'both';
  /** With a line on this account. */
  accountCode?: string;
  /** Without what is only owed from earlier books. */
  traded?: 1;
  /** Sales whose goods have cost something. */
  costing?: 1;
  /** Bills and expenses, without pay and the claims of staff. */
  purchases?: 1;
  /** Invoices that are paid or on their way to a fiscal receipt, or those of them in one state. */
  fiscal?: FiscalState | 'any';
  /** Costs of a quarry's processes. */
  ofProcess?: 1;
  /** Of this number, however it is spaced or hyphened. */
  referenceNumber?: string;
  /** The documents come without their lines. */
  includeLines?: 0;
  /** The reply is then a CSV file. */
  format?: 'csv';
}

/** A fleet's or a quarry's fuel. The notes begin with the purchase's tag. */
interface TankPurchaseExpense {
  customerName: string;
  documentType: 'expense';
  notes: string;
  issueDate: string;
  currencyCode: 'TZS';
  status: 'paid';
  paidAmount: number;
  lines: [{ description: string; quantity: 1; unitPrice: number; taxRate: 0; category: 'fuel' }];
  source_module?: 'tarvolt360';
  origin_signature: string;
}

type SavedDocument = ServedDocument & { invoice?: ServedDocument };

/** What arrives as `paid` tells the amount. */
type SentDocument = DocumentInput & { paidAmount?: number };

/** Only the fields to change. Issuing and voiding name the status alone. */
type DocumentChanges = Partial<OfTenant> & { invoiceId?: string } & SentDocument;

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: a cashier who holds no other module of a request sells here and takes payments, whatever roles inside
     * other apps they have. Only a role that opens Accounting by itself, an administrator's, `manager`, `finance_manager`
     * or `cfo` opens the books to them. Such a cashier is given invoices only, changes drafts only, and is refused the ledger, journals, reports,
     * loans, suppliers, purchase orders, imports, recurring documents, the Trash, the deletion of payments and a deposit
     * that becomes income. From them, and from members of Payments without Accounting, money goes only to a cash, bank or
     * mobile money account, or comes from what the customer paid before.
     */
    'GET /accounting/invoices': { query: DocumentQuery; reply: ListedOrBare<'invoices?', ServedDocument> & PageFacts };
    'GET /accounting/invoices/:invoiceId': {
      query: Partial<OfTenant>;
      reply: ServedDocument | { invoice: ServedDocument };
    };
    /**
     * Production: money held for a customer is given back by a paid `expense` whose line is posted to the account that
     * holds it, and whose `linkedDocumentId` names the advance or credit note. Our own server books it as paid to the
     * customer, refuses more than is held, refuses to give back in cash what was withheld as tax, and refuses to void a
     * document whose money was used or refunded. A package moves the `packageComponents` of its line, whatever it holds
     * by now and also once it is deleted. A line that comes without them, as the web shop's, gets what the package holds.
     */
    'POST /accounting/invoices': {
      query: Partial<OfTenant>;
      /** Production: `referenceGenerated` is our own. */
      body: OfTenant & (SentDocument | FarmDocument | TankPurchaseExpense);
      reply: SavedDocument;
    };
    /**
     * Production: a total below what was paid is refused. Our own server then names the way on: without the payments, or
     * by a credit note once a fiscal receipt is filed.
     * Where a document moves to another project, what credits it moves along, also when its cost is moved in Projects.
     * Where it turns out to be another customer's or supplier's, so do its credits and what was given back of it. Where held
     * money turns out to stand at another exchange rate, what was used or given back of it follows. Its currency stays as
     * long as any was.
     */
    'PUT /accounting/invoices/:invoiceId': {
      query: Partial<OfTenant>;
      body: DocumentChanges;
      /** A sale of the till that a member may not void by themselves waits for an administrator. */
      reply: SavedDocument & { pendingApproval?: boolean };
    };
    /** To the Trash, or from there for good. */
    'DELETE /accounting/invoices/:invoiceId': { query: OfTenant & { permanent?: true } };

    'GET /accounting/invoices/trash': { query: OfTenant; reply: { invoices?: ServedDocument[] } };
    /**
     * Production: refuses the copy of a hosting invoice while a later copy of the same one is in the books, and names that
     * one. Issuing a voided copy again is refused likewise.
     */
    'POST /accounting/invoices/:invoiceId/restore': { query: OfTenant; body: {} };

    /**
     * Production: money that is held pays an invoice with `account:` and the code of the account that holds it as the
     * `paymentMethod`, and the number of the advance or credit note as the reference. Our own server counts it in
     * that document's `paidAmount`, and refuses the money of another customer, but for a hotel's invoice with the
     * same `orderNumber`, the code of the stay. On a bill, the withheld amounts are tax that the company keeps back
     * from the supplier and owes to the authority. A `paidAmount` of 0 enters such tax alone, when its certificate
     * comes after the money. What another branch held leaves its books, and the two owe it to each other, as after a stock
     * transfer. On the invoice of a contract sale, of goods or of a vehicle, it is
     * a receipt of that contract too.
     */
    'POST /accounting/invoices/:invoiceId/pay': { query: OfTenant; body: PaymentInput };
    /**
     * All of a document's payments go to the Trash.
     * Production: the invoice of a cancelled store order is then voided, as if nothing had been paid when it was cancelled.
     * The payments bring it back when they are restored. `status` is our own: the invoice's by now.
     */
    'POST /accounting/invoices/:invoiceId/delete-payments': {
      query: OfTenant;
      body: {};
      reply: { status?: string };
      updates: true;
    };
    'GET /accounting/payment-trash': { query: OfTenant; reply: { payments?: PaymentTrashEntry[] } };
    'POST /accounting/payment-trash/:trashId/restore': { query: OfTenant; body: {} };
    'DELETE /accounting/payment-trash/:trashId': { query: OfTenant };
  }
}
