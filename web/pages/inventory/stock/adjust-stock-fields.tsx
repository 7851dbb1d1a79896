/*
 * Draws the fields of the stock adjustment form and holds the rules that the form shares with its
 * submission. The chosen place and day decide which stock is read, and that reading feeds both the
 * line about current stock and the suggested unit cost. The submission uses the same functions for
 * place, day, stock and cost, so a change to one of them alters what is shown and what is recorded
 * alike. Changing the branch or the source also resets the transfer ends, which keeps source and
 * destination apart.
 */
import type { ComponentChildren } from 'preact';
import { useMemo } from 'preact/hooks';
import { addDays, today } from '#contract/calendar-day.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { BASE_CURRENCY, currencyCode, roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { useResource, type ResourceState } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { kindLabel } from '#features/location-kind.ts';
import { ProjectField } from '#features/projects/project-field.tsx';
import { defaultIn, type StockLocation } from '#features/stock-locations/location-rules.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { AS_IT_IS_NOW, catalog, keepsStockByShop, readBalances, type StockPlace } from '../catalog/inventory-data.ts';
import { sumBalances, type StockItem } from '../catalog/stock-item.ts';
import { branchOptions } from '../locations/stock-locations.ts';
import type { AdjustmentMode } from './adjustment.ts';
import { fetchMovements } from './movement-data.ts';
import { movedSince } from './movement-rules.ts';

/**
 * Values of all modes live together, so switching mode keeps what was entered. The quantity is
 * read by mode: the counted level for a count, the amount moved for the others.
 */
export interface AdjustmentForm {
  itemId: string;
  branchId: string;
  mode: AdjustmentMode;
  fromId: string;
  toId: string;
  quantity: number | null;
  /** Null until the member types one; till then the carried cost is shown. */
  typedCost: number | null;
  /** What was paid for the goods that are added, in shillings; 0 when that is not known. */
  spent: number;
  day: string;
  narration: string;
  projectId: string;
}

export type BranchStock = ReturnType<typeof sumBalances>;

/** The one shop or warehouse that is counted, added to or taken from; a whole branch where stock is not kept by shop. */
export function placeOf({ branchId, fromId }: Pick<AdjustmentForm, 'branchId' | 'fromId'>): StockPlace {
  // Where stock is not kept by shop the warehouse is left empty, even though the form still holds
  // a source location.
  return { branchId, warehouseId: keepsStockByShop.value ? fromId : '' };
}

/** What was counted on an earlier day is compared with the stock of that day. */
export const comparedOn = ({ mode, day }: Pick<AdjustmentForm, 'mode' | 'day'>) => (mode === 'set' ? day : today());

/** At the end of that day. */
export async function readStockAt(itemId: string, place: StockPlace, day: string): Promise<Result<BranchStock>> {
  // Days are compared as text, which works for the year-month-day form. An empty day counts as
  // today.
  const isEarlier = day !== '' && day < today();
  // Only an earlier day needs the movements made after it; they start on the next day, because the
  // chosen day itself belongs to the result. For today an empty list stands in and nothing is
  // rolled back.
  const [balances, since] = await Promise.all([
    readBalances(place, AS_IT_IS_NOW),
    isEarlier ? fetchMovements({ periodStart: addDays(day, 1) }) : succeed([]),
  ]);
  // Without the later movements the present quantity would pass for that of the earlier day, so
  // the whole reading fails.
  if (!since.ok) return since;
  return mapResult(balances, (rows) => {
    const held = sumBalances(rows.filter((row) => row.itemId === itemId));
    const moved = movedSince(since.data, day, place);
    // Works backwards from the present: with 40 held now and a net 15 come in since that day, the
    // stock then was 25. Only the quantity is rolled back; cost and value remain those of the
    // present balances.
    return { ...held, quantity: roundQuantity(held.quantity - (moved.get(itemId)?.quantity ?? 0)) };
  });
}

/**
 * The sum paid is in the base currency, so it is not used for an item priced in another. The check
 * on the quantity also keeps the division in unitCostOf from dividing by zero or by nothing.
 */
const isPaidFor = ({ mode, spent, quantity }: AdjustmentForm, item: StockItem | undefined) =>
  mode === 'add' && spent > 0 && Boolean(quantity) && currencyCode(item?.currencyCode) === BASE_CURRENCY;

/** What the member types, else what was paid for each, else what such goods have cost so far. */
export function unitCostOf(values: AdjustmentForm, held: BranchStock | undefined, item: StockItem | undefined): number {
  // A typed 0 counts as typed, since only null means that the field was left alone.
  if (values.typedCost !== null) return values.typedCost;
  // Goods bought for 50,000 with a quantity of 8 come to 6,250 each. Otherwise a held cost of 0 is
  // passed over for the standard cost, and 0 remains when neither is known.
  return roundMoney(
    isPaidFor(values, item) ? values.spent / (values.quantity ?? 1) : held?.cost || item?.standardCost || 0,
  );
}

