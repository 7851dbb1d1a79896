/*
 * Converts quotation lines between typed text, one charge to a line, and charge records. Both
 * directions share one column order, so text that was written can be read again.
 */
import type { ChargeHead, QuotedCharge } from '#contract/fleet/clearing/clearing-records.ts';
import { parseLines } from '#contract/fleet/fleet-rules.ts';
import { textIn } from '#contract/fleet/record-types.ts';
import { parseNumber } from '#ui/form/number-field.tsx';

/**
 * The order is the text format itself. The last column must stay billableToClient, because
 * writeQuotationLine cuts the last one off and handles it apart.
 */
const COLUMNS = [
  'chargeName',
  'quantity',
  'unitAmount',
  'category',
  'chargeType',
  'taxTreatment',
  'billableToClient',
] as const;

const figure = (typed: string) => parseNumber(typed) ?? Number.NaN;

/** A figure that is no number stays NaN, for the form to refuse. */
export function parseQuotationLines(text: string): QuotedCharge[] {
  // A missing column takes its default, so a bare charge name becomes one unit at 0, vatable
  // revenue. Only the word false, in upper or lower case, makes a line not billable.
  return parseLines(text, COLUMNS).map((line) => ({
    chargeName: line.chargeName ?? '',
    quantity: figure(line.quantity ?? '1'),
    unitAmount: figure(line.unitAmount ?? '0'),
    category: line.category ?? 'other',
    chargeType: line.chargeType ?? 'revenue',
    taxTreatment: line.taxTreatment ?? 'vatable',
    billableToClient: line.billableToClient?.toLowerCase() !== 'false',
  }));
}

export function writeQuotationLine(line: ChargeHead): string {
  // Being billable is the default when read, so the last column is written only as false.
  const parts = COLUMNS.slice(0, -1).map((column) => textIn(line, column));
  return [...parts, ...(line.billableToClient === false ? ['false'] : [])].join(' | ');
}
