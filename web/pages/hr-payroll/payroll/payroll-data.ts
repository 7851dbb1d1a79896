import type { StatutoryDefaults } from '#contract/hr-payroll/pay-rules.ts';
import type { ListedPayrollRun, PayrollRun } from '#contract/hr-payroll/payroll-run.ts';
import { formatMonth } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import { createResource } from '#core/resource.ts';
import { readList } from '#core/session/tenant-api.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { runStatuses } from '#features/hr/terms.ts';
import type { BadgeLook } from '#ui/badge.tsx';

/** Newest first. */
export const payrollRuns = createResource(() => readList<ListedPayrollRun>('/hr-payroll/payroll-runs', 'payrollRuns'));

export const statutoryDefaults = createResource(() => hrApi.get<StatutoryDefaults>('/hr-payroll/statutory/defaults'));

export const runPath = (payrollRunId: string) => `/hr-payroll/payroll-runs/${encodeURIComponent(payrollRunId)}`;

export const loadRun = (payrollRunId: string) => hrApi.get<PayrollRun>(runPath(payrollRunId));

export function runName({ periodStart, payrollRunNumber }: ListedPayrollRun): string {
  return formatMonth(periodStart) || payrollRunNumber || '—';
}

export function runLook({ status, paidAmount }: ListedPayrollRun): BadgeLook {
  return status === 'processed' && paidAmount > 0
    ? { label: lang('Partly paid', 'Imelipwa sehemu'), tone: 'info' }
    : runStatuses.look(status);
}
