import { isInForce, isPayable } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import {
  type RecurringSchedule,
  scheduleChanges,
  type ScheduleChanges,
  scheduleInput,
  type ScheduleInput,
} from '#contract/accounting/recurring-schedule.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView, veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { documents } from '../documents/document-store.ts';
import { observeDocuments } from '../documents/keep-books.ts';
import { billingDayFrom, dayOfMonth } from './billing-cycle.ts';
import { catchUp, issueDueDocuments, LOST_SOURCE, schedules, whyNothingIsBilled } from './issue-due-documents.ts';

function requireCustomDays({ billingCycle, customDays }: ScheduleInput): void {
  if (billingCycle === 'custom' && !customDays) {
    refuse(400, 'custom_days_required', [
      'Custom frequency needs a number of days between 1 and 365.',
      'Mzunguko maalum unahitaji idadi ya siku kati ya 1 na 365.',
    ]);
  }
}

function listSchedules(context: MemberContext): RecurringSchedule[] {
  const listed = listInView(context, schedules, {}, { descending: true });
  const found = listed.flatMap((schedule) => documents.find(context, schedule.sourceInvoiceId) ?? []);
  const sources = veiled(context, documents, found);
  const sourceOf = new Map(sources.map((source) => [source.invoiceId, source]));
  return listed.map((schedule) => {
    const source = sourceOf.get(schedule.sourceInvoiceId);
    const isLost = schedule.status !== 'cancelled' && (!source || source.status === 'voided');
    return {
      ...schedule,
      ...(isLost && { lastError: say(LOST_SOURCE) }),
      sourceReferenceNumber: source?.referenceNumber,
      sourceCustomerName: source?.customerName,
      sourceDescription: source?.lines[0]?.itemName,
    };
  });
}

function runningOf(context: TenantContext, { invoiceId }: AccountingDocument): RecurringSchedule | undefined {
  return schedules.list(context, { sourceInvoiceId: invoiceId }).find(({ status }) => status !== 'cancelled');
}

// Its copies are the documents: issued or paid itself, it would bill or book a month twice.
observeDocuments((context, after, before) => {
  if (before?.status !== 'draft' || !isInForce(after) || !runningOf(context, after)) return;
  refuse(409, 'recurring_pattern', [
    `${after.referenceNumber} is the pattern of a recurring document. Its schedule issues the copies.`,
    `${after.referenceNumber} ni kiolezo cha hati inayojirudia. Ratiba yake hutoa nakala.`,
  ]);
});

export function createSchedule(
  context: TenantContext,
  source: AccountingDocument,
  { startDate, ...input }: Omit<ScheduleInput, 'replaces'>,
) {
  if (!isPayable(source.documentType) || source.status === 'voided') {
    refuse(409, 'cannot_recur', [
      'Only an invoice, a bill or an expense that is not voided can recur.',
      'Ni ankara, bili au matumizi ambayo hayajabatilishwa pekee yanayoweza kujirudia.',
    ]);
  }
  const { billingCycle = 'monthly', customDays, autoSend = false, ccEmails = [], bccEmails = [] } = input;
  requireCustomDays(input);
  const cycle = { billingCycle, customDays, billingDay: dayOfMonth(startDate || source.issueDate) };
  // A draft is only a pattern, so its own day is still to be billed; an issued document has billed that day.
  const afterIssue = addDays(source.issueDate, 1);
  const afterIssued = afterIssue > today() ? afterIssue : today();
  const earliest = source.status === 'draft' ? source.issueDate : afterIssued;
  return schedules.insert(context, {
    ...cycle,
    sourceInvoiceId: source.invoiceId,
    sourceDocumentType: source.documentType,
    branchId: source.branchId,
    status: 'active',
    nextBillingAt: startDate || billingDayFrom(source.issueDate, earliest, cycle),
    autoSend,
    ccEmails,
    bccEmails,
  });
}

