/*
 * Creates a payment link through one of the connected gateways. The settings are loaded first,
 * because they decide whether there is anything to offer: with no connected gateway the user is
 * sent to the gateways section instead of a form. Otherwise askForLink shows the form, checks the
 * amount against the chosen invoice and posts the checkout session. Once that is done, the page
 * moves to the list of links.
 */
import { BASE_CURRENCY } from '#contract/money.ts';
import {
  GATEWAY_KEYS,
  type GatewayKey,
  GATEWAYS,
  gatewayStateOf,
  isGatewayConnected,
} from '#contract/payments/gateways.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { gatewaySettings } from '#features/payment-gateways/gateway-settings.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { amountProblem, exactAmount, InvoiceField } from '../invoice-field.tsx';
import type { OpenInvoice } from '../payment-data.ts';

interface LinkValues {
  provider: GatewayKey;
  invoice: OpenInvoice | undefined;
  amount: number;
  description: string;
  payerName: string;
  payerPhone: string;
}

/**
 * `provider` is the gateway selected at the start and should be one of `connected`, from which the
 * options are made.
 */
function askForLink(provider: GatewayKey, connected: GatewayKey[]) {
  return openFormDialog<LinkValues, unknown>({
    title: lang('New Payment Link', 'Kiungo Kipya cha Malipo'),
    submitLabel: lang('Create Link', 'Unda Kiungo'),
    initial: { provider, invoice: undefined, amount: 0, description: '', payerName: '', payerPhone: '' },
    // The whole set of values goes in, since the limit on the amount depends on the chosen
    // invoice.
    validate: (values) => ({ amount: amountProblem(values) }),
    // `link` is what remains: provider, description and the payer's name and phone. The invoice
    // goes as its id alone, and the amount as exactAmount gives it, so that paying the sum shown
    // settles the invoice.
    submit: ({ invoice, amount, ...link }) =>
      companyData.call('POST /payments/gateways/checkout-sessions', {
        body: { ...link, amount: exactAmount({ invoice, amount }), invoiceId: invoice?.invoiceId },
      }),
    success: lang('Payment link created', 'Kiungo cha malipo kimeundwa'),
    // The request names no currency, so only invoices in the base currency are offered. The
    // customer's name and the reference number appear as placeholders and are not written to the
    // fields: leaving them empty does not send them.
    body: ({ fields }) => (
      <>
        <InvoiceField invoice={fields.invoice} amount={fields.amount} currency={BASE_CURRENCY} />
        <MoneyField field={fields.amount} label={WORDS.amount()} required />
        <SelectField
          field={fields.provider}
          label={lang('Gateway', 'Njia ya malipo')}
          options={connected.map((value) => ({ value, label: GATEWAYS[value].name }))}
        />
        <TextField
          field={fields.payerName}
          label={lang('Payer', 'Mlipaji')}
          placeholder={fields.invoice.value?.customerName}
        />
        <TextField field={fields.payerPhone} label={WORDS.phone()} type="tel" />
        <TextField
          wide
          field={fields.description}
          label={WORDS.description()}
          placeholder={fields.invoice.value?.referenceNumber}
          maxLength={200}
        />
      </>
    ),
  });
}

export async function openCreateCheckoutSessionModal(): Promise<void> {
  const settings = await forDialog(gatewaySettings.load());
  // Without settings there is nothing to go on and no failure to report, so it ends quietly.
  if (!settings) return;
  if (!settings.ok) return toast(failureText(settings), 'error');

  // The order of GATEWAY_KEYS is kept, so the first connected gateway in it is the one
  // preselected. A gateway that the settings don't mention has no status to pass on.
  const connected = GATEWAY_KEYS.filter((key) => isGatewayConnected(gatewayStateOf(settings.data, key)?.status));
  if (!connected[0]) {
    toast(lang('Set up a gateway before creating a link.', 'Sanidi njia ya malipo kabla ya kuunda kiungo.'), 'warning');
    // Takes the user to where the missing gateway can be set up.
    showSection('gateways');
  } else if (await askForLink(connected[0], connected)) {
    // Reached only when the form gave a result. After a cancelled form the user stays where they
    // were.
    showSection('links');
  }
}
