/*
 * Posts a saved tank purchase to accounting as a paid expense, then links the two records. The
 * purchase already exists when this starts, so a failure here leaves it in place and the messages
 * say so. The transaction id ties the steps together: it forms the signature on the expense and
 * names the purchase to link.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { TANK_SIGNATURE_START } from '#contract/fleet/fleet-rules.ts';
import { numberIn, textIn } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { handOn } from '#core/requests/hand-on.ts';
import { failureText, isPassing } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { fleetData } from '../../register/records.ts';

async function postExpense(purchase: object) {
  const tankTxnId = textIn(purchase, 'tankTxnId');
  // Built from the transaction id alone, so a repeated posting of the same purchase carries the
  // same signature. Adding a time or random part would break that.
  const signature = TANK_SIGNATURE_START + tankTxnId;
  // Serves as both the paid amount and the price of a single untaxed line, so the expense is fully
  // paid. Litres appear only in the description.
  const amount = numberIn(purchase, 'amountTzs');
  const result = await handOn((headers) =>
    fleetData.call('POST /accounting/invoices', {
      headers,
      body: {
        tenantId: tenantId(),
        customerName: textIn(purchase, 'vendorName') || 'Fuel tank purchase',
        documentType: 'expense',
        notes: `[TV-TANK-${tankTxnId}] ${signature} ${textIn(purchase, 'note')}`.trim(),
        issueDate: calendarDay(textIn(purchase, 'txnDate').slice(0, 10)) || today(),
        currencyCode: 'TZS',
        status: 'paid',
        paidAmount: amount,
        lines: [
          {
            description: `Fuel purchase ${textIn(purchase, 'litres')}L`,
            quantity: 1,
            unitPrice: amount,
            taxRate: 0,
            category: 'fuel',
          },
        ],
        origin_signature: signature,
      },
    }),
  );
  // Accepts the id in either of two reply shapes, and is falsy after a failure, which skips the
  // link.
  const accountingInvoiceId = result.ok && (result.data.invoiceId ?? result.data.invoice?.invoiceId);
  // The expense stands whether or not the link is made, and posting again finds it by its signature.
  if (accountingInvoiceId)
    await fleetData.call('POST /tarvolt360/fuel-tanks/purchase', {
      body: { tenantId: tenantId(), tankTxnId, accountingInvoiceId, linkOnly: true },
    });
  // Reports the posting, not the link, so a failed link reply does not turn a posted expense into
  // an error message.
  return result;
}

export async function postTankPurchaseExpense(purchase: object): Promise<void> {
  // Without a transaction id there is nothing to sign or link, so it ends without a request or
  // message.
  if (!textIn(purchase, 'tankTxnId')) return;
  await runRequest({
    request: () => postExpense(purchase),
    success: lang('Purchase posted to Accounting.', 'Ununuzi umeingizwa kwenye Uhasibu.'),
    // A passing failure leaves the outcome unknown, so the user is told to look first. Other
    // failures show their reason.
    failure: (failure) =>
      isPassing(failure)
        ? lang(
            'The purchase is saved, but it is not confirmed in Accounting. Look there first.',
            'Ununuzi umehifadhiwa, lakini haujathibitishwa kwenye Uhasibu. Angalia huko kwanza.',
          )
        : lang(
            `The purchase is saved, but not yet in Accounting: ${failureText(failure)}`,
            `Ununuzi umehifadhiwa, lakini haujaingia Uhasibu: ${failureText(failure)}`,
          ),
  });
}
