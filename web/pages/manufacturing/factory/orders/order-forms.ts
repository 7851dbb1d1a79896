/*
 * Describes the forms for production work as data: ORDER_FORMS maps a flow name to a title,
 * fields, and the lists the form needs or renews. The helpers above it build single fields from
 * what has been typed so far, often through orderIn, which turns the typed order number into a
 * loaded order. That order then supplies product names, quantities, hints and recipe rows. Two of
 * the forms also take their validate and save from countedAsStock, so a quantity is turned into
 * the stock's own unit before it is posted.
 */
import { roundQuantity } from '#contract/inventory/stock.ts';
import { detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { isSameName } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { postAction } from '#features/manufacturing-records/action-data.ts';
import { stockedGoods } from '#features/manufacturing-records/name-mark.tsx';
import { inStockUnit, unitProblem } from '#features/manufacturing-records/stock-units.ts';
import { materialLines } from '#features/menu-catalogue/catalogue-data.ts';
import { onlyMatch } from '#ui/form/options/options.ts';
import { dateField, NOTES, textOptions } from '../../forms/common-fields.ts';
import { fillIn } from '../../forms/form-details.ts';
import type { FormField, FormTable, PlainForm, Typed } from '../../forms/plain-form.ts';
import { orders, products } from '../factory-data.ts';
import { productOf } from './order-steps.ts';
import { faultOutcomes, isOpen, qualityResults, quantityText, statusOf } from './order-terms.ts';

/**
 * Undefined while the orders have not loaded, or when the typed number is blank or unknown, so
 * callers need a fallback.
 */
const orderIn = (typed: Typed) => orders.data?.find(({ orderNumber }) => orderNumber === typed[ORDER_KEY]);

/**
 * Serves twice in a new order: as the first value of Unit, and as the unit to go back to when the
 * product has none in stock.
 */
const USUAL_UNIT = 'pcs';

const ORDER_LABEL = { key: ORDER_KEY, sw: 'Oda ya uzalishaji' };

/** A step of production needs an open order, or the closed one in hand; any other record may name any order, or none. */
function orderField(isStep: boolean, inHand?: string): FormField {
  // Material issue passes the typed number as the order in hand, so an order that is already
  // closed stays selectable there. The quality check and the batch close pass none, and so list
  // open orders alone.
  const options = (orders.data ?? [])
    .filter((order) => !isStep || isOpen(order) || order.orderNumber === inHand)
    .map((order) => ({
      value: order.orderNumber,
      label: dotted(order.orderNumber, order.productName),
      aside: quantityText(order),
    }));
  // A record that is no step gets a blank first choice, which makes the order optional. Choosing
  // an order there also passes its product name on to the Product field, which the step forms do
  // not have.
  return {
    ...ORDER_LABEL,
    kind: 'select',
    options: isStep ? options : [{ value: '', label: '—' }, ...options],
    required: isStep,
    hint: isStep && options.length === 0 ? lang('There is no open order.', 'Hakuna oda iliyo wazi.') : undefined,
    fills: isStep ? undefined : (typed) => productOf(typed, orderIn(typed)?.productName),
    wide: true,
  };
}

/**
 * The literal type of kind is kept so that the result can be spread into a FormField; widened to
 * string it would no longer fit.
 */
const suggested = (key: string, sw: string, texts: readonly (string | undefined)[] = []) => ({
  key,
  sw,
  kind: 'suggest' as const,
  options: textOptions(texts),
});

/** A longer name may begin with that of other goods, whose unit then gives way again. */
function unitOfStock(typed: Typed, otherwise: string): Typed {
  // An empty unit counts as no unit at all. A product stocked in kg gives Unit "kg" with the flag
  // true; one not found in stock gives the fallback, such as "pcs" in a new order, with the flag
  // false.
  const unit = stockedGoods().find(({ value }) => isSameName(value, typed['Product'] ?? ''))?.unit;
  return fillIn(typed, 'Product', { Unit: unit || otherwise }, Boolean(unit));
}

/** The stock of a product is counted in one unit, whichever its order or its loss was typed in. */
const countedAsStock = (flow: string, quantityKey: string): Pick<PlainForm, 'validate' | 'save'> => ({
  // Missing fields are checked as empty text, and an inventory that has not loaded as an empty
  // list.
  validate: ({ Product: name = '', Unit: unit = '' }) => unitProblem([{ name, unit }], inventory.data ?? []),
  save(details) {
    const [name, unit] = [detailText(details, 'Product'), detailText(details, 'Unit')];
    // The form's own quantity key is read here and written back below, so it must be the key of
    // that form's quantity field.
    const counted = inStockUnit({ name, unit, qty: detailNumber(details, quantityKey) }, inventory.data ?? []);
    // Quantity and unit are replaced together, since one without the other would record a wrong
    // amount. If 500 g comes back as 0.5 kg, the details carry "0.5" and "kg". With the unit
    // unchanged this is false, and spreading false adds nothing.
    const inStock = counted.unit !== unit && { [quantityKey]: String(counted.qty), Unit: counted.unit };
    return postAction(flow, { ...details, ...inStock });
  },
});

/** What the plant sells, and the goods of Inventory. */
function productField({ Product: typed = '' }: Typed, usualUnit = ''): FormField {
  // The same goods may be known to the catalogue, to the stock or to both, so the suggestions draw
  // on the two lists.
  const field = suggested('Product', 'Bidhaa', [
    ...(products.data ?? []).map(({ name }) => name),
    ...stockedGoods().map(({ value }) => value),
  ]);
  // Blank text is not matched, so an untouched field shows no hint. The hint needs a single match
  // whose name differs from the typed one; a name typed in full gets none.
  const meant = typed.trim() ? onlyMatch(field.options, typed)?.label : undefined;
  const isOther = meant && !isSameName(meant, typed);
  const hint = isOther && lang(`If it is ${meant}, choose it in the list.`, `Kama ni ${meant}, ichague kwenye orodha.`);
  return { ...field, required: true, hint: hint || undefined, fills: (now) => unitOfStock(now, usualUnit) };
}
const unitField = (): FormField => suggested('Unit', 'Kipimo', ['pcs', 'kg', 'litre', 'bag', 'carton']);
/**
 * The minimum rules out zero and negative amounts. A caller can spread the field and override
 * parts of it, as the order update does with required.
 */
const quantityField = (key: string, sw: string): FormField => ({ key, sw, kind: 'number', min: 0.01, required: true });

/** The product's recipe, for the whole order. */
function materialsFor(typed: Typed) {
  // Without an order the planned quantity is 0, and an unknown product has an empty recipe.
  const { productName = '', plannedQuantity = 0 } = orderIn(typed) ?? {};
  const recipe = products.data?.find(({ name }) => isSameName(name, productName))?.recipe ?? [];
  // A recipe row of 0.25 for a planned 40 gives 10. A row whose amount is missing or comes to 0
  // stays in the list with null as its quantity, so the material is still named.
  const rows = recipe.map((row) => ({ ...row, qty: roundQuantity((row.qty ?? 0) * plannedQuantity) || null }));
  // With no rows there is nothing to offer, which undefined stands for.
  return rows.length > 0 ? { label: lang('Fill from the recipe', 'Jaza kutoka kwenye mapishi'), rows } : undefined;
}

/**
 * The keys are the flow names by which other modules open these forms, such as the steps of an
 * order and the shortcuts of a role, so a key has to change there too. Where countedAsStock is
 * spread, its first argument repeats the key, as the record is posted under that name.
 */
export const ORDER_FORMS: FormTable = {
  'production-order': {
    ...countedAsStock('production-order', 'Planned qty'),
    title: () => lang('New production order', 'Oda mpya ya uzalishaji'),
    renews: [inventory],
    // Lines and shifts are free text, suggested from those of the loaded orders.
    fields: (typed) => [
      { ...productField(typed, USUAL_UNIT), wide: true },
      quantityField('Planned qty', 'Kiasi kilichopangwa'),
      { ...unitField(), initial: USUAL_UNIT },
      { key: 'Due date', sw: 'Tarehe ya mwisho', kind: 'date' },
      suggested(
        'Line',
        'Laini',
        orders.data?.map(({ lineLabel }) => lineLabel),
      ),
      suggested(
        'Shift',
        'Zamu',
        orders.data?.map(({ shiftLabel }) => shiftLabel),
      ),
      NOTES,
    ],
  },
  'order-update': {
    title: () => lang('Update order', 'Sasisha oda'),
    needs: orders,
    renews: [orders],
    // The order cannot be changed here, so the form relies on being opened with its number.
    fields(typed) {
      const order = orderIn(typed);
      const options = [
        { value: 'planned', label: lang('Planned', 'Imepangwa') },
        { value: 'in progress', label: lang('In Progress', 'Inaendelea') },
        { value: 'hold', label: lang('Hold', 'Imesimamishwa') },
      ];
      // The option is written "in progress" but statusOf answers "in_progress", so the space is
      // replaced before the two are compared. Without that, a running order would start out as
      // planned.
      const initial =
        options.find(({ value }) => order && value.replace(' ', '_') === statusOf(order))?.value ?? 'planned';
      // The present quantity is shown as a placeholder and not as a value, so the field starts
      // empty and may stay so.
      return [
        { ...ORDER_LABEL, kind: 'fixed', required: true, hint: order?.productName, wide: true },
        { key: 'New status', sw: 'Hali mpya', kind: 'select', options, initial, required: true },
        {
          ...quantityField('Planned qty', 'Kiasi kilichopangwa'),
          required: false,
          placeholder: String(order?.plannedQuantity ?? ''),
        },
      ];
    },
  },
  'material-issue': {
    title: () => lang('Issue materials', 'Toa malighafi'),
    subtitle: () =>
      lang('Their cost moves from stock into the batch.', 'Gharama yake inahama kutoka stoki kwenda kwenye kundi.'),
    needs: orders,
    renews: [orders],
    items: { label: () => lang('Materials', 'Malighafi'), offer: materialsFor },
    fields: (typed) => [orderField(true, typed[ORDER_KEY]), dateField(), NOTES],
  },
  'qc-check': {
    title: () => lang('Quality check', 'Ukaguzi wa ubora'),
    subtitle: () =>
      lang(
        'A check cannot be corrected. A later one replaces it.',
        'Ukaguzi haurekebishwi. Wa baadaye unachukua nafasi yake.',
      ),
    needs: orders,
    renews: [orders],
    // Pending is what an order shows while it has no known result, so it is not offered as the
    // outcome of a check.
    fields: () => [
      orderField(true),
      {
        key: 'Result',
        sw: 'Matokeo',
        kind: 'cards',
        options: qualityResults.options().filter(({ value }) => value !== 'pending'),
        required: true,
      },
      { key: 'Checked qty', sw: 'Kiasi kilichokaguliwa', kind: 'number' },
      { key: 'Inspector', sw: 'Mkaguzi' },
      NOTES,
    ],
  },
  'batch-close': {
    title: () => lang('Close batch', 'Funga kundi'),
    subtitle: () =>
      lang(
        'What was made goes into stock, at the cost of its materials.',
        'Kilichozalishwa kinaingia stoki, kwa gharama ya malighafi zake.',
      ),
    needs: orders,
    renews: [orders],
    // The actual quantity starts at the planned one, to be corrected to what was made. The unit is
    // only a hint, taken from the order, because this form has no Unit field.
    fields: (typed) => [
      orderField(true),
      {
        ...quantityField('Actual qty', 'Kiasi halisi'),
        initial: String(orderIn(typed)?.plannedQuantity ?? ''),
        hint: orderIn(typed)?.unitLabel,
      },
      dateField(),
      NOTES,
    ],
  },
  'scrap-rework': {
    ...countedAsStock('scrap-rework', 'Quantity'),
    title: () => lang('Scrap or rework', 'Uharibifu au kurudia'),
    subtitle: () =>
      lang(
        'What is scrapped leaves the stock, as far as any is there, and a dish as its ingredients, unless it is of an order that is still open.',
        'Kinachotupwa kinatoka kwenye stoki, kwa kadiri kilichopo, na chakula hutoka kama viungo vyake, isipokuwa cha oda ambayo bado iko wazi.',
      ),
    renews: [orders, inventory],
    // No usual unit is passed, so a product without a stock unit falls back to an empty one. The
    // order field is left out while there are no orders to name.
    fields: (typed) => [
      productField(typed),
      {
        key: 'Outcome',
        sw: 'Hatua',
        kind: 'select',
        initial: 'Scrap',
        options: faultOutcomes.options(),
      },
      quantityField('Quantity', 'Kiasi'),
      unitField(),
      dateField(),
      Boolean(orders.data?.length) && orderField(false),
      { key: 'Reason', sw: 'Sababu', kind: 'long', required: true },
    ],
  },
  'procurement-need': {
    title: () => lang('Shortage request', 'Ombi la upungufu'),
    // Names come from the materials and not from the products, and choosing one does not fill in
    // the unit.
    fields: () => [
      {
        ...suggested(
          'Material',
          'Malighafi',
          materialLines.data?.map(({ name }) => name),
        ),
        required: true,
      },
      { key: 'Needed by', sw: 'Inahitajika kufikia', kind: 'date' },
      quantityField('Quantity', 'Kiasi'),
      unitField(),
      NOTES,
    ],
  },
  'dispatch-confirm': {
    title: () => lang('Confirm dispatch', 'Thibitisha usafirishaji'),
    renews: [orders, inventory],
    subtitle: () =>
      lang('Stock leaves the books with its sale, not here.', 'Stoki inatoka vitabuni kwa mauzo yake, si hapa.'),
    // The order is optional and may be a closed one, which is the kind that the steps of an order
    // lead here.
    fields: (typed) => [
      productField(typed),
      quantityField('Quantity', 'Kiasi'),
      { key: 'Customer', sw: 'Mteja', required: true },
      { key: 'Destination', sw: 'Inakokwenda' },
      { key: 'Vehicle reg', sw: 'Namba ya gari' },
      { key: 'Driver', sw: 'Dereva' },
      dateField(),
      orderField(false),
      NOTES,
    ],
  },
};
