/*
 * Defines the forms for selling coffee, ordering its release from the store and recording what was
 * released. A sale and a release order can be recorded in either order and linked from either
 * side, and picking one copies its goods into the form of the other. The usual VAT rate is worked
 * out from earlier sales of the same product form, and is exported with the loader of those sales,
 * since the rate is read directly from what has been loaded. Lists that are not loaded yet are
 * treated as empty throughout.
 */
import { useSignal } from '@preact/signals';
import { dayOfRecord, detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { batchOf } from '#contract/manufacturing/coffee/chain.ts';
import { stageNamed } from '#contract/manufacturing/coffee/stock.ts';
import { PRICE_KEY } from '#contract/manufacturing/coffee/weight-chain.ts';
import { VAT_KEY, vatRateIn } from '#contract/manufacturing/trade-lines.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { actionsOf, readFrom } from '#features/manufacturing-records/action-data.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { dateField, NOTES, textOptions } from '../../forms/common-fields.ts';
import { fillIn } from '../../forms/form-details.ts';
import { paymentMethods } from '../../forms/payment-methods.ts';
import type { FieldControlProps, FormField, FormTable, Typed } from '../../forms/plain-form.ts';
import { chargesVat, usualVat, vatOptions } from '../../forms/sale-tax.ts';
import { releases } from '../frame/coffee-log.ts';
import { customProductForms, rememberProductForm } from '../frame/device-lists.ts';
import { kgText, netWorth, ofType } from '../frame/figures.ts';
import { saleChannels } from '../frame/terms.ts';
import { coffeeForm, Hint, saveRecord } from './coffee-form.tsx';
import './selling-forms.css';
import {
  amount,
  batchField,
  choice,
  count,
  GREEN,
  gradeField,
  knownBatches,
  namedOptions,
  referenceField,
  REQUIRED,
  stageField,
  stageOptions,
  weight,
} from './fields.ts';

const MOST_SUGGESTED = 5;

/**
 * FifoNote presents the first entries of this list as the oldest, so it depends on the records
 * arriving in that order.
 */
const stored = actionsOf('coffee-warehouse-intake');

/**
 * Sales and release orders are read together because finding the sales without an order needs
 * both. A sale drops out when it names an order itself, or when an order names it.
 */
const trade = readFrom(['coffee-sale', 'coffee-release-order'], (records) => {
  // Records without a Sale ID put undefined in the set, which does no harm, as no action ID equals
  // it.
  const ordered = new Set(records.map(({ details }) => details['Sale ID']));
  return {
    sales: ofType(records, 'coffee-sale'),
    buyers: namedOptions(records, (details) => detailText(details, 'Buyer')),
    unordered: ofType(records, 'coffee-sale')
      .filter(({ actionId, details }) => !details['Release ref'] && !ordered.has(actionId))
      .toReversed(),
  };
});

/**
 * A function, not a constant, so that the suggestions come from the trade data present when the
 * fields are built.
 */
const buyerField = (): FormField => ({
  key: 'Buyer',
  sw: 'Mnunuzi',
  kind: 'suggest',
  options: trade.data?.buyers ?? [],
  ofPeople: true,
  required: true,
});

const anyBatchField = () =>
  batchField({ placeholder: lang('The oldest unless you choose one', 'La zamani zaidi usipochagua') });

/**
 * The reference is the option's value, and fromOrder and outstandingOf use it to find the order
 * again; the first order with that reference is the one they take.
 */
const orderOptions = () =>
  (releases.data ?? []).map(({ reference, order, outstanding }) => ({
    value: reference,
    label: reference,
    sub: detailText(order.details, 'Buyer'),
    aside: kgText(outstanding),
  }));

/** Those without a grade or a batch must not keep the ones of the sale or order that was picked before. */
const goodsOf = (details: Details): Typed =>
  Object.fromEntries(['Buyer', 'Grade', 'Batch', 'Stage'].map((key) => [key, detailText(details, key)]));

/**
 * Turns the sale into the goods of an order: a sale of 300 kg without a stage becomes green coffee
 * with 300 as the ordered weight.
 */
function fromSale(typed: Typed, saleId: string): Typed {
  const sale = trade.data?.unordered.find(({ actionId }) => actionId === saleId)?.details ?? {};
  const stage = detailText(sale, 'Stage') || GREEN;
  // A known stage is written by its English name, whatever form the record used; a name the
  // company made up has no entry and is kept as it stands.
  const goods = { ...goodsOf(sale), Stage: stageNamed(stage)?.en ?? stage };
  // The last argument is true just when a sale was picked, so going back to None is handled
  // differently from choosing a sale.
  return fillIn(typed, 'Sale ID', { ...goods, 'Ordered kg': detailText(sale, 'Kg sold') }, Boolean(saleId));
}

/**
 * Copies the goods but no weight, unlike fromSale: an order may be sold in parts, so the kilograms
 * sold are left to the user.
 */
function fromOrder(typed: Typed, picked: string): Typed {
  const order = releases.data?.find(({ reference }) => reference === picked)?.order.details ?? {};
  return fillIn(typed, 'Release ref', goodsOf(order), true);
}

/**
 * Proposes all that is left of the order, so 350 kg outstanding fills in '350'. Nothing left, or
 * an unknown order, gives a blank instead of a zero.
 */
function outstandingOf(typed: Typed, picked: string): Typed {
  const outstanding = releases.data?.find(({ reference }) => reference === picked)?.outstanding;
  return fillIn(typed, 'Release ref', { 'Released kg': outstanding ? String(outstanding) : '' });
}

/** With the company's own forms, of which a colleague may have named the chosen one on another device. */
function soldStages(chosen = ''): Option[] {
  // The chosen name is added when it is not a known stage. Otherwise a release order filled from a
  // sale could hold a product form that its own list does not offer.
  return [...stageOptions(), ...textOptions([...customProductForms(), stageNamed(chosen) ? '' : chosen])];
}

/** Most sales are of green coffee, so the field is folded away. */
function SaleStageControl({ label, value, set }: FieldControlProps) {
  const isOpen = useSignal(false);
  // A value keeps the field in view even if the button was not used, for example when picking a
  // release order has filled the stage.
  const isShown = isOpen.value || Boolean(value);
  // Works from what is shown, not from isOpen: with a filled stage isOpen may still be false, and
  // flipping it would leave the field open. Hiding also clears the stage, since a remaining value
  // would show the field again at once.
  function toggle() {
    isOpen.value = !isShown;
    if (isShown) set({ Stage: '' });
  }
  return (
    <Stack gap="small">
      <Button id="mfSaleStageToggle" variant="link" size="small" class="sale-stage-toggle" onClick={toggle}>
        {isShown
          ? lang('− Hide product form field', '− Ficha uga wa hatua ya bidhaa')
          : lang(
              '+ Selling a different product form (cherry, wet parchment, roasted, custom…)',
              '+ Unauza hatua tofauti ya bidhaa (cherry, parchment mbichi, iliyochomwa, maalum…)',
            )}
      </Button>
      {isShown && (
        <SuggestField label={label} options={soldStages()} value={value} onChange={(Stage) => set({ Stage })} />
      )}
    </Stack>
  );
}

function SaleNote({ typed }: { typed: Typed }) {
  const revenue = netWorth(typed, 'Kg sold');
  // The price typed includes the tax, so VAT is the full amount less the net revenue. At a rate of
  // 18%, 100 kg at 11,800 comes to 1,180,000, of which 1,000,000 is revenue and 180,000 is VAT.
  const vat = detailNumber(typed, 'Kg sold') * detailNumber(typed, PRICE_KEY) - revenue;
  // A blank stage is not an own form: it stands for green coffee, as in formSold.
  const isOwnForm = typed.Stage && !stageNamed(typed.Stage);
  return (
    <Hint
      pieces={[
        revenue > 0
          ? lang('Revenue ', 'Mapato ') + moneyText(revenue, typed.Currency)
          : lang('Without a price, revenue is posted when one is added.', 'Bila bei, mapato hutumwa bei ikiwekwa.'),
        vatRateIn(typed) > 0 && vat > 0 && `VAT ${moneyText(vat, typed.Currency)}`,
        isOwnForm &&
          lang(
            'A product stage that you named yourself is not in the stock ledger.',
            'Hatua yako maalum haimo kwenye leja ya stoki.',
          ),
      ]}
    />
  );
}

/**
 * A reminder, not a check: it does not restrict which batch is released. It stays away while there
 * are no intakes or they have not loaded.
 */
function FifoNote() {
  const oldest = stored.data?.slice(0, MOST_SUGGESTED) ?? [];
  if (oldest.length === 0) return null;
  return (
    <Notice id="coffeeFifoHint" title={lang('FIFO — release oldest first:', 'FIFO — toa za zamani kwanza:')}>
      {oldest.map(({ actionId, details, createdAt }) => (
        <div key={actionId}>
          {dotted(
            batchOf(details) || '—',
            kgText(detailNumber(details, 'Parchment kg')),
            detailText(details, 'Storage location'),
            formatCalendarDate(createdAt),
          )}
        </div>
      ))}
    </Notice>
  );
}

/**
 * Lets other forms wait for the sales without handing them the whole trade source.
 */
export const loadSales = () => trade.load();

/**
 * Groups sales for the usual VAT rate. A blank stage counts as green coffee, so records with the
 * stage left out and those that name it fall into one group.
 */
const formSold = (details: Details) => detailText(details, 'Stage') || GREEN;

/** In percent. Unprocessed farm goods may be exempt, so a first sale starts without tax. */
export const usualVatOf = (sale: Details) => usualVat(formSold(sale), trade.data?.sales ?? [], formSold, 0);

/**
 * The rates become text because form values are text, and the initial value is converted the same
 * way so that it matches an option. The field is rebuilt from the typed values, so another product
 * form can bring another usual rate.
 */
function vatField(typed: Typed): FormField {
  const usual = usualVatOf(typed);
  const options = vatOptions(usual).map(({ value, label }) => ({ value: String(value), label }));
  return choice(VAT_KEY, 'VAT', options, { en: 'VAT', initial: String(usual) });
}

export const SELLING_FORMS: FormTable = {
  ...coffeeForm('coffee-sale', [knownBatches, trade, releases], {
    hasCurrency: true,
    renews: [{ renew: () => chargesVat() && inventory.renew(60_000) }],
    // Entries that come out false leave their field off the form: VAT when the company charges
    // none, the release order when there are none to offer. The price is not required, so a sale
    // can be recorded first and priced later.
    fields: (typed) => [
      buyerField(),
      choice('Channel', 'Njia', saleChannels.options()),
      anyBatchField(),
      gradeField(typed),
      weight('Kg sold', 'Kilo zilizouzwa', REQUIRED),
      amount(PRICE_KEY, 'Bei kwa kilo'),
      chargesVat() && vatField(typed),
      dateField(),
      choice('Payment method', 'Njia ya kulipa', [
        { value: '', label: lang('Not paid yet', 'Bado haijalipwa') },
        ...paymentMethods.options(),
      ]),
      orderOptions().length > 0 && {
        key: 'Release ref',
        en: 'Release order',
        sw: 'Oda ya kutoa',
        kind: 'select',
        options: [{ value: '', label: lang('None', 'Hakuna') }, ...orderOptions()],
        hint: lang(
          'Its shipments and this sale leave the stock once.',
          'Usafirishaji wake na mauzo haya hutoka kwenye stoki mara moja tu.',
        ),
        onPick: (picked) => fromOrder(typed, picked),
      },
      {
        key: 'Stage',
        en: 'Product form',
        sw: 'Hatua ya bidhaa',
        kind: 'custom',
        Control: SaleStageControl,
        options: soldStages(),
      },
      NOTES,
    ],
    Note: SaleNote,
    // The name of an own product form is remembered before the record is sent, so it does not
    // depend on the save going through.
    save(details) {
      const stage = detailText(details, 'Stage');
      if (!stageNamed(stage)) rememberProductForm(stage);
      return saveRecord('coffee-sale', details);
    },
  }),
  ...coffeeForm('coffee-release-order', [knownBatches, trade], {
    // The sale is optional, and picking one fills the fields below. Its ID, once stored with the
    // order, takes that sale out of the list offered here next time.
    fields: (typed) => [
      {
        key: 'Sale ID',
        en: 'For a sale already recorded',
        sw: 'Kwa mauzo yaliyokwisha rekodiwa',
        kind: 'select',
        wide: true,
        options: [
          { value: '', label: lang('None', 'Hakuna') },
          ...(trade.data?.unordered ?? []).map((sale) => ({
            value: sale.actionId,
            label: dotted(
              detailText(sale.details, 'Buyer'),
              kgText(detailNumber(sale.details, 'Kg sold')),
              formatCalendarDate(dayOfRecord(sale)),
            ),
          })),
        ],
        onPick: (picked) => fromSale(typed, picked),
      },
      buyerField(),
      referenceField('Release ref', 'Order number', 'Namba ya oda'),
      weight('Ordered kg', 'Kilo zilizoagizwa', REQUIRED),
      stageField(soldStages(typed.Stage)),
      gradeField(typed),
      anyBatchField(),
      { key: 'Permit ref', sw: 'Namba ya kibali' },
      { key: 'Required date', sw: 'Inahitajika tarehe', kind: 'date' },
      NOTES,
    ],
  }),
  ...coffeeForm('coffee-release-fulfil', [knownBatches, releases, stored], {
    // The order is required and the weight stays editable, so one order can be fulfilled in
    // several releases, each starting from what is still outstanding.
    fields: (typed) => [
      {
        key: 'Release ref',
        sw: 'Kumb. ya oda',
        kind: 'select',
        options: orderOptions(),
        required: true,
        onPick: (picked) => outstandingOf(typed, picked),
      },
      weight('Released kg', 'Kilo zilizotolewa', REQUIRED),
      dateField(),
      anyBatchField(),
      count('Bag count', 'Idadi ya magunia'),
      { key: 'Vehicle reg', sw: 'Namba ya gari' },
      { key: 'Container no', sw: 'Namba ya kontena' },
    ],
    Note: FifoNote,
  }),
};
