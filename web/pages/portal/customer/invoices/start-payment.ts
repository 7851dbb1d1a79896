import { MINUTE_MS } from '#contract/durations.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { isNetworkFailure, isPassing, mapResult } from '#core/requests/request.ts';
import { readForTab, writeForTab } from '#core/storage/storage.ts';
import { randomUuid } from '#core/uuid.ts';
import { PAYMENTS_KEY, portal } from '../session/visit.ts';

/** By then its prompt has been answered or has run out, and the invoice tells what was paid. */
const UNANSWERED_FOR_MS = 10 * MINUTE_MS;

interface Payment {
  provider: string;
  customerPhone: string;
}

interface Attempt extends Payment {
  key: string;
  at: number;
}

type Unanswered = Partial<Record<string, Attempt>>;

const unanswered = (): Unanswered => JSON.parse(readForTab(PAYMENTS_KEY) ?? '{}');

function remember(invoiceId: string, attempt: Attempt | undefined): void {
  writeForTab(PAYMENTS_KEY, JSON.stringify({ ...unanswered(), [invoiceId]: attempt }));
}

async function send(invoiceId: string, attempt: Attempt) {
  const { key, at: _at, ...body } = attempt;
  remember(invoiceId, attempt);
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
 * another one is started there: in a new dialog, with another gateway, and after the page was loaded again. A prompt on
 * a mistyped phone runs out by itself.
 */
export async function startPayment(invoiceId: string, payment: Payment) {
  const lost = unanswered()[invoiceId];
  const isSamePhone = normalizePhone(lost?.customerPhone) === normalizePhone(payment.customerPhone);
  const isOpen = isSamePhone && lost && Date.now() - lost.at < UNANSWERED_FOR_MS;
  const earlier = isOpen && (await send(invoiceId, lost));
  // A gateway that is down fails again, and must not keep the customer from another one.
  if (earlier && (earlier.ok || isNetworkFailure(earlier))) return earlier;
  return send(invoiceId, { ...payment, key: randomUuid(), at: Date.now() });
}
