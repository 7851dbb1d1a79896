/*
 * Opens two form dialogs that change how a hosting service is billed: one moves it to another
 * product, the other edits its recurring amount, cycle and next due date. In the package dialog, a
 * picked product mounts a quote request, and its result travels back up through a callback to
 * preselect when the client is charged. That preselection stops once somebody picks a mode by
 * hand. The reprice dialog has no quote; it compares the form with the stored record and sends
 * only what differs. Both put the service's present price in the description and report the
 * outcome through tell.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { cycleOf } from '#contract/hosting/billing.ts';
import type { HostingService, PackageQuote } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { cycles } from '#features/hosting-billing/terms.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { tell } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { cycleLabel, nextDueLabel, productLabel, products, recurringLabel, unlessStored } from '../frame/fields.tsx';
import { changedFields, isEmpty, numberOrNull, realDay, serviceIdOf } from '../frame/rules.ts';
import { describePackageChange, isChargeable, numbered } from './package-wording.ts';
import { readService } from './read-service.ts';

/**
 * Empty strings stand for "not picked yet" in product and "keep the present cycle" in cycle.
 */
interface Choice {
  product: string;
  cycle: string;
  /** Open while the price is on its way, unless somebody has chosen. */
  mode: 'prorata_now' | 'at_renewal' | '';
  /**
   * Reaches the server only with at_renewal; submit leaves it out when charging now.
   */
  pushToModule: boolean;
  /**
   * Null means no override: it is left out of the request, and the new plan's price is used.
   */
  amount: number | null;
}

/**
 * A function rather than a constant, so lang runs when the text is needed and not once at module
 * load.
 */
const failed = () => lang('Failed', 'Imeshindwa');
const amountRule = () => lang('Enter a recurring amount of zero or more.', 'Weka kiasi cha sifuri au zaidi.');

/**
 * A cycle name that cycleOf does not recognise is passed to the label lookup as it stands, and
 * with no name at all the text ends in the plain word "cycle".
 */
function priceFor(amount: number | null, currency?: string, cycleName?: string): string {
  const cycle = cycleName ? cycles.label(cycleOf(cycleName) ?? cycleName).toLowerCase() : lang('cycle', 'mzunguko');
  return `${formatMoney(amount, currency)} / ${cycle}`;
}

/**
 * Dropping empty parts before the join keeps a service without a name from ending in a dangling
 * dash.
 */
function summaryOf(service: HostingService, currency?: string): string {
  const name = [`${lang('Service', 'Huduma')} #${serviceIdOf(service)}`, service.name].filter(Boolean).join(' — ');
  const price = priceFor(numberOrNull(service.recurringamount), currency, service.billingcycle);
  return `${name} · ${lang('currently', 'sasa')} ${price}`;
}

/**
 * Both dialogs start this field at an empty string, so leaving it alone sends no cycle: the
 * package dialog turns it into undefined, and the reprice dialog finds it equal to its baseline.
 */
const CycleField = ({ field }: { field: Field<string> }) => (
  <SelectField
    field={field}
    label={cycleLabel()}
    options={[{ value: '', label: lang('Keep the present cycle', 'Baki na mzunguko wa sasa') }, ...cycles.options()]}
  />
);

/**
 * Prices follow the cycle picked in the form, or the service's own cycle while none is picked. A
 * product without a price for that cycle is still listed, just without an amount.
 */
function productOptions(service: HostingService, cycleName: string) {
  const cycle = cycleOf(cycleName || service.billingcycle);
  return (products.data ?? []).map((product) => {
    const price = cycle && product.pricingByCycle?.[cycle];
    // Compared as strings, so a numeric 12 and the text "12" count as the same product. The match
    // is labelled and disabled, since moving a service to its own product is no change.
    const isCurrent = String(product.whmcsProductId) === String(service.pid);
    const parts = [
      productLabel(product),
      typeof price === 'number' && formatMoney(price, product.currency),
      isCurrent && lang('current', 'ya sasa'),
    ];
    return { value: String(product.whmcsProductId), label: parts.filter(Boolean).join(' — '), disabled: isCurrent };
  });
}

/**
 * Asks for a new quote whenever product or cycle changes, shows it, and hands it to the parent
 * through onQuote. A quote with a message or a running upgrade shows a warning in place of the
 * figures.
 */
