/*
 * Shows how far an order has been paid, with the amounts paid and remaining. PaidNotice draws the
 * notice for any settlement, and PaymentBox fills it from a purchase order and adds an exchange
 * line where one applies.
 */
import { BASE_CURRENCY } from '#contract/money.ts';
import { remainingOnOrder } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { ExchangeLine } from '#features/purchase-orders/exchange-line.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Settlement } from '../invoices/settlement.ts';

/**
 * Also covers draft and credited, which PaymentBox has no titles for; they are there for other
 * users of PaidNotice. A new settlement status needs a tone here.
 */
const TONES = {
  paid: 'success',
  partially_paid: 'warning',
  unpaid: 'neutral',
  draft: 'neutral',
  credited: 'neutral',
} as const;

interface PaidNoticeProps extends Omit<Settlement, 'total'> {
  title: string;
  currencyCode: string;
}

export function PaidNotice({ title, status, paid, balance, currencyCode }: PaidNoticeProps) {
  const [paidText, leftText] = [formatMoney(paid, currencyCode), formatMoney(balance, currencyCode)];
  return (
    <Notice tone={TONES[status]} title={title}>
      {lang(`Paid ${paidText} · Remaining ${leftText}`, `Imelipwa ${paidText} · Imebaki ${leftText}`)}
    </Notice>
  );
}

export function PaymentBox({ order }: { order: PurchaseOrder }) {
  // An order without payment details counts as unpaid with 0 paid. The defaults replace undefined
  // only, not null.
  const { paymentStatus = 'unpaid', amountPaid = 0, currencyCode } = order;
  const titles = {
    paid: lang('Paid in full', 'Imelipwa yote'),
    partially_paid: lang('Partial payment', 'Malipo ya sehemu'),
    unpaid: lang('Unpaid', 'Haijalipwa'),
  };
  // The exchange line needs both a foreign currency and some payment. An order in the base
  // currency, or one with nothing paid, has no exchange to show.
  return (
    <>
      <PaidNotice
        title={titles[paymentStatus]}
        status={paymentStatus}
        paid={amountPaid}
        balance={remainingOnOrder(order)}
        currencyCode={currencyCode}
      />
      {currencyCode !== BASE_CURRENCY && amountPaid > 0 && <ExchangeLine order={order} />}
    </>
  );
}
