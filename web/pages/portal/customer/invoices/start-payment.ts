import { isNetworkFailure, isPassing, mapResult } from '#core/requests/request.ts';
import { readForTab, writeForTab } from '#core/storage/storage.ts';
import { randomUuid } from '#core/uuid.ts';
import { PAYMENTS_KEY, portal } from '../session/visit.ts';

interface Payment {
  provider: string;
  customerPhone: string;
}

type Unanswered = Partial<Record<string, Payment & { key: string }>>;

const unanswered = (): Unanswered => JSON.parse(readForTab(PAYMENTS_KEY) ?? '{}');

function remember(invoiceId: string, payment: Unanswered[string]): void {
  writeForTab(PAYMENTS_KEY, JSON.stringify({ ...unanswered(), [invoiceId]: payment }));
}

async function send(invoiceId: string, payment: Payment & { key: string }) {
  const { key, ...body } = payment;
  remember(invoiceId, payment);
  const result = await portal.call('POST /portals/customer/invoices/:invoiceId/pay', {
    params: { invoiceId },
    body,
    headers: { 'idempotency-key': key },
  });
  if (result.ok || !isPassing(result)) remember(invoiceId, undefined);
  return mapResult(result, (checkout) => ({ ...checkout, customerPhone: body.customerPhone }));
}

/**
 * A payment whose reply was lost may stand on the customer's phone already. It is asked for again, unchanged, before
 * another one is started: in a new dialog, with another gateway, and after the page was loaded again.
 */
export async function startPayment(invoiceId: string, payment: Payment) {
  const lost = unanswered()[invoiceId];
  const earlier = lost && (await send(invoiceId, lost));
  // A gateway that is down fails again, and must not keep the customer from another one.
  if (earlier && (earlier.ok || isNetworkFailure(earlier))) return earlier;
  return send(invoiceId, { ...payment, key: randomUuid() });
}
