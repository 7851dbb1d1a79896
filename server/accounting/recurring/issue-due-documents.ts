import * as v from 'valibot';
import { type AccountingDocument, documentInput } from '#contract/accounting/document.ts';
import { asNewTrade } from '#contract/accounting/old-debts.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { documents } from '../documents/document-store.ts';
import { createDocument } from '../documents/save-document.ts';
import { customers } from '../parties/party-books.ts';
import { billingDayAfter } from './billing-cycle.ts';

export const schedules = defineCollection<RecurringSchedule, 'recurringId'>({
  name: 'accounting-recurring-schedules',
  module: 'accounting',
  noun: 'recurring schedule',
  idField: 'recurringId',
  idPrefix: 'recurring',
  byBranch: true,
});

const repeatedFields = v.pick(documentInput, [
  'documentType',
  'branchId',
  'warehouseId',
  'projectId',
  'accountCode',
  'customerId',
  'customerName',
  'currencyCode',
  'exchangeRate',
  'paymentTerms',
  'subject',
  'notes',
  'termsAndConditions',
  'salesPersonName',
  'lines',
]);

type Adopter = (context: TenantContext, source: AccountingDocument, copy: AccountingDocument) => void;

const adopters = new Map<string | undefined, Adopter>();

/** Lets the module that raised an invoice take in the copies that a schedule issues of it. */
export function adoptCopiesOf(sourceModule: string, adopter: Adopter): void {
  adopters.set(sourceModule, adopter);
}

function issueCopy(context: TenantContext, source: AccountingDocument, issueDate: string): AccountingDocument {
  const repeated = v.parse(repeatedFields, source);
  return createDocument(context, {
    ...asNewTrade(repeated),
    // A new sale of a package takes out what it holds by now.
    lines: repeated.lines?.map((line) => ({ ...asNewTrade(line), packageComponents: undefined })),
    // On a bill this field points at the receipt of that one purchase.
    paymentDetails: source.documentType === 'invoice' ? source.paymentDetails : '',
    status: 'sent',
    issueDate,
    dueDate: addDays(issueDate, source.dueDate ? Math.max(daysBetween(source.issueDate, source.dueDate), 0) : 0),
  });
}

function sendToCustomer(context: TenantContext, schedule: RecurringSchedule, invoice: AccountingDocument): void {
  const { referenceNumber, currencyCode, totalAmount, dueDate } = invoice;
  const subject = `Invoice ${referenceNumber} from ${companyOf(context).displayName}`;
  const text = `Invoice ${referenceNumber} for ${currencyCode} ${totalAmount.toLocaleString('en-US')} is due on ${dueDate}.`;
  const recipients = [customers.find(context, invoice.customerId)?.email, ...schedule.ccEmails, ...schedule.bccEmails];
  const letter = { channel: 'email' as const, subject, text, attachments: [`${referenceNumber}.pdf`] };
  for (const to of recipients) if (to) dispatchMessage(context, { ...letter, to }, { aboutId: invoice.invoiceId });
}

function issueNext(context: TenantContext, schedule: RecurringSchedule, source: AccountingDocument): RecurringSchedule {
  const day = schedule.nextBillingAt;
  const issued = issueCopy(context, source, day);
  adopters.get(source.sourceModule)?.(context, source, issued);
  if (schedule.autoSend && issued.documentType === 'invoice') sendToCustomer(context, schedule, issued);
  const moved = { lastBilledAt: day, nextBillingAt: billingDayAfter(day, schedule), lastError: undefined };
  return schedules.update(context, schedule.recurringId, moved);
}

/** Bills each day that has fallen due, once. A refusal stops the schedule at that day, and is noted on it. */
export function catchUp(context: TenantContext, first: RecurringSchedule): RecurringSchedule {
  const source = documents.find(context, first.sourceInvoiceId);
  if (first.status !== 'active' || !source || source.status === 'voided') return first;
  let schedule = first;
  const billNextDay = () => void (schedule = issueNext(context, schedule, source));
  while (schedule.nextBillingAt <= today()) {
    const refusal = attempt(context, billNextDay);
    if (refusal) return schedules.update(context, schedule.recurringId, { lastError: refusal.message });
  }
  return schedule;
}

export function issueDueDocuments(context: TenantContext): void {
  const due = schedules.list(context, { status: 'active', nextBillingAt: { to: today() } });
  for (const schedule of due) catchUp(context, schedule);
}
