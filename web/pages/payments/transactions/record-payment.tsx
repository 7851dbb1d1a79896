/*
 * Opens the form for money received outside a gateway and posts what it holds as an inbound
 * payment record. The form's values pass through amountProblem before the submit step, which turns
 * them into the request body. An invoice is optional; when one is picked it supplies the
 * counterparty and the currency.
 */
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { amountProblem, exactAmount, InvoiceField } from '../invoice-field.tsx';
import type { OpenInvoice } from '../payment-data.ts';
import { methodOptions } from '../payment-labels.ts';

interface PaymentValues {
  invoice: OpenInvoice | undefined;
  amount: number;
  paymentMethod: string;
  reference: string;
  paidAt: string;
}

/**
 * The rest of the values, `paymentMethod` and `paidAt`, go into the body under their own names, so
 * a new form field would be sent too unless it is taken out here.
 */
async function recordPayment({ invoice, reference, amount, ...payment }: PaymentValues) {
  // The `||` fallbacks also catch empty strings: a blank branch or reference is sent as undefined,
  // and a blank counterparty falls back to the customer, then to 'unknown'. Without an invoice the
  // record goes out as a 'customer' payment in the base currency.
  const result = await companyData.call('POST /payments/records', {
    body: {
      ...payment,
      amount: exactAmount({ invoice, amount }),
      branchId: getActiveBranchId() || undefined,
      invoiceId: invoice?.invoiceId,
      direction: 'inbound',
      counterpartyId: invoice?.counterpartyId || invoice?.customerId || 'unknown',
      counterpartyType: invoice?.counterpartyType || 'customer',
      currencyCode: invoice?.currencyCode ?? BASE_CURRENCY,
      referenceNumber: reference.trim() || undefined,
      createdByUserId: actor.peek()?.userId,
    },
  });
  // A network failure becomes a text of its own; any other result, good or failed, goes back to
  // the dialog unchanged.
  return !result.ok && isNetworkFailure(result)
    ? lang('Network error — please try again', 'Hitilafu ya mtandao — tafadhali jaribu tena')
    : result;
}

export function openRecordPaymentModal() {
  return openFormDialog<PaymentValues, unknown>({
    title: lang('Record Payment', 'Rekodi Malipo'),
    description: lang('Money received outside a gateway.', 'Fedha zilizopokelewa nje ya njia za malipo mtandaoni.'),
    submitLabel: lang('Save Payment', 'Hifadhi Malipo'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    initial: { invoice: undefined, amount: 0, paymentMethod: 'mobile_money', reference: '', paidAt: today() },
    // Gets all the values, as the check on the amount may depend on the chosen invoice.
    validate: (values) => ({ amount: amountProblem(values) }),
    submit: recordPayment,
    failure: lang('Failed to record payment', 'Imeshindwa kurekodi malipo'),
    success: lang('Payment recorded successfully', 'Malipo yamerekodiwa'),
    // The amount field is shared with InvoiceField, and its currency follows the picked invoice
    // while the form is open.
    body: ({ fields }) => (
      <>
        <InvoiceField invoice={fields.invoice} amount={fields.amount} />
        <MoneyField
          field={fields.amount}
          label={WORDS.amount()}
          currency={fields.invoice.value?.currencyCode}
          required
        />
        <SelectField field={fields.paymentMethod} label={WORDS.method()} options={methodOptions()} />
        <TextField field={fields.reference} label={WORDS.reference()} maxLength={200} />
        <DateField field={fields.paidAt} label={WORDS.date()} required />
      </>
    ),
  });
}
