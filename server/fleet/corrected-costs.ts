/*
 * Carries a corrected expense back from Accounting to the fleet record it was booked for. It
 * listens to document changes, finds the record by the expense's link or, for a tank purchase, by
 * its signature, and writes the new amount there. The link remembers the amount last booked, which
 * tells a real correction from a change that began in the fleet record. Only when the record did
 * change are the link and the activity log updated.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { isCounted, TANK_SIGNATURE_START, tripExpense } from '#contract/fleet/fleet-rules.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { inShillings, roundMoney } from '#contract/money.ts';
import { observeDocuments } from '#server/accounting/documents/keep-books.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { logActivity, moduleLinks, recordsOf } from './fleet-store.ts';
import { followTank } from './tank-litres.ts';

/**
 * Totals are compared in shillings, the currency in which the fleet records keep their costs.
 */
const totalOf = (expense: AccountingDocument) => inShillings(expense.totalAmount, expense);

/**
 * Changes nothing if the purchase is gone, does not count, or already has this amount. It is read
 * before the update, because followTank needs it both as it is now and as it was.
 */
function correctPurchase(context: TenantContext, tankTxnId: string, amountTzs: number): boolean {
  const purchase = recordsOf('fuel_tank_txn').find(context, tankTxnId);
  if (!purchase || !isCounted(purchase) || purchase.amountTzs === amountTzs) return false;
  followTank(context, recordsOf('fuel_tank_txn').update(context, tankTxnId, { amountTzs }), purchase);
  return true;
}

/** Whether the record now costs something else than it `was` booked at. What it says itself was not corrected. */
function correctRecord(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
  amount: number,
  was: number,
): boolean {
  if (recordType === 'fuel_log') {
    const { litres, totalCost, costPerLitre } = recordsOf('fuel_log').get(context, recordId);
    if (totalCost === amount) return false;
    // The price per litre follows only if the log had one: 120,000 for 40 litres gives 3,000.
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
  } else if (recordType === 'tyre_record') {
    if (recordsOf('tyre_record').get(context, recordId).costAmount === amount) return false;
    recordsOf('tyre_record').update(context, recordId, { costAmount: amount });
  } else if (recordType === 'parts_usage') {
    const { quantity, totalCostAmount } = recordsOf('parts_usage').get(context, recordId);
    if (totalCostAmount === amount) return false;
    // The price of one part is worked out again from the total: 50,000 for 4 parts gives 12,500
    // each.
    const unitCostAmount = roundMoney(amount / quantity);
    recordsOf('parts_usage').update(context, recordId, { totalCostAmount: amount, unitCostAmount });
  } else if (recordType === 'work_order') {
    // Parts from the store are booked apart, so only the difference is known to be this order's.
    const added = roundMoney(amount - was);
    const {
      totalCostAmount = 0,
      laborCostAmount = 0,
      partsCostAmount = 0,
    } = recordsOf(recordType).get(context, recordId);
    if (added === 0) return false;
    // The difference goes to labour first, and parts give only what labour can't. Take labour
    // 30,000 and parts 20,000, booked at 50,000. Corrected to 60,000, labour becomes 40,000.
    // Corrected to 10,000, the difference is -40,000: labour drops to 0 and parts to 10,000.
    // Total, labour and parts thus move by the same sum.
    recordsOf('work_order').update(context, recordId, {
      totalCostAmount: roundMoney(totalCostAmount + added),
      laborCostAmount: Math.max(roundMoney(laborCostAmount + added), 0),
      partsCostAmount: roundMoney(partsCostAmount + Math.min(laborCostAmount + added, 0)),
    });
  } else return false;
  return true;
}

/** An expense that is corrected in Accounting corrects what its fuel, tyre, part, repair or trip cost. */
observeDocuments((context, after, before) => {
  // A new expense has no earlier state and so corrects nothing. Nor does one that is not in force,
  // or an edit that leaves the total as it was.
  if (after.documentType !== 'expense' || !before || !isInForce(after) || totalOf(after) === totalOf(before)) return;
  const { invoiceId: targetId, origin_signature: signature = '' } = after;
  const amount = totalOf(after);
  const link = moduleLinks.findBy(context, { targetModule: 'accounting', targetType: 'expense', targetId });
  const tankTxnId = signature.startsWith(TANK_SIGNATURE_START) && signature.slice(TANK_SIGNATURE_START.length);
  // A tank purchase is found by its signature and needs no link. The other records need the cost
  // kept on their link, as a work order is corrected by the difference from it.
  const isCorrected = tankTxnId
    ? correctPurchase(context, tankTxnId, amount)
    : link?.cost && correctRecord(context, link, amount, link.cost.amount);
  if (!isCorrected || !link) return;
  // The next correction is measured from this amount. Left at the old one, a work order would get
  // the same difference twice, and keepExpense would take the record's cost for a new one.
  if (link.cost) moduleLinks.update(context, link.linkId, { cost: { ...link.cost, amount } });
  logActivity(
    context,
    link,
    'updated',
    inBoth(['Cost corrected in Accounting', 'Gharama imerekebishwa kwenye Uhasibu']),
  );
});
