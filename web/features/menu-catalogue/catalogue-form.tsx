import { countedIn } from '#contract/inventory/counted-units.ts';
import type { Details, ItemRow } from '#contract/manufacturing/action.ts';
import { twinsOf } from '#contract/manufacturing/trade-lines.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { isSameName, nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { isSentBefore } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { onlyMatch, type Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { catalogue as inventory } from '../item-catalogue/catalogue.ts';
import { actionFailureText, postAction } from '../manufacturing-records/action-data.ts';
import { amendmentRefusals, sentForApproval } from '../manufacturing-records/amendment-words.ts';
import { filledRows, ItemRowsField, rowsOrOneEmpty } from '../manufacturing-records/item-rows-field.tsx';
import { isCostKnown } from '../manufacturing-records/materials.ts';
import { inInventory, isNotInStock, NameMark, notInStock, stockedGoods } from '../manufacturing-records/name-mark.tsx';
import { currencyOf } from '../manufacturing-records/record-money.ts';
import { catalogueItems, costedCatalogue, materialLines } from './catalogue-data.ts';
import { catalogueDetails, type CatalogueEntry, type CatalogueItem, itemCost, recordTypeOf } from './catalogue-item.ts';
import { costLine } from './item-picture.tsx';
import { itemTypes } from './item-types.ts';
import { PictureField } from './picture-field.tsx';

type Form = FormState<CatalogueEntry, { applied?: boolean }>;

interface FormOptions {
  /** Added to a new record, such as its location. */
  stamp?: Details;
  /** The page charges its items to guests, which takes nothing out of the stock: an item may be moved to another shelf. */
  isCharged?: boolean;
  success?: string;
}

const costOf = (entry: CatalogueEntry) =>
  itemCost(entry, costedCatalogue.data?.items ?? [], costedCatalogue.data?.costs ?? new Map());

/** Under a row that names nothing of Inventory and nothing of `known`. */
const markAmong = (rows: Field<ItemRow[]>, known: readonly Option[]) => (row: ItemRow) =>
  isNotInStock(row.name) && !known.some(({ value }) => isSameName(value, row.name)) ? (
    <NameMark
      name={row.name}
      words={notInStock()}
      known={known}
      take={({ value }) =>
        (rows.value = rows.value.map((other) => (other.name === row.name ? { ...other, name: value } : other)))
      }
    />
  ) : null;

function uncostedMark(row: ItemRow) {
  const { costs = new Map() } = costedCatalogue.data ?? {};
  if (isCostKnown(row, costs)) return null;
  const unit = costs.get(nameKey(row.name))?.unit;
  return (
    <Text tone="warning" size="small">
      {lang(`Left out of the cost. Enter it in ${unit}.`, `Haimo kwenye gharama. Weka kwa ${unit}.`)}
    </Text>
  );
}

const withGoods = (names: readonly Option[]): Option[] => [
  ...names,
  ...stockedGoods().filter((item) => !names.some(({ value }) => isSameName(value, item.value))),
];

/** What is made as it is sold leaves the stock as its ingredients. */
const takesIngredients = ({ name, isCombo }: CatalogueEntry) => !isCombo && isNotInStock(name);

const stockedUnit = ({ name }: ItemRow) => (isNotInStock(name) ? undefined : inInventory(name)?.unitOfMeasure);

/** Whether its quantity can be told in the unit in which Inventory counts it. */
const isCounted = (row: ItemRow) => countedIn(stockedUnit(row), 1, row.unit) !== undefined;

const uncountedMark = (row: ItemRow) =>
  isCounted(row) ? null : (
    <Text tone="warning" size="small">
      {lang(
        `Stays in the stock. Enter it in ${stockedUnit(row)}.`,
        `Haitoki kwenye stoki. Weka kwa ${stockedUnit(row)}.`,
      )}
    </Text>
  );

