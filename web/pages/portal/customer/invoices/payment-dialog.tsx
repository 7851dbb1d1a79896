/*
 * Runs the payment of one invoice in a dialog, from choosing a gateway to the outcome. The form
 * starts a checkout; `completePayment` then either leaves for the provider's page or follows the
 * prompt on the customer's phone. Both report through one `state` signal: while it is undefined
 * the form is shown, and once set the outcome takes its place.
 */
import { useSignal } from '@preact/signals';
import { isMobileNumber } from '#contract/attorneys/shop/shop.ts';
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { pause } from '#core/time/pause.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import { letterheadProfile } from '#documents/letterhead/letterhead-profile.ts';
import { presentPaymentDetails } from '#features/payment-details.ts';
import { Facts } from '#ui/display/facts.tsx';
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { portal, visit, withoutSession } from '../session/visit.ts';
import { followCheckout, type PaymentState } from './follow-checkout.ts';
import { numberOf } from './invoice-figures.ts';
import { startPayment } from './start-payment.ts';

/**
 * Leaves the customer a second to read why the page is about to change.
 */
const REDIRECT_MS = 1000;
const title = () => lang('Pay Invoice', 'Lipa Ankara');

type Checkout = { checkoutUrl?: string; checkoutSessionId?: string; customerPhone: string };

/**
 * Takes the first of three ways that the reply allows: a web address to go to, a session to
 * follow, or neither, when all that can be said is to check the phone. `show` is called for each
 * step, so the dialog changes as the payment moves on.
 */
async function completePayment(
  { checkoutUrl, checkoutSessionId, customerPhone: phone }: Checkout,
  show: (state: PaymentState) => void,
) {
  // Resolving against the current page turns a relative address into a full one before
  // `safeWebUrl` judges it. If nothing usable comes back, the session is tried next.
  const address = checkoutUrl && safeWebUrl(new URL(checkoutUrl, location.href).href);
  if (address) {
    show({
      stage: 'working',
      message: lang('Redirecting to payment provider...', 'Inakupeleka kwa mtoa huduma ya malipo...'),
    });
    await pause(REDIRECT_MS);
    await goToUnasked(address);
  } else if (checkoutSessionId) {
    show({
      stage: 'working',
      message: lang(
        `Payment prompt sent to ${phone}. Please complete on your phone...`,
        `Ombi la malipo limetumwa kwa ${phone}. Kamilisha kwenye simu yako...`,
      ),
    });
    // `followCheckout` reports its unfinished checks through `show` and returns the final state,
    // which has to be shown here.
    show(await followCheckout(checkoutSessionId, show));
    // Announced whatever the outcome, since a wait that ran out may still end in a payment.
    announceChanges('/portals');
  } else {
    show({
      stage: 'waiting',
      message: lang(
        'Payment initiated! Check your phone for the payment prompt.',
        'Malipo yameanzishwa! Angalia ombi la malipo kwenye simu yako.',
      ),
    });
  }
}

function Outcome({ stage, message }: PaymentState) {
  if (stage === 'working')
    return (
      <>
        <Progress label={title()} />
        <p role="status">{message}</p>
      </>
    );
  // Holds an entry for each stage except "working", which has returned above. A new stage in
  // `PaymentState` needs one here too, or the lookup below no longer type-checks.
  const looks = {
    waiting: { tone: 'info', title: lang('Waiting for your payment', 'Inasubiri malipo yako') },
    paid: { tone: 'success', title: lang('Payment Successful!', 'Malipo Yamefanikiwa!') },
    failed: { tone: 'danger', title: lang('Payment Failed', 'Malipo Yameshindwa') },
  } as const;
  return <Notice {...looks[stage]}>{message}</Notice>;
}

/** How else the invoice can be paid, as it would say on paper, or else whom to ask. */
function OtherWays({ invoiceId }: PortalInvoice) {
  // The request is made when this is mounted, so the print data is not fetched for a customer who
  // can simply pay online.
  const printed = portal.useResource('GET /portals/customer/invoices/:invoiceId/print', { params: { invoiceId } });
  // Draws nothing while loading or without data, as this is an extra beside the form.
  if (!printed.data) return null;
  const { document, letterhead } = printed.data;
  const { companyName, phone, email } = letterheadProfile({ ...letterhead });
  const details = presentPaymentDetails(document.paymentDetails, letterhead);
  return (
    <Notice title={lang('Other ways to pay', 'Njia nyingine za kulipa')}>
      {details ? (
        <SafeHtml html={details} />
      ) : (
        <p>{lang(`Ask ${companyName} how to pay.`, `Uliza ${companyName} jinsi ya kulipa.`)}</p>
      )}
      <p>{dotted(phone && formatPhone(phone), email)}</p>
    </Notice>
  );
}

/**
 * The amount is fixed when the dialog opens and is used for display; `startPayment` is given the
 * invoice id, the provider and the phone number.
 */