/**
 * The record type demands an entry for each mode, so a newly added mode does not compile until it
 * has its texts. Being a function, it calls lang at each render and not once when the module
 * loads.
 */
function modeTexts(): Record<AdjustmentMode, { choice: string; label: string; example: number; hint: string }> {
  return {
    set: {
      choice: lang('Set to a count', 'Weka idadi iliyohesabiwa'),
      label: lang('Actual counted quantity', 'Idadi halisi iliyohesabiwa'),
      example: 34,
      hint: lang(
        'The system will calculate how much to add or remove.',
        'Mfumo utakokotoa kiasi cha kuongeza au kupunguza.',
      ),
    },
    add: {
      choice: lang('Add stock', 'Ongeza stoki'),
      label: lang('Quantity to add', 'Idadi ya kuongeza'),
      example: 10,
      hint: lang(
        'For goods that you recorded as an expense or a bill. What you had before: “Set to a count”.',
        'Kwa bidhaa ulizorekodi kama matumizi au bili. Ulizokuwa nazo kabla: “Weka idadi iliyohesabiwa”.',
      ),
    },
    remove: {
      choice: lang('Remove stock', 'Punguza stoki'),
      label: lang('Quantity to remove', 'Idadi ya kupunguza'),
      example: 5,
      hint: lang(
        'This quantity will be subtracted from the current stock.',
        'Idadi hii itapunguzwa kwenye stoki iliyopo.',
      ),
    },
    transfer: {
      choice: lang('Transfer', 'Hamisha'),
      label: lang('Quantity to transfer', 'Idadi ya kuhamisha'),
      example: 10,
      hint: lang(
        'This quantity leaves the location above and arrives at the one you picked.',
        'Idadi hii inatoka eneo la juu na kufika eneo ulilochagua.',
      ),
    },
  };
}

/**
 * Expects the day from comparedOn, not the form's own day. An addition dated last week is
 * therefore still described with current stock.
 */
function stockWords(isOfShop: boolean, day: string): string {
  const on = formatCalendarDate(day);
  if (day && day < today())
    return isOfShop
      ? lang(`Stock in this location on ${on}: `, `Stoki ya eneo hili tarehe ${on}: `)
      : lang(`Stock in this branch on ${on}: `, `Stoki ya tawi hili tarehe ${on}: `);
  return isOfShop
    ? lang('Current stock in this location: ', 'Stoki iliyopo katika eneo hili: ')
    : lang('Current stock in this branch: ', 'Stoki iliyopo katika tawi hili: ');
}

function stockLine(
  state: ResourceState<BranchStock | undefined>,
  item: StockItem | undefined,
  words: string,
): ComponentChildren {
  if (state.status === 'failed')
    return lang('Could not load current branch stock.', 'Imeshindwa kupakia stoki ya tawi.');
  // This check has to come before the one for loading: without a product the resource succeeds
  // with undefined, which would otherwise read as loading without end.
  if (!item)
    return lang(
      'Select a product to load its current stock for this branch.',
      'Chagua bidhaa uone stoki yake katika tawi hili.',
    );
  if (state.status === 'loading' || !state.data)
    return lang('Loading current branch stock…', 'Inapakia stoki ya tawi…');
  // The cost is left out when it is 0 and is rounded to whole units for display only; unitCostOf
  // works with the unrounded figure.
  const { quantity, cost } = state.data;
  return (
    <>
      {words}
      <strong>{formatQuantity(quantity)}</strong>
      {cost > 0 && (
        <>
          {lang(' · carried at ', ' · kwa gharama ya ')}
          <strong>{formatMoney(Math.round(cost), item.currencyCode)}</strong>
          {lang(' each', ' kila kimoja')}
        </>
      )}
    </>
  );
}

/**
 * The quantity beside a product comes from its catalog entry, while the line under the form shows
 * the one read for the chosen place and day, so the two may differ.
 */
function productOption({ itemId, name, sku, category, description, _qtyOnHand }: StockItem) {
  return {
    value: itemId,
    label: name || lang('Unnamed', 'Bila jina'),
    sub: `${sku || lang('No SKU', 'Bila namba')} · ${category || lang('Uncategorized', 'Bila kundi')}`,
    keywords: description,
    aside: `${lang('Stock: ', 'Stoki: ')}${formatQuantity(_qtyOnHand)}`,
  };
}

const placeOption = ({ id, name, kind, branchName }: StockLocation) => ({
  value: id,
  label: name,
  aside: kindLabel(kind),
  group: branchName,
});

