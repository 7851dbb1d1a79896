/*
 * Computes the stock position from runs, mixes and weighbridge tickets, and holds the figures and
 * text forms that other views share. It is joined with the settings because the product list comes
 * from there.
 */
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { crushingComputeStock, type StockRow, type Tonnes } from '#contract/manufacturing/crushing/stock-position.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { crushingFmt } from '../frame/figures.ts';
import { settings, settingsStore } from '../frame/quarry.ts';

/**
 * Moves are not read: they shift stock between places and leave the totals per product alone.
 */
const flows = readFrom([TYPE.run, TYPE.mix, TYPE.ticket], (records) => records);

export const stockPosition = joined([flows, settingsStore.resource], () =>
  crushingComputeStock(flows.data ?? [], settings().products),
);

/**
 * A function and not a constant, so the headers follow the language in force at the time of the
 * call.
 */
export const stockFigures = (): [header: string, field: Exclude<keyof StockRow, 'name'>][] => [
  [lang('Produced (t)', 'Imezalishwa (t)'), 'produced'],
  [lang('Blends in (t)', 'Michanganyiko + (t)'), 'mixIn'],
  [lang('Used in blends (t)', 'Imetumika (t)'), 'mixOut'],
  [lang('Weighed out (t)', 'Imetoka (t)'), 'dispatched'],
  [lang('Balance (t)', 'Salio (t)'), 'balance'],
];

/** A product that is below zero takes nothing from the others. */
export const onHand = (rows: readonly StockRow[]) => sumBy(rows, ({ balance }) => Math.max(balance, 0));

/**
 * Items keep their order, and an empty list gives an empty string.
 */
export const tonnesList = (list: Tonnes[]) =>
  list.map(({ name, tonnes }) => `${name} ${crushingFmt(tonnes)}`).join(', ');
