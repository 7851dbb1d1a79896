/*
 * Opens the new-order form, checks the draft and places the order. The draft holds only what the
 * operator chose or typed. Defaults for product options, tax number and gateway are worked out
 * from it at each drawing and once more on submit, so what is shown is what is sent. Products,
 * gateways, companies and client links come from shared resources that may still be loading or
 * have failed, and the helpers below allow for that. Picking a client or company resets the
 * answers that belonged to the one before.
 */
import { useRef } from 'preact/hooks';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { fullName, type HostingProduct } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { humanizeApiError } from '#features/hosting-billing/api-error.ts';
import { BANK_TRANSFER, gatewayLabel, gatewayOptions, gateways } from '#features/hosting-billing/gateways.ts';
import { cycles } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { tell } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { CUSTOM, cycleLabel, productLabel, products } from '../frame/fields.tsx';
import { companies, companiesOfClient, mappings } from '../tenant-links/links.ts';
import { DomainFields } from './domain-fields.tsx';
import { BLANK_ORDER, type OrderDraft, orderOf } from './order-draft.ts';
import { placeOrder } from './place-order.ts';

type Props = { form: FormState<OrderDraft> };

/**
 * An empty number stays an empty string, so no bare "TIN" label appears in the hints.
 */
const tinLine = (tin: string) => tin && vxTaxIdLine('TIN', tin, ' ');
/**
 * Undefined for a domain-only order and while products are loading. Ids are compared as text
 * because the select field stores text.
 */
const productOf = ({ productId }: OrderDraft) =>
  products.data?.find(({ whmcsProductId }) => String(whmcsProductId) === productId);
/**
 * Looks only among the links of the chosen client, so a company id of another client finds
 * nothing.
 */
const companyOf = ({ clientId, companyId }: OrderDraft) =>
  companyId ? companiesOfClient(clientId).find(({ id }) => id === companyId) : undefined;
/**
 * The company's number is cut to its digits, "123-456-789" becoming "123456789". With no company
 * picked, or one whose number has no digits, the client's own number is used.
 */
const tinOf = (draft: OrderDraft) => companyOf(draft)?.tin.replaceAll(/\D/g, '') || draft.clientTin;
/**
 * Matches a whole word: "TIN number" counts, "Routing" does not, although it contains the letters.
 */
const isForTin = ({ name = '' }) => /\btin\b/i.test(name);

/** A tax number that was typed for one company is not the next one's. */
function withoutTin({ customFields }: OrderDraft) {
  // Works on a copy, because the draft's object must not change outside `set`. The loop covers
  // every product, not just the chosen one, since the draft also keeps answers given for a product
  // picked earlier. A deleted answer falls back to tinOf in answersOf.
  const answers = { ...customFields };
  for (const field of (products.data ?? []).flatMap((product) => product.customFields ?? []))
    if (isForTin(field)) delete answers[field.id];
  return answers;
}

/**
 * Gives one answer for each option and field of the chosen product and leaves out those of other
 * products. A typed answer wins even when it is empty, since only a missing one takes the default.
 * An untouched option whose first choice has id 41 gives "41", a quantity without choices "0", and
 * a tax number field the number from tinOf.
 */
function answersOf(draft: OrderDraft) {
  const { configOptions = [], customFields = [] } = productOf(draft) ?? {};
  return {
    configOptions: Object.fromEntries(
      configOptions.map(({ id, type, choices }) => [
        String(id),
        draft.configOptions[id] ?? String(choices?.[0]?.id ?? (type === 'quantity' ? 0 : '')),
      ]),
    ),
    customFields: Object.fromEntries(
      customFields.map((field) => [
        String(field.id),
        draft.customFields[field.id] ?? (isForTin(field) ? tinOf(draft) : ''),
      ]),
    ),
  };
}

/**
 * If the gateways could not be loaded, bank transfer is still offered. The custom entry always
 * comes last, so the list is never empty.
 */
function offeredGateways() {
  const listed =
    gateways.state.value.status === 'failed'
      ? [{ value: BANK_TRANSFER, label: lang('Bank Transfer', 'Uhamisho wa Benki') }]
      : gatewayOptions();
  return [...listed, { value: CUSTOM, label: lang('Another gateway…', 'Njia nyingine…') }];
}

/**
 * An explicit choice comes first, then a typed name, then bank transfer if offered, then the first
 * entry. The result is not stored in the draft, so the default can change when the list arrives.
 */
function gatewayOf({ gateway, customGateway }: OrderDraft): string {
  if (gateway) return gateway;
  // Typed while the list was still to come.
  if (customGateway.trim()) return CUSTOM;
  const offered = offeredGateways().map(({ value }) => value);
  return offered.includes(BANK_TRANSFER) ? BANK_TRANSFER : (offered[0] ?? CUSTOM);
}

/**
 * A typed name is trimmed and lower-cased: " MyGate " is sent as "mygate". A blank one gives an
 * empty string, which problemOf refuses.
 */
const effectivePaymentMethod = (draft: OrderDraft) =>
  gatewayOf(draft) === CUSTOM ? draft.customGateway.trim().toLowerCase() : gatewayOf(draft);

