/** The billing system's numbers arrive as numbers or as text, and are compared as text. */
export type Id = string | number;

export const CYCLE_MONTHS = {
  monthly: 1,
  quarterly: 3,
  semiannually: 6,
  annually: 12,
  biennially: 24,
  triennially: 36,
};
export type Cycle = keyof typeof CYCLE_MONTHS;
const CYCLES = ['monthly', 'quarterly', 'semiannually', 'annually', 'biennially', 'triennially'] as const;

/** The billing system also writes a cycle as "Semi-Annually". */
export const cycleOf = (name = '') => CYCLES.find((cycle) => cycle === name.toLowerCase().replaceAll(/[\s-]/g, ''));

export const hasStatus = ({ status = '' }: { status?: string }, ...statuses: string[]) =>
  statuses.includes(status.toLowerCase());

export const OVERDUE_BUCKETS = ['1-30', '31-60', '61-90', '90+'] as const;

export function ageingBucket(daysOverdue: number): string {
  return daysOverdue > 0 ? (OVERDUE_BUCKETS[Math.ceil(daysOverdue / 30) - 1] ?? '90+') : 'current';
}