function RecipeField({ form: { fields, values }, isCharged }: Pick<FormOptions, 'isCharged'> & { form: Form }) {
  useFresh(inventory);
  const isTaken = !isCharged && takesIngredients(values);
  const isStocked = (row: ItemRow) => row.name.trim() !== '' && !isNotInStock(row.name) && isCounted(row);
  const materials = withGoods(
    [...(costedCatalogue.data?.costs.values() ?? [])].map(({ name, unit }) => ({
      value: name,
      label: name,
      aside: unit,
      unit,
    })),
  );
  const notInStockMark = markAmong(fields.recipe, materials);
  return (
    <ItemRowsField
      label={lang('Recipe, for one unit', 'Mapishi, kwa kipimo kimoja')}
      field={fields.recipe}
      suggestions={materials}
      mark={(row) => notInStockMark(row) ?? uncostedMark(row) ?? (isTaken && uncountedMark(row))}
      hint={
        isTaken && values.recipe.some(isStocked)
          ? lang(
              'Each sale takes this out of the stock, unless it is made in batches.',
              'Kila mauzo hutoa hivi kwenye stoki, isipokuwa ikitengenezwa kwa makundi.',
            )
          : undefined
      }
      addLabel={lang('Add ingredient', 'Ongeza kiungo')}
      footer={costLine(values.price, costOf(values))}
    />
  );
}

/** What is bought to be sold again leaves the stock by its name. */
function soldFromStock({ fields, values }: Form) {
  const isBought = ['drink', 'resale'].includes(values.itemType) && !values.isCombo;
  const isNamed = !isNotInStock(values.name) || !onlyMatch(stockedGoods(), values.name);
  if (!isBought || !values.name.trim() || filledRows(values.recipe).length > 0 || isNamed) return undefined;
  return (
    <NameMark
      name={values.name}
      words={notInStock()}
      known={stockedGoods()}
      take={({ value }) => (fields.name.value = value)}
    />
  );
}

function ItemFields({ form, isCharged }: Pick<FormOptions, 'isCharged'> & { form: Form }) {
  const { fields, values } = form;
  const items = costedCatalogue.data?.items ?? [];
  const parts = withGoods(items.filter(({ isCombo }) => !isCombo).map(({ name }) => ({ value: name, label: name })));
  const asOptions = (names: string[]) => [...new Set(names)].filter(Boolean).map((value) => ({ value, label: value }));
  return (
    <>
      <TextField label={WORDS.name()} field={fields.name} maxLength={200} required wide hint={soldFromStock(form)} />
      <MoneyField label={WORDS.price()} field={fields.price} />
      <SuggestField
        label={WORDS.category()}
        field={fields.category}
        options={asOptions(items.map(({ category }) => category))}
      />
      {isCharged && values.itemType !== 'combo' && (
        <SelectField<string> label={WORDS.type()} field={fields.itemType} options={itemTypes.options()} />
      )}
      <TextAreaField label={WORDS.description()} field={fields.description} rows={2} />
      <PictureField field={fields.imageUrl} entry={values} />
      <RecipeField form={form} isCharged={isCharged} />
      <SwitchField
        label={lang('A combo of other items', 'Mchanganyiko wa bidhaa nyingine')}
        field={fields.isCombo}
        wide
      />
      {values.isCombo && (
        <ItemRowsField
          label={lang('In this combo', 'Vilivyomo')}
          field={fields.comboItems}
          suggestions={parts}
          mark={markAmong(fields.comboItems, parts)}
          addLabel={lang('Add item', 'Ongeza bidhaa')}
          withoutUnit
        />
      )}
    </>
  );
}

function detailsOf(entry: CatalogueEntry): Details {
  const filled = { ...entry, recipe: filledRows(entry.recipe), comboItems: filledRows(entry.comboItems) };
  return catalogueDetails(filled, costOf(filled));
}

function startingFrom(entry: CatalogueEntry): CatalogueEntry {
  const { name, price, description, category, imageUrl, itemType, isCombo } = entry;
  const rows = { recipe: rowsOrOneEmpty(entry.recipe), comboItems: rowsOrOneEmpty(entry.comboItems) };
  return { name, price, description, category, imageUrl, itemType, isCombo, ...rows };
}

/** The recipe's cost is saved with the item, so the receipts must be in hand. */
async function problemBeforeSaving(name: string, own?: CatalogueItem): Promise<string | undefined> {
  const [loaded, receipts] = await Promise.all([catalogueItems.load(), materialLines.load()]);
  if (!loaded.ok) return failureText(loaded);
  if (!receipts.ok) return failureText(receipts);
  const isNewName = !isSentBefore() && !isSameName(name, own?.name ?? '');
  const isTaken = isNewName && loaded.data.some((item) => isSameName(item.name, name));
  return isTaken ? lang('Another item already has this name.', 'Bidhaa nyingine tayari ina jina hili.') : undefined;
}

