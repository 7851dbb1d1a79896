/*
 * Draws one editable item line of a sheet and turns what is typed or picked into changes of its
 * row. The boxes show the row they are given and write through sheet.change, so a new value
 * appears once the row is drawn again. Typing a name makes the line free text, and a pick puts an
 * item on it. Two refs carry the earlier row and price from the typing to the pick, which decides
 * by them what survives. Problems are worked out at each drawing but shown only after a try to
 * save.
 */
import { useSignal } from '@preact/signals';
import { Package } from 'lucide-preact';
import type { ComponentChildren, ComponentType } from 'preact';
import { useContext, useRef } from 'preact/hooks';
import type { Item } from '#contract/inventory/item.ts';
import { BASE_CURRENCY, currencyCode } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatDecimal, formatNumber } from '#core/money.ts';
import {
  catalogue,
  isBarcode,
  itemPicture,
  knownItem,
  pictureAddress,
  resolveDocumentLineUnit,
} from '#features/item-catalogue/catalogue.ts';
import { TaxPicker } from '#features/taxes/tax-picker.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { FormContext } from '#ui/form/form-context.ts';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { agreedPrice, withItem, withTypedName } from './catalogue-pricing.ts';
import { ItemNameField } from './item-name-field.tsx';
import { LineDetail } from './line-detail.tsx';
import { RowFrame, type RowPlace } from './row-frame.tsx';
import { discountPercentOf, rowAmount, rowProblems } from './sheet-lines.ts';
import { isBlankRow, type ItemRow } from './sheet-row.ts';

/** Chooses the ledger account that a line posts to. */
export type AccountCell = ComponentType<{ field: Field<string> }>;

export interface ItemLineProps extends RowPlace<ItemRow> {
  showsDiscount: boolean;
  AccountCell?: AccountCell | undefined;
  /** Says on a free-text line that it is not in inventory, also where the company keeps no items yet. */
  marksOneOff?: boolean | undefined;
}

/** On a phone, where the sheet has no header strip, each cell shows its caption. */
function Cell({
  name,
  caption,
  note,
  isLong,
  children,
}: {
  /**
   * Completes the class name as well: price gives line-price.
   */
  name: string;
  caption: string;
  /**
   * False or an empty text draws no note, so a caller can pass a condition joined to a text.
   */
  note?: string | false;
  /** Too long for its usual width on a phone. */
  isLong?: boolean;
  children: ComponentChildren;
}) {
  return (
    <div class={classNames('line-cell', `line-${name}`, isLong && 'is-long')} data-caption={caption}>
      {children}
      {note && <small class="line-note">{note}</small>}
    </div>
  );
}

function Thumbnail({ imageUrl }: { imageUrl: string | undefined }) {
  return (
    <span class="line-thumbnail" aria-hidden="true">
      {imageUrl ? <img src={pictureAddress(imageUrl)} alt="" loading="lazy" /> : <Package size={16} />}
    </span>
  );
}

