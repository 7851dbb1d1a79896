/*
 * Carries the ethical walls of cases over into accounting, payments, fiscal receipts, messages,
 * tasks and the journal. closedRecords collects the ids of all that hangs on a member's walled
 * cases, and the rest compares records with that set. Most of the work happens on import: each
 * veil call wraps the veil of a collection, hideTasks registers a filter and raiseWalls hands the
 * functions to the ledger. Records are mostly kept with their amounts and stripped of names and
 * texts; tasks alone are left out entirely.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { paymentTrash } from '#server/accounting/documents/payments.ts';
import { schedules } from '#server/accounting/recurring/issue-due-documents.ts';
import { receipts } from '#server/fiscal/receipts.ts';
import { raiseWalls } from '#server/ledger/walls.ts';
import { deliveries } from '#server/messaging/deliveries.ts';
import { smsMessages } from '#server/messaging/text-messages.ts';
import { checkoutSessions } from '#server/payments/checkout-sessions.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import type { Collection, Stored } from '#server/platform/store/collection.ts';
import { hideTasks } from '#server/teamwork/task-access.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { walledCases } from '../case-access.ts';
import { trustIntents } from '../cases/case-file-records.ts';
import { fees, REFERRAL_BOOKS, referrals } from '../referrals/referral-records.ts';

/**
 * Accounting keeps every amount of a walled case, so that the member's lists still add up to the ledger, but tells
 * neither whose it is nor what it was for.
 */
export const CONFIDENTIAL = inBoth(['Confidential case', 'Shauri la siri']);

/**
 * The cases behind this member's walls, with their documents, those of their referral fees, the notes and credits
 * linked to these, their payment links, and the advances that those links brought in.
 */
export function closedRecords(context: TenantContext): Set<string> {
  const cases = walledCases(context);
  if (cases.length === 0) return new Set();
  // Looks in the trash as well, since a deleted document would otherwise still show its customer
  // there.
  const find = (where: Parameters<typeof documents.list>[1]) =>
    [...documents.list(context, where), ...documents.listTrash(context, where)].map(({ invoiceId }) => invoiceId);
  // The order matters, as each step searches by the ids of an earlier one. A walled case leads to
  // its invoice, the invoice to its payment link, and the link to the advance it brought in; all
  // four ids end up in the set. A link found both by case and by invoice counts once.
  const ofCases = find({ sourceModule: 'attorneys', sourceRecordId: { in: cases } });
  const links = [
    ...checkoutSessions.list(context, { matterId: { in: cases } }),
    ...checkoutSessions.list(context, { invoiceId: { in: ofCases } }),
  ].map(({ sessionId }) => sessionId);
  const advances = find({ sourceModule: 'payments', sourceRecordId: { in: links } });
  const referred = referrals.list(context, { matterId: { in: cases } }).map(({ referralId }) => referralId);
  const owed = fees.list(context, { referralId: { in: referred } }).map(({ feeId }) => feeId);
  const ofFees = find({ sourceModule: REFERRAL_BOOKS, sourceRecordId: { in: owed } });
  const linked = find({ linkedDocumentId: { in: [...ofCases, ...ofFees] } });
  return new Set([...cases, ...ofCases, ...ofFees, ...linked, ...links, ...advances]);
}

/** Names what stays, so that a field added to the document stays behind the wall. */
function amountsOf(document: Stored<AccountingDocument>): Stored<AccountingDocument> {
  return {
    invoiceId: document.invoiceId,
    documentType: document.documentType,
    referenceNumber: document.referenceNumber,
    status: document.status,
    issueDate: document.issueDate,
    dueDate: document.dueDate,
    linkedDocumentId: document.linkedDocumentId,
    fiscalizationStatus: document.fiscalizationStatus,
    tenantId: document.tenantId,
    branchId: document.branchId,
    createdAt: document.createdAt,
    updatedAt: document.updatedAt,
    deletedAt: document.deletedAt,
    currencyCode: document.currencyCode,
    exchangeRate: document.exchangeRate,
    subtotalAmount: document.subtotalAmount,
    taxAmount: document.taxAmount,
    totalAmount: document.totalAmount,
    paidAmount: document.paidAmount,
    creditedAmount: document.creditedAmount,
    outstandingAmount: document.outstandingAmount,
    isConfidential: true,
    customerId: '',
    customerName: CONFIDENTIAL,
    lines: document.lines.map(({ quantity, unitPrice, taxRate, lineSubtotal, lineTotal, accountCode }) => {
      // Picked by name for the same reason as the document's own fields: a text field added to a
      // line later does not slip through.
      const amounts = { quantity, unitPrice, taxRate, lineSubtotal, lineTotal, accountCode };
      return { ...amounts, description: CONFIDENTIAL, itemName: CONFIDENTIAL };
    }),
    payments: document.payments.map((payment) => ({ ...payment, paymentReference: '' })),
  };
}

