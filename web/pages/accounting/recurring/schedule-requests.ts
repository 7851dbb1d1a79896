import type { RecurringSchedule, ScheduleChanges } from '#contract/accounting/recurring-schedule.ts';
import { mapResult } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { accountingApi, booksResource } from '../accounting-api.ts';
import { documentPath } from '../documents/document-requests.ts';
import { scheduleSettings, type ScheduleValues } from './schedule-values.ts';

const SCHEDULES = '/accounting/recurring-invoices';
const pathOf = ({ recurringId }: RecurringSchedule) => `${SCHEDULES}/${encodeURIComponent(recurringId)}`;

/** Those of invoices, bills and expenses alike. */
export const schedules = booksResource(async () => {
  const result = await accountingApi.get<{ recurringInvoices?: RecurringSchedule[] }>(SCHEDULES);
  return mapResult(result, (reply) => reply.recurringInvoices ?? []);
});

/** A document that already recurs keeps the schedule it has. */
export async function createSchedule(invoiceId: string, values: ScheduleValues) {
  const body = { tenantId: tenantId(), ...scheduleSettings(values), startDate: values.billingDate || undefined };
  const result = await accountingApi.post(documentPath(invoiceId, '/recurring'), body);
  return mapResult(result, () => ({ alreadyRecurs: result.status === 200 }));
}

export function changeSchedule(schedule: RecurringSchedule, changes: ScheduleChanges) {
  return accountingApi.put(pathOf(schedule), changes);
}

export function saveScheduleSettings(schedule: RecurringSchedule, values: ScheduleValues) {
  return changeSchedule(schedule, { ...scheduleSettings(values), nextBillingAt: values.billingDate });
}

export function deleteSchedule(schedule: RecurringSchedule) {
  return accountingApi.delete(pathOf(schedule));
}
