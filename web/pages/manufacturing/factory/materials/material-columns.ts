/*
 * Defines the material columns that lists of received materials can share, with the cost written
 * in the currency of its line.
 */
import { lang } from '#core/language.ts';
import type { MaterialLine } from '#features/manufacturing-records/materials.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { WORDS } from '#ui/common-words.ts';
import { type Column, numberColumn, textColumn } from '#ui/table/columns.tsx';

/**
 * A cost of zero or none gives an empty cell, not a price of 0.
 */
export const costText = ({ cost, currency }: MaterialLine) => (cost ? moneyText(cost, currency) : '');

/**
 * The cost column holds the shillings as its value, while costText shows the cost in the line's
 * own currency.
 */
export function materialColumns(): Column<MaterialLine>[] {
  return [
    textColumn(lang('Material', 'Malighafi'), ({ name }) => name, { strong: true }),
    numberColumn(WORDS.quantity(), ({ qty }) => qty),
    textColumn(lang('Unit', 'Kipimo'), ({ unit }) => unit),
    { ...numberColumn<MaterialLine>(lang('Cost', 'Gharama'), ({ shillings }) => shillings), cell: costText },
  ];
}
