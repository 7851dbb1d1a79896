import { formatDayFirst } from '#contract/calendar-day.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

/** `date` is the first day that stays open; empty means no lock. */
export const transactionLock = defineCompanyValue(
  'transaction-lock',
  { date: '', reason: '' },
  { module: 'accounting' },
);

export function isOpenDay(context: TenantContext, day: string): boolean {
  return day >= transactionLock.read(context).date;
}

export function requireOpenDay(context: TenantContext, day: string): void {
  const { date } = transactionLock.read(context);
  if (!isOpenDay(context, day))
    refuse(409, 'period_locked', [
      `Transactions before ${formatDayFirst(date)} are locked.`,
      `Miamala ya kabla ya ${formatDayFirst(date)} imefungwa.`,
    ]);
}

/** The day, or the first one that is open where it is locked. */
export function firstOpenDay(context: TenantContext, day: string): string {
  const { date } = transactionLock.read(context);
  return day < date ? date : day;
}
