import type { PayAdjustments } from '#contract/hr-payroll/pay-rules.ts';
import type { ServedPayslip, ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { toAmount } from '#contract/money.ts';
import type { Result } from '#core/requests/request.ts';
import { loadRun } from './payroll-data.ts';

/** What is typed for a month's payroll. */
export interface MonthFigures {
  /** By employee id. */
  adjustments: Record<string, Partial<PayAdjustments>>;
  /** The number of the cancelled run that they come from. */
  takenFrom: string;
}

export const NO_FIGURES: MonthFigures = { adjustments: {}, takenFrom: '' };

function typedFor(payslip: ServedPayslip): PayAdjustments {
  return {
    allowanceAmount: toAmount(payslip.allowanceAmount),
    overtimeAmount: toAmount(payslip.overtimeAmount),
    deductionAmount: toAmount(payslip.deductionAmount),
  };
}

/** What was typed for a run. Cancelled, it gives that to its month's next one. */
export function figuresOf({ payslips, payrollRunNumber = '' }: ServedRun): MonthFigures {
  const typed = (payslips ?? [])
    .map((payslip) => [payslip.employeeId, typedFor(payslip)] as const)
    .filter(([, amounts]) => Object.values(amounts).some((amount) => amount !== 0));
  return typed.length > 0 ? { adjustments: Object.fromEntries(typed), takenFrom: payrollRunNumber } : NO_FIGURES;
}

/** The figures of each month's last run, where that one was cancelled. `runs` are newest first. */
export async function figuresOfCancelled(
  runs: readonly ServedRun[],
  months: readonly string[],
): Promise<Result<Map<string, MonthFigures>>> {
  const cancelled = months.flatMap((month) => {
    const last = runs.find(({ periodStart }) => periodStart?.startsWith(month));
    return last?.status === 'cancelled' ? [{ month, payrollRunId: last.payrollRunId }] : [];
  });
  const details = await Promise.all(cancelled.map(({ payrollRunId }) => loadRun(payrollRunId)));
  const figures = new Map<string, MonthFigures>();
  for (const [index, detail] of details.entries()) {
    if (!detail.ok) return detail;
    figures.set(cancelled[index]?.month ?? '', figuresOf(detail.data));
  }
  return { ok: true, status: 200, data: figures };
}
