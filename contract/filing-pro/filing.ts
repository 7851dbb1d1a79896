import { inOrder } from '#contract/in-order.ts';
import { addMonths, endOfDay, endOfMonth, startOfDay, startOfMonth } from '../calendar-day.ts';

export const PERIOD_TYPES = ['monthly', 'quarterly', 'annual'] as const;
export type PeriodType = (typeof PERIOD_TYPES)[number];

export interface NewFiling {
  filingType: string;
  filingSystem: string;
  description: string;
  period: string;
  periodType: PeriodType;
  periodStart: string;
  periodEnd: string;
  dueDate: string;
  amount: number | null;
  status: 'draft' | 'pending';
}

/** A filing as any server may give it: some name the id `id` and the kind `type`. */
export interface Filing extends Partial<Omit<NewFiling, 'status'>> {
  filingId?: string;
  id?: string;
  type?: string;
  status: string;
  filedOn?: string;
  filedByName?: string;
  reference?: string;
}

export interface FilingSummary {
  upcoming?: number;
  nextFiling?: string | undefined;
  overdue?: number;
  filed?: number;
  onTimePercent?: number | undefined;
  nextDeadlineDays?: number | undefined;
  nextDeadlineLabel?: string | undefined;
}

export interface NewFilingTask {
  title: string;
  description?: string;
  priority?: string;
  dueDate?: string;
  filingId?: string;
  assignedToUserId?: string;
}

export interface FilingTask extends NewFilingTask {
  taskId: string;
  status?: string;
}

export const filingIdOf = (filing: Filing) => filing.filingId ?? filing.id ?? '';
export const isFiled = ({ status }: Filing) => status === 'submitted' || status === 'accepted';
export const dueDayOf = ({ dueDate = '' }: { dueDate?: string | undefined }) => dueDate.slice(0, 10);

/** The unfiled filings due on the day or later, soonest first. */
export function dueFrom<Row extends Filing>(filings: readonly Row[], day: string): Row[] {
  return filings
    .filter((filing) => !isFiled(filing) && dueDayOf(filing) >= day)
    .toSorted((first, second) => inOrder(dueDayOf(first), dueDayOf(second)));
}

/** Marks the listed filings that the server calls overdue, and appends those that the list lacks. */
export function withOverdue(filings: readonly Filing[], overdue: readonly Filing[]): Filing[] {
  const byId = new Map(filings.map((filing) => [filingIdOf(filing), filing]));
  for (const late of overdue)
    byId.set(filingIdOf(late), { ...(byId.get(filingIdOf(late)) ?? late), status: 'overdue' });
  return [...byId.values()];
}

/** The state's financial year begins on 1 July, whatever the company's own does. */
export function financialStartYear(day: string): number {
  return Number(day.slice(0, 4)) - (day.slice(5, 7) < '07' ? 1 : 0);
}

/**
 * The last period that has ended by the due day: VAT that is due on 20 December is November's. A year is bounded in
 * UTC; a month and a quarter in East Africa Time.
 */
export function periodOfFiling(periodType: string, dueDay: string): { firstDay: string; start: string; end: string } {
  const months = { annual: 12, quarterly: 3 }[periodType] ?? 1;
  const running = addMonths(startOfMonth(dueDay), -((Number(dueDay.slice(5, 7)) - 1) % months));
  const firstDay = addMonths(running, -months);
  if (periodType === 'annual') {
    const year = firstDay.slice(0, 4);
    return { firstDay, start: `${year}-01-01T00:00:00.000Z`, end: `${year}-12-31T23:59:59.999Z` };
  }
  return { firstDay, start: startOfDay(firstDay), end: endOfDay(endOfMonth(addMonths(firstDay, months - 1))) };
}
