/*
 * Shows the form in which an item is created or changed, and saves it. editItem fetches a listed
 * item and opens the editor with it; openItemEditor without an item starts a new one. The dialog
 * works on one ItemDraft made by draftOf, and the groups of fields share its form state, so the
 * currency chosen in one place shows beside amounts in another. On submit, requestOf turns the
 * draft into a request: a new item goes to createItem, an existing one through saveItem, which may
 * first ask about the cost.
 */
import { useSignal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatRate } from '#core/money.ts';
import { createItem } from '#features/add-item/create-item.ts';
import { vexlaGenSku } from '#features/add-item/item-codes.ts';
import { itemTaxes, taxHint } from '#features/add-item/item-taxes.ts';
import { CurrencyField } from '#features/currency/currency-field.tsx';
import { ItemPicturesField } from '#features/item-pictures/item-pictures-field.tsx';
import { startingLocation } from '#features/stock-locations/stock-locations.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { catalogSettings, codeLabel, updateItem } from '../catalog/inventory-data.ts';
import { itemForEditing, readItem } from '../catalog/item-for-editing.ts';
import { loadStockLocations } from '../locations/stock-locations.ts';
import { CategoryField } from '../products/category-field.tsx';
import { draftOf, requestOf, type ItemDraft } from './item-draft.ts';
import { calcProfitMargin } from './item-hints.ts';
import { StockFields } from './stock-fields.tsx';
import { unitOptions } from './unit-options.ts';

/** Locked to a generated code until the user asks to type one, which keeps a stray "KG" out of it. */
function CodeField({ field, isSaved }: { field: Field<string>; isSaved: boolean }) {
  // Starts locked for a saved item as well, and as that gets no toggle, its code stays read-only.
  const isLocked = useSignal(true);
  const input = useRef<HTMLInputElement>(null);

  function toggleLock() {
    isLocked.value = !isLocked.value;
    // The value has just been flipped, so this is the way back to locked: a typed code is replaced
    // by a newly generated one. Unlocking keeps the code and selects it, so that typing overwrites
    // it.
    if (isLocked.value) field.value = vexlaGenSku();
    else input.current?.select();
  }

  // The label names what a click will do, not the present state: edit while locked, auto while
  // open.
  const toggle = !isSaved && (
    <Button id="itemSkuEditBtn" variant="link" size="small" onClick={toggleLock}>
      {isLocked.value ? WORDS.edit() : lang('Auto', 'Tengeneza')}
    </Button>
  );
  return (
    <TextField
      id="itemSku"
      label={codeLabel()}
      labelAction={toggle}
      inputRef={input}
      readOnly={isLocked.value}
      field={field}
    />
  );
}

function DetailFields({ form: { fields }, isSaved }: { form: FormState<ItemDraft>; isSaved: boolean }) {
  const duplicateHint = lang(
    'Another item may have this name, if its code differs.',
    'Bidhaa nyingine inaweza kuwa na jina hili, ikiwa namba ni tofauti.',
  );
  return (
    <>
      <TextField
        label={WORDS.name()}
        required
        hint={catalogSettings.value.allowDuplicateNames && duplicateHint}
        field={fields.name}
      />
      <RadioField
        label={WORDS.type()}
        field={fields.itemType}
        options={[
          { value: 'goods', label: lang('Goods', 'Bidhaa') },
          { value: 'service', label: lang('Service', 'Huduma') },
        ]}
      />
      <CategoryField id="itemCategory" field={fields.category} />
      <SuggestField
        label={lang('Unit', 'Kipimo')}
        options={unitOptions()}
        noMatch={lang('No units found. Type to add custom.', 'Hakuna kipimo. Andika chako.')}
        field={fields.unitOfMeasure}
      />
      <CodeField field={fields.sku} isSaved={isSaved} />
      <TextField
        label={lang('Barcode', 'Msimbopau')}
        // A scanner ends its code with Enter, which would save a half-filled item.
        onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
        field={fields.barcode}
      />
      <TextField label={lang('Brand', 'Chapa')} field={fields.brand} />
      <TextAreaField label={WORDS.description()} wide={false} rows={1} field={fields.description} />
    </>
  );
}