function Quote({
  serviceId,
  currency,
  product,
  cycle,
  onQuote,
}: {
  serviceId: string;
  currency?: string;
  product: string;
  cycle: string;
  onQuote: (quote?: PackageQuote | 'loading') => void;
}) {
  const quote = useResource(
    () =>
      worded(
        connector.call('POST /whmcs-connector/services/:serviceId/package/quote', {
          params: { serviceId },
          body: { newProductId: product, newBillingCycle: cycle || undefined },
        }),
      ),
    [product, cycle],
  );
  const { status } = quote.state.value;
  // A layout effect runs before the browser paints, so the mode preselected by the parent changes
  // together with the quote on screen. While a request runs, the word "loading" is passed whatever
  // quote.data holds.
  useLayoutEffect(() => {
    onQuote(status === 'loading' ? status : quote.data);
  }, [status, quote.data]);
  return (
    <Loaded resource={quote}>
      {({ message, upgradeInProgress, dueNow, daysLeft, newRecurringAmount }) =>
        message || upgradeInProgress ? (
          <Notice tone="warning">
            {message || lang('An upgrade of this service is already under way.', 'Huduma hii tayari inapandishwa.')}
          </Notice>
        ) : (
          <Facts
            facts={[
              { label: lang('Due now', 'Kulipwa sasa'), value: formatMoney(dueNow, currency), strong: true },
              { label: lang('Days left', 'Siku zilizobaki'), value: daysLeft },
              { label: recurringLabel(), value: formatMoney(newRecurringAmount, currency) },
            ]}
          />
        )
      }
    </Loaded>
  );
}

interface PackageFieldsProps {
  service: HostingService;
  currency?: string;
  fields: Fields<Choice>;
}

/**
 * Links the quote to the mode field: Quote reports up, applyDefaultMode writes the mode, and the
 * mode decides which further fields appear.
 */
function PackageFields({ service, currency, fields }: PackageFieldsProps) {
  // A ref, because setting it needs no new render; it only has to outlive the renders between one
  // quote and the next.
  const isModeChosen = useRef(false);
  const [product, cycle] = [fields.product.value, fields.cycle.value];

  // A loading quote empties the mode, which validate refuses, so nobody submits before the price
  // is known. Then an upgrade with 5000 due now selects prorata_now, while a downgrade, a blocked
  // quote, nothing due or no quote at all selects at_renewal. After a manual choice none of this
  // applies.
  function applyDefaultMode(quote?: PackageQuote | 'loading') {
    if (isModeChosen.current) return;
    if (quote === 'loading') fields.mode.value = '';
    else fields.mode.value = isChargeable(quote) ? 'prorata_now' : 'at_renewal';
  }

  // The amount and server push fields also show while the mode is empty. Hiding them does not
  // clear their values, so submit has to drop them itself.
  return (
    <>
      <Loaded resource={products}>
        {() => (
          <SelectField
            field={fields.product}
            label={lang('New product', 'Bidhaa mpya')}
            placeholder={lang('— Pick new product —', '— Chagua bidhaa mpya —')}
            options={productOptions(service, cycle)}
          />
        )}
      </Loaded>
      <CycleField field={fields.cycle} />
      {product && (
        <Quote
          serviceId={serviceIdOf(service)}
          currency={currency}
          product={product}
          cycle={cycle}
          onQuote={applyDefaultMode}
        />
      )}
      <RadioField
        field={fields.mode}
        label={lang('When', 'Lini')}
        onChange={() => (isModeChosen.current = true)}
        options={[
          { value: 'prorata_now', label: lang('Charge now', 'Toza sasa') },
          { value: 'at_renewal', label: lang('At renewal', 'Wakati wa kuhuisha') },
        ]}
      />
      {fields.mode.value !== 'prorata_now' && (
        <>
          <NumberField
            field={fields.amount}
            label={recurringLabel()}
            nullable
            min={0}
            placeholder={lang("Optional — use the new plan's price", 'Si lazima — tumia bei ya kifurushi kipya')}
          />
          <CheckboxField
            field={fields.pushToModule}
            label={lang('Push the change to the server', 'Peleka badiliko kwenye seva')}
          />
        </>
      )}
    </>
  );
}

