/*
 * Reduces rental records to one set of counts and sums, then words them for display.
 * `rentalTotals` holds the computed figures, `rentalCards` turns their current data into four
 * cards, and `figures` rearranges those cards for the home page. Before the totals exist the cards
 * keep their labels and carry no value.
 */
import { TrendingUp } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { fromRecords, rowsOf } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';
import { heldDepositsAmount, isLateRental, isOnHire, rentalExtrasAmount, rentalIncome } from './rental-figures.ts';

/**
 * The list names the same four record types that the callback reads with `rowsOf`, so the two
 * change together.
 */
export const rentalTotals = fromRecords(['rental_booking', 'rental_deposit', 'rental_extra', 'damage_record'], () => {
  const bookings = rowsOf('rental_booking');
  // A waived damage record adds 0 to `damage`, whatever charge it still carries.
  return {
    active: bookings.filter(isOnHire).length,
    late: bookings.filter(isLateRental).length,
    income: rentalIncome(bookings),
    extras: rentalExtrasAmount(rowsOf('rental_extra'), bookings),
    deposits: heldDepositsAmount(rowsOf('rental_deposit')),
    damage: sumBy(rowsOf('damage_record'), (damage) => (damage.status === 'waived' ? 0 : damage.customerChargeAmount)),
  };
});

export type RentalTotals = NonNullable<typeof rentalTotals.data>;

export function rentalCards() {
  // `totals` is an object once computed, so a count of 0 still passes the `&&` checks and shows as
  // "0".
  const totals = rentalTotals.data;
  return [
    {
      label: lang('Active rentals', 'Magari yaliyokodishwa'),
      value: totals && String(totals.active),
      caption: lang('Booked', 'Yamechukuliwa'),
    },
    {
      label: lang('Return due', 'Yaliyochelewa kurudi'),
      value: totals && String(totals.late),
      caption: lang('Overdue risk', 'Hatari ya kuchelewa'),
      tone: 'warning',
    },
    {
      label: lang('Deposits', 'Amana'),
      value: totals && formatMoney(totals.deposits),
      caption: lang('Held', 'Zilizoshikiliwa'),
      tone: 'success',
    },
    {
      label: TRADE.damageCharges(),
      value: totals && formatMoney(totals.damage),
      caption: lang('Penalties', 'Adhabu'),
      tone: 'danger',
    },
  ] as const;
}

export function figures(): HomeFigures {
  // The cards are taken by position, so a new order in `rentalCards` must be repeated here.
  const [active, late, deposits, damage] = rentalCards();
  return { headline: deposits, pill: { ...active, tone: 'pos', icon: TrendingUp }, ticker: [late, damage] };
}
