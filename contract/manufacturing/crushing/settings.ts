import type { Words } from '../../wording.ts';
import type { ModeSettings } from '../shared-mode/mode-settings.ts';

export type ProductKind = 'base' | 'mix' | 'raw';

export interface Product {
  /** Never changes, since mix ratios name it. */
  id: string;
  /** What records carry. */
  name: string;
  kind?: ProductKind;
  sizeLabel?: string;
  /** Fractions, by the id of a base product. */
  mix?: Record<string, number>;
  /** Shillings for each trip, never a percentage. */
  madiniRoyaltyPerTrip?: number;
  inventoryItemId?: string;
  /** Among them its earlier names. */
  aliases?: string[];
}

/** A cost centre. */
export interface Process {
  id: string;
  name: string;
  costGroup?: 'direct' | 'overhead';
  active?: boolean;
  sortOrder?: number;
}

export interface StockPlace {
  id: string;
  name: string;
  type?: string;
}

/** Keys unknown here are carried along. */
export interface CrushingSettings extends ModeSettings {
  products: Product[];
  processes: Process[];
  locations?: StockPlace[] | null;
  equipmentTypes?: string[] | null;
  /** Customers' ids and names, side by side. */
  creditApprovedCustomers?: string[] | null;
  /** A process id by the name of an HR department. */
  departmentProcessMap?: Record<string, string> | null;
  salesCommissionPct?: number | null;
  fuelReservoirMinLitres?: number | null;
  ticketApprovalRequired?: boolean | null;
  cardApprovalRequired?: boolean | null;
  dispatchClearanceRequired?: boolean | null;
}

const DEFAULT_PROCESSES = [
  ['Drilling & blasting', 'Uchimbaji na ulipuaji', 'direct'],
  ['Loading & hauling', 'Upakiaji na usafirishaji', 'direct'],
  ['Primary crushing', 'Usagaji wa kwanza', 'direct'],
  ['Secondary crushing', 'Usagaji wa pili', 'direct'],
  ['Overburden removal', 'Uondoaji wa udongo wa juu', 'overhead'],
  ['Site & administration', 'Eneo la kazi na utawala', 'overhead'],
] as const;

/** Records hold a process by its name. A standard one is stored in English and shown in either language. */
export const processWords = (name: string): Words => [
  name,
  DEFAULT_PROCESSES.find(([standard]) => standard === name)?.[1] ?? name,
];

export function slugOf(name: string): string {
  const words = name.toLowerCase().match(/[\p{L}\d]+/gu);
  return words?.join('-') ?? 'item';
}

const DEFAULT_CRUSHING_SETTINGS: CrushingSettings = {
  products: [
    { id: 'threequarter', name: 'Aggregate 3/4', kind: 'base', sizeLabel: '14–20 mm' },
    { id: 'half', name: 'Aggregate 1/2', kind: 'base', sizeLabel: '10–14 mm' },
    { id: 'chippings', name: 'Chippings', kind: 'base', sizeLabel: '5–10 mm' },
    { id: 'dust', name: 'Dust', kind: 'base', sizeLabel: '≤ 5 mm' },
    { id: 'crr', name: 'CRR base', kind: 'mix', mix: { threequarter: 0.3, half: 0.3, dust: 0.4 } },
    { id: 'boulders', name: 'Boulders', kind: 'raw' },
  ],
  processes: DEFAULT_PROCESSES.map(([name, , costGroup], sortOrder) => ({
    id: slugOf(name),
    name,
    costGroup,
    active: true,
    sortOrder,
  })),
};

const filled = <Entry>(list: Entry[] | undefined) => (Array.isArray(list) && list.length > 0 ? list : undefined);

export const withDefaults = (stored?: Partial<CrushingSettings> | null): CrushingSettings => ({
  ...stored,
  products: filled(stored?.products) ?? DEFAULT_CRUSHING_SETTINGS.products,
  processes: filled(stored?.processes) ?? DEFAULT_CRUSHING_SETTINGS.processes,
});

/** `aggregate-3-4`, or `aggregate-3-4-2` when another name already gave that. */
export function freeId(name: string, taken: readonly { id: string }[]): string {
  const stem = slugOf(name);
  const ids = new Set(taken.map(({ id }) => id));
  let id = stem;
  for (let number = 2; ids.has(id); number += 1) id = `${stem}-${number}`;
  return id;
}

export const isUsable = (process: Process | null) => Boolean(process?.id && process.name) && process?.active !== false;

export function processNamed(processes: readonly Process[], idOrName: string): Process | undefined {
  return processes.find(({ id }) => id === idOrName) ?? processes.find(({ name }) => name === idOrName);
}
