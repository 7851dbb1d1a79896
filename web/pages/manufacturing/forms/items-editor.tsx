/*
 * Lets the items of a record be entered as rows or pasted as lines, and marks the names that are
 * not in stock. Rows and lines are two separate stores in the form, and both count when it is
 * saved, so switching back to rows has to move the lines over and not copy them. An offer can fill
 * the rows and is followed to another record until someone edits them. Marks, suggestions and
 * links go by the item's name, read from the shared inventory catalogue.
 */
import { useEffect, useMemo, useRef, useState } from 'preact/hooks';
import { type ItemRow } from '#contract/manufacturing/action.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { emptyRow, filledRows, ItemRowsField } from '#features/manufacturing-records/item-rows-field.tsx';
import {
  inInventory,
  isNotInStock,
  NameMark,
  notInStock,
  stockedGoods,
} from '#features/manufacturing-records/name-mark.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { plantMode } from '../frame/plant-mode.ts';
import { parsePastedItems } from './form-details.ts';
import type { PlainForm, Typed } from './plain-form.ts';

export interface ItemsValues {
  /**
   * Decides only what is on show. What is saved comes from `rows` and `lines` together.
   */
  entry: 'rows' | 'lines';
  rows: ItemRow[];
  lines: string;
}

/**
 * The sample lines must keep to the order of name, quantity and unit, since that is how
 * `parsePastedItems` reads a line.
 */
function examples(): { item: string; lines: string } {
  switch (plantMode.value?.id) {
    case 'restaurant':
      return {
        item: lang('Example: Sugar or Cooking oil', 'Mfano: Sukari au Mafuta ya kupikia'),
        lines: lang('Rice, 0.3, kg\nBeef, 0.15, kg', 'Mchele, 0.3, kg\nNyama, 0.15, kg'),
      };
    case 'crushing-minerals':
      return {
        item: lang('Example: 20mm aggregate or CRR blend', 'Mfano: Kokoto 20mm au CRR'),
        lines: lang('Diesel, 500, litre\nExplosives, 25, kg', 'Dizeli, 500, lita\nVilipuzi, 25, kg'),
      };
    default:
      return {
        item: lang('Example: 25kg maize flour or Gas Complete', 'Mfano: Unga wa sembe 25kg au Gas Complete'),
        lines: lang('Sugar, 25, kg\nFlour, 10, kg', 'Sukari, 25, kg\nUnga, 10, kg'),
      };
  }
}

/** Everything that was entered, in either way. */
export const enteredItems = ({ rows, lines }: ItemsValues) => [...filledRows(rows), ...parsePastedItems(lines)];

/** Rows that were filled in from an offer, and left as they were, follow that offer to another record. */
function useOffer(offer: { rows: ItemRow[] } | undefined, fields: Fields<ItemsValues>) {
  // The last offer that was taken, as JSON. The empty text equals no JSON, so before the first
  // take no rows are ever replaced.
  const taken = useRef('');
  // Without an offer a single blank row stands in, so rows that were taken and left alone are
  // cleared when the offer goes away. Being text, it also lets the effect compare by content and
  // not by identity.
  const offered = JSON.stringify(offer?.rows ?? [emptyRow()]);
  function take() {
    taken.current = offered;
    // Parsing gives the form a copy, so the offer's own rows are not shared with it.
    fields.rows.value = JSON.parse(offered);
  }
  useEffect(() => {
    // Say an offer of 5 Sugar was taken and another record now offers 8 Flour. Untouched rows
    // still match the text that was taken and become 8 Flour, but with the 5 changed to 6 they
    // differ and stay.
    if (taken.current === JSON.stringify(fields.rows.value)) take();
  }, [offered]);
  return take;
}

/** The row follows a name that is changed on the way, and a stored one is linked to the item from now on. */
async function addToInventory(row: ItemRow, rows: Field<ItemRow[]>): Promise<void> {
  const { openUnifiedAddItemModal } = await import('#features/add-item/add-item-dialog.tsx');
  await openUnifiedAddItemModal({
    prefillName: row.name.trim(),
    prefill: { unitOfMeasure: row.unit || 'pcs', sellingPrice: 0 },
    // The rows are read when the item is saved, not when the dialog opens, so changes made
    // meanwhile are kept. Every row of the old name is linked, duplicates included.
    onSaved({ name, itemId: inventoryItemId }) {
      rows.value = rows.value.map((other) =>
        isSameName(other.name, row.name) ? { ...other, name, inventoryItemId } : other,
      );
    },
  });
}

interface MarkProps {
  row: ItemRow;
  rows: Field<ItemRow[]>;
  /** What Inventory doesn't hold becomes an expense when it comes in. What goes out of the plant then moves nothing. */
  isReceipt: boolean | undefined;
  /** Its rows keep their links, whatever the item is called by now. */
  isStored: boolean | undefined;
}

const markWords = (isReceipt: boolean | undefined) =>
  isReceipt ? lang('An expense, not stock', 'Matumizi, si stoki') : notInStock();

