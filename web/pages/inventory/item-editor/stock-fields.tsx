/*
 * Shows the stock part of the item editor. StockFields picks between two views: a new item gets
 * fields for its opening stock, an existing one a read-only figure with a button to adjust it. The
 * opening stock, reorder level and expiry belong to the form's draft, while the figure on hand
 * stands outside it and is not sent when the item is saved.
 */
import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { formatNumber, formatQuantity } from '#core/money.ts';
import type { StockLocation } from '#features/stock-locations/location-rules.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { catalog } from '../catalog/inventory-data.ts';
import { locationOptions } from '../locations/stock-locations.ts';
import { openAdjustStockModal } from '../stock/adjust-stock-dialog.tsx';
import type { ItemDraft } from './item-draft.ts';
import { expiryHint } from './item-hints.ts';

interface StockFieldsProps {
  form: FormState<ItemDraft>;
  item: Item | undefined;
  /**
   * Empty while an existing item is edited, as the editor loads none then.
   */
  locations: StockLocation[];
}

/** Stock is never edited in place: the figure changes by an adjustment, made with the editor kept open. */
function StockOnHand({ item }: { item: Item }) {
  // The catalog's figure is preferred; the one on item serves when the catalog is not loaded, does
  // not list the item or has no figure for it.
  const listed = catalog.data?.all.find(({ itemId }) => itemId === item.itemId);
  const adjust = (
    <Button variant="link" size="small" onClick={() => void openAdjustStockModal(item)}>
      {lang('Adjust Stock', 'Rekebisha Stoki')}
    </Button>
  );
  return (
    <TextField
      id="itemOpeningStock"
      label={lang('Stock on hand', 'Stoki iliyopo')}
      labelAction={adjust}
      readOnly
      value={formatQuantity(listed?._qtyOnHand ?? item.quantityOnHand)}
    />
  );
}

/**
 * A location is offered from two places on. With fewer, warehouseId stays empty as the draft
 * began, and requestOf sends none.
 */
function OpeningStock({ form: { fields, values }, locations }: StockFieldsProps) {
  // An opening rate of 0 falls back to the cost price: 10 units at a cost of 800 are worth 8000,
  // or 7500 with a rate of 750.
  const value = values.quantity * (values.openingRate || values.standardCost);
  const worth = `${values.currencyCode} ${formatNumber(value, 2)}`;
  // There are three cases: a worth to show, a quantity without a cost to warn about, and no
  // quantity, which gives false and so no hint.
  const hint =
    value > 0
      ? lang(`Opening value: ${worth}`, `Thamani ya kuanzia: ${worth}`)
      : values.quantity > 0 && (
          <Text tone="warning">
            {lang(
              'Without a cost, this stock counts as worth nothing.',
              'Bila gharama, stoki hii haitakuwa na thamani.',
            )}
          </Text>
        );
  return (
    <>
      <NumberField
        id="itemOpeningStock"
        label={lang('Opening stock', 'Stoki ya kuanzia')}
        min={0}
        field={fields.quantity}
      />
      <MoneyField
        id="itemOpeningRate"
        label={lang('Cost of this stock, if different', 'Gharama ya stoki hii, ikiwa tofauti')}
        currency={values.currencyCode}
        placeholder={formatNumber(values.standardCost, 2)}
        hint={hint}
        field={fields.openingRate}
      />
      {locations.length > 1 && (
        <SelectField
          id="itemLocation"
          label={lang('Stock Location', 'Eneo la Stoki')}
          options={locationOptions(locations)}
          field={fields.warehouseId}
        />
      )}
    </>
  );
}

export function StockFields(props: StockFieldsProps) {
  const { fields, values } = props.form;
  // An empty date gives no hint. The date field below shows just while expiry is switched on, and
  // requestOf sends the date under that same condition.
  const hint = expiryHint(values.expiryDate);
  return (
    <FieldSet legend={lang('Stock', 'Stoki')}>
      {props.item ? <StockOnHand item={props.item} /> : <OpeningStock {...props} />}
      <NumberField label={lang('Reorder Level', 'Kiwango cha Kuagiza')} min={0} field={fields.reorderLevel} />
      <SwitchField
        id="itemTracksExpiry"
        label={lang('This stock expires', 'Stoki hii ina mwisho wa matumizi')}
        field={fields.tracksExpiry}
      />
      {values.tracksExpiry && (
        <DateField
          id="itemExpiryDate"
          label={lang('Expiry date', 'Mwisho wa matumizi')}
          required
          hint={hint && <Text tone={hint.tone}>{hint.text}</Text>}
          field={fields.expiryDate}
        />
      )}
    </FieldSet>
  );
}
