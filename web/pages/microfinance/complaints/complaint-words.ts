/*
 * Holds the complaint labels that need one shared wording, and the rule for lateness that colours
 * the due date in the list.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { Complaint } from '#contract/microfinance/office/complaint.ts';
import { lang } from '#core/language.ts';

export const COMPLAINT_WORDS = {
  subject: () => lang('Subject', 'Kichwa'),
  category: () => lang('Category', 'Aina'),
  assignedTo: () => lang('Assigned to', 'Mhusika'),
  escalatedTo: () => lang('Escalated to', 'Limepandishwa kwa'),
  resolveBy: () => lang('Resolve by', 'Litatuliwe kabla'),
  statement: () => lang('What the client says', 'Anachosema mteja'),
  resolution: () => lang('Resolution', 'Utatuzi'),
};

/**
 * The comparison is strict: a complaint due on the 10th is not late on the 10th but is on the
 * 11th. Resolved complaints and those without a date are never late.
 */
export function isPastDue({ status, targetResolutionDate }: Complaint): boolean {
  return status !== 'resolved' && Boolean(targetResolutionDate) && calendarDay(targetResolutionDate) < today();
}
