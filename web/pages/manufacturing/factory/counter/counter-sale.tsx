/*
 * Runs the counter sale dialog: a shelf of products on one side, the cart with customer, date and
 * payment on the other. A tap on a product settles its price and VAT and puts it in the shared
 * cart signal, the cart rows edit that signal through replaceLine, and submitting the form hands
 * the payment to chargeCart. Because the cart lives outside the dialog, closing it keeps the
 * lines. A line that was sent without a clear answer is locked here, as it can only be sent again
 * unchanged.
 */
import { useComputed } from '@preact/signals';
import { Trash2 } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { plainNumber } from '#contract/manufacturing/action.ts';
import { soldRow } from '#contract/manufacturing/trade-lines.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { pause } from '#core/time/pause.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { actionList } from '#features/manufacturing-records/action-data.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { ItemPicture } from '#features/menu-catalogue/item-picture.tsx';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm, vxPrompt } from '#ui/overlay/questions.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { paymentMethods } from '../../forms/payment-methods.ts';
import { chargesVat, STANDARD_VAT_PCT, usualVat, vatOptions } from '../../forms/sale-tax.ts';
import { modeWords } from '../mode-words.ts';
import { type CostedProduct, costedProducts } from '../products/product-columns.ts';
import { type CartLine, cartTotal, withOneMore } from './cart.ts';
import { cart, chargeCart, replaceLine } from './charge.ts';
import './counter-sale.css';

/**
 * Caps the cards drawn at once. The search filters before the cut, so products beyond the first 60
 * can still be found.
 */
const MOST_CARDS = 60;
/**
 * With 11 products there is no search box; from 12 on there is.
 */
const SEARCHED_FROM = 12;
/**
 * How long the success notice stays up before the dialog closes.
 */
const POSTED_MS = 900;

/** Newest first. */
const latestSales = actionList({ type: 'sale-record', limit: 200 });

/** What the usual VAT of a product rests on. */
const loadRates = async () => chargesVat() && Promise.all([inventory.load(), latestSales.load()]);

/**
 * Works out price and VAT before touching the cart, so giving up at the price question leaves it
 * as it was.
 */
async function addToCart({ name, price, cost }: CostedProduct): Promise<void> {
  const question = lang('Enter unit price for ', 'Weka bei ya kipimo kimoja cha ') + name;
  // A missing price and a price of 0 both lead to the question, and an answer that is no number
  // becomes 0.
  const unitPrice = price || (plainNumber(await vxPrompt(question, '')) ?? 0);
  // Without a price above zero nothing is added.
  if (unitPrice <= 0) return;
  // The usual VAT is drawn from these lists, so they are awaited first; a company that charges no
  // VAT goes straight on.
  await loadRates();
  // The list comes newest first and is turned to oldest first for usualVat. toReversed makes a
  // copy, so the cached list keeps its order. If the sales could not be loaded, an empty list is
  // used.
  const sales = latestSales.data?.toReversed() ?? [];
  const vat = usualVat(name, sales, (details) => soldRow(details).name, STANDARD_VAT_PCT);
  // The cart is read only now, after the waiting, so lines added in the meantime are not lost. The
  // vat key is left out, not set to undefined, where none is charged. A second tap at the same
  // price raises the quantity of the line already there, which keeps the VAT chosen on it.
  cart.value = withOneMore(cart.value, { name, unitPrice, costPrice: cost, ...(chargesVat() && { vat }) });
}

function Shelf({ products, disabled }: { products: CostedProduct[]; disabled: boolean }) {
  // Stands before the early return, because hooks must run in the same order on each render, also
  // when the list goes from empty to filled.
  const [typed, setTyped] = useState('');
  if (products.length === 0) {
    // The button to add a product appears only if flowAction gives an action.
    const add = flowAction('menu-item', modeWords().addProduct);
    return (
      <EmptyState compact action={add && <Button onClick={add.run}>{add.label}</Button>}>
        {modeWords().nothingToSell}
      </EmptyState>
    );
  }
  // Both sides go through nameKey, so the typed text is compared in the same form as the names.
  const shown = products.filter(({ name }) => nameKey(name).includes(nameKey(typed))).slice(0, MOST_CARDS);
  return (
    <Stack gap="small">
      {products.length >= SEARCHED_FROM && <SearchBox value={typed} onInput={setTyped} />}
      <div id="mfSaleCatalog" class="counter-shelf">
        {shown.map((product) => (
          <button
            key={product.id}
            type="button"
            class="counter-item"
            disabled={disabled}
            onClick={() => void addToCart(product)}
          >
            {product.imageUrl && <ItemPicture item={{ ...product, name: '' }} size="strip" />}
            <Text strong>{product.name}</Text>
            <Text tone="neutral" size="small">
              {product.price ? moneyText(product.price) : '—'}
            </Text>
          </button>
        ))}
      </div>
    </Stack>
  );
}

async function removeLine(line: CartLine): Promise<void> {
  const question = lang(
    'This sale may already be booked, and removing it does not cancel it. Remove it from the cart?',
    'Mauzo haya huenda yameshasajiliwa, na kuyaondoa hakuyaghairi. Yaondoe kikapuni?',
  );
  // An ordinary line goes at once, and the question is put only for an unconfirmed one.
  // replaceLine without a replacement takes the line out.
  if (!line.unconfirmed || (await vxConfirm(question))) replaceLine(line);
}

