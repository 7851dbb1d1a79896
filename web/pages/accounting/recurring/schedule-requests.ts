import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule, ScheduleChanges } from '#contract/accounting/recurring-schedule.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { joinChanges } from '#core/saves/join.ts';
import { readAfresh } from '#core/saves/save.ts';
import { accountingData } from '../accounting-api.ts';
import { schedules } from './running-schedules.ts';
import { scheduleSettings, scheduleValues, type ScheduleValues } from './schedule-values.ts';

type Source = Pick<AccountingDocument, 'invoiceId' | 'status' | 'issueDate'>;

/** A document that already recurs keeps the schedule it has. A draft is first billed on its own date, unless one is given. */
export async function createSchedule(
  { invoiceId, status, issueDate }: Source,
  values: ScheduleValues,
  replaces?: string,
) {
  const startDate = values.billingDate || (status === 'draft' ? issueDate : undefined);
  const body = { ...scheduleSettings(values), startDate, replaces };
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

const readSchedules = () => readAfresh(() => schedules.reload({ quietly: true }));

/** Only what was changed since the schedule was opened: it may have billed meanwhile, or been changed by a colleague. */
async function joinedWith(opened: RecurringSchedule, mine: ScheduleValues) {
  return mapResult(await readSchedules(), (all) => {
    const stored = all.find(({ recurringId }) => recurringId === opened.recurringId) ?? opened;
    const { values } = joinChanges({ before: scheduleValues(opened), mine, theirs: scheduleValues(stored) });
    return { stored, values };
  });
}

export async function saveScheduleSettings(opened: RecurringSchedule, mine: ScheduleValues): Promise<Result> {
  const joined = await joinedWith(opened, mine);
  if (!joined.ok) return joined;
  const { stored, values } = joined.data;
  return changeSchedule(stored, { ...scheduleSettings(values), nextBillingAt: values.billingDate });
}

/** Bills by another document from the next billing date on. A server may leave the former schedule running, or start a paused one. */
export async function replaceSchedule(
  opened: RecurringSchedule,
  source: Source,
  mine: ScheduleValues,
): Promise<Result> {
  const joined = await joinedWith(opened, mine);
  if (!joined.ok) return joined;
  const created = await createSchedule(source, joined.data.values, opened.recurringId);
  if (!created.ok) return created;
  const listed = await readSchedules();
  if (!listed.ok) return listed;
  const { status } = joined.data.stored;
  for (const schedule of listed.data) {
    const { recurringId, sourceInvoiceId } = schedule;
    const isFormer = recurringId === opened.recurringId && schedule.status !== 'cancelled';
    const isStarted = sourceInvoiceId === source.invoiceId && schedule.status === 'active' && status === 'paused';
    if (!isFormer && !isStarted) continue;
    // oxlint-disable-next-line no-await-in-loop -- the former one first
    const changed = await changeSchedule(schedule, { status: isFormer ? 'cancelled' : 'paused' });
    if (!changed.ok) return changed;
  }
  return listed;
}

export function deleteSchedule({ recurringId }: RecurringSchedule) {
  return accountingData.call('DELETE /accounting/recurring-invoices/:recurringId', {
    params: { recurringId },
    bare: true,
  });
}
