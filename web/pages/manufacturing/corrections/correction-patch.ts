import { calendarDay } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import {
  detailNumber,
  type Details,
  detailText,
  entriesOf,
  type ItemRow,
  itemRows,
  LOCATION_KEYS,
  type ManufacturingAction,
  plainNumber,
  plainText,
} from '#contract/manufacturing/action.ts';
import { ADVANCE, unitsAmount } from '#contract/manufacturing/coffee/growers.ts';
import { meteredHours, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { consumedBy, consumedKey, weighedNet } from '#contract/manufacturing/crushing/stock-position.ts';
import type { ProductionOrder } from '#contract/manufacturing/order.ts';
import { twinsOf } from '#contract/manufacturing/trade-lines.ts';
import { isWorkedOut } from '#contract/manufacturing/worked-out.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { filledRows } from '#features/manufacturing-records/item-rows-field.tsx';
import { type CountedItem, inStockUnit } from '#features/manufacturing-records/stock-units.ts';
import type { Option } from '#ui/form/options/options.ts';
import type { FormField } from '../forms/plain-form.ts';
import { detailLabel, isFigure, namedDetails, shownText } from '../history/detail-words.ts';
import { locationFullName } from '../locations/location-words.ts';
import { locations, locationStamp } from '../locations/locations.ts';

const LONG_TEXT = 60;

/** Where coffee was handed over to. The stock goes by the id. */
const STORE = { id: 'Location ID', names: ['Location name', 'Storage location'] };

/** What a picker filled in, such as "Customer id". A code that people read and type is an "ID". */
const PICKED_KEY = / id$/;

/** A moment on the clock of whoever recorded it, which keeps its time when its day is corrected. */
const LOCAL_MOMENT = /^\d{4}-\d\d-\d\d(T\d\d:\d\d)$/;

export interface EditableField {
  key: string;
  /** Other keys that hold the same value, and change with it. */
  twins?: string[];
  label: string;
  stored: unknown;
  type: 'text' | 'number' | 'date' | 'textarea' | 'items' | 'readonly';
  /** From the record's form: what the field may hold, or only suggests. */
  options?: readonly Option[];
  isSuggested?: boolean;
  /** What a choice writes beside itself, as the name behind an id. */
  brings?: (choice: string) => Details;
  /** What the record's form says beside a name that was changed. */
  hint?: FormField['hint'];
}

/** What the boxes hold, by the keys of their fields. */
export type Edits = Record<string, string | ItemRow[]>;

function typeOf(key: string, value: unknown): EditableField['type'] {
  if (Array.isArray(value)) return value.every((row) => entriesOf([row])[0]?.name !== undefined) ? 'items' : 'readonly';
  const text = plainText(value);
  if ((typeof value === 'object' && value !== null) || typeof value === 'boolean') return 'readonly';
  if (text.startsWith('data:') || PICKED_KEY.test(key)) return 'readonly';
  if (/^\d{4}-\d\d-\d\d(T|$)/.test(text)) return 'date';
  if (isFigure(key, value)) return 'number';
  return text.length > LONG_TEXT || /notes|remarks|description/i.test(key) ? 'textarea' : 'text';
}

/** A place is chosen, never typed: a name typed over would part from the id that the stock goes by. */
function placeFields(details: Details): EditableField[] {
  const places = locations();
  if (places.length === 0) return [];
  const placeOf = (id: string) => places.find((place) => place.id === id);
  const nameOf = (id: string) => {
    const place = placeOf(id);
    return place ? locationFullName(place) : '';
  };
  const choice = (key: string, nameKey: string) => {
    const stored = detailText(details, key);
    const unlisted = { value: stored, label: (stored && detailText(details, nameKey)) || '—' };
    const listed = places.map(({ id }) => ({ value: id, label: nameOf(id) }));
    return { key, stored, type: 'text' as const, options: placeOf(stored) ? listed : [unlisted, ...listed] };
  };
  const where: EditableField = {
    ...choice('locationId', 'locationName'),
    label: detailLabel('locationName'),
    brings: (id) => locationStamp(placeOf(id)),
  };
  const { [STORE.id]: storeId } = details;
  if (!storeId) return [where];
  // Its name may stand where another text could have been typed.
  const named = STORE.names.filter((key) => details[key] === nameOf(plainText(storeId)));
  const store: EditableField = {
    ...choice(STORE.id, 'Location name'),
    label: lang('Store', 'Ghala'),
    brings: (id) => Object.fromEntries(named.map((key) => [key, nameOf(id)])),
  };
  return [where, store];
}

export function actionFields(action: Pick<ManufacturingAction, 'actionType' | 'details'>): EditableField[] {
  const held = namedDetails(action)
    .filter(({ key }) => !LOCATION_KEYS.includes(key) && !(key === 'Location name' && STORE.id in action.details))
    .map(({ value, ...named }): EditableField => ({
      ...named,
      stored: value,
      type: isWorkedOut(action.actionType, named.key) ? 'readonly' : typeOf(named.key, value),
    }));
  return [...held, ...placeFields(action.details)];
}

const TYPES_BY_KIND: Partial<Record<string, EditableField['type']>> = {
  number: 'number',
  money: 'number',
  date: 'date',
  long: 'textarea',
};

/** What the record's form asks and the record does not hold, since it was left empty. */
export function emptyFields(
  { actionType, details }: Pick<ManufacturingAction, 'actionType' | 'details'>,
  asked: readonly FormField[],
): EditableField[] {
  const isHeld = (key: string) => twinsOf(actionType, key).some((twin) => twin in details);
  return asked
    .filter(({ key, kind }) => kind !== 'fixed' && !isHeld(key) && !isWorkedOut(actionType, key))
    .flatMap((field): EditableField[] => {
      const options = 'options' in field ? field.options : undefined;
      if (field.kind === 'custom' && !options) return [];
      return [
        {
          key: field.key,
          label: lang(field.en ?? field.key, field.sw),
          stored: undefined,
          type: TYPES_BY_KIND[field.kind ?? 'text'] ?? 'text',
          ...(options && { options, isSuggested: field.kind === 'suggest' || field.kind === 'custom' }),
        },
      ];
    });
}

export function orderFields(order: ProductionOrder): EditableField[] {
  const field = (key: keyof ProductionOrder, label: string, type: EditableField['type'] = 'text') => ({
    key,
    label,
    type,
    stored: order[key],
  });
  return [
    field('productName', lang('Product', 'Bidhaa')),
    field('plannedQuantity', lang('Planned qty', 'Kiasi kilichopangwa'), 'number'),
    field('unitLabel', lang('Unit', 'Kipimo')),
    field('dueAt', lang('Due date', 'Tarehe ya mwisho'), 'date'),
    field('lineLabel', lang('Line', 'Laini')),
    field('shiftLabel', lang('Shift', 'Zamu')),
    field('notes', lang('Notes', 'Maelezo'), 'textarea'),
  ];
}

/** Figures that their forms work out from others. */
const WORKED_OUT_FROM: Partial<
  Record<string, { key: string; sources: string[]; workOut: (texts: Details) => number }>
> = {
  [ADVANCE]: { key: 'Amount (TZS)', sources: ['Quantity', 'Unit cost (TZS)'], workOut: unitsAmount },
  [TYPE.ticket]: { key: 'Net (kg)', sources: ['Gross (kg)', 'Tare (kg)'], workOut: weighedNet },
  [TYPE.card]: { key: 'Hours used', sources: ['Opening hours', 'Closing hours'], workOut: meteredHours },
};

/** More of a blend took more of each material, in the same ratio. */
function consumedTexts(details: Details, texts: Details): Edits {
  const [was, is] = [details, texts].map((source: Details) => detailNumber(source, 'Quantity (t)'));
  if (!was || !is) return {};
  const used = consumedBy(details).map(({ name, tonnes }) => [consumedKey(name), (tonnes * is) / was] as const);
  return Object.fromEntries(used.map(([key, tonnes]) => [key, String(roundQuantity(tonnes))]));
}

/** Boxes that say one thing: a total without the figures that it comes from is nobody's, nor is a price without its currency. */
export function keysTogether({ actionType, details }: Pick<ManufacturingAction, 'actionType' | 'details'>): string[] {
  if (actionType === TYPE.mix) return ['Quantity (t)', ...consumedBy(details).map(({ name }) => consumedKey(name))];
  const figure = WORKED_OUT_FROM[actionType];
  if (figure) return [figure.key, ...figure.sources];
  const isMoney = (key: string) => key.endsWith('(TZS)') || key === 'Exchange rate';
  return 'Currency' in details ? ['Currency', ...Object.keys(details).filter(isMoney)] : [];
}

/** What else the form then holds after a correction of `key`. A figure that was typed by hand stays. */
export function followingTexts(
  { actionType, details }: Pick<ManufacturingAction, 'actionType' | 'details'>,
  key: string,
  texts: Details,
): Edits {
  if (actionType === TYPE.mix && key === 'Quantity (t)') return consumedTexts(details, texts);
  const figure = WORKED_OUT_FROM[actionType];
  if (!figure?.sources.includes(key) || plainNumber(details[figure.key]) !== figure.workOut(details)) return {};
  const now = figure.workOut(texts);
  return now > 0 ? { [figure.key]: String(now) } : {};
}

const firstText = ({ stored, type }: EditableField) =>
  type === 'date' ? calendarDay(plainText(stored)) : plainText(stored);

/** A row keeps the keys that the form does not show, such as its link to Inventory. */
const firstRows = ({ stored }: EditableField): ItemRow[] =>
  entriesOf(stored).map((row) => ({
    ...row,
    name: detailText(row, 'name'),
    qty: plainNumber(row.qty) ?? null,
    unit: detailText(row, 'unit'),
  }));

function firstValue(field: EditableField): string | ItemRow[] {
  if (field.type === 'items') return firstRows(field);
  return field.type === 'readonly' ? '' : firstText(field);
}

export const firstEdits = (fields: readonly EditableField[]): Edits =>
  Object.fromEntries(fields.map((field) => [field.key, firstValue(field)]));

export const textIn = (value: Edits[string] | undefined) => (typeof value === 'string' ? value : '');
export const rowsIn = (value: Edits[string] | undefined) => (Array.isArray(value) ? value : []);

function newValue(field: EditableField, edits: Edits): unknown {
  if (field.type === 'readonly') return undefined;
  const value = edits[field.key];
  if (field.type === 'items') {
    const rows = filledRows(rowsIn(value));
    return JSON.stringify(rows) === JSON.stringify(filledRows(firstRows(field))) ? undefined : rows;
  }
  const text = textIn(value).trim();
  if (text === firstText(field)) return undefined;
  if (field.type === 'date' && text) return text + (LOCAL_MOMENT.exec(plainText(field.stored))?.[1] ?? '');
  return (field.type === 'number' ? plainNumber(text) : undefined) ?? text;
}

/** Only what has changed. */
export function patchOf(fields: readonly EditableField[], edits: Edits): Details {
  const changes = fields.flatMap((field) => {
    const value = newValue(field, edits);
    if (value === undefined) return [];
    const brought = Object.entries(field.brings?.(textIn(edits[field.key])) ?? {});
    return [...[field.key, ...(field.twins ?? [])].map((key) => [key, value] as const), ...brought];
  });
  return Object.fromEntries(changes);
}

const rowText = (row: Details = {}) =>
  ['name', 'qty', 'unit']
    .map((key) => detailText(row, key))
    .join(' ')
    .trim();

/** Whether a row says another quantity than before. The others stay as they were booked. */
function recountedIn(before: unknown): (row: Details) => boolean {
  const stored = new Set(entriesOf(before).map(rowText));
  return (row) => !stored.has(rowText(row));
}

export const recountedRows = (before: unknown, after: unknown): ItemRow[] =>
  itemRows(entriesOf(after).filter(recountedIn(before)));

/** A row that now names another item of Inventory moves that item. A name that is only respelt keeps its link. */
export function relinkedRows(
  before: unknown,
  after: unknown,
  inventory: readonly (CountedItem & Pick<Item, 'itemId'>)[],
): Details[] {
  const nameOf = (row: Details = {}) => nameKey(detailText(row, 'name'));
  const isRecounted = recountedIn(before);
  return entriesOf(after).map((row, place) => {
    const isRenamed = nameOf(row) !== nameOf(entriesOf(before)[place]);
    const item = isRenamed && inventory.find(({ name }) => nameKey(name) === nameOf(row));
    const [counted] = isRecounted(row) ? itemRows([row]) : [];
    return { ...row, ...(counted && inStockUnit(counted, inventory)), ...(item && { inventoryItemId: item.itemId }) };
  });
}

export function valueText(value: unknown, key = ''): string {
  const rows = entriesOf(value).map(rowText);
  if (Array.isArray(value)) return rows.join(', ') || '—';
  if (plainText(value).startsWith('data:')) return lang('Attached', 'Imeambatishwa');
  return (typeof value === 'object' && value ? JSON.stringify(value) : shownText(key, value)) || '—';
}
