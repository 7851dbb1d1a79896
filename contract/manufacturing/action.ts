import { groupByName } from '#contract/name-key.ts';
import { calendarDay } from '../calendar-day.ts';

/** What was recorded, by the English label of the field that it came from. Forms write numbers as texts. */
export type Details = Readonly<Record<string, unknown>>;

/** One recorded step of any mode: an order raised, a sale, a dish put on the menu. */
export interface ManufacturingAction {
  actionId: string;
  actionType: string;
  details: Details;
  summary?: string;
  createdAt: string;
  updatedAt?: string;
  actorUserId?: string;
  /** Set on a cancelled record. Production: our own field. */
  voidedAt?: string;
  /** What TRA has a receipt for, where the record is asked for by its id. Production: our own field. */
  filedReceipt?: { invoice: string; amount: number };
  /** How many records were made into this one. Without it, it is one. Production: our own field. */
  summedCount?: number;
  /** Set on a record of a branch that the member may not use: it prices recipes, and is none of their costs. Production: our own field. */
  isElsewhere?: true;
}

export interface ItemRow {
  name: string;
  qty: number | null;
  unit: string;
  /** On a receipt: what this row cost. Without one it shares what the others leave of the total. */
  cost?: number | null;
  inventoryItemId?: string;
}

export const CATALOGUE_TYPES = ['menu-item', 'drink-item', 'resale-item', 'menu-group'];

export const LOCATION_KEYS = ['locationId', 'locationName', 'locationKind'];

const SERVER_KEYS = new Set(['certificationStatus', 'certificationRemarks', 'certifiedAt', 'certifiedByUserId']);

/** The server's own bookkeeping, which is never shown, written or corrected as a detail. */
export const isServerKey = (key: string) => key.startsWith('_') || SERVER_KEYS.has(key);

const LOCKED_TYPES = new Set(['qc-check', 'record-amendment']);

/** Evidence of a step that happened, which no correction may change. */
export const isLockedType = (actionType: string) =>
  LOCKED_TYPES.has(actionType) || actionType.startsWith('coffee-movement-');

export function isDetails(value: unknown): value is Details {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Empty for a list, an object or nothing. */
export function plainText(value: unknown): string {
  if (typeof value === 'string') return value.trim();
  return typeof value === 'number' || typeof value === 'boolean' ? String(value) : '';
}

/** Reads "1,200" and "1 200" too. */
export function plainNumber(value: unknown): number | undefined {
  const text = typeof value === 'string' ? value.replaceAll(/[\s,]/g, '') : '';
  const number = text ? Number(text) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

/** The first of these keys that holds a text. */
export function detailText(details: Details, ...keys: string[]): string {
  for (const key of keys) {
    const text = plainText(details[key]);
    if (text) return text;
  }
  return '';
}

/** The first of these keys that holds a number, else 0. */
export function detailNumber(details: Details, ...keys: string[]): number {
  for (const key of keys) {
    const number = plainNumber(details[key]);
    if (number !== undefined) return number;
  }
  return 0;
}

/** The day that its form named, else the day on which it was recorded. */
export const dayOfRecord = ({ details, createdAt }: Pick<ManufacturingAction, 'details' | 'createdAt'>) =>
  calendarDay(detailText(details, 'Date')) || calendarDay(createdAt);

/** When it happened. Of a day that was named afterwards nothing but the day is known, so its midday stands for it. */
export function momentOfRecord(action: Pick<ManufacturingAction, 'details' | 'createdAt'>): string {
  const day = dayOfRecord(action);
  return day === calendarDay(action.createdAt) ? action.createdAt : new Date(`${day}T12:00:00+03:00`).toISOString();
}

export const entriesOf = (list: unknown): Details[] => (Array.isArray(list) ? list.filter(isDetails) : []);

/** The entries of a list that have a name. */
export function itemRows(list: unknown): ItemRow[] {
  return entriesOf(list)
    .map((entry) => {
      const inventoryItemId = detailText(entry, 'inventoryItemId');
      const cost = plainNumber(entry.cost);
      return {
        name: detailText(entry, 'name'),
        qty: detailNumber(entry, 'qty') || null,
        unit: detailText(entry, 'unit'),
        ...(cost !== undefined && { cost }),
        ...(inventoryItemId && { inventoryItemId }),
      };
    })
    .filter(({ name }) => name);
}

/** The records of each name, as it was first written. Those without one are left out. */
export function groupedByName(
  records: readonly ManufacturingAction[],
  nameOf: (details: Details) => string,
): [name: string, own: ManufacturingAction[]][] {
  const named = records.filter(({ details }) => nameOf(details));
  return groupByName(named, ({ details }) => nameOf(details));
}

const NAMING_KEYS = [
  'Farmer name',
  'Farmer',
  'Buyer',
  'Vendor',
  'Driver name',
  'Jina la chakula',
  'Jina la bidhaa',
  'Equipment',
  'Expense type',
  'Bidhaa',
  'Product',
  'Item',
  'Material',
  'Movement ref',
  'Batch',
  'Lot ref',
  'Permit ref',
  'Release ref',
  'Driver',
];

/** Whom or what a record is about. */
export function subjectOf({ details, summary = '' }: Pick<ManufacturingAction, 'details' | 'summary'>): string {
  return detailText(details, ...NAMING_KEYS) || itemRows(details.items)[0]?.name || summary;
}