export function ItemLine({ showsDiscount, AccountCell, marksOneOff, ...place }: ItemLineProps) {
  const { row, sheet } = place;
  const { productId, accountCode = '' } = row.facts;
  // The picture stored on the row goes first, and the catalogue's is used only when the row has
  // none.
  const imageUrl = row.facts.imageUrl || itemPicture(knownItem(productId));
  const form = useContext(FormContext);
  const quantityBox = useRef<HTMLInputElement>(null);
  // The price at the latest change of the name, by which pick can tell whether a price was entered
  // after it.
  const priceWhenNamed = useRef<number | null>(null);
  // The row as it was before the first keystroke in its name. Later keystrokes leave it alone, and
  // pick clears it.
  const beforeNaming = useRef<ItemRow | undefined>(undefined);
  // Undefined until somebody chooses. Until then the detail shows for a catalogue item or where
  // there is text, and afterwards the choice decides.
  const wantsDetail = useSignal<boolean | undefined>(undefined);
  const showsDetail = wantsDetail.value ?? Boolean(productId || row.detail);
  const problems = rowProblems(row);
  const accountProblem = accountCode || isBlankRow(row) ? undefined : lang('Choose an account.', 'Chagua akaunti.');

  // A change is a function of the row that the sheet passes in, because the row of this drawing
  // may be out of date by the time it runs.
  const update = (change: (current: ItemRow) => ItemRow) => sheet.change(row.key, change);
  const set = (changes: Partial<ItemRow>) => update((current) => ({ ...current, ...changes }));

  function pick(item: Item, isTyped = false) {
    const isScanned = isBarcode(row.name, item);
    const named = beforeNaming.current;
    // Typing over an item's name drops its productId, so the present row would look like free text
    // even if it held an item a moment ago. The row from before the typing tells the two apart.
    const { facts, name } = named ?? row;
    beforeNaming.current = undefined;
    // It was free text until now, at a price that was agreed.
    const isSameGoods = !facts.productId && isSameName(name, item.name);
    update((current) => {
      // The catalogue may have been renewed since the list of matches was drawn.
      const picked = withItem(current, knownItem(item.itemId) ?? item, sheet.pricing());
      // After a slip in its name, which the other boxes of the line outlive by themselves.
      if (named?.facts.productId === item.itemId && current.detail === named.detail) picked.detail = current.detail;
      // Two prices outlive a pick: that of free text with the item's name, and one entered after
      // the name when the item was matched by typing. If the price was null when the name was
      // typed and 500 was entered since, 500 stays. For an old debt agreedPrice takes the tax out:
      // 1180 at a rate of 0.18 becomes 1000.
      const isPriced = isSameGoods || (isTyped && current.price !== priceWhenNamed.current);
      return isPriced && current.price !== null ? { ...picked, price: agreedPrice(current, picked) } : picked;
    });
    // After typing, the user may be in another box already, and moving the focus would take it
    // away from there. Only a choice that was neither typed nor scanned goes on to the quantity,
    // selected so that the next digits replace it.
    if (isTyped || isScanned) return;
    quantityBox.current?.focus();
    quantityBox.current?.select();
  }

  function nameRow(name: string) {
    // Renewed at each change of the name, unlike the row below, so that a price counts as entered
    // only if it came after the last keystroke.
    priceWhenNamed.current = row.price;
    beforeNaming.current ??= row;
    update((current) => withTypedName(current, name));
  }

  // Joins a value, its problem and its writer into the Field that the boxes expect. Reading gives
  // the value of this drawing, even just after a write.
  function cell<Value>(value: Value, problem: string | undefined, write: (next: Value) => void): Field<Value> {
    return {
      get value() {
        return value;
      },
      set value(next) {
        write(next);
      },
      // The form asks in the very moment of a try to save, before this row is drawn again.
      get error() {
        return form?.attempted.value ? problem : undefined;
      },
    };
  }

  const toggleDetail = {
    label: showsDetail
      ? lang('Hide Additional Information', 'Ficha Maelezo Zaidi')
      : lang('Show Additional Information', 'Onyesha Maelezo Zaidi'),
    // Turns round what is shown now, not the stored choice, so the first run hides a detail that
    // was open by itself.
    run: () => (wantsDetail.value = !showsDetail),
  };
  // Without loaded items or marksOneOff, no line is marked as one-off.
  const keepsItems = marksOneOff || Boolean(catalogue.data?.length);
  const isOneOff = keepsItems && !productId && !row.facts.sourceRecordId && row.name.trim() !== '';
  // A price typed by hand normally differs from the filled one, and the wholesale note then goes
  // away.
  const isAtWholesale = row.isWholesale && row.price === row.source?.filledPrice;

  return (
    <RowFrame {...place} firstAction={toggleDetail}>
      <div class="line-cell line-item">
        <div class="line-name">
          {productId && <Thumbnail imageUrl={imageUrl} />}
          <ItemNameField
            invitesOneOff={marksOneOff}
            field={cell(row.name, problems.name, nameRow)}
            itemId={productId}
            pricing={sheet.pricing}
            onPick={pick}
          />
        </div>
        {isOneOff && (
          <small class="line-note">{lang('One-off · not in inventory', 'Ya mara moja · haipo kwenye stoki')}</small>
        )}
        {showsDetail && (
          <LineDetail
            row={row}
            isAsked={wantsDetail.value === true}
            onChange={(changes) => {
              // Without this, emptying the text of a line that has no item would close the box
              // while somebody is still writing in it.
              wantsDetail.value = true;
              set(changes);
            }}
          />
        )}
      </div>
      {AccountCell && (
        <Cell name="account" caption={WORDS.account()}>
          <AccountCell
            field={cell(accountCode, accountProblem, (code) =>
              update((current) => ({ ...current, facts: { ...current.facts, accountCode: code } })),
            )}
          />
        </Cell>
      )}
      <Cell
        name="quantity"
        caption={lang('Qty', 'Idadi')}
        note={resolveDocumentLineUnit(row.facts)}
        isLong={formatNumber(row.quantity, 10).length > 5}
      >
        <NumberField
          inputRef={quantityBox}
          aria-label={lang('Qty', 'Idadi')}
          nullable
          min={0}
          field={cell(row.quantity, problems.quantity, (quantity) => set({ quantity }))}
        />
      </Cell>
      <Cell
        name="price"
        caption={lang('Rate', 'Bei')}
        note={isAtWholesale && lang('Wholesale price', 'Bei ya jumla')}
        isLong={formatNumber(row.price, 10).length > 7}
      >
        <MoneyField
          aria-label={lang('Rate', 'Bei')}
          nullable
          placeholder="0"
          isShillings={() => currencyCode(sheet.pricing().currencyCode) === BASE_CURRENCY}
          field={cell(row.price, problems.price, (price) => set({ price }))}
        />
      </Cell>
      {showsDiscount && (
        <Cell name="discount" caption={lang('Discount', 'Punguzo')}>
          <PercentField
            aria-label={lang('Discount percent', 'Asilimia ya punguzo')}
            nullable
            placeholder="0"
            value={discountPercentOf(row)}
            onChange={(discountPercent) => set({ discountPercent, fixedDiscount: undefined })}
          />
        </Cell>
      )}
      <Cell name="tax" caption={WORDS.tax()}>
        <TaxPicker taxRate={row.taxRate} taxId={row.taxId} onChange={set} onRateEdited={sheet.followTaxRate} />
      </Cell>
      <div class="line-amount">{formatDecimal(rowAmount(row))}</div>
    </RowFrame>
  );
}