/** Veils the records that name a closed one in one of their fields. */
function veil<Row extends object, Id extends string>(
  collection: Collection<Row, Id>,
  aboutOf: (record: Row) => string | string[] | undefined,
  rest: (record: Stored<Row>) => Stored<Row>,
): void {
  // Kept before it is replaced, so that a veil set earlier still applies to the records that are
  // not closed.
  const ownVeil = collection.veil;
  collection.veil = (context) => {
    // Worked out once per context, before the records are gone through, and not again for each
    // record.
    const closed = closedRecords(context);
    const shown = ownVeil?.(context) ?? ((record) => record);
    // One id, a list of ids or none are all brought to a flat list. A record about nothing gives
    // an empty list, matches nothing and goes to the earlier veil.
    return (record) => ([aboutOf(record) ?? []].flat().some((id) => closed.has(id)) ? rest(record) : shown(record));
  };
}

veil(documents, ({ invoiceId }) => invoiceId, amountsOf);
veil(
  paymentTrash,
  ({ invoiceId }) => invoiceId,
  (entry) => ({ ...entry, customerName: CONFIDENTIAL, payments: [] }),
);
veil(
  schedules,
  ({ sourceInvoiceId }) => sourceInvoiceId,
  (schedule) => ({ ...schedule, ccEmails: [], bccEmails: [] }),
);
veil(
  checkoutSessions,
  ({ sessionId }) => sessionId,
  (session) => ({
    ...session,
    customerId: undefined,
    payerName: CONFIDENTIAL,
    payerPhone: '',
    description: CONFIDENTIAL,
  }),
);
// The payload is rebuilt from nothing but the name and the totals, so whatever else was sent with
// the receipt is gone.
veil(
  receipts,
  ({ invoiceId }) => invoiceId,
  (receipt) => ({
    ...receipt,
    requestPayload: { customerName: CONFIDENTIAL, totals: receipt.requestPayload.totals ?? {} },
  }),
);

// A message can be about a case itself, as messageClient passes the case's id; the set therefore
// holds cases beside documents.
veil(
  deliveries,
  ({ aboutId }) => aboutId,
  (delivery) => ({ ...delivery, recipientEmail: '', recipientPhone: '', renderedSubject: CONFIDENTIAL }),
);
veil(
  smsMessages,
  ({ aboutId }) => aboutId,
  (message) => ({ ...message, recipientPhoneNumber: '', body: CONFIDENTIAL }),
);

// Tasks from fiscal capture name the document they were made for, so they are hidden by that id.
hideTasks((context) => {
  const closed = [...closedRecords(context)];
  if (closed.length === 0) return [];
  return tasks
    .list(context, { sourceModule: CAPTURE_MODULE, sourceEntityId: { in: closed } })
    .map(({ taskId }) => taskId);
});

/** What the member's walls hide in the journal, by the record that was posted. */
function sourcesBehindWalls(context: MemberContext): Set<string> {
  const cases = walledCases(context);
  if (cases.length === 0) return new Set();
  // Trust money is posted under an id of its own that closedRecords does not gather, so the
  // journal needs it added here.
  const ofTrust = trustIntents.list(context, { matterId: { in: cases } }).map(({ trustIntentId }) => trustIntentId);
  return new Set([...closedRecords(context), ...ofTrust]);
}

/** The journal as this member may read it. */
function journalBehindWalls(entries: JournalEntry[], closed: Set<string>): JournalEntry[] {
  if (closed.size === 0) return entries;
  // Accounts and amounts stay, so the journal still balances. The entry is copied, not changed,
  // and one without a reference is left as it is.
  return entries.map((entry) =>
    closed.has(entry.referenceId ?? '')
      ? { ...entry, narration: CONFIDENTIAL, lines: entry.lines.map((line) => ({ ...line, description: '' })) }
      : entry,
  );
}

raiseWalls({ closedRecords, sourcesBehindWalls, journalBehindWalls });
