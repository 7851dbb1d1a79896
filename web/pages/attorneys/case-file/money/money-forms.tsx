/*
 * Opens the dialogs that record money on a case: time, expenses, trust movements, payment links
 * and recurring invoices. Each one gives the form its starting values, its fields and a submit
 * that shapes those values into the body of a request. The trust and payment link forms share two
 * helpers, one that lists the invoices open to payment and one that settles the amount against the
 * chosen invoice. Time and expenses can also be filled by dictation, which writes into the same
 * fields as typing.
 */
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import type { MatterPack, TrustIntent } from '#contract/attorneys/case-records.ts';
import type { PaymentLinkReply } from '#contract/attorneys/case-requests.ts';
import { trustBalance, USUAL_HOURLY_RATE } from '#contract/attorneys/matter.ts';
import { instantOf, today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField, DateTimeField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Dictation } from '../../dictation/dictation.tsx';
import { heard } from '../../dictation/filled-fields.ts';
import { firm } from '../../firm-data.ts';
import { firmFailure, pleaseSelect } from '../../firm-failures.ts';
import { textsToSend } from '../../form-values.ts';
import { retainerCycles, trustKinds, withReference } from './money-terms.ts';

/**
 * Shared by the time and expense forms. Both start it empty, so a moment has to be picked, and
 * both convert it with `instantOf` on submit.
 */
function WhenField({ field }: { field: Field<string> }) {
  return (
    <DateTimeField
      wide
      field={field}
      label={lang('When', 'Lini')}
      required={lang('Pick the action date before saving.', 'Chagua tarehe kabla ya kuhifadhi.')}
    />
  );
}

/**
 * The forms start at 0, which is below the minimum of 1, so an amount left untouched can't be
 * submitted.
 */
function AmountField({ field, label = WORDS.amount() }: { field: Field<number>; label?: string }) {
  return <MoneyField required min={1} field={field} label={label} />;
}

/** The case's invoices that are not known to be drafts or settled. */
function payableInvoices({ financeLinks = [] }: MatterPack): Option[] {
  // Returning an empty list drops a link, and returning one option keeps it, so filtering and
  // mapping take a single pass.
  return financeLinks.flatMap(({ kind, accountingInvoiceId, invoice, createdAt }) => {
    const isOwn = kind === 'invoice' || kind === 'recurring_retainer';
    // Judged only where the invoice's details came with the link. Without them this is undefined
    // and the invoice remains on offer, since it can't be shown to be closed.
    const isClosed = invoice && (invoice.outstandingAmount === 0 || ['draft', 'voided'].includes(invoice.status));
    if (!isOwn || !accountingInvoiceId || isClosed) return [];
    // An invoice without a known reference is told apart by the day on which its link was created.
    const label = invoice?.referenceNumber ?? dotted(WORDS.invoice(), formatCalendarDate(createdAt));
    return {
      value: accountingInvoiceId,
      label,
      aside: invoice && formatMoney(invoice.outstandingAmount, invoice.currencyCode),
    };
  });
}

/** As it is sent: whoever pays the sum that is shown as owed has paid. */
function exactAmount({ financeLinks = [] }: MatterPack, invoiceId: string, amount: number): number {
  // Looks only at links that brought their invoice, as the sum outstanding is needed for the
  // comparison.
  const chosen = financeLinks.find(({ accountingInvoiceId, invoice }) => invoice && accountingInvoiceId === invoiceId);
  // Without such an invoice there is nothing to compare with, and the amount goes out as typed.
  return chosen?.invoice ? exactPayment(amount, chosen.invoice.outstandingAmount, BASE_CURRENCY) : amount;
}

