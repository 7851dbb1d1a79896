import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { isCounted, TANK_SIGNATURE_START, tripExpense } from '#contract/fleet/fleet-rules.ts';
import { inShillings, roundMoney } from '#contract/money.ts';
import { observeDocuments } from '#server/accounting/documents/keep-books.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { logActivity, moduleLinks, recordsOf } from './fleet-store.ts';
import { followTank } from './tank-litres.ts';

const totalOf = (expense: AccountingDocument) => inShillings(expense.totalAmount, expense);

function correctPurchase(context: TenantContext, tankTxnId: string, amountTzs: number): boolean {
  const purchase = recordsOf('fuel_tank_txn').find(context, tankTxnId);
  if (!purchase || !isCounted(purchase) || purchase.amountTzs === amountTzs) return false;
  followTank(context, recordsOf('fuel_tank_txn').update(context, tankTxnId, { amountTzs }), purchase);
  return true;
}

/** Whether the record now costs something else. What it says itself was not corrected. */
function correctRecord(context: TenantContext, recordType: string, recordId: string, amount: number): boolean {
  if (recordType === 'fuel_log') {
    const { litres, totalCost, costPerLitre } = recordsOf('fuel_log').get(context, recordId);
    if (totalCost === amount) return false;
    recordsOf('fuel_log').update(context, recordId, {
      totalCost: amount,
      ...(costPerLitre && { costPerLitre: roundMoney(amount / litres) }),
    });
  } else if (recordType === 'maintenance') {
    if (recordsOf('maintenance').get(context, recordId).costAmount === amount) return false;
    recordsOf('maintenance').update(context, recordId, { costAmount: amount });
  } else if (recordType === 'trip') {
    if (tripExpense(recordsOf('trip').get(context, recordId)) === amount) return false;
    recordsOf('trip').update(context, recordId, { expenseAmount: amount });
  } else return false;
  return true;
}

/** An expense that is corrected in Accounting corrects what its fuel, repair or trip cost. */
observeDocuments((context, after, before) => {
  if (after.documentType !== 'expense' || !before || !isInForce(after) || totalOf(after) === totalOf(before)) return;
  const { invoiceId: targetId, origin_signature: signature = '' } = after;
  const amount = totalOf(after);
  const link = moduleLinks.findBy(context, { targetModule: 'accounting', targetType: 'expense', targetId });
  const tankTxnId = signature.startsWith(TANK_SIGNATURE_START) && signature.slice(TANK_SIGNATURE_START.length);
  const isCorrected = tankTxnId
    ? correctPurchase(context, tankTxnId, amount)
    : link?.cost && correctRecord(context, link.recordType, link.recordId, amount);
  if (!isCorrected || !link) return;
  if (link.cost) moduleLinks.update(context, link.linkId, { cost: { ...link.cost, amount } });
  logActivity(
    context,
    link,
    'updated',
    inBoth(['Cost corrected in Accounting', 'Gharama imerekebishwa kwenye Uhasibu']),
  );
});
