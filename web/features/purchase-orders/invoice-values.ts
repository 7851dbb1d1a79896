/*
 * Holds the values behind the supplier invoice form, from the order to the request.
 * `invoiceValues` builds the start, `invoiceProblems` checks what was entered and `invoiceBody`
 * cuts it down to what the server takes. Each line carries its order line along for display and
 * for the quantity check, and that copy is removed before sending.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { type OpenLine, poInvoiceableLines } from '#contract/procurement/order-progress.ts';
import type { Charge, InvoiceLine, PurchaseInvoiceInput } from '#contract/procurement/purchase-invoice.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';

const USUAL_CREDIT_DAYS = 30;

/**
 * An empty date gives '' back, so `addDays` is never asked to count from nothing.
 */
export const usualDueDate = (invoiceDate: string) => invoiceDate && addDays(invoiceDate, USUAL_CREDIT_DAYS);

/** What the supplier bills, beside the order line that it is matched against. */
export type MatchedLine = InvoiceLine & { ordered: OpenLine };

/**
 * Every key is required because each one is bound to an input in the charges table.
 */
export type ChargeRow = Required<Charge>;

export interface InvoiceValues extends Omit<PurchaseInvoiceInput, 'lines' | 'charges'> {
  lines: MatchedLine[];
  charges: ChargeRow[];
  notes: string;
}

/** Starts as the order has it: all that is open, at the order's prices and taxes. */
export function invoiceValues(order: Pick<PurchaseOrder, 'lines'>): InvoiceValues {
  return {
    supplierInvoiceNumber: '',
    supplierInvoiceDate: today(),
    dueDate: usualDueDate(today()),
    inputVatRecoverable: true,
    withholdingTaxRate: 0,
    landedCostMethod: 'value',
    notes: '',
    charges: [],
    lines: poInvoiceableLines(order).map((ordered) => ({
      ordered,
      purchaseOrderLineId: ordered.purchaseOrderLineId,
      quantity: ordered.open,
      unitPrice: ordered.unitCost,
      taxRate: ordered.taxRate ?? 0,
    })),
  };
}

function dateProblem({ supplierInvoiceDate, dueDate }: InvoiceValues): string | false {
  if (!supplierInvoiceDate || !dueDate)
    return lang('Fill in the invoice and due dates', 'Jaza tarehe ya ankara na ya kulipa');
  // The dates are compared as text, which is right as long as they are written year first. A due
  // date equal to the invoice date is accepted.
  return (
    dueDate < supplierInvoiceDate &&
    lang('The due date cannot be before the invoice date', 'Tarehe ya kulipa haiwezi kutangulia tarehe ya ankara')
  );
}

function quantityProblem(lines: readonly MatchedLine[]): string | false {
  // The small allowance keeps rounding errors from blocking a full invoice: with 6 open, 6 passes
  // and 6.5 does not. If several lines are over, the last one is named.
  const excess = lines.findLast(({ quantity, ordered }) => quantity > ordered.open + 1e-9)?.ordered.itemName;
  if (excess)
    return lang(
      `More than is open to invoice for ${excess}`,
      `Ni zaidi ya kinachoweza kuwekwa kwenye ankara kwa ${excess}`,
    );
  return (
    !lines.some(({ quantity }) => quantity > 0) &&
    lang('Enter a quantity for at least one line', 'Weka idadi kwa angalau mstari mmoja')
  );
}

/**
 * The keys match the form's fields, so each message belongs to one of them. False means no
 * problem.
 */
export function invoiceProblems(values: InvoiceValues) {
  return {
    dueDate: dateProblem(values),
    lines: quantityProblem(values.lines),
  };
}

/**
 * Rows without a positive amount or quantity are dropped, and blank texts and an empty charge list
 * become undefined, which JSON leaves out. With quantities of 5 and 0, one line is sent. The
 * values themselves are not changed, so a failed request leaves the form as it was.
 */
export function invoiceBody(values: InvoiceValues) {
  const charges = values.charges
    .filter(({ amount }) => amount > 0)
    .map((charge) => ({ ...charge, description: charge.description.trim() || undefined }));
  return {
    ...values,
    supplierInvoiceNumber: values.supplierInvoiceNumber.trim(),
    lines: values.lines.filter(({ quantity }) => quantity > 0).map(({ ordered: _ordered, ...line }) => line),
    charges: charges.length > 0 ? charges : undefined,
    notes: values.notes.trim() || undefined,
  };
}
