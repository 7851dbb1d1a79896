import type { Details } from '#contract/manufacturing/action.ts';
import { SALE_KEYS, VAT_KEY } from '#contract/manufacturing/trade-lines.ts';
import { sumBy } from '#contract/money.ts';
import { randomUuid } from '#core/uuid.ts';

export interface CartLine {
  /** Once it has been sent, the key that it was sent with. */
  id: string;
  name: string;
  qty: number;
  unitPrice: number;
  costPrice: number;
  /** What the price includes, in percent. Absent in a company that charges none. */
  vat?: number;
  /** What was sent for it and never answered. It may be booked, so it can only be sent again as it was. */
  unconfirmed?: Details;
}

/** The same name at another price is another line, and an unconfirmed line takes no more. */
export function withOneMore(cart: readonly CartLine[], item: Omit<CartLine, 'id' | 'qty'>): CartLine[] {
  const same = cart.find((line) => line.name === item.name && line.unitPrice === item.unitPrice && !line.unconfirmed);
  if (!same) return [...cart, { ...item, id: randomUuid(), qty: 1 }];
  return cart.map((line) => (line === same ? { ...line, qty: line.qty + 1 } : line));
}

export const cartTotal = (cart: readonly CartLine[]) => sumBy(cart, ({ qty, unitPrice }) => qty * unitPrice);

interface Payment {
  method: string;
  customer: string;
  date: string;
}

export function saleDetails(line: CartLine, { method, customer, date }: Payment): Details {
  const under = (keys: readonly string[], value: string | number) =>
    Object.fromEntries(keys.map((key) => [key, value]));
  return {
    ...under(SALE_KEYS.name, line.name),
    ...under(SALE_KEYS.qty, line.qty),
    ...under(SALE_KEYS.unitPrice, line.unitPrice),
    'Cost price': line.costPrice,
    ...under(SALE_KEYS.method, method),
    ...under(SALE_KEYS.customer, customer.trim()),
    ...(line.vat !== undefined && { [VAT_KEY]: line.vat }),
    Date: date,
  };
}
