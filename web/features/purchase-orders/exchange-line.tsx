/*
 * Reads the payments made on a purchase order and shows the exchange gain or loss that they add up
 * to. `ExchangeLine` gets them through `useOrderPayments`, joins them to the order and lets
 * `fxSettlement` work out the result.
 */
import { fxSettlement } from '#contract/currencies.ts';
import type { OrderPayment, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { paymentFrom } from '#contract/procurement/served-records.ts';
import { mapResult } from '#core/requests/request.ts';
import { type Resource, useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { SettlementRow } from '#features/currency/settlement-row.tsx';

export function useOrderPayments(order: PurchaseOrder): Resource<OrderPayment[]> {
  const address = 'GET /procurement/purchase-orders/:purchaseOrderId/payments';
  // The paid amount is among the dependencies so that a newly recorded payment, which changes it,
  // makes the list load again. The id alone would leave the old payments standing.
  return useResource(
    async () =>
      mapResult(await companyData.rows(address, 'payments?', { params: order }), (payments) =>
        payments.map(paymentFrom),
      ),
    [order.purchaseOrderId, order.amountPaid],
  );
}

interface ExchangeLineProps {
  order: PurchaseOrder;
  /** The payment being entered. */
  pending?: { amount: number; exchangeRate: number };
}

/** What paying at other rates than the order's has cost or saved. */
export function ExchangeLine({ order, pending }: ExchangeLineProps) {
  const payments = useOrderPayments(order).data;
  // The settlement stays null until payments are there, so no figure is worked out from an
  // incomplete order. The pending payment goes in separately and is not mixed with the recorded
  // ones.
  return <SettlementRow settlement={payments ? fxSettlement({ ...order, payments }, 'out', pending) : null} />;
}