function PriceFields({
  form: { fields, values },
  storedRate,
}: {
  form: FormState<ItemDraft>;
  /**
   * Rate of the item as stored, undefined for a new one. It is the placeholder of the tax field,
   * so that an item without a tax code can still show its rate.
   */
  storedRate: number | undefined;
}) {
  const { sellingPrice, standardCost, currencyCode } = values;
  // Computed from the form's present values, not the stored ones. With neither price nor cost it
  // is undefined, which leaves the bar out.
  const margin = calcProfitMargin(sellingPrice, standardCost, currencyCode);
  return (
    <FieldSet legend={lang('Pricing', 'Bei')}>
      <MoneyField
        id="itemSellingPrice"
        label={lang('Selling Price', 'Bei ya Kuuza')}
        currency={currencyCode}
        field={fields.sellingPrice}
      />
      <MoneyField
        id="itemCostPrice"
        label={lang('Cost Price', 'Bei ya Kununua')}
        currency={currencyCode}
        field={fields.standardCost}
      />
      {margin && (
        <Row id="profitMarginBar">
          <Text tone="neutral">{lang('Profit margin', 'Kiwango cha faida')}</Text>
          <Text tone={margin.tone} strong figure>
            {margin.value}
          </Text>
          <Text tone="neutral">{margin.detail}</Text>
        </Row>
      )}
      <CurrencyField label={WORDS.currency()} field={fields.currencyCode} />
      <SelectField
        id="itemTax"
        label={WORDS.tax()}
        placeholder={storedRate === undefined ? undefined : formatRate(storedRate)}
        options={itemTaxes().map((tax) => ({ ...tax, aside: formatRate(tax.rate) }))}
        hint={taxHint(fields.taxCode.value)}
        field={fields.taxCode}
      />
    </FieldSet>
  );
}

/** Another cost price may be a correction or a new price, and only the member knows what the goods had cost until now. */
async function correctedOpeningRate(item: Item, draft: ItemDraft): Promise<number | undefined> {
  const { standardCost, currencyCode } = draft;
  // A rate above 0 is known as it stands. A rate of 0 counts when the item has a standard cost;
  // without one it is taken as unknown, and no question follows.
  const known = item.openingRate || (item.standardCost ? item.openingRate : undefined);
  // With an opening rate of 500 and a stored cost of 600, a new cost of 700 leads to the question.
  // Leaving 600 does not, nor does 500, which equals the opening rate already.
  if (known === undefined || standardCost === item.standardCost || standardCost === known) return undefined;
  const [before, after] = [known, standardCost].map((cost) => formatMoney(cost, currencyCode));
  const isCorrection = await vxConfirm(
    lang(
      `Until now the stock that you began with was counted as costing ${before} a unit. Did it cost ${after} all along? Then the value of the stock and the cost of what was sold are corrected.`,
      `Hadi sasa stoki uliyoanza nayo imehesabiwa kwa gharama ya ${before} kwa kimoja. Je, iligharimu ${after} tangu mwanzo? Ikiwa ndiyo, thamani ya stoki na gharama ya zilizouzwa zitarekebishwa.`,
    ),
    {
      title: lang('Cost Price', 'Bei ya Kununua'),
      okText: lang('Yes, correct it', 'Ndiyo, rekebisha'),
      cancelText: lang('No, a new price', 'Hapana, ni bei mpya'),
    },
  );
  // After a "No" the opening rate is undefined, while the new cost price is saved either way.
  return isCorrection ? standardCost : undefined;
}

/**
 * The question is awaited before updateItem is called, so the update is not sent while it is open.
 * openingRate stands after the spread and so has the last word over the request.
 */
async function saveItem(item: Item, draft: ItemDraft) {
  return updateItem(item, { ...requestOf(draft), openingRate: await correctedOpeningRate(item, draft) });
}

/** Resolves once the editor is open, so that the button stays busy while the item is read. */
export async function editItem(listed: Item, beforeOpening?: () => void): Promise<void> {
  // When no item comes back, the function ends without calling beforeOpening, so what the caller
  // does there happens only if the editor is about to open.
  const item = await forDialog(itemForEditing(listed, lang('Could not load item.', 'Imeshindwa kupakia bidhaa.')));
  if (!item) return;
  beforeOpening?.();
  void openItemEditor(item);
}

/**
 * With an item it edits, without one it creates; the same test picks the title, the way of saving
 * and the message.
 */
export async function openItemEditor(item?: Item) {
  // An existing item gets no list, since StockFields shows its stock as a read-only figure and
  // offers no location.
  const locations = item ? [] : await loadStockLocations();

  return openFormDialog({
    id: 'itemModal',
    title: item ? lang('Edit Item', 'Hariri Bidhaa') : lang('New Item', 'Bidhaa Mpya'),
    size: 'large',
    // A member with a single location is offered no choice: the server then files the stock at their own.
    initial: draftOf(item ?? {}, locations.length > 1 ? startingLocation(locations)?.id : ''),
    record: editedRecord(readItem, 'itemId', item, (stored) => draftOf(stored, '')),
    submit: (draft) => (item ? saveItem(item, draft) : createItem(requestOf(draft))),
    success: item ? lang('Item updated', 'Bidhaa imesasishwa') : lang('Item created', 'Bidhaa imeundwa'),
    // Switching to a service takes the stock fields away, but their values may remain in the
    // draft; requestOf clears or omits them on saving.
    body: (form) => (
      <>
        <DetailFields form={form} isSaved={Boolean(item)} />
        <PriceFields form={form} storedRate={item?.taxRate} />
        {form.fields.itemType.value === 'goods' && <StockFields form={form} item={item} locations={locations} />}
        <ItemPicturesField field={form.fields.images} />
      </>
    ),
  });
}
