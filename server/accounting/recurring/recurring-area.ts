import { isPayable } from '#contract/accounting/document-status.ts';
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
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { documents } from '../documents/document-store.ts';
import { billingDayFrom, dayOfMonth } from './billing-cycle.ts';
import { catchUp, issueDueDocuments, schedules } from './issue-due-documents.ts';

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
    return {
      ...schedule,
      sourceReferenceNumber: source?.referenceNumber,
      sourceCustomerName: source?.customerName,
      sourceDescription: source?.lines[0]?.itemName,
    };
  });
}

export function createSchedule(
  context: TenantContext,
  source: AccountingDocument,
  { startDate, ...input }: ScheduleInput,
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
  const unbilledFrom = source.status === 'draft' ? source.issueDate : addDays(source.issueDate, 1);
  const earliest = unbilledFrom > today() ? unbilledFrom : today();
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

function changeSchedule(
  context: TenantContext,
  stored: RecurringSchedule,
  { nextBillingAt, ...changes }: ScheduleChanges,
) {
  if (stored.status === 'cancelled')
    refuse(409, 'schedule_cancelled', [
      'A cancelled schedule cannot be changed.',
      'Ratiba iliyoghairiwa haiwezi kubadilishwa.',
    ]);
  const schedule = { ...stored, ...changes };
  requireCustomDays(schedule);
  if (nextBillingAt && nextBillingAt !== stored.nextBillingAt) {
    if (stored.lastBilledAt && nextBillingAt <= stored.lastBilledAt) {
      refuse(409, 'already_billed', [
        `This schedule has already billed up to ${stored.lastBilledAt}.`,
        `Ratiba hii imeshatoa ankara hadi ${stored.lastBilledAt}.`,
      ]);
    }
    Object.assign(schedule, { nextBillingAt, billingDay: dayOfMonth(nextBillingAt) });
  } else if (stored.status === 'paused' && schedule.status === 'active') {
    // What fell due during a pause is not billed afterwards.
    schedule.nextBillingAt = billingDayFrom(stored.nextBillingAt, today(), schedule);
  }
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
      const kept = schedules
        .list(context, { sourceInvoiceId: source.invoiceId })
        .find(({ status }) => status !== 'cancelled');
      return kept ?? reply(201, catchUp(context, createSchedule(context, source, context.body)));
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
