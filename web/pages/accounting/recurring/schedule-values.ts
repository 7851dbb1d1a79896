/*
 * Converts between a schedule as the server stores it and the flat values that a form edits.
 * Address lists become comma-separated text on the way in and lists again on the way out.
 */
import type { BillingCycle, RecurringSchedule, ScheduleInput } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { copyAddresses } from './copy-addresses.ts';

export interface ScheduleValues {
  billingCycle: BillingCycle;
  customDays: number | null;
  /** The first billing day of a new schedule, or the next of a stored one. */
  billingDate: string;
  autoSend: boolean;
  cc: string;
  bcc: string;
}

export function billingCycles(): { value: BillingCycle; label: string }[] {
  return [
    { value: 'weekly', label: lang('Weekly', 'Kila wiki') },
    { value: 'biweekly', label: lang('Every 2 weeks', 'Kila wiki 2') },
    { value: 'monthly', label: lang('Monthly', 'Kila mwezi') },
    { value: 'quarterly', label: lang('Quarterly', 'Kila robo mwaka') },
    { value: 'semiannual', label: lang('Every 6 months', 'Kila miezi 6') },
    { value: 'yearly', label: lang('Yearly', 'Kila mwaka') },
    { value: 'custom', label: lang('Custom', 'Maalum') },
  ];
}

/**
 * Without a stored schedule this gives the defaults of a new one: monthly, no date, not emailed.
 * The date keeps its first ten characters, the calendar day of an ISO timestamp.
 */
export function scheduleValues(stored?: RecurringSchedule): ScheduleValues {
  return {
    billingCycle: stored?.billingCycle ?? 'monthly',
    customDays: stored?.customDays ?? null,
    billingDate: stored?.nextBillingAt?.slice(0, 10) ?? '',
    autoSend: stored?.autoSend ?? false,
    cc: stored?.ccEmails?.join(', ') ?? '',
    bcc: stored?.bccEmails?.join(', ') ?? '',
  };
}

/**
 * Leaves out `billingDate`, which callers send under a name of their own. A number of days left
 * over from another choice is dropped: monthly with 10 days sends no `customDays`.
 */
export function scheduleSettings({ billingCycle, customDays, autoSend, cc, bcc }: ScheduleValues): ScheduleInput {
  return {
    billingCycle,
    customDays: billingCycle === 'custom' ? (customDays ?? undefined) : undefined,
    autoSend,
    ccEmails: copyAddresses(cc),
    bccEmails: copyAddresses(bcc),
  };
}
