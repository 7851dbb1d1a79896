/*
 * Checks what is entered to settle the pay of an employee who leaves, and types the figures that
 * come out.
 */
import * as v from 'valibot';
import { amount, optionalDay } from '#contract/field-shapes.ts';

/**
 * A missing reason counts as redundancy. Leave days and notice months have no default, so a
 * missing one stays distinct from an entered 0.
 */
export const settlementInput = v.object({
  terminationDate: optionalDay,
  reason: v.optional(
    v.picklist(['redundancy', 'termination', 'resignation', 'retirement', 'contract_end', 'misconduct']),
    'redundancy',
  ),
  accruedLeaveDays: v.optional(v.pipe(amount, v.maxValue(366))),
  noticePeriodMonths: v.optional(v.pipe(amount, v.maxValue(24))),
});

export type SettlementInput = v.InferOutput<typeof settlementInput>;

export interface FinalSettlement {
  yearsOfService: number;
  severancePay: number;
  accruedLeavePay: number;
  noticePay: number;
  otherAllowances?: number;
  otherDeductions?: number;
  grossSettlement: number;
  payeOnSettlement: number;
  netSettlement: number;
  notes: string[];
}
