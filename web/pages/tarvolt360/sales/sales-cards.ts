/*
 * Works out the four key figures of sales and rearranges them for the home page. Both functions
 * read the record lists afresh on each call.
 */
import { TriangleAlert } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { isLive } from '#contract/fleet/sales/sales-rules.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { listOf } from '../register/records.ts';
import { collectedIn, lateAgreements, salesArrears, salesOutstanding } from './sales-figures.ts';

/**
 * A list without data leaves its cards' values undefined, so they do not show a false zero.
 * `figures` takes the cards by position, so their order must not change alone.
 */
export function salesCards() {
  const agreements = listOf('sales_agreement').data;
  const payments = listOf('sales_payment').data;
  const late = agreements && lateAgreements(agreements);
  return [
    {
      label: lang('Active contracts', 'Mikataba hai'),
      value: agreements && formatNumber(agreements.filter(isLive).length),
    },
    {
      label: lang('Outstanding (deni)', 'Deni lililobaki'),
      value: agreements && formatMoney(salesOutstanding(agreements)),
      tone: 'warning',
    },
    {
      label: lang('Collected this month', 'Makusanyo ya mwezi huu'),
      value: payments && formatMoney(collectedIn(payments, today().slice(0, 7))),
      tone: 'success',
    },
    {
      label: lang('Late contracts', 'Mikataba iliyochelewa'),
      value: late && dotted(formatNumber(late.length), late.length > 0 && formatMoney(salesArrears(late))),
      tone: 'danger',
    },
  ] as const;
}

export function figures(): HomeFigures {
  const [active, outstanding, collected, late] = salesCards();
  // With no late contracts the card's value is exactly "0", without a sum after it, and this test
  // relies on that. The result replaces the card's own `danger` tone.
  const tone = late.value === '0' ? 'pos' : 'warn';
  return { headline: outstanding, pill: { ...late, tone, icon: TriangleAlert }, ticker: [active, collected] };
}
