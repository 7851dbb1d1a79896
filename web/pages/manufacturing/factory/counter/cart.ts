import type { Details } from '#contract/manufacturing/action.ts';
import { SALE_KEYS } from '#contract/manufacturing/trade-lines.ts';
import { sumBy } from '#contract/money.ts';

export interface CartLine {
  name: string;
  qty: number;
  unitPrice: number;
  costPrice: number;
}

/** The same name at another price is another line. */
export const lineKey = ({ name, unitPrice }: CartLine) => `${unitPrice}:${name}`;

export function withOneMore(cart: readonly CartLine[], item: Omit<CartLine, 'qty'>): CartLine[] {
  const added = { ...item, qty: 1 };
  if (!cart.some((line) => lineKey(line) === lineKey(added))) return [...cart, added];
  return cart.map((line) => (lineKey(line) === lineKey(added) ? { ...line, qty: line.qty + 1 } : line));
}

export const cartTotal = (cart: readonly CartLine[]) => sumBy(cart, ({ qty, unitPrice }) => qty * unitPrice);

export function saleDetails(line: CartLine, { method, customer }: { method: string; customer: string }): Details {
  const under = (keys: readonly string[], value: string | number) =>
    Object.fromEntries(keys.map((key) => [key, value]));
  return {
    ...under(SALE_KEYS.name, line.name),
    ...under(SALE_KEYS.qty, line.qty),
    ...under(SALE_KEYS.unitPrice, line.unitPrice),
    'Cost price': line.costPrice,
    ...under(SALE_KEYS.method, method),
    ...under(SALE_KEYS.customer, customer.trim()),
  };
}