function PaymentDialog({ invoice, amount }: { invoice: PortalInvoice; amount: number }) {
  const state = useSignal<PaymentState | undefined>(undefined);
  // Asked without the session, so the tenant has to be named in the query.
  const providers = withoutSession.useList('GET /payments/gateways/providers', 'providers?', {
    query: { tenantId: visit.value.tenantId ?? '' },
  });
  // Gateways that the business has not configured are left out. Until the list arrives this is
  // empty, as it is when there are none, so the code below checks `providers.data` to tell the two
  // apart.
  const gateways = (providers.data ?? [])
    .filter(({ configured }) => configured)
    .map(({ provider, displayName }) => ({ value: provider, label: displayName || provider }));
  const chosen = useSignal('');
  const isRefused = useSignal(false);
  // Until the customer picks one, the first gateway counts as chosen. Working it out at each
  // drawing means nothing has to be set when the list arrives. Empty text means there is no
  // gateway, and `validate` then stops the form.
  const provider = chosen.value || (gateways[0]?.value ?? '');
  const unavailable = lang(
    'Payment service unavailable. Please try again.',
    'Huduma ya malipo haipatikani. Tafadhali jaribu tena.',
  );
  const form = useForm({
    initial: { phone: visit.value.phone ?? '' },
    // Without a provider the answer is one text for the whole form, as no field could put it
    // right. Otherwise it is an object by field: an empty number gets its own message, a wrong one
    // gets an example, and `false` means the number is accepted.
    validate: ({ phone }) =>
      provider
        ? {
            phone: phone.trim()
              ? !isMobileNumber(phone) &&
                lang('Enter a mobile number such as 0712 345 678.', 'Weka namba ya simu kama 0712 345 678.')
              : lang('Please enter your mobile number', 'Tafadhali andika namba yako ya simu'),
          }
        : lang(
            'No payment method available. Please contact the business.',
            'Hakuna njia ya malipo. Tafadhali wasiliana na biashara husika.',
          ),
    async submit({ phone }) {
      const started = await startPayment(invoice.invoiceId, { provider, customerPhone: phone.trim() });
      // A 409 brings up the other ways to pay under the form. It is set on each attempt, so a
      // later try with another result hides them again.
      isRefused.value = !started.ok && started.status === 409;
      return started;
    },
    failure: { fallback: unavailable, unreachable: unavailable },
    // Not awaited: following a checkout can take over a minute, and the form is already done.
    // Setting `state` replaces the form with the outcome.
    onSaved: (checkout) => void completePayment(checkout, (next) => (state.value = next)),
  });
  const look = {
    title: title(),
    description: dotted(numberOf(invoice), formatMoney(amount, invoice.currencyCode)),
    size: 'small',
  } as const;
  // Must stay below the hooks, which have to run in the same order at each drawing, whichever
  // dialog is shown.
  if (state.value)
    return (
      <Dialog {...look}>
        <Outcome {...state.value} />
      </Dialog>
    );
  return (
    <FormDialog
      {...look}
      form={form}
      submitLabel={lang('Pay now', 'Lipa sasa')}
      busyLabel={lang(`Creating checkout session with ${provider}...`, 'Inaandaa malipo...')}
    >
      <Facts
        layout="rows"
        facts={[
          {
            label: lang('Amount to pay', 'Kiasi cha kulipa'),
            value: formatMoney(amount, invoice.currencyCode),
            strong: true,
          },
        ]}
      />
      <Loaded resource={providers}>
        {() =>
          gateways.length > 0 ? (
            <RadioField<string>
              label={lang('Pay with', 'Lipa kwa')}
              options={gateways}
              value={provider}
              onChange={(next) => (chosen.value = next)}
            />
          ) : (
            <Notice tone="warning">
              {lang(
                'No payment gateways available. Contact the business for other payment options.',
                'Hakuna njia za malipo mtandaoni. Wasiliana na biashara kwa njia nyingine.',
              )}
            </Notice>
          )
        }
      </Loaded>
      <TextField label={lang('Mobile number', 'Namba ya simu')} type="tel" field={form.fields.phone} />
      {(isRefused.value || (providers.data && gateways.length === 0)) && <OtherWays {...invoice} />}
      {gateways.length > 0 && (
        <small class="muted">
          {lang('Secured by', 'Inalindwa na')} {dotted(...gateways.map(({ label }) => label))}
          <br />
          {lang(
            'TRA fiscal receipt issued automatically on successful payment',
            'Risiti ya TRA hutolewa malipo yakikamilika',
          )}
        </small>
      )}
    </FormDialog>
  );
}

/** The amount is only shown: the server decides what it charges. */
export function openPayModal(invoice: PortalInvoice, amount: number): void {
  void openDialog(() => <PaymentDialog invoice={invoice} amount={amount} />);
}
