/*
 * Holds the changes staff can make to a sales contract after it exists: reschedule, waive a late
 * fee, reverse a receipt, sign, transfer ownership, resend to accounting and cancel. The first
 * four open a form dialog and the others ask or send directly. Each one sends ids and the user's
 * input to the server through `fleetData.call` with the `scoped()` query; balances and schedules
 * are not recalculated here.
 */
import type { Frequency } from '#contract/accounting/instalment-sale.ts';
import type { SalesAgreement, SalesPayment } from '#contract/fleet/sales/sales-records.ts';
import { pos } from '#contract/fleet/sales/sales-rules.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { frequencies } from '#features/instalments/schedule-terms.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { SignaturePad } from '#widgets/signature-pad.tsx';
import { fleetData, listOf, scoped } from '../../register/records.ts';

/**
 * Form state, not the request body. Numbers may be null so that a field can start empty, and
 * `firstDueDate` uses an empty string for the same purpose; `submit` translates both.
 */
interface RescheduleValues {
  frequency: Frequency;
  installmentCount: number | null;
  intervalDays: number | null;
  firstDueDate: string;
  extraCharge: number | null;
  reason: string;
}

export function openSalesReschedule(agreement: SalesAgreement) {
  const { agreementId, agreementNumber } = agreement;
  // Worked out once when the dialog opens, for the description only. It is not sent with the
  // request.
  const balance = formatMoney(pos(agreement).balance);
  return openFormDialog<RescheduleValues, unknown>({
    title: `${lang('Reschedule', 'Panga upya')} ${agreementNumber}`,
    description: lang(
      `Paid instalments stay as they are; the unpaid ${balance} is spread over the new schedule.`,
      `Marejesho yaliyolipwa yanabaki; ${balance} zisizolipwa zinapangwa kwenye ratiba mpya.`,
    ),
    submitLabel: lang('Reschedule', 'Panga upya'),
    initial: {
      frequency: agreement.frequency ?? 'monthly',
      installmentCount: null,
      intervalDays: null,
      firstDueDate: '',
      extraCharge: null,
      reason: '',
    },
    // The fields that may be empty are picked out by name, so `rest` holds just `frequency` and
    // `reason`, which go out as typed.
    submit({ installmentCount, intervalDays, firstDueDate, extraCharge, ...rest }) {
      // Turns empty fields into `undefined`, so they count as not given. The date needs `||`,
      // because its empty value is `''` and `??` would let that through. The numbers need `??`, so
      // that a typed 0 is kept.
      const optional = {
        intervalDays: intervalDays ?? undefined,
        firstDueDate: firstDueDate || undefined,
        extraCharge: extraCharge ?? undefined,
      };
      // The fallback of 0 gives the count a number when it is null; the form field itself is
      // required and asks for at least 1.
      return fleetData.call('POST /tarvolt360/sales-agreements/reschedule', {
        query: scoped(),
        body: { agreementId, installmentCount: installmentCount ?? 0, ...rest, ...optional },
      });
    },
    success: lang('Contract rescheduled.', 'Mkataba umepangwa upya.'),
    // The day interval has a meaning for `custom_days` alone, so its field is shown, and required,
    // just for that frequency.
    body: ({ fields, values }) => (
      <>
        <SelectField
          label={lang('New frequency', 'Mzunguko mpya')}
          field={fields.frequency}
          options={frequencies.options()}
        />
        <NumberField
          label={lang('Number of instalments', 'Idadi ya marejesho')}
          field={fields.installmentCount}
          nullable
          required
          whole
          min={1}
        />
        {values.frequency === 'custom_days' && (
          <NumberField
            label={lang('N (for every N days)', 'N (kwa kila siku N)')}
            field={fields.intervalDays}
            nullable
            required
            whole
            min={1}
          />
        )}
        <DateField label={lang('First new due date', 'Tarehe ya rejesho la kwanza')} field={fields.firstDueDate} />
        <MoneyField
          label={lang('Extra amount added to the contract (optional)', 'Kiasi cha ziada kwenye mkataba (si lazima)')}
          field={fields.extraCharge}
          nullable
        />
        <TextField label={WORDS.reason()} field={fields.reason} required wide />
      </>
    ),
  });
}