export function openTimeForm({ detail: { matterId } }: MatterPack) {
  const title = lang('Add time', 'Ongeza muda');
  // Time starts as not billable and at the usual hourly rate, so the user has to tick the box
  // before it counts as billable. Expenses start the other way round.
  return openFormDialog({
    id: 'attTimeForm',
    title,
    submitLabel: title,
    initial: { when: '', narrative: '', minutes: 0, rateSnapshot: USUAL_HOURLY_RATE, billable: false },
    // `when` is taken out because the request knows it as `startedAt`. The other fields go under
    // their own names, and the entry is booked to the acting user.
    submit: ({ when, ...entry }) =>
      firm.call('POST /attorneys/time-entries', {
        body: { ...entry, matterId, userId: actingUserId(), startedAt: instantOf(when) },
      }),
    success: lang('Time entry saved', 'Muda umehifadhiwa'),
    failure: firmFailure(),
    // Dictation that names no minutes sets them to 0 on the first fill, which the minimum of 1
    // then refuses until somebody enters them. On later fills it passes undefined in their place,
    // not a 0 that would stand for a real figure.
    body: (form) => (
      <>
        <Dictation
          formKind="time"
          matterId={matterId}
          current={() => form.values}
          onFields={({ narrative, minutes, rateSnapshot, billable }, isFirstFill) =>
            form.set(heard({ narrative, rateSnapshot, billable, minutes: minutes ?? (isFirstFill ? 0 : undefined) }))
          }
        />
        <WhenField field={form.fields.when} />
        <TextField
          required={lang('Narrative is required.', 'Maelezo yanahitajika.')}
          wide
          field={form.fields.narrative}
          label={lang('Narrative', 'Maelezo')}
          placeholder={lang('Drafted pleadings / research', 'Kuandaa hati / utafiti')}
        />
        <NumberField
          required
          whole
          min={1}
          field={form.fields.minutes}
          label={lang('Minutes', 'Dakika')}
          placeholder="30"
        />
        <MoneyField field={form.fields.rateSnapshot} label={lang('Rate (TZS/hr)', 'Kiwango (TZS/saa)')} />
        <CheckboxField
          wide
          field={form.fields.billable}
          label={lang('Billable', 'Inatozwa')}
          hint={!form.values.billable && lang('This time will not be invoiced.', 'Muda huu hautawekwa kwenye ankara.')}
        />
      </>
    ),
  });
}

export function openExpenseForm({ detail: { matterId } }: MatterPack) {
  return openFormDialog({
    title: lang('Add expense', 'Ongeza gharama'),
    initial: { when: '', description: '', amountTzs: 0, billable: true },
    // As with time, the picked moment leaves under another name, here `incurredAt`. No user is
    // sent along.
    submit: ({ when, ...expense }) =>
      firm.call('POST /attorneys/expenses', { body: { ...expense, matterId, incurredAt: instantOf(when) } }),
    success: lang('Expense saved', 'Gharama imehifadhiwa'),
    failure: firmFailure(),
    // The hint changes with the tick box: a billable expense asks for its payment to be recorded
    // on a certain account, the other kind says that it won't be invoiced.
    body: ({ fields, set, values }) => (
      <>
        <Dictation
          formKind="expense"
          matterId={matterId}
          current={() => ({
            description: fields.description.value,
            amountTzs: fields.amountTzs.value,
            billable: fields.billable.value,
          })}
          onFields={({ description, amountTzs, billable }) => set(heard({ description, amountTzs, billable }))}
        />
        <WhenField field={fields.when} />
        <TextField
          required={lang('Description is required.', 'Maelezo yanahitajika.')}
          field={fields.description}
          label={WORDS.description()}
          placeholder={lang('Court filing fee', 'Ada ya mahakama')}
        />
        <AmountField field={fields.amountTzs} />
        <CheckboxField
          wide
          field={fields.billable}
          label={lang('Billable', 'Inatozwa')}
          hint={
            values.billable
              ? lang(
                  'Record its payment in Accounting as an expense on the account “Paid for Clients”. The invoice then takes it off again.',
                  'Rekodi malipo yake kwenye Uhasibu kama gharama ya akaunti “Malipo kwa Niaba ya Wateja”. Ankara itayaondoa hapo.',
                )
              : lang('This expense will not be invoiced.', 'Gharama hii haitawekwa kwenye ankara.')
          }
        />
      </>
    ),
  });
}

