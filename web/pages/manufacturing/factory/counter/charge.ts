import { signal } from '@preact/signals';
import { writeInBulk } from '#core/changes.ts';
import { lang } from '#core/language.ts';
import { type Failure, type Result, succeed } from '#core/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { randomUuid } from '#core/uuid.ts';
import { actionFailed, actionFailureText } from '#features/manufacturing-records/action-data.ts';
import { locationStamp } from '../../locations/locations.ts';
import { type CartLine, lineKey, saleDetails } from './cart.ts';

/** It outlives the sheet, so that a sale can be put aside. */
export const cart = signal<CartLine[]>([]);

/**
 * Each line is a sale of its own, and keeps its key until the server has answered for it. After a lost reply it is then
 * booked once, whichever other lines have left the cart meanwhile.
 */
const unanswered = new Map<string, string>();

const isAnswered = (result: Result) => result.ok || (result.status >= 400 && result.status < 500);

async function sell(line: CartLine, payment: Parameters<typeof saleDetails>[1]): Promise<Failure | undefined> {
  const details = { ...saleDetails(line, payment), ...locationStamp() };
  const content = JSON.stringify(details);
  const key = unanswered.get(content) ?? randomUuid();
  unanswered.set(content, key);
  const result = await companyData.call('POST /manufacturing/actions', {
    body: { actionType: 'sale-record', actorUserId: actingUserId(), details },
    headers: { 'idempotency-key': key },
  });
  if (isAnswered(result)) unanswered.delete(content);
  if (!result.ok) return result;
  cart.value = cart.value.filter((other) => lineKey(other) !== lineKey(line));
  return undefined;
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
          `${sold} of ${lines.length} lines sold. The rest are still in the cart.`,
          `Mistari ${sold} kati ya ${lines.length} imeuzwa. Iliyobaki bado iko kikapuni.`,
        );
  const reasons = new Set(
    failures.map((failure) => actionFailureText(failure)).filter((reason) => reason !== actionFailed()),
  );
  return [outcome, ...reasons].join(' ');
}