export function openSalesWaive(agreement: SalesAgreement) {
  const { agreementId, agreementNumber } = agreement;
  // A contract without a late fee figure counts as owing 0, so the form can still open.
  const { penaltyOutstanding: fees = 0 } = pos(agreement);
  // The amount starts at the whole outstanding fee, rounded, and can be lowered for a partial
  // waiver. With fees of 2500.6 the field starts at 2501.
  return openFormDialog({
    title: `${lang('Waive late fee', 'Samehe ada ya kuchelewa')} — ${agreementNumber}`,
    size: 'small',
    submitLabel: lang('Waive', 'Samehe'),
    initial: { amount: Math.round(fees), reason: '' },
    submit: (values) =>
      fleetData.call('POST /tarvolt360/sales-agreements/waive-penalty', {
        query: scoped(),
        body: { agreementId, ...values },
      }),
    success: lang('Late fee waived.', 'Ada ya kuchelewa imesamehewa.'),
    // The label repeats the outstanding fee, so it stays visible after the amount has been edited.
    body: ({ fields }) => (
      <>
        <MoneyField
          label={lang(
            `Amount to waive (outstanding ${formatMoney(fees)})`,
            `Kiasi cha kusamehe (deni ${formatMoney(fees)})`,
          )}
          field={fields.amount}
          required
        />
        <TextField label={WORDS.reason()} field={fields.reason} required />
      </>
    ),
  });
}

/**
 * Takes a single receipt and not the contract. The amount appears only in the description: the
 * request carries the payment id and the reason, and the whole receipt is reversed, with no
 * partial amount.
 */
export function openSalesReverse({ paymentId, receiptNumber, amount }: SalesPayment) {
  return openFormDialog({
    title: `${lang('Reverse receipt', 'Futa risiti')} ${receiptNumber}`,
    description: lang(
      `The ${formatMoney(amount)} comes off the contract and every later receipt is re-applied. The receipt stays on record as reversed.`,
      `${formatMoney(amount)} zinaondolewa kwenye mkataba na risiti za baadaye zinapangwa upya. Risiti inabaki kama iliyofutwa.`,
    ),
    size: 'small',
    danger: true,
    submitLabel: lang('Reverse', 'Futa'),
    initial: { reason: '' },
    submit: ({ reason }) =>
      fleetData.call('POST /tarvolt360/sales-payments/reverse', {
        query: scoped(),
        body: { paymentId, reason },
        updates: true,
      }),
    success: lang('Receipt reversed.', 'Risiti imefutwa.'),
    body: ({ fields }) => <TextField label={WORDS.reason()} field={fields.reason} required />,
  });
}

/**
 * The signer's name starts as the buyer's and can be changed if someone else signs. A missing name
 * becomes an empty string, so the required text field has a value to work with.
 */
export function openSalesSignature({ agreementId, agreementNumber, customerName = '' }: SalesAgreement) {
  return openFormDialog({
    title: `${lang('Sign', 'Saini')} ${agreementNumber}`,
    columns: 1,
    submitLabel: lang('Save signature', 'Hifadhi sahihi'),
    initial: { signedByName: customerName, buyerSignatureRef: '' },
    // Gives the error text while the signature is empty and `false` once something is drawn, which
    // means no error. An empty drawing is thus caught before anything is sent.
    validate: ({ buyerSignatureRef }) => ({
      buyerSignatureRef: !buyerSignatureRef && lang('Draw the signature.', 'Chora sahihi.'),
    }),
    // The body is the contract id plus both form values, so a field added to `initial` would be
    // sent as well.
    submit: (values) =>
      fleetData.call('POST /tarvolt360/sales-agreements/sign', { query: scoped(), body: { agreementId, ...values } }),
    success: lang('Contract signed.', 'Mkataba umesainiwa.'),
    body: ({ fields }) => (
      <>
        <TextField label={lang('Signed by', 'Anayesaini')} field={fields.signedByName} required />
        <SignaturePad
          label={lang('Buyer’s signature', 'Sahihi ya mnunuzi')}
          field={fields.buyerSignatureRef}
          required
        />
      </>
    ),
  });
}