function StockMark({ row, rows, isReceipt, isStored }: MarkProps) {
  // A link outweighs the name only for a stored record. In a new one the name alone decides, even
  // if the row already has a link.
  if ((isStored && row.inventoryItemId) || !isNotInStock(row.name)) return null;
  return (
    <NameMark
      name={row.name}
      words={markWords(isReceipt)}
      known={stockedGoods()}
      take={({ label, unit }) =>
        (rows.value = rows.value.map((other) =>
          isSameName(other.name, row.name) ? { ...other, name: label, unit: unit ?? other.unit } : other,
        ))
      }
    >
      {isReceipt && !inInventory(row.name) && (
        <Button size="small" variant="link" onClick={() => addToInventory(row, rows)}>
          {lang('Add to Inventory', 'Ongeza kwenye Stoki')}
        </Button>
      )}
    </NameMark>
  );
}

function PastedMarks({ lines, isReceipt }: { lines: string } & Pick<MarkProps, 'isReceipt'>) {
  // Read by the same parser as on saving, so the warning names exactly the items that would be
  // saved. Lines have no row to hold a mark, hence the advice to switch.
  const names = parsePastedItems(lines)
    .map(({ name }) => name)
    .filter(isNotInStock)
    .join(', ');
  if (!names) return null;
  const way = isReceipt
    ? lang('Choose "Rows" to add them to Inventory.', 'Chagua "Mistari" ili kuviongeza kwenye Stoki.')
    : lang('Choose "Rows" to correct them.', 'Chagua "Mistari" ili kuvirekebisha.');
  return (
    <Text tone="warning" size="small">
      {`${markWords(isReceipt)}: ${names}. ${way}`}
    </Text>
  );
}

interface StockedRowsProps {
  label: string;
  field: Field<ItemRow[]>;
  hint?: string | undefined;
  /** Each row has a cost, and one that Inventory does not hold becomes an expense. */
  hasCosts: boolean | undefined;
  /** Of a record that is corrected. */
  isStored?: boolean;
}

/** Rows that move the goods of Inventory which they name. */
export function StockedRowsField({ hasCosts, isStored, ...rows }: StockedRowsProps) {
  useFresh(inventory);
  // Rebuilt only when the catalogue's data changes. Until it has loaded the list is empty, and
  // names can still be typed.
  const suggestions = useMemo(
    () =>
      (inventory.data ?? []).map(({ name, sku, itemType, unitOfMeasure }) => ({
        value: name,
        label: name,
        sub: itemType === 'package' ? `${sku} package` : sku,
        unit: unitOfMeasure,
      })),
    [inventory.data],
  );
  return (
    <ItemRowsField
      {...rows}
      suggestions={suggestions}
      placeholder={examples().item}
      addLabel={lang('Add item', 'Ongeza kitu')}
      withCost={hasCosts}
      mark={(row) => <StockMark row={row} rows={rows.field} isReceipt={hasCosts} isStored={isStored} />}
    />
  );
}

interface ItemsEditorProps {
  items: NonNullable<PlainForm['items']>;
  fields: Fields<ItemsValues>;
  typed: Typed;
}

/** The items of a form, as rows or as pasted lines. */
export function ItemsEditor({ items, fields, typed }: ItemsEditorProps) {
  useFresh(inventory);
  // Asked again on each drawing, since the offer may depend on what is typed in other fields.
  const offer = items.offer?.(typed);
  const takeOffer = useOffer(offer, fields);
  const isRows = fields.entry.value === 'rows';
  // Matters only while lines are on show: it keeps rows that were already filled in visible,
  // because they will be saved too.
  const [keepsRows, keepRows] = useState(false);
  const look = { label: items.label(), hint: items.hint?.(typed) };

  /** Pasted lines become rows, and rows stay on show beside the box for lines. */
  function enterAs(entry: ItemsValues['entry']) {
    const rows = filledRows(fields.rows.value);
    const pasted = parsePastedItems(fields.lines.value);
    // With Sugar in the rows and "Flour, 10, kg" pasted, the rows become Sugar and Flour, and
    // blank rows drop out. With nothing pasted, the rows stay as they are.
    if (entry === 'rows' && pasted.length > 0) {
      fields.rows.value = [...rows, ...pasted];
      // Left in place, the lines would be counted a second time by `enteredItems`.
      fields.lines.value = '';
    }
    fields.entry.value = entry;
    // `rows` is the list from before the merge, which is enough, as the flag has no effect while
    // rows are on show.
    keepRows(rows.length > 0);
  }

  return (
    <>
      <Row justify="between">
        <Segmented
          label={look.label}
          options={[
            { value: 'rows', label: lang('Rows', 'Mistari') },
            { value: 'lines', label: lang('Paste a list', 'Bandika orodha') },
          ]}
          value={fields.entry.value}
          onChange={enterAs}
        />
        {offer && isRows && (
          <Button size="small" variant="link" onClick={takeOffer}>
            {offer.label}
          </Button>
        )}
      </Row>
      {(isRows || keepsRows) && (
        <StockedRowsField
          {...look}
          hint={isRows ? look.hint : undefined}
          field={fields.rows}
          hasCosts={items.hasCosts}
        />
      )}
      {!isRows && <TextAreaField {...look} field={fields.lines} rows={5} placeholder={examples().lines} />}
      {!isRows && <PastedMarks lines={fields.lines.value} isReceipt={items.hasCosts} />}
    </>
  );
}
