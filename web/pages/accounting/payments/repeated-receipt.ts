import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import type { PaymentValues } from './payment-values.ts';

/**
 * Two people often enter the same transfer. The transaction's number gives it away: with the same sum on the same
 * document it is asked about, and another part payment is not.
 */
export async function mayRecordPayment(
  { payments, referenceNumber, currencyCode }: AccountingDocument,
  { paymentReference, amount }: PaymentValues,
): Promise<boolean> {
  const reference = paymentReference.trim().toLowerCase();
  const same =
    reference &&
    payments.find(
      (earlier) => earlier.paymentReference.trim().toLowerCase() === reference && earlier.amount === amount,
    );
  if (!same) return true;

  const [day, sum] = [formatCalendarDate(same.paymentDate), formatMoney(same.amount, currencyCode)];
  return vxConfirm(
    lang(
      `${referenceNumber} already has a payment ${same.paymentReference}, of ${day} for ${sum}. Record this one as well?`,
      `${referenceNumber} tayari ina malipo ${same.paymentReference}, ya ${day} yenye ${sum}. Rekodi na haya pia?`,
    ),
    { okText: lang('Record it as well', 'Rekodi na haya') },
  );
}
