/*
 * Ties a payment to an open invoice and settles what sum may be paid on it. InvoiceField searches
 * the open invoices, writes the chosen one to its form field and fills in the amount. The form
 * then passes both values to amountProblem before sending and to exactAmount while sending. The
 * first calls the second, so the sum that is checked is the sum that is sent.
 */
import { useState } from 'preact/hooks';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { searchedList } from '#shell/search/searched-list.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { findOptions } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { type OpenInvoice, readOpenInvoices } from './payment-data.ts';

type Chosen = OpenInvoice | undefined;

interface InvoiceFieldProps {
  invoice: Field<Chosen>;
  /** Gets what is left to pay on the chosen invoice, unless an amount was typed. */
  amount: Field<number>;
  /** Offers only the invoices in this currency. */
  currency?: string;
}

/**
 * Carries the whole invoice along, so that choosing an option needs no second lookup by id.
 */
function invoiceOption(invoice: OpenInvoice) {
  return {
    value: invoice.invoiceId,
    label: `${invoice.referenceNumber} · ${invoice.customerName}`,
    aside: formatMoney(invoice.outstandingAmount, invoice.currencyCode),
    invoice,
  };
}

/**
 * The search hands over invoices and wants invoices back, while findOptions works on options.
 * Hence the way there and back, which matches the text against the very options that are shown.
 */
const matching = (invoices: OpenInvoice[], text: string) =>
  findOptions(invoices.map(invoiceOption), text).map(({ invoice }) => invoice);

/** As it is sent: whoever pays the sum that is shown as owed has paid. */
export function exactAmount({ invoice, amount }: { invoice: Chosen; amount: number }): number {
  return invoice ? exactPayment(amount, invoice.outstandingAmount, invoice.currencyCode) : amount;
}

/**
 * Without an invoice there is no upper limit, only the rule that the amount is above zero.
 */
export function amountProblem({ invoice, amount }: { invoice: Chosen; amount: number }): string | undefined {
  if (amount <= 0) return lang('Enter an amount above zero.', 'Weka kiasi kinachozidi sifuri.');
  // Compares the sum as it will be sent, not as typed. A typed figure that exactPayment turns into
  // the outstanding amount therefore passes.
  if (!invoice || exactAmount({ invoice, amount }) <= invoice.outstandingAmount) return undefined;
  const left = formatMoney(invoice.outstandingAmount, invoice.currencyCode);
  return lang(`Only ${left} is left to pay.`, `Imebaki ${left} tu kulipwa.`);
}

export function InvoiceField({ invoice, amount, currency }: InvoiceFieldProps) {
  // Kept in state so that one filler lives as long as the field. A new one at each render could
  // not know what it had filled in before.
  const [fillAmount] = useState(() => createFillIn<number>());
  const [find] = useState(() => searchedList(readOpenInvoices, undefined, matching));
  // The currency is applied to what the search found, so it is no part of the query. Without a
  // currency every invoice found is offered.
  const search = async (text: string) =>
    mapResult(await find(text), (invoices) =>
      invoices.filter(({ currencyCode }) => !currency || currencyCode === currency).map(invoiceOption),
    );
  return (
    <PickerField
      wide
      label={WORDS.invoice()}
      placeholder={lang('Search unpaid invoices…', 'Tafuta ankara zisizolipwa…')}
      hint={lang(
        'Without an invoice, the money is held as a customer advance.',
        'Bila ankara, fedha huhifadhiwa kama malipo ya awali ya mteja.',
      )}
      search={search}
      ofPeople
      value={invoice.value?.invoiceId ?? ''}
      onChange={(id) => {
        // Only clearing is handled here. A choice arrives through onSelect, which has the whole
        // invoice and not just its id.
        if (id) return;
        invoice.value = undefined;
        // An amount that came from the invoice goes back to 0, which amountProblem refuses, so the
        // user has to enter one.
        fillAmount(amount, 0);
      }}
      onSelect={(option) => {
        invoice.value = option.invoice;
        fillAmount(amount, option.invoice.outstandingAmount);
      }}
    />
  );
}