function gatewayNote() {
  const state = gateways.state.value;
  if (state.status !== 'failed') return undefined;
  const reason = humanizeApiError(state.failure);
  return lang(
    `Could not load gateways from WHMCS (${reason}). Pick "Another gateway…" to enter one, or run Settings → Check Permissions.`,
    `Imeshindwa kupakia njia za malipo (${reason}). Chagua "Njia nyingine…".`,
  );
}

/**
 * Each option also carries the client's tax number and currency, so that picking one can fill the
 * draft without another request. Missing ones become empty strings.
 */
async function searchClients(text: string) {
  const found = await connector.rows('GET /whmcs-connector/clients', 'clients?', {
    query: { limit: 10, search: text.trim() },
  });
  return mapResult(found, (clients) =>
    clients.map((client) => ({
      value: String(client.whmcsClientId),
      label: [fullName(client), client.companyName].filter(Boolean).join(' — ') || lang('(unnamed)', '(bila jina)'),
      sub: dotted(client.email, `#${client.whmcsClientId}`),
      tin: client.tin ?? '',
      currency: client.currency ?? '',
    })),
  );
}

/**
 * Picking a client also clears the company and the domain to renew, which belong to the previous
 * client. The company list appears from two links upwards. Changing company drops a typed tax
 * number only if there is another to take its place; otherwise the typed one stays.
 */
function ClientFields({ form: { fields, values, set } }: Props) {
  const { clientId } = values;
  const linked = clientId ? companiesOfClient(clientId) : [];
  return (
    <>
      <PickerField
        field={fields.clientId}
        label={lang('Client', 'Mteja')}
        required
        wide={linked.length < 2}
        search={searchClients}
        ofPeople
        onSelect={({ tin, currency }) =>
          set({
            clientTin: tin,
            clientCurrency: currency,
            companyId: '',
            renewedDomainId: '',
            customFields: withoutTin(values),
          })
        }
        hint={
          clientId &&
          dotted(
            lang(`Picked: WHMCS client #${clientId}`, `Mteja wa WHMCS #${clientId}`),
            companyOf(values)?.label,
            tinLine(tinOf(values)),
          )
        }
      />
      {linked.length > 1 && (
        <SelectField
          field={fields.companyId}
          onChange={(companyId) => tinOf({ ...values, companyId }) && set({ customFields: withoutTin(values) })}
          label={lang('Company', 'Kampuni')}
          required
          placeholder={lang('— Pick a company —', '— Chagua kampuni —')}
          options={linked.map(({ id, label, tin }) => ({ value: id, label: dotted(label, tinLine(tin)) }))}
        />
      )}
    </>
  );
}

function ProductOptions({ form: { values, set } }: Props) {
  const { configOptions = [], customFields = [] } = productOf(values) ?? {};
  const answers = answersOf(values);
  // Shows the worked-out answer but writes only the one being edited. Defaults stay out of the
  // draft and so keep following the product, client and company.
  const bound = (group: keyof typeof answers, id: string | number, label: string) => ({
    label,
    value: answers[group][id] ?? '',
    onChange: (text: string) => set({ [group]: { ...values[group], [id]: text } }),
  });
  return (
    <>
      {configOptions.map(({ id, name, type, choices = [] }) => {
        const field = bound('configOptions', id, name || `${lang('Option', 'Chaguo')} ${id}`);
        // Choices are tested before the type, so a quantity option that comes with choices is
        // still a list.
        if (choices.length > 0)
          return (
            <SelectField<string>
              key={id}
              {...field}
              options={choices.map((choice) => ({ value: String(choice.id), label: choice.name }))}
            />
          );
        if (type !== 'quantity') return <TextField key={id} {...field} />;
        // Answers are kept as text, while this field works in numbers, hence the conversion both
        // ways.
        return (
          <NumberField
            key={id}
            label={field.label}
            whole
            min={0}
            value={Number(field.value)}
            onChange={(count: number) => field.onChange(String(count))}
          />
        );
      })}
      {customFields.map(({ id, name }) => (
        <TextField key={id} {...bound('customFields', id, name || `${lang('Field', 'Sehemu')} ${id}`)} />
      ))}
    </>
  );
}

