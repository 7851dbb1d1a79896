/*
 * Lists the payments made on one order and, below them, how they settle in terms of exchange
 * rates. The payments are loaded separately from the order, and both the table and the settlement
 * row wait for them.
 */
import { fxSettlement } from '#contract/currencies.ts';
import type { OrderPayment, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { SettlementRow } from '#features/currency/settlement-row.tsx';
import { useOrderPayments } from '#features/purchase-orders/exchange-line.tsx';
import { paymentMethods } from '#features/purchase-orders/payment-methods.ts';
import { ProofLink } from '#features/purchase-orders/proof-list.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';

/**
 * Shows the label of the payment method. A code that is no longer among the known methods is shown
 * as it stands, so an old payment does not lose its method.
 */
function methodName({ paymentMethod }: OrderPayment) {
  return paymentMethods().find(({ value }) => value === paymentMethod)?.label ?? paymentMethod;
}

/**
 * The loaded payments are laid over the order's own fields for fxSettlement, so the settlement is
 * worked out from the same payments as the table shows. The direction "out" is for money going to
 * a supplier.
 */
export function OrderPayments({ order }: { order: PurchaseOrder }) {
  return (
    <Loaded resource={useOrderPayments(order)}>
      {(payments) => (
        <>
          <Table<OrderPayment>
            cards
            label={lang('Payments', 'Malipo')}
            rows={payments}
            columns={[
              dateColumn(lang('Paid on', 'Tarehe ya malipo'), (payment) => payment.paymentDate),
              textColumn(WORDS.method(), methodName, { detail: (payment) => payment.reference }),
              {
                header: WORDS.receipt(),
                // A payment without an attachment shows a dash instead of a link.
                cell: ({ attachmentUrl: url, attachmentName: fileName }) =>
                  url ? <ProofLink file={{ url, fileName }} /> : '—',
              },
              amountColumn(WORDS.amount(), (payment) => payment.amount, {
                // A payment is shown in the order's currency, not in one of its own.
                currency: () => order.currencyCode,
              }),
            ]}
          />
          <SettlementRow settlement={fxSettlement({ ...order, payments }, 'out')} />
        </>
      )}
    </Loaded>
  );
}