/**
 * Shows one cart row. An unconfirmed line keeps its quantity and VAT fixed because sell sends its
 * saved details again: a new figure here would change the total on screen but not the sale.
 * Removing it stays possible. A quantity of 0 is accepted and leaves the row in the cart, where
 * chargeCart passes over it and clears it once the other lines are sold; a negative one is
 * ignored.
 */
function Line({ line, disabled }: { line: CartLine; disabled: boolean }) {
  return (
    <li class="counter-line">
      <Stack gap="none" align="start">
        <Text strong>{line.name}</Text>
        {line.unconfirmed && <Badge tone="warning">{lang('Not confirmed', 'Haijathibitishwa')}</Badge>}
        <Text
          tone="neutral"
          size="small"
        >{`${line.qty} × ${formatQuantity(line.unitPrice)} = ${moneyText(line.qty * line.unitPrice)}`}</Text>
        {line.vat !== undefined && !disabled && !line.unconfirmed && (
          <FilterSelect
            label={`VAT: ${line.name}`}
            options={vatOptions(line.vat)}
            value={line.vat}
            onChange={(vat) => replaceLine(line, { ...line, vat })}
          />
        )}
      </Stack>
      <NumberField
        aria-label={`${WORDS.quantity()}: ${line.name}`}
        value={line.qty}
        min={0}
        disabled={disabled || line.unconfirmed !== undefined}
        onChange={(qty) => qty >= 0 && replaceLine(line, { ...line, qty })}
      />
      <IconButton
        icon={Trash2}
        size="small"
        label={`${WORDS.remove()}: ${line.name}`}
        disabled={disabled}
        onClick={() => void removeLine(line)}
      />
    </li>
  );
}

/**
 * Reading cart.value while drawing subscribes this part to the cart, so rows and total follow each
 * change. Rows are keyed by line id, and a failed sale gives its line the id it was sent with, so
 * that row may be mounted anew.
 */
function CartLines({ disabled }: { disabled: boolean }) {
  return (
    <>
      {cart.value.length === 0 && <Text tone="neutral">{lang('The cart is empty.', 'Kikapu ni kitupu.')}</Text>}
      <ul class="plain-list">
        {cart.value.map((line) => (
          <Line key={line.id} line={line} disabled={disabled} />
        ))}
      </ul>
      {cart.value.some(({ unconfirmed }) => unconfirmed) && (
        <Notice tone="warning">
          {lang(
            'No reply came. Charge again: an unconfirmed line goes as it first did, with its customer and payment, and is booked once.',
            'Jibu halikufika. Lipisha tena: mstari usiothibitishwa unatumwa kama mwanzo, na mteja na malipo yake, na unasajiliwa mara moja.',
          )}
        </Notice>
      )}
      <Row justify="between">
        <Text strong>{WORDS.total()}</Text>
        <strong id="mfSaleTotal" class="figure">
          {moneyText(cartTotal(cart.value))}
        </strong>
      </Row>
    </>
  );
}

function CounterSale({ close }: { close: () => void }) {
  useFresh(costedProducts, 30_000);
  // Starts loading the VAT lists when the dialog opens, so that the first tap has less to wait
  // for. The void matters: an effect must not return a promise, since its return value is taken as
  // the cleanup.
  useEffect(() => void loadRates(), []);
  // Lines with quantity 0 do not count, so a cart that holds only those cannot be charged. As a
  // computed value it redraws the dialog only when the answer changes, not at each change of
  // quantity.
  const hasGoods = useComputed(() => cart.value.some(({ qty }) => qty > 0));
  const form = useForm({
    initial: { customer: '', method: 'Cash', date: today() },
    submit: chargeCart,
    // Runs once chargeCart reports success, by which time the sold lines have left the cart. The
    // dialog stays a moment so that the notice can be read.
    onSaved() {
      toast(lang('Sale posted. Auto-posted to Accounting.', 'Mauzo yamesajiliwa. Yameingia kwenye Uhasibu.'));
      void pause(POSTED_MS).then(close);
    },
  });
  const isPosted = form.saved.value;
  // Stays true from the success until the dialog closes, so nothing can be added or changed during
  // the pause.
  const isBusy = form.busy.value || isPosted;
  return (
    <FormDialog
      form={form}
      title={lang('Counter sale', 'Mauzo ya kaunta')}
      description={modeWords().tapToSell}
      size="wide"
      submitLabel={lang('Charge', 'Lipisha')}
      submitDisabled={!hasGoods.value}
    >
      {isPosted && (
        <Notice tone="success">
          {lang('Sale posted. Accounting updated.', 'Mauzo yamesajiliwa. Uhasibu umesasishwa.')}
        </Notice>
      )}
      <div class="counter">
        <Loaded resource={costedProducts}>{(products) => <Shelf products={products} disabled={isBusy} />}</Loaded>
        <Stack gap="small" class="counter-cart">
          <CartLines disabled={isBusy} />
          <TextField id="mfSaleCustomer" label={WORDS.customer()} field={form.fields.customer} />
          <DateField id="mfSaleDate" label={WORDS.date()} field={form.fields.date} required />
          <SelectField<string>
            id="mfSalePayment"
            label={lang('Payment method', 'Njia ya kulipa')}
            field={form.fields.method}
            options={paymentMethods.options()}
          />
        </Stack>
      </div>
    </FormDialog>
  );
}

/**
 * Each opening starts with a fresh form, today's date and cash, but with the cart as it was left.
 */
export function openCounterSale(): void {
  void openDialog((close) => <CounterSale close={close} />);
}
