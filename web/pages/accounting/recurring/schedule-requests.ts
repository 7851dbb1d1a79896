import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule, ScheduleChanges } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { fail, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { joinChanges } from '#core/saves/join.ts';
import { readAfresh } from '#core/saves/save.ts';
import { accountingData } from '../accounting-api.ts';
import { type Replacement, replacements, schedules } from './running-schedules.ts';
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

export function changeSchedule({ recurringId }: RecurringSchedule, changes: ScheduleChanges, unasked = false) {
  return accountingData.call('PUT /accounting/recurring-invoices/:recurringId', {
    params: { recurringId },
    body: changes,
    bare: true,
    unasked,
  });
}

const isLive = ({ status }: RecurringSchedule) => status !== 'cancelled';
const readSchedules = () => readAfresh(() => schedules.reload({ quietly: true }));

/** Whether the document has a schedule by now. */
export const recurs = async ({ invoiceId }: Pick<AccountingDocument, 'invoiceId'>) =>
  mapResult(await readSchedules(), (listed) =>
    listed.some((schedule) => schedule.sourceInvoiceId === invoiceId && isLive(schedule)),
  );

/** Asked before new terms are stored: a colleague may have replaced or ended the schedule, and a draft would be left over. */
export async function requireRunning({ recurringId }: RecurringSchedule): Promise<Result> {
  const listed = await readSchedules();
  if (!listed.ok || listed.data.some((schedule) => schedule.recurringId === recurringId && isLive(schedule)))
    return listed;
  return fail(
    lang(
      'This schedule was replaced or ended meanwhile. Close this and look at the list again.',
      'Ratiba hii imebadilishwa au kumalizwa wakati huohuo. Funga hapa na uangalie orodha tena.',
    ),
  );
}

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

const underway = new Set<string>();

/** A server may leave the former schedule running, or start one that was paused. */
async function settle(
  { former, source, isPaused }: Replacement,
  listed: RecurringSchedule[],
  unasked = false,
): Promise<Result> {
  const next = listed.find((schedule) => schedule.sourceInvoiceId === source && isLive(schedule));
  const old = next && listed.find((schedule) => schedule.recurringId === former && isLive(schedule));
  const ended = old ? await changeSchedule(old, { status: 'cancelled' }, unasked) : succeed({});
  if (!ended.ok) return ended;
  const paused =
    isPaused && next?.status === 'active' ? await changeSchedule(next, { status: 'paused' }, unasked) : succeed({});
  if (paused.ok) replacements.write((replacements.read() ?? []).filter((other) => other.source !== source));
  return paused;
}

/** Bills by another document from the next billing date on. */
export async function replaceSchedule(
  opened: RecurringSchedule,
  source: Source,
  mine: ScheduleValues,
): Promise<Result> {
  const joined = await joinedWith(opened, mine);
  if (!joined.ok) return joined;
  const isPaused = joined.data.stored.status === 'paused';
  const replacement = { former: opened.recurringId, source: source.invoiceId, isPaused };
  const others = (replacements.read() ?? []).filter((other) => other.source !== source.invoiceId);
  replacements.write([...others, replacement]);
  underway.add(source.invoiceId);
  try {
    const created = await createSchedule(source, joined.data.values, opened.recurringId);
    if (!created.ok) return created;
    const listed = await readSchedules();
    return listed.ok ? await settle(replacement, listed.data) : listed;
  } finally {
    underway.delete(source.invoiceId);
  }
}

/** Ends the schedules whose successor was saved just before the connection was lost, so that no month is billed twice. */
export async function finishReplacements(listed: RecurringSchedule[]): Promise<void> {
  for (const replacement of replacements.read() ?? []) {
    const { source } = replacement;
    if (underway.has(source)) continue;
    underway.add(source);
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await settle(replacement, listed, true).finally(() => underway.delete(source));
  }
}

export function deleteSchedule({ recurringId }: RecurringSchedule) {
  return accountingData.call('DELETE /accounting/recurring-invoices/:recurringId', {
    params: { recurringId },
    bare: true,
  });
}
