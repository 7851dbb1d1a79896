import * as v from 'valibot';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { fraction, requiredText, shortText, unitAmount } from '../field-shapes.ts';

const positive = v.pipe(unitAmount, v.gtValue(0));
const text = v.optional(shortText);

const receiptLine = v.object({
  description: requiredText(),
  quantity: positive,
  /** Before VAT. */
  unitPrice: positive,
  taxRate: fraction,
});

const receiptPayment = v.pipe(
  v.object({
    paymentType: v.picklist(['CASH', 'EMONEY', 'CCARD', 'CHEQUE', 'INVOICE']),
    amount: positive,
    channel: text,
    transactionReference: text,
  }),
  v.check(
    ({ paymentType, transactionReference }) => paymentType !== 'EMONEY' || Boolean(transactionReference),
    inBoth(['A mobile money payment needs its transaction reference.', 'Malipo kwa simu yanahitaji namba ya muamala.']),
  ),
);

export const manualReceiptInput = v.object({
  profileId: v.string(),
  customerName: text,
  customerTin: text,
  lines: v.pipe(v.array(receiptLine), v.nonEmpty(), v.maxLength(200)),
  payment: receiptPayment,
});

export type ManualReceiptInput = v.InferOutput<typeof manualReceiptInput>;
export type ReceiptLine = v.InferOutput<typeof receiptLine>;
export type ReceiptPayment = v.InferOutput<typeof receiptPayment>;

/** The receipt as it is filed, in shillings. */
export interface ReceiptPayload {
  customerName?: string | undefined;
  customerTin?: string | undefined;
  lines?: ReceiptLine[];
  payment?: ReceiptPayment;
  totals?: { totalTaxInclusive?: number; totalTaxExclusive?: number };
}

/** As much of an invoice as its receipt is shown with. */
export type ReceiptInvoice = Pick<AccountingDocument, 'invoiceId'> &
  Partial<
    Pick<
      AccountingDocument,
      | 'referenceNumber'
      | 'customerName'
      | 'currencyCode'
      | 'exchangeRate'
      | 'totalAmount'
      | 'taxAmount'
      | 'creditedAmount'
      | 'otherTaxRates'
      | 'otherTaxAmount'
      | 'fiscalReceiptNumber'
    >
  >;

/** A receipt, or a task that asks a person for one and has none yet. */
export interface JoinedReceipt {
  record?: FiscalReceipt;
  invoice?: ReceiptInvoice | undefined;
  /** Its files have names, and no content. */
  task?: TeamworkTask | undefined;
}

/** Receipts of one status and month, in shillings. */
export interface ReceiptSum {
  /** `completed`, `failed` or `pending`, or a task's own. */
  status: string;
  /** The first of the month in which they were filed. */
  day: string;
  count: number;
  total: number;
  vat: number;
  net: number;
}

export interface FiscalReceipt {
  receiptRecordId?: string;
  /** For one that stands for so many. */
  count?: number;
  /** Older records carry `id`, `rctVnum` and `status` for the record's id, its code and its submission status. */
  id?: string;
  rctVnum?: string;
  status?: string;
  /** The reference of its invoice, or the invoice's id when that has none. */
  receiptNumber?: string;
  verificationCode?: string | undefined;
  verificationUrl?: string;
  /** `pending`, `failed`, or `submitted` or `success` once it is filed. */
  submissionStatus?: string;
  /** Why the last attempt failed. */
  lastError?: string | undefined;
  /** Filed with a test device: the authority has not seen it. */
  sandbox?: boolean;
  requestPayload?: ReceiptPayload;
  submittedAt?: string;
  updatedAt?: string;
  createdAt?: string;
}