/** The source, and a destination that differs from it. */
export function transferEnds(locations: readonly StockLocation[], fromId = '', toId = '') {
  const others = locations.filter(({ id }) => id !== fromId);
  // Keeps the chosen destination while it is still allowed, else takes the first other location.
  // With A, B and C, and a transfer from A to B, choosing B as the source makes A the destination.
  // With a single location the destination is empty.
  return { fromId, toId: (others.find(({ id }) => id === toId) ?? others[0])?.id ?? '' };
}

function paidHint(spent: number): string {
  const sum = formatMoney(spent);
  return lang(
    `From the ${sum} that you paid. Change it if that paid for other goods too.`,
    `Kutoka ${sum} ulizolipa. Ibadilishe kama zililipia na bidhaa nyingine.`,
  );
}

/**
 * Picking a branch moves the source to the default location of that branch, also when the source
 * field is hidden, since placeOf may still need it.
 */
export function AdjustmentFields({ form, locations }: { form: FormState<AdjustmentForm>; locations: StockLocation[] }) {
  const { fields, values } = form;
  const { itemId, branchId, mode, fromId, toId } = values;
  const goods = catalog.data?.stocked;
  // The options are rebuilt when the catalog delivers another list, not on each keystroke in the
  // form. Until the catalog has data the picker has no options.
  const products = useMemo(() => goods?.map(productOption) ?? [], [goods]);
  const item = goods?.find((candidate) => candidate.itemId === itemId);
  const place = placeOf(values);
  // The stock is read again when product, branch, warehouse or compared day changes. Typing a
  // quantity or a reason does not trigger it, nor does changing the day of an addition, as that is
  // compared with today.
  const held = useResource<BranchStock | undefined>(
    async () => (itemId ? readStockAt(itemId, place, comparedOn(values)) : succeed(undefined)),
    [itemId, branchId, place.warehouseId, comparedOn(values)],
  );
  const texts = modeTexts();
  // A transfer needs a second location to go to.
  const modes: AdjustmentMode[] =
    locations.length > 1 ? ['set', 'add', 'remove', 'transfer'] : ['set', 'add', 'remove'];

  return (
    <>
      <PickerField
        id="adj_item"
        label={WORDS.product()}
        wide
        required={lang('Select a product.', 'Chagua bidhaa.')}
        options={products}
        limit={12}
        noMatch={lang('No products found', 'Hakuna bidhaa')}
        field={fields.itemId}
      />
      <SelectField
        id="adj_branch"
        label={WORDS.branch()}
        options={branchOptions(locations)}
        field={fields.branchId}
        onChange={(chosen) => form.set(transferEnds(locations, defaultIn(locations, chosen)?.id, toId))}
      />
      {(mode === 'transfer' || (locations.length > 1 && keepsStockByShop.value)) && (
        <SelectField
          id="adj_from_loc"
          label={mode === 'transfer' ? lang('From', 'Kutoka') : lang('Location', 'Eneo')}
          options={locations.filter((location) => location.branchId === branchId).map(placeOption)}
          value={fromId}
          onChange={(chosen) => form.set(transferEnds(locations, chosen, toId))}
        />
      )}
      <SelectField
        id="adj_mode"
        label={lang('Adjustment', 'Marekebisho')}
        options={modes.map((value) => ({ value, label: texts[value].choice }))}
        field={fields.mode}
      />
      <Notice id="adj_stock_context" tone={held.state.value.status === 'failed' ? 'warning' : 'neutral'}>
        {stockLine(held.state.value, item, stockWords(!!place.warehouseId, comparedOn(values)))}
      </Notice>
      {mode === 'transfer' && (
        <SelectField
          id="adj_dest"
          label={lang('To', 'Kwenda')}
          options={locations.map((location) => ({ ...placeOption(location), disabled: location.id === fromId }))}
          field={fields.toId}
        />
      )}
      <NumberField
        id="adj_qty"
        label={texts[mode].label}
        hint={texts[mode].hint}
        placeholder={`${lang('e.g.', 'mf.')} ${texts[mode].example}`}
        suffix={item?.unitOfMeasure}
        nullable
        required
        min={mode === 'set' ? 0 : 0.001}
        field={fields.quantity}
      />
      {(mode === 'set' || mode === 'add') && (
        <MoneyField
          id="adj_unit_cost"
          label={lang('Unit cost', 'Gharama kwa kimoja')}
          currency={item?.currencyCode}
          value={unitCostOf(values, held.data, item)}
          hint={values.typedCost === null && isPaidFor(values, item) && paidHint(values.spent)}
          onChange={(typedCost) => form.set({ typedCost })}
        />
      )}
      <DateField label={WORDS.date()} required max={today()} field={fields.day} />
      <TextField label={lang('Reason or reference', 'Sababu au kumbukumbu')} field={fields.narration} />
      {mode !== 'transfer' && <ProjectField id="adj_projectId" field={fields.projectId} />}
    </>
  );
}
