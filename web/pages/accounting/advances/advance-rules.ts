import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inShillings, NEGLIGIBLE_AMOUNT, roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

type Advance = Pick<AccountingDocument, 'status' | 'totalAmount' | 'paidAmount' | 'currencyCode' | 'exchangeRate'>;

/** What is still held for the customer: nothing, once it has been refunded. */
export function advBalance({ status, totalAmount, paidAmount }: Advance): number {
  const left = totalAmount - paidAmount;
  return status === 'voided' || left <= NEGLIGIBLE_AMOUNT ? 0 : roundMoney(left);
}

export function advStatusLabel(advance: Advance): BadgeLook {
  if (advance.status === 'voided') return { label: lang('Refunded', 'Yamerejeshwa'), tone: 'neutral' };
  if (advBalance(advance) === 0) return { label: lang('Applied', 'Yametumika'), tone: 'success' };
  return advance.paidAmount > NEGLIGIBLE_AMOUNT
    ? { label: lang('Partly applied', 'Yametumika sehemu'), tone: 'warning' }
    : { label: lang('Held', 'Yameshikiliwa'), tone: 'info' };
}

/** In shillings, over the advances that were not refunded. */
export function advanceFigures(advances: readonly Advance[]) {
  const open = advances.filter(({ status }) => status !== 'voided');
  const total = (amountOf: (advance: Advance) => number) =>
    sumBy(open, (advance) => inShillings(amountOf(advance), advance));
  return { held: total(advBalance), converted: total(({ paidAmount }) => paidAmount), count: open.length };
}
