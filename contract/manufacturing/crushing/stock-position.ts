/*
 * Works out the stock of each product from the production records. `stockFlowsOf` turns one record
 * into named tonnages, each marked with the column it belongs to, and `crushingComputeStock` adds
 * these up by product and derives the balance. Outputs and consumed materials sit in details whose
 * keys hold the product's name, so the key builders and the patterns that read them must change
 * together.
 */
import { roundMoney } from '../../money.ts';
import { detailNumber, type Details, detailText, type ManufacturingAction } from '../action.ts';
import { TYPE } from './chain.ts';
import { currentName } from './products.ts';
import type { Product } from './settings.ts';

/** In tonnes. Only the balance is rounded. */
export interface StockRow {
  name: string;
  produced: number;
  mixIn: number;
  mixOut: number;
  dispatched: number;
  balance: number;
}

export interface Tonnes {
  name: string;
  tonnes: number;
}

/**
 * Leaves just the columns that records add to, so that `row[flow] += tonnes` type-checks and the
 * derived balance cannot be a target.
 */
type Flow = Tonnes & { flow: Exclude<keyof StockRow, 'name' | 'balance'> };

export const outputKey = (name: string) => `Output: ${name} (t)`;

export const consumedKey = (name: string) => `Consumed ${name} (t)`;

/**
 * The greedy group gives up just the last " (t)", so "Output: Dust (fine) (t)" yields "Dust
 * (fine)".
 */
function tonnesUnder(details: Details, pattern: RegExp): Tonnes[] {
  return Object.keys(details).flatMap((key) => {
    const name = pattern.exec(key)?.[1];
    return name ? { name, tonnes: detailNumber(details, key) } : [];
  });
}

export const outputsOf = (details: Details) => tonnesUnder(details, /^Output: (.+) \(t\)$/);

export const consumedBy = (details: Details) => tonnesUnder(details, /^Consumed (.+) \(t\)$/);

/** In kg. */
export const weighedNet = (ticket: Details) =>
  roundMoney(detailNumber(ticket, 'Gross (kg)') - detailNumber(ticket, 'Tare (kg)'));

/**
 * Reads the net that the record states, in kg, and does not work it out from gross and tare: 32500
 * gives 32.5.
 */
export const netTonnes = (details: Details) => detailNumber(details, 'Net (kg)') / 1000;

/**
 * One mix counts twice: its product gains the quantity, and each consumed material loses its own
 * tonnage.
 */
function statedFlows({ actionType, details }: ManufacturingAction): Flow[] {
  const name = detailText(details, 'Product');
  if (actionType === TYPE.run) return outputsOf(details).map((output) => ({ ...output, flow: 'produced' }));
  if (actionType === TYPE.ticket) return [{ name, tonnes: netTonnes(details), flow: 'dispatched' }];
  if (actionType !== TYPE.mix) return [];
  return [
    { name, tonnes: detailNumber(details, 'Quantity (t)'), flow: 'mixIn' },
    ...consumedBy(details).map((used): Flow => ({ ...used, flow: 'mixOut' })),
  ];
}

/** What one record adds and takes. A move between stockpiles changes no total. */
export const stockFlowsOf = (action: ManufacturingAction) =>
  statedFlows(action).filter(({ name, tonnes }) => name && tonnes > 0);

/** The largest balance first. Equal ones keep the order in which the records first name them. */
export function crushingComputeStock(
  records: readonly ManufacturingAction[],
  products: readonly Product[],
): StockRow[] {
  const rows = new Map<string, Omit<StockRow, 'balance'>>();
  for (const { name: written, tonnes, flow } of records.flatMap(stockFlowsOf)) {
    // Records keep the name they were written with, so an earlier name is mapped to the current
    // one first. Both then share a row. A name that no product has keeps a row of its own.
    const name = currentName(products, written);
    const row = rows.get(name) ?? { name, produced: 0, mixIn: 0, mixOut: 0, dispatched: 0 };
    row[flow] += tonnes;
    rows.set(name, row);
  }
  // Rounds to 0.01 t: 120 produced, 20 used in mixes and 60.254 dispatched leave 39.75. A balance
  // below zero is kept.
  return [...rows.values()]
    .map((row) => ({
      ...row,
      balance: Math.round((row.produced + row.mixIn - row.mixOut - row.dispatched) * 100) / 100,
    }))
    .toSorted((one, other) => other.balance - one.balance);
}
