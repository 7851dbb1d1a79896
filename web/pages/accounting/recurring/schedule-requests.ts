import type { RecurringSchedule, ScheduleChanges } from '#contract/accounting/recurring-schedule.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { joinChanges } from '#core/saves/join.ts';
import { readAfresh } from '#core/saves/save.ts';
import { accountingData } from '../accounting-api.ts';
import { scheduleSettings, scheduleValues, type ScheduleValues } from './schedule-values.ts';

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

/** Only what was changed since the schedule was opened: it may have billed meanwhile, or been changed by a colleague. */
export async function saveScheduleSettings(opened: RecurringSchedule, mine: ScheduleValues): Promise<Result> {
  const listed = await readAfresh(() => schedules.reload({ quietly: true }));
  if (!listed.ok) return listed;
  const stored = listed.data.find(({ recurringId }) => recurringId === opened.recurringId) ?? opened;
  const { values } = joinChanges({ before: scheduleValues(opened), mine, theirs: scheduleValues(stored) });
  return changeSchedule(stored, { ...scheduleSettings(values), nextBillingAt: values.billingDate });
}

export function deleteSchedule({ recurringId }: RecurringSchedule) {
  return accountingData.call('DELETE /accounting/recurring-invoices/:recurringId', {
    params: { recurringId },
    bare: true,
  });
}