function PaymentFields({ form: { fields, values, set } }: Props) {
  // Remembers that marking the order paid is what ticked acceptance. It is a ref because nothing
  // drawn depends on it.
  const isAcceptImplied = useRef(false);
  const gateway = gatewayOf(values);

  // An order that is paid but not accepted is never sent to its registrar.
  function followPayment(isPaid: boolean) {
    // With acceptance off, ticking "Mark paid" turns it on, and unticking turns it off again. With
    // acceptance already on, the ref stays false and unticking leaves the operator's own choice
    // alone.
    if (isPaid || isAcceptImplied.current) set({ acceptOrder: isPaid });
    // `values` is still the draft as last drawn, so this sees acceptance as it was before the line
    // above set it.
    isAcceptImplied.current = isPaid && !values.acceptOrder;
  }

  return (
    <FieldSet legend={lang('Payment', 'Malipo')}>
      <SelectField<string>
        label={gatewayLabel()}
        value={gateway}
        onChange={(slug) => set({ gateway: slug })}
        options={offeredGateways()}
        hint={gatewayNote()}
      />
      {gateway === CUSTOM && (
        <TextField field={fields.customGateway} label={lang('Gateway’s name in WHMCS', 'Jina la njia ya malipo')} />
      )}
      <TextField field={fields.promoCode} label={lang('Promotion code', 'Namba ya ofa')} />
      <NumberField
        field={fields.priceOverride}
        label={lang('Custom price', 'Bei maalum') + (values.clientCurrency && ` (${values.clientCurrency})`)}
        nullable
        min={0}
      />
      <CheckboxField field={fields.markAsPaid} label={lang('Mark paid', 'Imelipwa')} onChange={followPayment} wide />
      {values.markAsPaid && (
        <TextField field={fields.paidProof} label={lang('Proof of payment', 'Uthibitisho wa malipo')} wide />
      )}
      <CheckboxField field={fields.acceptOrder} label={lang('Accept order', 'Kubali oda')} wide />
    </FieldSet>
  );
}

/** Each cycle with what the chosen product costs then. */
function cycleOptions({ pricingByCycle = {}, currency }: Partial<HostingProduct> = {}) {
  // Widened to text keys so that each cycle's value can be looked up, including one that the
  // product has no price for.
  const prices: Partial<Record<string, number>> = pricingByCycle;
  return cycles.options().map(({ value, label }) => {
    // Every cycle is offered whether priced or not. The test is for a number, not for truth, so a
    // price of 0 is shown while a missing one leaves the name alone.
    const price = prices[value];
    return { value, label: dotted(label, typeof price === 'number' && formatMoney(price, currency)) };
  });
}

function OrderFields({ form }: Props) {
  // The empty value equals a blank productId, which problemOf accepts as long as a domain is
  // given. Only the product list waits for loading; the other fields can be filled in meanwhile.
  const none = { value: '', label: lang('— None (domain-only order) —', '— Hakuna (kikoa pekee) —') };
  return (
    <>
      <ClientFields form={form} />
      <Loaded resource={products} failed={lang('Failed to load WHMCS products', 'Imeshindwa kupakia bidhaa za WHMCS')}>
        {(list) => (
          <SelectField
            field={form.fields.productId}
            label={WORDS.product()}
            options={[
              none,
              ...list.map((product) => ({ value: String(product.whmcsProductId), label: productLabel(product) })),
            ]}
          />
        )}
      </Loaded>
      <SelectField
        field={form.fields.billingCycle}
        label={cycleLabel()}
        options={cycleOptions(productOf(form.values))}
      />
      <ProductOptions form={form} />
      <DomainFields fields={form.fields} />
      <PaymentFields form={form} />
    </>
  );
}

/**
 * Returns the first problem's text, or false when the order may go out.
 */
function problemOf(draft: OrderDraft) {
  // A renewal counts as having a domain without a typed name, because its domain is picked from a
  // list whose field is required.
  const hasDomain = draft.domainType === 'renew' || draft.domainName.trim();
  // Adopting needs a name even if a product is chosen. With a product and a name it passes here
  // and stops at the next check, which tells the operator to split the order.
  if (!hasDomain && (!draft.productId || draft.domainType === 'adopt'))
    return lang('Pick a product or enter a domain.', 'Chagua bidhaa au andika kikoa.');
  if (draft.productId && draft.domainType === 'adopt')
    return lang(
      'Adopting records only the domain. Order the product first, then adopt the domain.',
      'Kupokea kunarekodi kikoa pekee. Agiza bidhaa kwanza, kisha pokea kikoa.',
    );
  return !effectivePaymentMethod(draft) && lang('Pick a payment gateway', 'Chagua njia ya malipo');
}

export function openNewOrderModal() {
  // Both are marked stale before the form opens, so that links changed elsewhere since the last
  // reading can show up in the company list.
  mappings.invalidate();
  companies.invalidate();
  // New objects for both answer maps, so that no two openings share them. A null price means no
  // custom price, which differs from a price of 0.
  const initial: OrderDraft = { ...BLANK_ORDER, priceOverride: null, configOptions: {}, customFields: {} };
  return openFormDialog({
    id: 'newOrderModal',
    title: lang('New Order', 'Oda Mpya'),
    size: 'large',
    submitLabel: lang('Place order', 'Weka oda'),
    initial,
    validate: problemOf,
    // The worked-out answers replace the draft's own maps, so untouched defaults are sent and
    // leftovers from a product picked earlier are not. The gateway goes in as its final name,
    // never as the custom marker.
    submit: (draft) =>
      placeOrder(orderOf({ ...draft, ...answersOf(draft) }, effectivePaymentMethod(draft)), draft.bundledWithHosting),
    body: (form) => <OrderFields form={form} />,
    onSaved(outcome) {
      // A step that failed is for the operator to put right, so its reason stays until it is read.
      if (outcome.isWarning) void vxAlert(outcome.text, { title: lang('New Order', 'Oda Mpya') });
      else tell(outcome);
    },
  });
}
