import { signal } from '@preact/signals';
import { counted } from '#contract/wording.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Failure, type Result, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { randomUuid } from '#core/uuid.ts';
import { actionFailed, actionFailureText } from '#features/manufacturing-records/action-data.ts';
import { locationStamp } from '../../locations/locations.ts';
import { type CartLine, saleDetails } from './cart.ts';

/** It outlives the sheet and the page, so that a sale can be put aside. */
export const cart = signal<CartLine[]>([]);
keepSignals('counter-sale', { cart });

/** The server gives these before it looks at the key, so they say nothing of an earlier try. */
const TURNED_AWAY = new Set([401, 403, 408, 429]);

/** Puts others, or none, in a line's place. */
export function replaceLine(line: CartLine, ...next: CartLine[]): void {
  cart.value = cart.value.flatMap((other) => (other.id === line.id ? next : other));
}

function mayBeBooked(line: CartLine, { status }: Failure): boolean {
  return status < 400 || status >= 500 || (line.unconfirmed !== undefined && TURNED_AWAY.has(status));
}

/** Each line is a sale of its own, which keeps its key until the server has answered for it. */
async function sell(line: CartLine, payment: Parameters<typeof saleDetails>[1]): Promise<Failure | undefined> {
  const details = line.unconfirmed ?? { ...saleDetails(line, payment), ...locationStamp() };
  const key = line.unconfirmed ? line.id : randomUuid();
  const result = await companyData.call('POST /manufacturing/actions', {
    body: { actionType: 'sale-record', actorUserId: actingUserId(), details },
    headers: { 'idempotency-key': key },
  });
  if (result.ok) replaceLine(line);
  else replaceLine(line, { ...line, id: key, unconfirmed: mayBeBooked(line, result) ? details : undefined });
  return result.ok ? undefined : result;
}

/** A line that is sold leaves the cart, and one that is refused stays in it. A text tells what went wrong. */
export async function chargeCart(payment: Parameters<typeof saleDetails>[1]): Promise<Result | string> {
  const lines = cart.value.filter(({ qty }) => qty > 0);
  const outcomes = await writeInBulk(() => Promise.all(lines.map((line) => sell(line, payment))));
  const failures = outcomes.filter((failure) => failure !== undefined);
  if (failures.length === 0) {
    cart.value = cart.value.filter(({ qty }) => qty > 0);
    return succeed({});
  }
  const sold = lines.length - failures.length;
  const outcome =
    sold === 0
      ? lang('Sale failed. Please retry.', 'Mauzo hayakufanikiwa. Jaribu tena.')
      : lang(
          `${sold} of ${counted(lines.length, 'line')} sold. The rest are still in the cart.`,
          `Mistari ${sold} kati ya ${lines.length} imeuzwa. Iliyobaki bado iko kikapuni.`,
        );
  const reasons = new Set(
    failures.map((failure) => actionFailureText(failure)).filter((reason) => reason !== actionFailed()),
  );
  return [outcome, ...reasons].join(' ');
}
