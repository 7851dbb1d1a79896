import type { RecurringSchedule, ScheduleStatus } from '#contract/accounting/recurring-schedule.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/badge.tsx';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { billingCycles } from './schedule-values.ts';

const RECORD_ID = /^[\da-f]{8}-/i;

/** The number, the customer and the first item of what a schedule repeats. A record id is no number. */
export function recurringSourceText({
  sourceReferenceNumber = '',
  sourceCustomerName,
  sourceDescription,
  sourceLabel,
}: RecurringSchedule): string {
  const parts = [
    RECORD_ID.test(sourceReferenceNumber) ? '' : sourceReferenceNumber,
    sourceCustomerName,
    sourceDescription,
  ];
  return dotted(...new Set(parts.map((part) => part?.trim()))) || sourceLabel || WORDS.invoice();
}

export function scheduleStatus(status: ScheduleStatus): BadgeLook {
  const looks = {
    active: { label: lang('Active', 'Inaendelea'), tone: 'success' },
    paused: { label: lang('Paused', 'Imesitishwa'), tone: 'warning' },
    cancelled: { label: lang('Cancelled', 'Imeghairiwa'), tone: 'neutral' },
  } as const;
  return looks[status] ?? { label: status };
}

export function cycleText({ billingCycle, customDays }: RecurringSchedule): string {
  if (billingCycle === 'custom') return lang(`Every ${customDays} days`, `Kila siku ${customDays}`);
  return billingCycles().find(({ value }) => value === billingCycle)?.label ?? billingCycle;
}

export function nextBillingColumn(header: string): Column<RecurringSchedule> {
  return dateColumn(header, ({ status, nextBillingAt }) => (status === 'cancelled' ? '' : nextBillingAt), {
    detail: ({ lastError }) => lastError,
    tone: ({ lastError }) => Boolean(lastError) && 'danger',
  });
}

export function cycleColumns(): Column<RecurringSchedule>[] {
  return [
    textColumn(lang('Cycle', 'Mzunguko'), cycleText, { nowrap: true }),
    nextBillingColumn(lang('Next Billing', 'Inayofuata')),
    dateColumn(lang('Last Billed', 'Iliyopita'), (schedule) => schedule.lastBilledAt),
  ];
}

export function scheduleStatusColumn(): Column<RecurringSchedule> {
  return badgeColumn(WORDS.status(), ({ status }) => scheduleStatus(status));
}