/** `itemType` is `food`, `drink` or `resale`. */
export function addCatalogueItem(
  itemType: string,
  title: string,
  { stamp, isCharged, success, isCombo = false }: FormOptions & { isCombo?: boolean } = {},
) {
  const blank = { name: '', price: 0, description: '', category: '', imageUrl: '', recipe: [], comboItems: [] };
  return openFormDialog<CatalogueEntry, { applied?: boolean }>({
    title,
    size: 'large',
    initial: startingFrom({ ...blank, itemType, isCombo }),
    async submit(entry) {
      const problem = await problemBeforeSaving(entry.name);
      if (problem) return problem;
      const saved = await postAction(recordTypeOf(entry), { ...detailsOf(entry), ...stamp });
      return saved.ok ? succeed({}) : actionFailureText(saved);
    },
    success: success ?? lang('Item saved.', 'Bidhaa imehifadhiwa.'),
    body: (form) => <ItemFields form={form} isCharged={isCharged} />,
  });
}

/** As a correction of the one record: a second record of that name would leave the old price in force. */
async function saveChanges(item: CatalogueItem, entry: CatalogueEntry, stored: CatalogueEntry) {
  const problem = await problemBeforeSaving(entry.name, item);
  if (problem) return problem;
  const before = detailsOf(stored);
  const { actionType, details } = item.action;
  const changed = Object.entries(detailsOf(entry))
    .filter(([key, value]) => JSON.stringify(value) !== JSON.stringify(before[key]))
    // An older key of the same value would speak for one that was cleared.
    .flatMap(([key, value]) =>
      [key, ...twinsOf(actionType, key).filter((twin) => twin in details)].map((name) => [name, value]),
    );
  if (changed.length === 0) return succeed({ applied: true });
  // The form gives prices in shillings, whatever the record was priced in.
  const isForeign = currencyOf(details) !== BASE_CURRENCY && entry.price !== stored.price;
  const currency = isForeign && { Currency: BASE_CURRENCY, 'Exchange rate': 1 };
  const saved = await companyData.call('POST /manufacturing/amendments', {
    body: {
      targetKind: 'action',
      targetId: item.id,
      changeKind: 'edit',
      patch: { ...Object.fromEntries(changed), ...currency },
      reason: lang('Edited in the catalogue', 'Imehaririwa kwenye katalogi'),
    },
  });
  return saved.ok ? saved : actionFailureText(saved, amendmentRefusals());
}

const editing = (item: CatalogueItem) => ({
  initial: startingFrom(item),
  record: editedRecord(catalogueItems, 'id', item, startingFrom, { entries: { recipe: 'name', comboItems: 'name' } }),
  submit: (entry: CatalogueEntry, stored: CatalogueEntry) => saveChanges(item, entry, stored),
  success: ({ applied }: { applied?: boolean }) =>
    applied ? lang('Item saved.', 'Bidhaa imehifadhiwa.') : sentForApproval(),
});

export function editCatalogueItem(item: CatalogueItem, { isCharged }: Pick<FormOptions, 'isCharged'> = {}) {
  return openFormDialog<CatalogueEntry, { applied?: boolean }>({
    ...editing(item),
    title: `${WORDS.edit()}: ${item.name}`,
    description: lang('Update details, recipe, and image.', 'Sasisha maelezo, mapishi, na picha.'),
    size: 'large',
    body: (form) => <ItemFields form={form} isCharged={isCharged} />,
  });
}

export function editRecipe(item: CatalogueItem) {
  return openFormDialog<CatalogueEntry, { applied?: boolean }>({
    ...editing(item),
    title: item.name,
    size: 'large',
    submitLabel: lang('Save Recipe', 'Hifadhi Mapishi'),
    body: (form) => <RecipeField form={form} />,
  });
}

export function deleteCatalogueItem({ id, name }: CatalogueItem) {
  return runRequest({
    confirm: {
      message: lang(`Delete ${name}? Its past sales stay.`, `Futa ${name}? Mauzo yake ya awali yatabaki.`),
      danger: true,
    },
    request: () =>
      companyData.call('POST /manufacturing/amendments', {
        body: {
          targetKind: 'action',
          targetId: id,
          changeKind: 'void',
          reason: lang('Deleted from the catalogue', 'Imefutwa kwenye katalogi'),
        },
      }),
    success: ({ applied }) => (applied ? lang('Item deleted.', 'Bidhaa imefutwa.') : sentForApproval()),
    failure: (failure) => actionFailureText(failure, amendmentRefusals()),
  });
}
