import { nameKey } from '#contract/name-key.ts';

export const COMMODITIES = ['cherry', 'parchment', 'clean', 'roasted', 'ground'] as const;

export type Commodity = (typeof COMMODITIES)[number];

/** The standard product forms. The English name is what a record stores. */
export const STAGES = [
  { en: 'Cherry', sw: 'Cherry', commodity: 'cherry', unit: 'coffee-cherry-intake' },
  { en: 'Wet Parchment', sw: 'Parchment Mbichi', commodity: 'parchment', unit: 'coffee-wet-mill' },
  { en: 'Parchment', sw: 'Parchment', commodity: 'parchment', unit: '' },
  { en: 'Green Coffee (Raw Beans)', sw: 'Punje za Kijani', commodity: 'clean', unit: '' },
  { en: 'Roasted Coffee', sw: 'Kahawa Iliyochomwa', commodity: 'roasted', unit: 'coffee-roasting' },
  { en: 'Ground Coffee', sw: 'Kahawa ya Unga', commodity: 'ground', unit: 'coffee-grinding' },
] as const;

const OTHER_NAMES = new Map([
  ['green', 'clean'],
  ['green bean', 'clean'],
  ['green beans', 'clean'],
  ['milled', 'ground'],
  ['buni', 'parchment'],
]);

/** By its name, an older name or its commodity. Nothing for a company's own product form. */
export function stageNamed(name: string) {
  const key = nameKey(name);
  return (
    STAGES.find(({ en }) => nameKey(en) === key) ??
    STAGES.findLast(({ commodity }) => commodity === (OTHER_NAMES.get(key) ?? key))
  );
}

export interface LedgerRow {
  /** The same for one line in any period, but not unique across commodities. */
  key: string;
  cropType?: string;
  grade?: string;
  openingBags: number;
  openingKg: number;
  inBags: number;
  inKg: number;
  outBags: number;
  outKg: number;
  dispatchBags?: number;
  dispatchKg?: number;
  closingBags: number;
  closingKg: number;
}

export type StockLedger = Partial<Record<Commodity, LedgerRow[]>>;