export function openTrustForm(pack: MatterPack) {
  // Worked out once on opening, like the balance below. The dialog goes on using the pack it was
  // given.
  const invoices = payableInvoices(pack);
  // The declared type keeps `kind` open to the other kinds of movement. Inferred from the starting
  // value alone, it wouldn't carry the contract's list of kinds.
  const movement: Pick<TrustIntent, 'kind' | 'amountTzs'> = { kind: 'deposit', amountTzs: 0 };
  const balance = trustBalance(pack.trustIntents ?? []);
  const held = formatMoney(balance);
  return openFormDialog({
    title: lang('Trust movement', 'Muamala wa amana'),
    description: `${lang('Held in trust', 'Amana iliyopo')}: ${held}`,
    initial: { ...movement, date: today(), notes: '', invoiceId: invoices[0]?.value ?? '' },
    // Money going out may not exceed what the case holds: with 100,000 in trust, 150,000 is
    // refused, while a deposit of that size passes. The amount is first matched to the balance, so
    // that typing the balance as it is displayed isn't refused over a fraction. If the pack came
    // without movements the check is skipped, because the balance would then be a mere zero.
    validate: ({ kind, amountTzs }) => ({
      amountTzs:
        kind !== 'deposit' &&
        pack.trustIntents !== undefined &&
        exactPayment(amountTzs, balance, BASE_CURRENCY) > balance &&
        lang(`This case holds only ${held} in trust.`, `Shauri hili lina amana ya ${held} tu.`),
    }),
    submit({ kind, amountTzs, date, notes, invoiceId }) {
      // The form preselects the first payable invoice even while its field is hidden. Without this
      // line a deposit would be sent with an invoice that the user never saw.
      const accountingInvoiceId = kind === 'apply_to_invoice' ? invoiceId : '';
      // The date is sent only if it differs from today. The amount is settled against the invoice
      // just for a movement that pays one.
      return firm.call('POST /attorneys/matters/:matterId/trust-intents', {
        params: { matterId: pack.detail.matterId },
        body: {
          kind,
          amountTzs: exactAmount(pack, accountingInvoiceId, amountTzs),
          ...(date !== today() && { date }),
          ...textsToSend({ notes, accountingInvoiceId }),
        },
      });
    },
    success: lang('Trust intent recorded', 'Muamala wa amana umerekodiwa'),
    failure: firmFailure(),
    // The invoice field exists only for the kind that pays an invoice, and there a choice is
    // required. Dates after today can't be picked, since a movement records what has happened.
    body: ({ fields, values }) => (
      <>
        <SelectField
          field={fields.kind}
          label={WORDS.type()}
          options={trustKinds.options()}
          hint={
            values.kind === 'transfer_fee' &&
            lang(
              'What the bank charges for a transfer. To move the firm’s own fee, choose “Apply to invoice”.',
              'Gharama ya benki ya kuhamisha fedha. Kuhamisha ada ya kampuni, chagua “Kulipia ankara”.',
            )
          }
        />
        <AmountField field={fields.amountTzs} />
        {values.kind === 'apply_to_invoice' && (
          <SelectField
            wide
            field={fields.invoiceId}
            label={WORDS.invoice()}
            options={invoices}
            required={pleaseSelect(WORDS.invoice())}
          />
        )}
        <DateField required max={today()} field={fields.date} label={WORDS.date()} />
        <TextField wide field={fields.notes} label={WORDS.notes()} />
      </>
    ),
  });
}

function linkCreatedText({ checkoutUrl, paymentLink = {}, notified }: PaymentLinkReply): string {
  // The address may sit in any of five fields, and the first one that is filled wins. `||` rather
  // than `??` also passes over empty texts.
  const address =
    checkoutUrl ||
    paymentLink.paymentLinkUrl ||
    paymentLink.providerCheckoutUrl ||
    paymentLink.checkoutUrl ||
    paymentLink.url;
  // Says that the client was notified only if there is an address and the reply states it
  // outright. A missing `notified` adds nothing.
  return dotted(
    lang('Payment link created', 'Kiungo cha malipo kimeundwa'),
    address && notified === true && lang('client notified', 'mteja amearifiwa'),
  );
}

