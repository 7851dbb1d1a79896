/*
 * Shows what became of the extra charges on a purchase invoice: a dash when there are none, a
 * retry button when adding them failed, and otherwise the amounts that went to stock and to cost
 * of sales. A retry posts to the server and reports its outcome in a toast. The cell itself keeps
 * no state and draws whatever the invoice it is given says.
 */
import { roundMoney, sumBy } from '#contract/money.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { failedText } from '#features/purchase-orders/failure-text.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';

/**
 * Two failures are told apart: the request may fail, or it may succeed while its reply says that
 * the charges still could not be added. Hence the second check after the result is ok.
 */
async function retryLandedCost(invoice: PurchaseInvoice): Promise<void> {
  const result = await saveOnce(() =>
    companyData.call('POST /procurement/purchase-invoices/:purchaseInvoiceId/landed-cost', {
      params: invoice,
      body: { userId: actingUserId() },
    }),
  );
  if (!result.ok) return toast(failedText(result), 'error');
  // The empty default keeps the word "undefined" out of the message below when no reason is given.
  const { status, error = '' } = result.data.landedCost ?? {};
  if (status === 'failed') {
    return toast(
      lang('Still could not add the charges to stock cost: ', 'Bado gharama hazikuongezwa kwenye stoki: ') + error,
      'error',
    );
  }
  toast(lang('Charges added to stock cost', 'Gharama zimeongezwa kwenye stoki'));
}

export function LandedCostCell({ invoice }: { invoice: PurchaseInvoice }) {
  const { landedCost, currencyCode } = invoice;
  // An invoice without the field and one marked 'none' look the same to the user.
  if (!landedCost || landedCost.status === 'none') return <Text tone="neutral">—</Text>;
  if (landedCost.status === 'failed') {
    return (
      <Button size="small" title={landedCost.error} onClick={() => retryLandedCost(invoice)}>
        {WORDS.retry()}
      </Button>
    );
  }

  const { allocations = [] } = landedCost;
  // Shares are summed first and rounded once, so the rounding errors of single shares do not add
  // up.
  const toInventory = roundMoney(sumBy(allocations, (share) => share.toInventory));
  const toCostOfSales = roundMoney(sumBy(allocations, (share) => share.toCostOfSales));
  const hint = lang(
    'Added to stock value; the rest went to cost of sales for units already sold',
    'Imeongezwa kwenye thamani ya stoki; iliyobaki imeenda kwenye gharama za mauzo kwa bidhaa ambazo zimeshauzwa',
  );
  // The plus is written by hand for zero and above; a negative amount gets none. Cost of sales is
  // tested against zero, not for being above it, so a negative amount shows as well.
  return (
    <span title={hint}>
      {(toInventory < 0 ? '' : '+') + formatMoney(toInventory, currencyCode)}
      {toCostOfSales !== 0 && (
        <Text block size="small" tone="neutral">
          {lang('to cost of sales', 'kwenye gharama za mauzo')} {formatMoney(toCostOfSales, currencyCode)}
        </Text>
      )}
    </span>
  );
}
