/*
 * Draws the editable lines of a document and keeps their prices in step with the currency, the
 * rate, the customer and the wholesale book. The rows live in the form's field: an edit goes
 * through one controls object, which puts a new array into the field, and the sheet is drawn again
 * from that. Subtotals and the discount column's visibility are worked out from the rows on each
 * draw. After a draw, an effect asks the controls which row should have the focus.
 */
import { useSignal } from '@preact/signals';
import { Plus } from 'lucide-preact';
import { useEffect, useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { formatDecimal } from '#core/money.ts';
import { fetchInventoryItems, isBarcode, itemsNamed } from '#features/item-catalogue/catalogue.ts';
import { loadWholesaleBook, wholesaleBook } from '#features/wholesale/wholesale-book.ts';
import { Button } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { enterMovesOn, isScannedCode } from '#ui/form/next-box.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type Pricing, repriceForCurrency, repriceForCustomer, repriceForRate } from './catalogue-pricing.ts';
import { ItemLine, type ItemLineProps } from './item-line.tsx';
import { RowFrame } from './row-frame.tsx';
import { createSheetControls } from './sheet-controls.ts';
import { discountPercentOf, sectionSubtotals } from './sheet-lines.ts';
import { blankRow, isBlankRow, isItemRow, type SheetRow } from './sheet-row.ts';
import './line-sheet.css';

/** How the sheets of different documents differ. */
export interface SheetOptions extends Pick<ItemLineProps, 'AccountCell' | 'marksOneOff'>, Pick<Pricing, 'prices'> {
  /** As `invoiceLines`. */
  id: string;
  /** Offers header and subtotal rows. */
  sections?: boolean;
  /** Offers the discount column. */
  discounts?: boolean;
}

interface LineSheetProps extends SheetOptions, Pricing {
  field: Field<SheetRow[]>;
}

/**
 * The second test asks the catalogue, so text that isScannedCode turns down still counts when it
 * is the barcode of an item.
 */
const isCode = (text: string) => isScannedCode(text) || itemsNamed(text).some((item) => isBarcode(text, item));

/** A row is drawn again only when it changes itself, which keeps typing quick in a sheet of hundreds. */
function StableItemLine(props: ItemLineProps) {
  // Only these two props are compared. A change of any other prop does not reach the line by
  // itself, so whatever the line needs fresh, such as the pricing, it has to ask of `sheet`.
  return useMemo(() => <ItemLine {...props} />, [props.row, props.showsDiscount]);
}

function useCataloguePrices({ field, ...pricing }: LineSheetProps) {
  const followsCustomer = pricing.customerId !== undefined;
  // The currency of the last repricing, which tells a new currency from a new rate alone.
  const currency = useRef(pricing.currencyCode);
  // Runs on the first draw only, so the first props settle whether the wholesale book is loaded.
  // An empty customer id counts as following the customer; only undefined does not.
  useEffect(() => {
    void fetchInventoryItems();
    if (followsCustomer) void loadWholesaleBook();
  }, []);
  // On the first draw the ref equals the currency, so the rows go through repriceForRate. When
  // currency and rate change together, repriceForCurrency alone runs. A layout effect finishes
  // before the browser paints, so old prices never show beside a new currency.
  useLayoutEffect(() => {
    const reprice = currency.current === pricing.currencyCode ? repriceForRate : repriceForCurrency;
    currency.current = pricing.currencyCode;
    field.value = reprice(field.value, pricing);
  }, [pricing.currencyCode, pricing.exchangeRate]);
  // The book is a dependency because it may arrive after the customer was chosen. When both
  // effects run, this one comes second and reads the field again, so it builds on the prices set
  // above.
  useLayoutEffect(() => {
    field.value = repriceForCustomer(field.value, pricing);
  }, [pricing.customerId, wholesaleBook.value]);
}

/** The lines of a document. Its rows live in a form's field; `sheet-lines.ts` turns them into lines and totals. */
export function LineSheet(props: LineSheetProps) {
  const { id, field, AccountCell, marksOneOff, sections = false } = props;
  const latest = useRef(props);
  // The controls are made once per field; through this ref they still read the currency, rate and
  // customer of the latest draw.
  latest.current = props;
  const sheet = useMemo(() => createSheetControls(field, () => latest.current), [field]);
  const element = useRef<HTMLDivElement>(null);
  const wantsDiscount = useSignal(false);
  useCataloguePrices(props);

  const rows = field.value;
  const subtotals = sectionSubtotals(rows);
  // A discount is never out of sight, whether it was typed, stored or copied from a quotation.
  const showsDiscount = wantsDiscount.value || rows.some((row) => isItemRow(row) && Boolean(discountPercentOf(row)));

  useLayoutEffect(() => {
    // The column stays while its last figure is being retyped.
    wantsDiscount.value = showsDiscount;
  }, [showsDiscount]);

  // Without dependencies this runs after every draw, when a new row is already in the page. The
  // key is handed out once, so later draws leave the focus alone. Keys count up from 1, so a real
  // key passes the test below.
  useLayoutEffect(() => {
    const key = sheet.takeRowToFocus();
    if (key) element.current?.querySelector<HTMLElement>(`[data-row="${key}"] input`)?.focus();
  });

  // Hiding the column must also clear the discounts, or a row that still had one would bring it
  // straight back. Rows without a discount are returned as the same object, so their lines are not
  // drawn again.
  function switchDiscount(on: boolean) {
    wantsDiscount.value = on;
    if (on) return;
    sheet.changeItems((row) =>
      discountPercentOf(row) === null ? row : { ...row, discountPercent: null, fixedDiscount: undefined },
    );
  }

  // Tells enterMovesOn whether a row was added. A blank item row at the end is enough, so Enter
  // does not pile up empty ones; after a header or subtotal a new row is added.
  function addRow() {
    const last = field.value.at(-1);
    if (last && isItemRow(last) && isBlankRow(last)) return false;
    sheet.insert(undefined, blankRow());
    return true;
  }

  function drawRow(row: SheetRow) {
    const place = { key: row.key, sheet, sections };
    if (row.kind === 'item') {
      return (
        <StableItemLine
          {...place}
          row={row}
          showsDiscount={showsDiscount}
          AccountCell={AccountCell}
          marksOneOff={marksOneOff}
        />
      );
    }
    // Not memoised, because a subtotal changes with the rows above it while its own row object
    // stays the same.
    return (
      <RowFrame {...place} row={row}>
        {row.kind === 'header' ? (
          <TextField
            class="line-heading"
            aria-label={lang('Section header', 'Kichwa cha sehemu')}
            placeholder={lang('Header', 'Kichwa')}
            value={row.text}
            onChange={(text) => sheet.setHeader(row.key, text)}
          />
        ) : (
          <>
            <div class="line-subtotal-label">{lang('Subtotal', 'Jumla ndogo')}</div>
            <div class="line-amount">{formatDecimal(subtotals.get(row.key))}</div>
          </>
        )}
      </RowFrame>
    );
  }

  // The `line-rows` element must hold the rows alone, in the field's order: dragging matches its
  // children to the rows by index.
  return (
    <div
      ref={element}
      class={classNames('line-sheet', showsDiscount && 'has-discount', AccountCell && 'has-account')}
      role="group"
      aria-label={lang('Line items', 'Bidhaa za hati')}
    >
      <div id={`${id}Head`} class="line-head" aria-hidden="true">
        <span class="line-head-item">{lang('Item details', 'Bidhaa')}</span>
        {AccountCell && <span>{WORDS.account()}</span>}
        <span class="is-figure">{lang('Qty', 'Idadi')}</span>
        <span class="is-figure">{lang('Rate', 'Bei')}</span>
        {showsDiscount && <span class="is-figure">{lang('Discount', 'Punguzo')}</span>}
        <span>{WORDS.tax()}</span>
        <span class="is-figure">{WORDS.amount()}</span>
      </div>
      <div id={id} class="line-rows" {...enterMovesOn({ addRow, isCode })}>
        {rows.map(drawRow)}
      </div>
      <div id={`${id}Tools`} class="line-tools">
        <Button variant="link" icon={Plus} onClick={() => sheet.insert(undefined, blankRow())}>
          {lang('Add line', 'Ongeza mstari')}
        </Button>
        {props.discounts && (
          <span title={lang('Show a discount column on each line', 'Onyesha safu ya punguzo kwenye kila mstari')}>
            <CheckboxField
              id={`${id}DiscountToggle`}
              label={lang('This document has a discount', 'Hati hii ina punguzo')}
              value={showsDiscount}
              onChange={switchDiscount}
            />
          </span>
        )}
      </div>
    </div>
  );
}
