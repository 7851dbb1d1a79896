import { calendarDay, today } from '#contract/calendar-day.ts';
import { toAmount } from '#contract/money.ts';
import { dropFromAddress } from '#shell/links/deep-link.ts';

/** Goods that were paid for as an expense, and still have to come into the stock. */
export interface BoughtGoods {
  /** In shillings, for all of them. */
  spent: number;
  day: string;
}

/** What the address tells of such goods, once. */
export function takeBoughtGoods(): BoughtGoods | undefined {
  const query = new URLSearchParams(location.search);
  const [spent, day] = [toAmount(query.get('spent')), calendarDay(query.get('day'))];
  dropFromAddress('spent', 'day');
  return spent > 0 ? { spent, day: day && day < today() ? day : today() } : undefined;
}
