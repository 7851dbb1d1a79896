/*
 * Keeps the catalogue of crushed products, mixes and raw rock, and links products to Inventory
 * items. Saving first settles the item, by an existing link, by name or by creating one, and then
 * changes the product list with the id in hand. The form holds a mix as text, which
 * crushingParseMix reads against the current products, while valuesOf turns a stored mix into that
 * text and ratioText into a line for the table.
 */
import {
  crushingInferProductSizeLabel,
  crushingParseMix,
  inventoryItemFor,
  kindOf,
} from '#contract/manufacturing/crushing/products.ts';
import type { Product } from '#contract/manufacturing/crushing/settings.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenant } from '#core/session/session-store.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { setupSections } from '../frame/names.ts';
import { settings } from '../frame/quarry.ts';
import { CatalogueCard, nameTaken, readList, submitChange } from './catalogue-card.tsx';
import { isNameTaken, productOf, type ProductValues, withEntry } from './catalogue-rules.ts';

/**
 * The type column looks labels up by what kindOf returns, and other code here compares with 'base'
 * and 'mix', so these keys cannot be renamed alone.
 */
const kinds = vocabulary({
  base: ['Crushed product', 'Bidhaa iliyosagwa'],
  mix: ['Mix / blend', 'Mchanganyiko'],
  raw: ['Raw rock', 'Mawe ghafi'],
});

const heads = () => ({
  size: lang('Size', 'Ukubwa'),
  ratio: lang('Mix ratio', 'Uwiano'),
  royalty: lang('Madini royalty per trip', 'Mrabaha wa Madini kwa safari'),
});

/**
 * Lists the ids offered in the hint of the ratio field. Mixes and raw rock are left out, as an
 * empty array adds nothing in flatMap.
 */
const baseIds = () => settings().products.flatMap((product) => (kindOf(product) === 'base' ? product.id : []));

/** The item of this name, which is made when Inventory lacks it. A failure leaves the product to be linked later. */
async function inventoryItemNamed(name: string): Promise<string | undefined> {
  // Asks for a fresh list, so that an item added since the last load is found by name instead of
  // being made a second time.
  const stock = await inventory.reload();
  // Without the list there is no telling whether the item exists, so none is made.
  if (!stock.ok) return undefined;
  const known = stock.data.find((item) => isSameName(item.name, name));
  if (known) return known.itemId;
  const made = await companyData.call('POST /inventory/items', { body: inventoryItemFor(name, tenant.value) });
  // The cached list is dropped before the outcome is looked at, so the next reader gets the new
  // item.
  inventory.invalidate();
  // The reply may wrap the item or be the item itself, and both shapes are read.
  return made.ok ? (made.data.item ?? made.data).itemId : undefined;
}

/**
 * The item is settled before submitChange because the change is a plain function that cannot wait
 * for a request. A product that is already linked skips the lookup altogether.
 */
async function saveProduct(values: ProductValues, edited?: Product) {
  // Whatever stock it has so far stands under the name that it had.
  const itemId = edited?.inventoryItemId ?? (await inventoryItemNamed(edited?.name ?? values.name.trim()));
  // The link is written after the fields of productOf, and one found in the stored product wins
  // over the id looked up above. If neither exists, the product is still saved, with the link
  // undefined.
  return submitChange(({ products }) => ({
    products: withEntry(products, { id: edited?.id, name: values.name }, (named, stored) => ({
      ...productOf(values, products, named, stored),
      inventoryItemId: stored?.inventoryItemId ?? itemId,
    })),
  }));
}

/**
 * Gives false for base and raw products whatever the ratio text holds, so text left from another
 * kind does not block saving.
 */
function ratioProblem({ kind, mix }: ProductValues): string | false {
  const ratio = crushingParseMix(mix, settings().products);
  return (
    kind === 'mix' &&
    !ratio &&
    lang(
      'A mix needs its ratio, e.g. half=0.5, threequarter=0.5',
      'Mchanganyiko unahitaji uwiano, mf. half=0.5, threequarter=0.5',
    )
  );
}

/**
 * A mix of half 0.5 and threequarter 0.5 becomes "half=0.5, threequarter=0.5", the notation that
 * the ratio field shows as its example. A missing royalty is null and not 0, so the field can tell
 * "none set" from "nothing due".
 */
const valuesOf = (product?: Product): ProductValues => ({
  name: product?.name ?? '',
  kind: product ? kindOf(product) : 'base',
  sizeLabel: product ? crushingInferProductSizeLabel(product) : '',
  mix: Object.entries(product?.mix ?? {})
    .map((pair) => pair.join('='))
    .join(', '),
  royalty: product?.madiniRoyaltyPerTrip ?? null,
});

function editProduct(edited?: Product) {
  return openFormDialog({
    title: edited?.name ?? lang('New product', 'Bidhaa mpya'),
    submitLabel: lang('Save product', 'Hifadhi bidhaa'),
    initial: valuesOf(edited),
    record: editedRecord(
      readList(({ products }) => products),
      'id',
      edited,
      valuesOf,
    ),
    // The checks look at the settings as they are now, while the submitted change works on the
    // products handed to it.
    validate: (values) => ({
      name: isNameTaken(settings().products, values.name, edited?.id) && nameTaken(),
      mix: ratioProblem(values),
    }),
    submit: (values) => saveProduct(values, edited),
    body: ({ fields }) => (
      <>
        <TextField
          autoFocus
          label={WORDS.name()}
          field={fields.name}
          required={lang('Product name is required.', 'Jina la bidhaa linahitajika.')}
        />
        <SelectField label={WORDS.type()} options={kinds.options()} field={fields.kind} />
        <TextField label={heads().size} placeholder="10–20 mm" field={fields.sizeLabel} />
        <MoneyField nullable label={heads().royalty} field={fields.royalty} />
        {fields.kind.value === 'mix' && (
          <TextField
            wide
            label={heads().ratio}
            placeholder="half=0.5, threequarter=0.5"
            hint={
              lang('Use a product’s name, or one of: ', 'Tumia jina la bidhaa, au mojawapo ya: ') + baseIds().join(', ')
            }
            field={fields.mix}
            required
          />
        )}
      </>
    ),
  });
}

/**
 * A product without a mix gives an empty text. An id whose product is no longer in the catalogue
 * is shown as it stands, so { half: 0.5 } reads "half × 0.5" when no product has the id half.
 */
function ratioText({ mix = {} }: Product): string {
  const nameOf = (baseId: string) => settings().products.find(({ id }) => id === baseId)?.name ?? baseId;
  return Object.entries(mix)
    .map(([id, fraction]) => `${nameOf(id)} × ${fraction}`)
    .join(', ');
}

/**
 * Removal filters by id on the list that the change receives, not on the one drawn, so other edits
 * made in between are kept.
 */
export function Products() {
  return (
    <CatalogueCard<Product>
      title={setupSections.label('products')}
      noun={lang('product', 'bidhaa')}
      entries={settings().products}
      edit={editProduct}
      without={({ id }) =>
        ({ products }) => ({ products: products.filter((other) => other.id !== id) })}
      columns={[
        textColumn(WORDS.name(), ({ name }) => name, { strong: true, detail: ratioText }),
        textColumn(WORDS.type(), (product) => kinds.label(kindOf(product))),
        textColumn(heads().size, crushingInferProductSizeLabel),
        amountColumn(heads().royalty, ({ madiniRoyaltyPerTrip }) => madiniRoyaltyPerTrip),
      ]}
    />
  );
}
