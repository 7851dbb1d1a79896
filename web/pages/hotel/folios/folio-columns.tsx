/*
 * Presents the sums of a hotel folio in two shapes: columns for a table of folios and rows for a
 * single one. Both run from charges through payments to the balance, which is set in strong type.
 */
import type { FolioSums, ListedFolio } from '#contract/hotel/stays.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { amountColumn, type Column } from '#ui/table/columns.tsx';
import { HOTEL_WORDS } from '../terms.ts';

/**
 * A function and not a constant, so the headings are put into words at the time of the call.
 */
export function sumColumns(): Column<ListedFolio>[] {
  return [
    amountColumn(HOTEL_WORDS.charges(), (folio) => folio.charges),
    amountColumn(HOTEL_WORDS.paid(), (folio) => folio.paid),
    amountColumn(WORDS.balance(), (folio) => folio.balance, { strong: true }),
  ];
}

/**
 * The two company rows appear only for amounts above zero; missing ones count as 0, so a folio
 * without a company shows three rows. `companyPaid` is worded as a part of `paid`, not an addition
 * to it. A balance above zero is marked as danger, while one that is settled or below zero is
 * marked as success.
 */
export function SumFacts({ charges, companyShare = 0, paid, companyPaid = 0, balance }: FolioSums) {
  return (
    <Facts
      layout="rows"
      facts={[
        { label: HOTEL_WORDS.charges(), value: formatMoney(charges) },
        companyShare > 0 && {
          label: lang("Company's share", 'Sehemu ya kampuni'),
          value: formatMoney(companyShare),
        },
        { label: HOTEL_WORDS.paid(), value: formatMoney(paid) },
        companyPaid > 0 && {
          label: lang('Of which by the company', 'Kati yake na kampuni'),
          value: formatMoney(companyPaid),
        },
        { label: WORDS.balance(), value: formatMoney(balance), strong: true, tone: balance > 0 ? 'danger' : 'success' },
      ]}
    />
  );
}