export async function salesTransfer({ agreementId, customerName }: SalesAgreement): Promise<void> {
  // The question does two jobs: it states who becomes the owner and asks for the plate number.
  // `optional` lets the user go on without one.
  await askAndSend({
    question: lang(
      `Logbook / ownership goes to ${customerName}.\nRegistration plate on the logbook (optional):`,
      `Kadi na umiliki vinakwenda kwa ${customerName}.\nNamba ya usajili kwenye kadi (si lazima):`,
    ),
    optional: true,
    request: (plateNumber) =>
      fleetData.call('POST /tarvolt360/sales-agreements/transfer-ownership', {
        query: scoped(),
        body: { agreementId, plateNumber },
      }),
    success: lang('Ownership released to the buyer.', 'Umiliki umehamishwa kwa mnunuzi.'),
  });
}

/**
 * Sends the contract's bookkeeping again. The request can succeed as a whole while some receipts
 * still fail, so the user may get a success message and a warning.
 */
export async function retryAccounting({ agreementId }: SalesAgreement): Promise<void> {
  // Lives outside the callbacks because the reply is seen in `success`, while the warning is given
  // after `runRequest` has finished.
  let failed = 0;
  await runRequest({
    request: () =>
      fleetData.call('POST /tarvolt360/sales-agreements/accounting-retry', { query: scoped(), body: { agreementId } }),
    success(reply) {
      // A reply without this count is taken as no failures.
      failed = reply.failed ?? 0;
      return lang('Sent to Accounting.', 'Imetumwa kwenye Uhasibu.');
    },
  });
  // If the request itself does not succeed, `failed` is still 0 and this warning does not appear
  // on top of the error.
  if (failed > 0)
    toast(
      lang(
        `${failed} receipt(s) still could not reach Accounting.`,
        `Risiti ${failed} bado hazijafika kwenye Uhasibu.`,
      ),
      'warning',
    );
}

/**
 * Loads the receipts before it asks, because the question must tell the user how much money has
 * been paid. Nothing is changed until the confirmed request is sent.
 */
export async function cancelContract({ agreementId, agreementNumber }: SalesAgreement) {
  const receipts = await forDialog(listOf('sales_payment').load());
  // No result means there is nothing to go on with, so it ends without a message. A failed load is
  // reported in the next step, and the contract is not cancelled on an unknown sum.
  if (!receipts) return undefined;
  if (!receipts.ok) return toast(failureText(receipts), 'error');
  // Counts just this contract's posted receipts, so reversed ones are left out. The late fee part
  // is taken off each: a receipt of 100,000 with a 10,000 penalty adds 90,000. A receipt without a
  // penalty counts in full.
  const paid = sumBy(
    receipts.data.filter((receipt) => receipt.agreementId === agreementId && receipt.status === 'posted'),
    ({ amount, penaltyAmount = 0 }) => amount - penaltyAmount,
  );
  const money = formatMoney(paid);
  // A sum of 0 is falsy and selects the shorter question without money. That covers a contract
  // with no receipts and one where only late fees were paid.
  return runRequest({
    confirm: paid
      ? lang(
          `Cancel contract ${agreementNumber}? The vehicle goes back to stock, and the ${money} that was paid is held for the buyer, to be used or refunded in Accounting.`,
          `Ghairi mkataba ${agreementNumber}? Chombo kitarudi kwenye stoki, na ${money} zilizolipwa zitawekwa kwa ajili ya mnunuzi, zitumike au zirudishwe kwenye Uhasibu.`,
        )
      : lang(
          `Cancel contract ${agreementNumber}? The vehicle goes back to stock.`,
          `Ghairi mkataba ${agreementNumber}? Chombo kitarudi kwenye stoki.`,
        ),
    // Sends just the new status through the general record transition. The return to stock and the
    // held money described in the question are left to the server.
    request: () =>
      fleetData.call('POST /tarvolt360/records/transition', {
        query: scoped(),
        body: { recordType: 'sales_agreement', recordId: agreementId, status: 'cancelled' },
      }),
    success: lang('Contract cancelled.', 'Mkataba umeghairiwa.'),
  });
}