const requireLive = ({ status }: RecurringSchedule) =>
  status === 'cancelled' &&
  refuse(409, 'schedule_cancelled', [
    'A cancelled schedule cannot be changed.',
    'Ratiba iliyoghairiwa haiwezi kubadilishwa.',
  ]);

function requireUnbilled({ lastBilledAt }: RecurringSchedule, day: string): void {
  if (!lastBilledAt || day > lastBilledAt) return;
  refuse(409, 'already_billed', [
    `This schedule has already billed up to ${lastBilledAt}.`,
    `Ratiba hii imeshatoa ankara hadi ${lastBilledAt}.`,
  ]);
}

/** Goes on billing where the former schedule stopped, by the terms of another document. */
function takeOver(context: TenantContext, source: AccountingDocument, former: RecurringSchedule, input: ScheduleInput) {
  requireLive(former);
  const startDate = input.startDate || former.nextBillingAt;
  requireUnbilled(former, startDate);
  const { recurringId, status, lastBilledAt, nextBillingAt, billingDay } = former;
  schedules.update(context, recurringId, { status: 'cancelled' });
  const before = documents.find(context, former.sourceInvoiceId);
  // The module that raised the first document knows the next ones by this.
  if (before?.sourceModule)
    documents.update(context, source.invoiceId, {
      sourceModule: before.sourceModule,
      sourceRecordId: before.sourceRecordId,
    });
  const next = createSchedule(context, source, { ...input, startDate });
  return schedules.update(context, next.recurringId, {
    status,
    lastBilledAt,
    ...(startDate === nextBillingAt && { billingDay }),
  });
}

function changeSchedule(
  context: TenantContext,
  stored: RecurringSchedule,
  { nextBillingAt, ...changes }: ScheduleChanges,
) {
  requireLive(stored);
  const schedule = { ...stored, ...changes };
  requireCustomDays(schedule);
  const isResumed = stored.status === 'paused' && schedule.status === 'active';
  if (isResumed) {
    const reason = whyNothingIsBilled(context, documents.find(context, stored.sourceInvoiceId));
    if (reason) refuse(409, 'nothing_to_bill', reason);
  }
  if (nextBillingAt && nextBillingAt !== stored.nextBillingAt) {
    requireUnbilled(stored, nextBillingAt);
    Object.assign(schedule, { nextBillingAt, billingDay: dayOfMonth(nextBillingAt) });
  } else if (isResumed) {
    // What fell due during a pause is not billed afterwards.
    schedule.nextBillingAt = billingDayFrom(stored.nextBillingAt, today(), schedule);
  }
  if (schedule.status !== stored.status) schedule.lastError = undefined;
  return schedules.update(context, stored.recurringId, schedule);
}

export const recurringArea = defineArea({
  modules: ['accounting'],
  closedToCashiers: true,
  dueWork: [issueDueDocuments],
  routes: [
    serve('GET /accounting/recurring-invoices', (context) => ({ recurringInvoices: listSchedules(context) })),
    serve('POST /accounting/invoices/:invoiceId/recurring', { body: scheduleInput }, (context) => {
      const source = getInScope(context, documents, context.params.invoiceId);
      const kept = runningOf(context, source);
      if (kept) return kept;
      const { replaces, ...input } = context.body;
      const created = replaces
        ? takeOver(context, source, getInScope(context, schedules, replaces), input)
        : createSchedule(context, source, input);
      return reply(201, catchUp(context, created));
    }),
    serve('PUT /accounting/recurring-invoices/:recurringId', { body: scheduleChanges }, (context) =>
      catchUp(
        context,
        changeSchedule(context, getInScope(context, schedules, context.params.recurringId), context.body),
      ),
    ),
    serve('DELETE /accounting/recurring-invoices/:recurringId', (context) => {
      schedules.remove(context, getInScope(context, schedules, context.params.recurringId).recurringId);
      return { ok: true };
    }),
  ],
});
