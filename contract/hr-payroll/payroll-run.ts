import * as v from 'valibot';
import { amount, month, requiredLongText } from '#contract/field-shapes.ts';
import type { OfEmployee } from './employee.ts';
import type { PayFigures, PayrollTotals, StatutoryDefaults } from './pay-rules.ts';

const adjustment = v.object({
  employeeId: requiredLongText,
  allowanceAmount: v.optional(amount, 0),
  overtimeAmount: v.optional(amount, 0),
  deductionAmount: v.optional(amount, 0),
});

export const payrollRunInput = v.object({ month, adjustments: v.optional(v.array(adjustment), []) });

export type PayrollRunInput = v.InferOutput<typeof payrollRunInput>;

const rate = v.nullish(v.pipe(v.number(), v.minValue(0), v.maxValue(1)));

/** Only what is sent changes. A null rate goes back to the legal default. */
export const statutoryInput = v.object({
  nssfEmployeeRate: rate,
  nssfEmployerRate: rate,
  sdlRate: rate,
  wcfRate: rate,
  nssfEmployeeShare: v.optional(v.picklist(['withheld', 'not_withheld'])),
});

export interface Payslip extends PayFigures, OfEmployee {
  employeeNumber: string;
  department: string;
}

export interface PayrollRun extends PayrollTotals {
  payrollRunId: string;
  payrollRunNumber: string;
  periodStart: string;
  status: 'draft' | 'processed' | 'paid' | 'completed' | 'cancelled';
  /** The company's rates as they stood when the run was made. */
  rates: StatutoryDefaults;
  paidAmount: number;
  payDate?: string;
  preparedByName: string;
  createdByUserId?: string;
  createdAt?: string;
  payslips: Payslip[];
}

/** A run in a list, which may come without its payslips. */
export type ListedPayrollRun = Omit<PayrollRun, 'payslips'> & { payslips?: Payslip[] };

/** One employee's payslip, with what it needs of its run. */
export interface IssuedPayslip extends Pick<
  PayrollRun,
  'payrollRunNumber' | 'status' | 'payDate' | 'createdByUserId' | 'preparedByName'
> {
  period?: string;
  payslip: PayFigures;
}

export type ExportType = 'paye' | 'nssf' | 'sdl' | 'wcf' | 'nhif' | 'heslb' | 'bank';

export interface PayslipSending {
  sent?: number;
  results?: { employeeId: string; status: 'sent' | 'skipped' | 'failed' }[];
}

export interface RemittanceObligation {
  label: string;
  authority: string;
  dueDate: string;
  /** Null while the month has no finalised run. */
  amount: number | null;
  status: 'overdue' | 'due-soon' | 'upcoming';
}

export interface RemittanceCalendar {
  period: string;
  obligations: RemittanceObligation[];
}
