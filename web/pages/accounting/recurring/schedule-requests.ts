import type { RecurringSchedule, ScheduleChanges } from '#contract/accounting/recurring-schedule.ts';
import { mapResult } from '#core/requests/request.ts';
import { accountingData } from '../accounting-api.ts';
import { scheduleSettings, type ScheduleValues } from './schedule-values.ts';

/** Those of invoices, bills and expenses alike. */
export const schedules = accountingData.list('GET /accounting/recurring-invoices', 'recurringInvoices?');

/** A document that already recurs keeps the schedule it has. */
export async function createSchedule(invoiceId: string, values: ScheduleValues) {
  const body = { ...scheduleSettings(values), startDate: values.billingDate || undefined };
  const result = await accountingData.call('POST /accounting/invoices/:invoiceId/recurring', {
    params: { invoiceId },
    body,
  });
  return mapResult(result, () => ({ alreadyRecurs: result.status === 200 }));
}

export function changeSchedule({ recurringId }: RecurringSchedule, changes: ScheduleChanges) {
  return accountingData.call('PUT /accounting/recurring-invoices/:recurringId', {
    params: { recurringId },
    body: changes,
    bare: true,
  });
}

export function saveScheduleSettings(schedule: RecurringSchedule, values: ScheduleValues) {
  return changeSchedule(schedule, { ...scheduleSettings(values), nextBillingAt: values.billingDate });
}

export function deleteSchedule({ recurringId }: RecurringSchedule) {
  return accountingData.call('DELETE /accounting/recurring-invoices/:recurringId', {
    params: { recurringId },
    bare: true,
  });
}
