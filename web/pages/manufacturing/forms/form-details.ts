import type { Item } from '#contract/inventory/item.ts';
import { type ItemRow, plainNumber } from '#contract/manufacturing/action.ts';
import { isSameName } from '#contract/name-key.ts';
import { type CountedItem, inStockUnit } from '#features/manufacturing-records/stock-units.ts';
import type { FormField, Typed } from './plain-form.ts';

/** One item a line: "Sugar, 25, kg", with commas, tabs or semicolons. */
export function parsePastedItems(text: string): ItemRow[] {
  return text
    .split(/\r?\n/)
    .map((line) => {
      const [name = '', qty, unit = ''] = line.split(/[,\t;]/).map((part) => part.trim());
      return { name, qty: plainNumber(qty) ?? null, unit };
    })
    .filter(({ name }) => name);
}

/** A row is linked to the first inventory item of exactly its name, and counted in its unit. */
export function linkedRows(
  rows: readonly ItemRow[],
  inventory: readonly (CountedItem & Pick<Item, 'itemId'>)[],
): ItemRow[] {
  return rows.map((row) => {
    const { name, qty, unit, cost } = inStockUnit(row, inventory);
    const inventoryItemId = inventory.find((item) => isSameName(item.name, name))?.itemId;
    return { name, qty, unit, ...(typeof cost === 'number' && { cost }), ...(inventoryItemId && { inventoryItemId }) };
  });
}

/** A field that was never touched holds its first value. */
export function withFirstValues(fields: readonly FormField[], typed: Typed): Typed {
  const first = fields.flatMap(({ key, initial }) => (initial === undefined ? [] : [[key, initial] as const]));
  return { ...Object.fromEntries(first), ...typed };
}

/** The fields on show, trimmed. An empty one leaves no key. */
export function filledDetails(fields: readonly FormField[], typed: Typed): Typed {
  return Object.fromEntries(
    fields.map(({ key }) => [key, typed[key]?.trim() ?? ''] as const).filter(([, value]) => value),
  );
}

/** Held by the form but never saved: what a choice filled in beside it. */
const filledInBy = (chosen: string, key: string) => `${chosen} → ${key}`;

/**
 * Fills in what the record that was chosen under `chosen` brings along, empty texts included. The next choice replaces
 * what this one filled in. What was typed stays, or with `overTyped` gives way to a text.
 */
export function fillIn(typed: Typed, chosen: string, brought: Typed, overTyped = false): Typed {
  const changes = Object.entries(brought).flatMap(([key, value]) => {
    const [now = '', mark] = [typed[key], filledInBy(chosen, key)];
    const gives = !now || now === typed[mark] || (overTyped && value !== '');
    return gives && value !== now ? [[key, value] as const, [mark, value] as const] : [];
  });
  return Object.fromEntries(changes);
}
