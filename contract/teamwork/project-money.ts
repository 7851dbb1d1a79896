import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, optionalDay, optionalLongText, requiredLongText, unitAmount } from '../field-shapes.ts';
import { MAX_AMOUNT, roundMoney, sumBy } from '../money.ts';
import { textUpTo } from './project.ts';

export const COST_CODES = ['material', 'labour', 'plant', 'subcontract', 'preliminaries', 'other'] as const;
export type CostCode = (typeof COST_CODES)[number];

const optionalCostCode = v.optional(v.picklist([...COST_CODES, '']));
const quantity = v.pipe(unitAmount, v.minValue(0.001));

export const boqItemInput = v.object({
  description: requiredLongText,
  itemCode: textUpTo(80),
  unit: textUpTo(40),
  quantity: v.optional(quantity),
  /** Null or absent for an item that is not priced yet. Zero is a real rate. */
  rate: v.nullish(unitAmount),
  costCode: optionalCostCode,
  isProvisional: v.optional(v.boolean()),
});
export type BoqItemInput = v.InferOutput<typeof boqItemInput>;

export interface BoqItem extends BoqItemInput {
  boqItemId: string;
  projectId: string;
}

export const isPriced = ({ rate }: Pick<BoqItem, 'rate'>) => typeof rate === 'number';

export function valueOfWork({ quantity: measured, rate }: Pick<BoqItem, 'quantity' | 'rate'>): number | undefined {
  return typeof rate === 'number' && typeof measured === 'number' ? roundMoney(measured * rate) : undefined;
}

export const budgetInput = v.object({
  lines: v.array(v.object({ costCode: v.picklist(COST_CODES), budgetAmount: amount })),
});

export interface BudgetLine {
  costCode: CostCode;
  /** As first set; never overwritten. */
  budgetAmount: number;
  revisedAmount?: number;
}

export const currentBudget = (line: BudgetLine) => line.revisedAmount ?? line.budgetAmount;

type Decided<Accepted> = 'draft' | 'submitted' | 'rejected' | Accepted;

export const awaitsDecision = ({ status }: { status: string }) => status === 'draft' || status === 'submitted';

export const rejection = v.object({ reason: optionalLongText });

export const claimInput = v.object({
  periodStart: optionalDay,
  periodEnd: optionalDay,
  lines: v.pipe(
    v.array(v.object({ boqItemId: v.string(), quantityThisPeriod: quantity })),
    v.nonEmpty(inBoth(['Measure at least one item.', 'Pima angalau kipengele kimoja.'])),
  ),
});
export type ClaimInput = v.InferOutput<typeof claimInput>;

export interface ClaimLine {
  boqItemId?: string;
  description: string;
  quantityPrevious: number;
  quantityThisPeriod: number;
  quantityToDate: number;
  /** Absent for an item that is not priced. */
  valueThisPeriod?: number | undefined;
}

export interface ClaimRates {
  retentionPercent?: number | undefined;
  whtPercent?: number | undefined;
  /** 0.18 is 18%. */
  vatRate?: number | undefined;
}

export interface ClaimFigures {
  grossThisPeriod: number;
  retentionAmount?: number | undefined;
  /** On the work less retention. What is retained bears its own VAT when it is paid. */
  vatAmount?: number | undefined;
  whtAmount?: number | undefined;
  /** What the client pays now. */
  netPayable: number;
}

export interface Claim extends ClaimFigures, Omit<ClaimInput, 'lines'> {
  claimId: string;
  projectId: string;
  certificateNo: string;
  status: Decided<'certified'>;
  lines?: ClaimLine[];
  certifiedAt?: string;
  invoiceId?: string;
  invoiceReference?: string;
  /** The invoice of what the client holds back until handover. */
  retentionInvoiceId?: string;
  /** What took that back, when the work was credited in full. */
  retentionCreditId?: string;
  /** The invoice that was voided, deleted or credited in full since. */
  formerInvoiceId?: string;
  reason?: string | undefined;
}

/**
 * 2,000,000 at 10% retention and 5% withholding tax: 200,000 and 100,000, and 1,700,000 net. With VAT of 18% on the
 * 1,800,000 that is billed now, 2,024,000 net.
 */
export function claimFigures(values: readonly (number | undefined)[], rates: ClaimRates): ClaimFigures {
  const gross = roundMoney(sumBy(values, (value) => value));
  const share = (percent?: number) => (percent === undefined ? undefined : roundMoney((gross * percent) / 100));
  const retentionAmount = share(rates.retentionPercent);
  const whtAmount = share(rates.whtPercent);
  const billed = gross - (retentionAmount ?? 0);
  const vatAmount = rates.vatRate ? roundMoney(billed * rates.vatRate) : undefined;
  const netPayable = roundMoney(billed + (vatAmount ?? 0) - (whtAmount ?? 0));
  return { grossThisPeriod: gross, retentionAmount, vatAmount, whtAmount, netPayable };
}

export const variationInput = v.object({
  reference: textUpTo(80),
  description: requiredLongText,
  /** Negative for an omission. */
  value: v.pipe(v.number(), v.minValue(-MAX_AMOUNT), v.maxValue(MAX_AMOUNT)),
  costCode: optionalCostCode,
});
export type VariationInput = v.InferOutput<typeof variationInput>;

export interface Variation extends VariationInput {
  variationId: string;
  projectId: string;
  status: Decided<'approved'>;
  raisedAt: string;
  reason?: string | undefined;
}

/** A limit of 0 is none. An omission counts by its size. */
export const exceedsLimit = (value: number, limit = 0) => limit > 0 && Math.abs(value) > limit;