/** `currency` is the client's, in which its services are billed. */
export function openPackageModal(service: HostingService, currency?: string) {
  const serviceId = serviceIdOf(service);
  // Without a usable date the renewal part is left out of the description.
  const due = realDay(service.nextduedate);
  const initial: Choice = { product: '', cycle: '', mode: 'at_renewal', pushToModule: true, amount: null };
  return openFormDialog({
    title: lang('Change package', 'Badilisha kifurushi'),
    description: dotted(
      summaryOf(service, currency),
      due && `${lang('renews', 'inahuishwa')} ${formatCalendarDate(due)}`,
    ),
    columns: 1,
    submitLabel: lang('Apply', 'Tekeleza'),
    initial,
    // The missing product is reported first, because until one is picked there is no quote to wait
    // for. An empty mode means the quote is still loading.
    validate({ product, mode }) {
      if (!product) return lang('Pick a product first.', 'Chagua bidhaa kwanza.');
      return !mode && lang('Wait for the price, or choose when to charge.', 'Subiri bei, au chagua lini mteja atozwe.');
    },
    // Spreading false adds nothing, so pushToModule and the amount travel only with at_renewal.
    // The ?? keeps an amount of 0 as a real price and turns only null into undefined. The mode
    // test also narrows the type, as the request takes no empty mode.
    submit: ({ product, cycle, mode, pushToModule, amount }) =>
      worded(
        connector.call('POST /whmcs-connector/services/:serviceId/package', {
          params: { serviceId },
          body: {
            newProductId: product,
            mode: mode === 'at_renewal' ? mode : 'prorata_now',
            newBillingCycle: cycle || undefined,
            ...(mode === 'at_renewal' && { pushToModule, newRecurringAmount: amount ?? undefined }),
          },
        }),
        failed(),
      ),
    body: ({ fields }) => <PackageFields service={service} currency={currency} fields={fields} />,
    onSaved: (change) =>
      tell({ text: describePackageChange(serviceId, change, currency), isWarning: Boolean(change.priceWarning) }),
  });
}

export function openRepriceModal(service: HostingService, currency?: string) {
  const serviceId = serviceIdOf(service);
  // Used for the service the dialog opened with and for the record read again, so both have the
  // same shape. The cycle is blank in both, which makes any picked cycle count as a change.
  const valuesOf = (stored: HostingService) => ({
    recurringAmount: numberOrNull(stored.recurringamount),
    billingCycle: '',
    nextDueDate: realDay(stored.nextduedate),
  });
  const initial = valuesOf(service);
  return openFormDialog({
    title: lang('Reprice', 'Badilisha bei'),
    description: `${summaryOf(service, currency)}. ${lang('The new price applies to renewal invoices WHMCS has not generated yet.', 'Bei mpya inahusu ankara ambazo WHMCS haijazitoa.')}`,
    size: 'small',
    initial,
    record: editedSettings(() => readService(serviceId), service, valuesOf),
    // An empty amount counts as 0 here and passes; -1 is refused.
    validate: ({ recurringAmount }) => ({ recurringAmount: (recurringAmount ?? 0) < 0 && amountRule() }),
    submit(values, stored) {
      // A cleared date falls back to the stored one, so emptying the field never counts as a
      // change.
      const kept = { ...values, nextDueDate: values.nextDueDate || stored.nextDueDate };
      const body = changedFields(stored, kept);
      // With nothing to change against the stored record, no billing request is sent. unlessStored
      // gets what differs from the values at opening, which can be non-empty even though body is
      // empty.
      if (isEmpty(body)) return unlessStored({ whmcsServiceId: serviceId }, changedFields(initial, kept));
      return worded(
        connector.call('POST /whmcs-connector/services/:serviceId/billing', {
          params: { serviceId },
          body,
          updates: true,
        }),
        failed(),
      );
    },
    body: ({ fields }) => (
      <>
        <NumberField
          field={fields.recurringAmount}
          label={recurringLabel()}
          nullable
          hint={priceFor(fields.recurringAmount.value, currency, fields.billingCycle.value || service.billingcycle)}
        />
        <CycleField field={fields.billingCycle} />
        <DateField field={fields.nextDueDate} label={nextDueLabel()} />
      </>
    ),
    onSaved({ updatedFields = [], staleUnpaidInvoiceIds }) {
      // An empty string when no invoices are listed, so it serves both as text and as the test for
      // a warning.
      const stale = numbered(staleUnpaidInvoiceIds);
      const warning =
        stale &&
        lang(` Unpaid invoice(s) ${stale} still carry the old price.`, ` Ankara ${stale} bado zina bei ya zamani.`);
      tell({
        text: `${lang(`Service #${serviceId} updated`, `Huduma #${serviceId} imesasishwa`)} (${updatedFields.join(', ')}).${warning}`,
        isWarning: Boolean(stale),
      });
    },
  });
}
