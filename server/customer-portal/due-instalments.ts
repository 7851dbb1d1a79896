/*
 * Works out what the buyer of a sale in instalments has to pay next. The invoice's source module
 * and record lead to a goods contract or a vehicle agreement, and the sale's position gives either
 * the arrears or the next instalment. For other invoices the result is empty, so a caller that
 * spreads it over an invoice changes nothing.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Position } from '#contract/accounting/instalment-sale.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import { SOURCE_MODULE as GOODS } from '#server/accounting/instalments/contract-books.ts';
import { contracts } from '#server/accounting/instalments/instalment-records.ts';
import { withPosition } from '#server/accounting/instalments/position.ts';
import { SOURCE_MODULE as VEHICLES } from '#server/fleet/sales/sale-books.ts';
import { agreements, current } from '#server/fleet/sales/sale-position.ts';
import type { TenantContext } from '#server/platform/context.ts';

function positionOn(
  context: TenantContext,
  { sourceModule, sourceRecordId }: AccountingDocument,
): Position | undefined {
  // The source module is checked first, because the record id alone does not say which collection
  // it belongs to.
  const contract = sourceModule === GOODS ? contracts.find(context, sourceRecordId) : undefined;
  if (contract) return withPosition(context, contract).position;
  const agreement = sourceModule === VEHICLES ? agreements.find(context, sourceRecordId) : undefined;
  return agreement && current(context, agreement.agreementId).position;
}

/** The invoice of a sale in instalments falls due with the last one. Its buyer is told of the next, or of what is late. */
export function dueInstalment(
  context: TenantContext,
  invoice: AccountingDocument,
): Pick<PortalInvoice, 'dueDate' | 'dueAmount'> {
  const position = positionOn(context, invoice);
  if (!position?.balance) return {};
  const { arrearsAmount, daysPastDue, nextDueDate: dueDate, nextDueAmount: dueAmount } = position;
  // Arrears come before the next instalment. With 300 late by 10 days, the due date is ten days
  // before today.
  if (arrearsAmount > 0) return { dueDate: addDays(today(), -daysPastDue), dueAmount: arrearsAmount };
  return dueDate ? { dueDate, dueAmount } : {};
}
