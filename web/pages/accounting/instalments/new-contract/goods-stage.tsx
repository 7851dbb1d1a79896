/*
 * Draws the step of a new contract in which the goods are listed, row by row, with a running cash
 * total. Typing or picking a description runs matchStock, which links the row to a stock item by
 * exact name and may fill in its price. That reads the catalogue as loaded at that moment, while
 * the suggestions come from their own request. Rows are kept in the form's items field, and the
 * total is worked out from them through readItems, as the request later is.
 */
import { cashTotal } from '#contract/accounting/instalment-rules.ts';
import { chargedTaxRate, standardTaxRate } from '#contract/inventory/charged-tax.ts';
import type { Item } from '#contract/inventory/item.ts';
import { BASE_CURRENCY, currencyCode, roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { tenant } from '#core/session/session-store.ts';
import { catalogue, fetchInventoryItems, isOnSale } from '#features/item-catalogue/catalogue.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { categories, identifierHint } from '../instalment-terms.ts';
import { blankItem, type ContractValues, type ItemRow, readItems } from './contract-values.ts';

/**
 * Filtered by isOnSale just as matchStock is, so an item that could not be linked is not
 * suggested. The value is the name, which is what the match compares.
 */
async function stockNames() {
  return mapResult(await fetchInventoryItems(), (items) =>
    items.filter(isOnSale).map(({ name, sku }) => ({ value: name, label: name, sub: sku })),
  );
}

/** A contract's prices hold their VAT, and an item's do not. */
const priceWithVat = (item: Item) =>
  roundMoney((item.sellingPrice ?? 0) * (1 + (chargedTaxRate(item) ?? standardTaxRate(tenant.value))));

/**
 * Tells a price that was filled in from one that was agreed, by comparing with the VAT-inclusive
 * price of every catalogue item. At a rate of 0.18 an item sold at 1,000 is listed here as 1,180,
 * so it is 1,180 that counts as a list price.
 */
const isListPrice = (price: number) => catalogue.data?.some((item) => priceWithVat(item) === price);

/**
 * A description that is exactly a stock item's name links the row to it. Its price takes the place of another item's,
 * but not of one that was agreed. A price in another currency is not taken.
 */
function matchStock(row: Fields<ItemRow>, typed: string): void {
  // The name must match to the letter. Since this runs on each change of the text, one more
  // character after a full match unlinks the row again.
  const item = catalogue.data?.find((candidate) => candidate.name === typed && isOnSale(candidate));
  row.productId.value = item?.itemId ?? '';
  // The flag belongs to the description it was set for, so it does not carry over to a changed
  // one.
  row.notAVehicle.value = false;
  const price = row.unitCashPrice;
  // The link above is already set when this returns, so an item in another currency stays linked
  // but leaves the price for the user to enter. When nothing matches, the price stays as it was.
  if (!item || currencyCode(item.currencyCode) !== BASE_CURRENCY) return;
  // After picking an item listed at 1,180, picking one at 590 changes the price to 590. An agreed
  // 1,100 stays, unless an item happens to be listed at just that. An empty or 0 price is filled
  // in.
  if (!price.value || isListPrice(price.value)) price.value = priceWithVat(item);
}

function description(row: Fields<ItemRow>) {
  return (
    <Stack gap="small">
      <SuggestField
        aria-label={WORDS.item()}
        placeholder={lang('Item — type or pick from stock', 'Bidhaa — andika au chagua stoo')}
        field={row.description}
        load={stockNames}
        onChange={(typed) => matchStock(row, typed)}
      />
      <TextField
        aria-label={lang('Details', 'Maelezo')}
        placeholder={lang(
          'Details: model, size, location, warranty… (optional)',
          'Maelezo: modeli, ukubwa, mahali, dhamana… (hiari)',
        )}
        field={row.details}
      />
    </Stack>
  );
}

function identity(row: Fields<ItemRow>) {
  // Read from the row while drawing, so the hint follows the category: it becomes IMEI for phones.
  // It serves as placeholder and as accessible name, as the column has no label for this field.
  const hint = identifierHint(row.category.value);
  return (
    <Stack gap="small">
      <SelectField aria-label={lang('Category', 'Aina')} field={row.category} options={categories.options()} />
      <TextField aria-label={hint} placeholder={hint} field={row.identifier} />
    </Stack>
  );
}

/**
 * The footer counts what would be sent: a row without description and price adds nothing, and a
 * cleared quantity counts as 1. At least one row is kept, matching the one blankContract starts
 * with.
 */
export function GoodsStage({ form: { fields } }: { form: FormState<ContractValues> }) {
  const quantity = lang('Qty', 'Idadi');
  const price = lang('Cash price each', 'Bei ya taslimu');
  return (
    <>
      <RowsField
        aria-label={lang('The goods', 'Bidhaa')}
        field={fields.items}
        newRow={blankItem}
        minRows={1}
        addLabel={lang('Add item', 'Ongeza bidhaa')}
        footer={`${lang('Cash total', 'Jumla ya taslimu')}: ${formatMoney(cashTotal(readItems(fields.items.value)))}`}
        columns={[
          { header: WORDS.item(), width: '2fr', cell: description },
          { header: lang('Category', 'Aina'), cell: identity },
          {
            header: quantity,
            width: '90px',
            // The placeholder shows the quantity that readItems puts in place of an empty or 0
            // one.
            cell: (row) => <NumberField aria-label={quantity} placeholder="1" field={row.quantity} min={0} />,
          },
          {
            header: price,
            width: '160px',
            // The hint states the rule that matchStock follows when it fills this field: contract
            // prices include VAT, so a price typed by hand must too.
            cell: (row) => (
              <MoneyField aria-label={price} hint={lang('With VAT', 'Pamoja na VAT')} field={row.unitCashPrice} />
            ),
          },
        ]}
      />
      <TextField
        label={lang('Short name of the sale', 'Jina fupi la mauzo')}
        hint={lang('Left blank, the items name it', 'Ukiacha wazi, majina ya bidhaa yatatumika')}
        field={fields.title}
        wide
      />
    </>
  );
}
