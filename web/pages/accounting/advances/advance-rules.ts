/*
 * Turns the held-money books into the rows of a list, a badge for each row and the key figures
 * above them. Voided deposits are added as rows without any money, after which only the status of
 * their holder tells them apart. Refunds stand among the drawings, so the badge and the converted
 * figure both work out the refunded part first.
 */
import { inOrder } from '#contract/in-order.ts';
import { inShillings, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import type { Held, HeldBooks } from '#features/held-money/held-books.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

const isDeposit = ({ holder }: Pick<Held, 'holder'>) => holder.documentType === 'customer_advance';

const refunded = ({ drawings }: Held) => sumBy(drawings, ({ isRefund, amount }) => (isRefund ? amount : 0));

/** Every deposit, also one that was voided, and the credit notes that left something to the customer. Latest first. */
export function heldRows({ money, holders }: HeldBooks): Held[] {
  // The zeros keep a voided deposit listed without adding to any total.
  const voided = holders
    .filter((holder) => holder.documentType === 'customer_advance' && holder.status === 'voided')
    .map((holder) => ({ holder, held: holder.totalAmount, drawn: 0, left: 0, inCash: 0, asTax: 0, drawings: [] }));
  // The arguments are swapped to put the latest first.
  return [...money.filter((own) => isDeposit(own) || own.held > 0), ...voided].toSorted((first, second) =>
    inOrder(second.holder.issueDate, first.holder.issueDate),
  );
}

export function advStatusLabel(money: Held): BadgeLook {
  const { holder, drawn, left } = money;
  // Without the first test an untouched row would pass as given back, since 0 >= 0.
  const isGivenBack = drawn > 0 && refunded(money) >= drawn;
  if (holder.status === 'voided' || (left === 0 && isGivenBack))
    return { label: lang('Refunded', 'Yamerejeshwa'), tone: 'neutral' };
  if (left === 0) return { label: lang('Applied', 'Yametumika'), tone: 'success' };
  return drawn > 0
    ? { label: lang('Partly applied', 'Yametumika sehemu'), tone: 'warning' }
    : { label: lang('Held', 'Yameshikiliwa'), tone: 'info' };
}

/** In shillings. The deposits that were voided are no longer counted. */
export function advanceFigures(rows: readonly Held[]) {
  // Each row is restated at its own holder's rate before adding, as the rows may differ in
  // currency.
  const total = (amountOf: (money: Held) => number) =>
    sumBy(rows, (money) => inShillings(amountOf(money), money.holder));
  return {
    held: total(({ left }) => left),
    converted: total((money) => money.drawn - refunded(money)),
    count: rows.filter((money) => isDeposit(money) && money.holder.status !== 'voided').length,
  };
}