export function openPaymentLinkForm(pack: MatterPack) {
  // The empty choice comes first and matches the starting value, so a payment link belongs to no
  // invoice until one is picked.
  const invoices = [{ value: '', label: lang('No invoice', 'Bila ankara') }, ...payableInvoices(pack)];
  return openFormDialog({
    title: lang('Payment link', 'Kiungo cha malipo'),
    initial: { amountTzs: 0, accountingInvoiceId: '', description: '', customerEmail: '', customerPhone: '' },
    // The amount is handled apart from the texts, as it may have to be matched to the sum
    // outstanding on the chosen invoice.
    submit: ({ amountTzs, ...texts }) =>
      firm.call('POST /attorneys/matters/:matterId/payment-links', {
        params: { matterId: pack.detail.matterId },
        body: { amountTzs: exactAmount(pack, texts.accountingInvoiceId, amountTzs), ...textsToSend(texts) },
      }),
    success: (reply) => linkCreatedText(reply),
    failure: firmFailure(),
    // Only the amount is required. Invoice, description and the customer's contacts may stay
    // blank.
    body: ({ fields }) => (
      <>
        <AmountField field={fields.amountTzs} />
        <SelectField field={fields.accountingInvoiceId} label={WORDS.invoice()} options={invoices} />
        <TextField wide field={fields.description} label={WORDS.description()} />
        <TextField type="email" field={fields.customerEmail} label={WORDS.email()} />
        <TextField type="tel" field={fields.customerPhone} label={WORDS.phone()} />
      </>
    ),
  });
}

export function openRetainerForm({ detail }: MatterPack) {
  // Used twice, as the placeholder and as the description that is sent when the field is left
  // blank, so what the user sees in grey is what gets saved.
  const usualName = lang('Monthly retainer', 'Ada ya kila mwezi');
  // The custom cycle is left out because this form has no field in which to describe one.
  const cycles = retainerCycles.values.filter((cycle) => cycle !== 'custom');
  // The type ties `cycle` to the values that remain after the filter, so a cycle that isn't
  // offered can't become the starting value unnoticed.
  const initial: { amountTzs: number; cycle: (typeof cycles)[number]; description: string } = {
    amountTzs: 0,
    cycle: 'monthly',
    description: '',
  };
  return openFormDialog({
    title: lang('Recurring invoice', 'Ankara ya kujirudia'),
    initial,
    // Trimming comes first, so a description of mere spaces also gives way to the usual name.
    // Amount and cycle go as they are, with the currency fixed to shillings.
    submit: ({ description, ...terms }) =>
      firm.call('POST /attorneys/matters/:matterId/recurring-invoices', {
        params: { matterId: detail.matterId },
        body: { ...terms, description: description.trim() || usualName, currency: 'TZS' },
      }),
    // Adds a second sentence to the confirmation, because creating the invoice doesn't send it:
    // the user still has to choose that for this invoice and for each later one.
    success: ({ accountingInvoice }) =>
      [
        `${withReference(lang('Recurring retainer created', 'Ada ya kujirudia imeundwa'), accountingInvoice)}.`,
        lang(
          'The client gets this invoice, and each later one, once you choose “Send” in its menu.',
          'Mteja hupata ankara hii, na kila inayofuata, ukichagua “Tuma” kwenye menyu yake.',
        ),
      ].join(' '),
    failure: firmFailure(),
    // Options are built from the filtered cycles rather than from the whole vocabulary, which
    // would bring the custom one back.
    body: ({ fields }) => (
      <>
        <AmountField field={fields.amountTzs} label={lang('Amount, before VAT', 'Kiasi, kabla ya VAT')} />
        <SelectField
          field={fields.cycle}
          label={lang('Billed', 'Hutozwa')}
          options={cycles.map((value) => ({ value, label: retainerCycles.label(value) }))}
        />
        <TextField wide field={fields.description} label={WORDS.description()} placeholder={usualName} />
      </>
    ),
  });
}
