/*
 * Holds the dialogs that change an existing loan: early settlement, removing a penalty,
 * rescheduling and deletion. Each one gathers a few values, posts them through `lendingData` and
 * words a failure with the shared reasons. Settlement is the involved one: a quote must be read
 * before its dialog opens, and choosing another day reads a new quote that replaces the figures.
 * The others go through `openFormDialog`, and the reschedule dialog also estimates the new
 * instalments as the user types.
 */
import { useSignal } from '@preact/signals';
import { useState } from 'preact/hooks';
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { DurationUnit, Frequency } from '#contract/microfinance/applications/product.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { repaymentPlan, installmentCount, MOST_INSTALLMENTS } from '#contract/microfinance/loans/loan-schedule.ts';
import type { Loan, PayoutMethod, SettlementQuote } from '#contract/microfinance/loans/loan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { durationUnits, payoutMethods } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { FormDialog, openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { acting } from '../access.ts';
import { isReason } from '../ask-reason.tsx';
import { errorAndReason, lendingData, serverReason } from '../lending-data.ts';
import { clientInFull } from '../names.ts';
import { LOAN_WORDS } from './loan-words.ts';

/**
 * Puts the parts of a settlement in one line. Principal and interest are listed even at zero,
 * while a penalty or fee of 0 becomes `false` and adds no text.
 */
function quoteInWords(quote: SettlementQuote): string {
  const part = (label: string, amount: number) => `${label}: ${formatMoney(amount)}`;
  const owed = dotted(
    part(LOAN_WORDS.principal(), quote.outstandingPrincipal),
    part(lang('Interest to date', 'Riba hadi leo'), quote.accruedInterestToDate),
    quote.accruedPenalty > 0 && part(LOAN_WORDS.penalty(), quote.accruedPenalty),
    quote.outstandingFees > 0 && part(LOAN_WORDS.fees(), quote.outstandingFees),
  );
  // The waived interest stands in its own sentence because it is what the client does not pay;
  // among the parts above it would read as owed.
  return `${owed}. ${part(lang('Future interest waived', 'Riba ya baadaye inayosamehewa'), quote.interestSaved)}.`;
}

/**
 * Leaving out `day` asks for the quote the dialog opens with; `chooseDay` passes one for an
 * earlier payment. The loan itself serves as `params`, as it carries `loanId`.
 */
const quoteOn = (loan: Loan, day?: string) =>
  lendingData.call('GET /mf/loans/:loanId/early-settlement', { params: loan, bare: true, query: { day } });

/**
 * The quote is a signal because title, hint and amount must change together when the day does.
 * `ofToday` is only its starting value.
 */
function Settlement({ loan, ofToday, close }: { loan: Loan; ofToday: SettlementQuote; close: () => void }) {
  const quote = useSignal(ofToday);
  const total = quote.value.totalSettlementAmount;
  const initial: { amount: number; day: string; method: PayoutMethod; reference: string } = {
    amount: total,
    day: today(),
    method: 'cash',
    reference: '',
  };
  const form = useForm({
    initial,
    // `received` is what remains of the form: amount and method. A blank reference and a day equal
    // to today go out as undefined, so a day is named only when the money came earlier.
    submit: ({ reference, day, ...received }) =>
      lendingData.call('POST /mf/loans/:loanId/settle', {
        params: loan,
        body: { ...received, reference: reference.trim() || undefined, day: day === today() ? undefined : day },
      }),
    failure: serverReason(),
    // The waived interest in the message is the figure from the server's reply, not the one from
    // the quote on screen.
    onSaved({ interestWaived }) {
      close();
      toast(
        `${lang('Loan settled. Interest waived:', 'Mkopo umemalizwa. Riba iliyosamehewa:')} ${formatMoney(interestWaived)}`,
      );
    },
  });
  const { fields } = form;
  // Made once per dialog and told the first total, the amount the form starts with. If it were
  // made anew on each render, it would take the latest quote's total for the one filled in before.
  const [fillAmount] = useState(() => createFillIn<number>({ filled: total }));

  /** Money that came earlier ends the loan for what it owed then. */
  async function chooseDay(day: string) {
    // Set before the request goes out, so the field shows the choice at once and the check after
    // the reply has something to compare with.
    fields.day.value = day;
    // A cleared date has no quote to ask for, so the last one stays on screen.
    if (!day) return;
    const reply = await quoteOn(loan, day);
    // Replies can arrive out of order. If the 3rd is chosen and then the 5th, a late reply for the
    // 3rd finds the 5th in the field and is dropped; otherwise the amount would belong to a
    // different day than the one submitted.
    if (fields.day.value !== day) return;
    if (!reply.ok) return toast(failureText(reply, serverReason()), 'error');
    quote.value = reply.data;
    // Goes through the fill-in helper instead of writing to the field directly, because the amount
    // is also open to the user's own typing.
    fillAmount(fields.amount, reply.data.totalSettlementAmount);
  }

  // The amount is required only while something is owed, so a loan whose quote totals 0 can be
  // settled with the field empty. The date can run from the day of disbursement to today.
  return (
    <FormDialog
      title={`${lang('Early settlement', 'Kumaliza mkopo mapema')} — ${formatMoney(total)}`}
      submitLabel={lang('Settle loan', 'Maliza mkopo')}
      form={form}
    >
      <MoneyField
        label={lang('Amount received (TZS)', 'Kiasi kilichopokelewa (TZS)')}
        hint={quoteInWords(quote.value)}
        field={fields.amount}
        required={total > 0}
        wide
      />
      <DateField
        label={WORDS.date()}
        min={calendarDay(loan.disbursedAt)}
        max={today()}
        required
        value={fields.day.value}
        onChange={(day) => void chooseDay(day)}
      />
      <SelectField label={WORDS.method()} field={fields.method} options={payoutMethods.options()} />
      <TextField label={WORDS.reference()} field={fields.reference} />
    </FormDialog>
  );
}

/**
 * Reads today's quote first, so `Settlement` can count on having one from its first render. If the
 * read fails, an error toast appears and no dialog opens.
 */
export async function openEarlySettlement(loan: Loan) {
  const quote = await forDialog(quoteOn(loan));
  if (!quote) return;
  if (!quote.ok) return toast(failureText(quote, serverReason()), 'error');
  await openDialog((close) => <Settlement loan={loan} ofToday={quote.data} close={close} />);
}

/**
 * Removes all or part of a loan's penalty. An empty amount means all of it, which is why the field
 * starts as null and not as 0.
 */
export function waivePenalty(loan: Loan) {
  const initial: { amount: number | null; reason: string } = { amount: null, reason: '' };
  const penalty = formatMoney(loan.accruedPenalty);
  return openFormDialog({
    title: lang('Remove penalty', 'Ondoa faini'),
    description: dotted(loan.loanNumber, clientInFull(loan)),
    size: 'small',
    submitLabel: lang('Remove penalty', 'Ondoa faini'),
    initial,
    // Null and 0 differ here: null passes, as it stands for the whole penalty, while 0 is refused
    // because it would remove nothing.
    validate: ({ amount, reason }) => ({
      amount: amount === 0 && lang('Enter a valid amount.', 'Weka kiasi sahihi.'),
      reason:
        !isReason(reason) && lang('Enter the reason for removing the penalty.', 'Andika sababu ya kuondoa faini.'),
    }),
    // `??` turns only null into undefined, so an amount of 500 is sent as 500 and an empty field
    // sends no amount.
    submit: ({ amount, reason }) =>
      lendingData.call('POST /mf/loans/:loanId/waive-penalty', {
        params: loan,
        body: { reason: reason.trim(), amount: amount ?? undefined },
      }),
    failure: serverReason(),
    success: lang('Penalty removed.', 'Faini imeondolewa.'),
    body: ({ fields }) => (
      <>
        <MoneyField
          id="wp-amount"
          label={WORDS.amount()}
          hint={lang(`Leave it empty to remove all ${penalty}.`, `Acha wazi kuondoa yote, ${penalty}.`)}
          field={fields.amount}
          nullable
        />
        <TextField id="wp-reason" label={WORDS.reason()} field={fields.reason} />
      </>
    ),
  });
}

/**
 * Serves as the form's values, the input of the estimate and the body of the reschedule request at
 * once. Renaming a field here therefore changes what is sent to the server.
 */
interface NewTerms {
  duration: number;
  durationUnit: DurationUnit;
  interestRatePerAnnum: number;
  reason: string;
}

/**
 * Estimates the new instalments for the hint under the interest field, running again as the values
 * change. The result is for reading only and is not part of the request. A loan without an
 * interest method is reckoned at a flat rate.
 */
function newRepayments(loan: Loan, terms: NewTerms): string | undefined {
  const { interestMethod = 'flat_rate', installmentFrequency: repaymentFrequency, outstandingPrincipal: amount } = loan;
  // The term may be counted in another unit than the loan is repaid in, say weeks for a loan
  // repaid monthly, so the number of instalments has to be worked out from both.
  const count = installmentCount(terms.duration, terms.durationUnit, repaymentFrequency);
  // While the term is below 1 or gives too many instalments there is no hint, and no plan is
  // computed for it.
  if (terms.duration < 1 || count > MOST_INSTALLMENTS) return undefined;
  // Only the outstanding principal is spread, starting today, as the dialog's description says.
  // Unpaid interest, fees and penalties are left out of the estimate, as is the restructuring fee.
  const plan = repaymentPlan(
    { ...terms, interestMethod, repaymentFrequency },
    { ...terms, amount, startDate: today() },
  );
  return `${lang('Repays', 'Rejesho')} ≈ ${count} × ${formatMoney(plan.installmentAmount)}`;
}

/** What a term is counted in, and how much of it an instalment covers. */
const STEPS: Record<Frequency, [DurationUnit, number]> = {
  monthly: ['months', 1],
  weekly: ['weeks', 1],
  bi_weekly: ['weeks', 2],
  daily: ['days', 1],
};

/** The new term starts out as the present one. */
export function rescheduleLoan(loan: Loan) {
  const { interestRatePerAnnum, loanNumber, totalInstallments, installmentFrequency } = loan;
  const [durationUnit, step] = STEPS[installmentFrequency];
  // Turns the count of instalments back into a length of time. Six instalments every two weeks
  // give 6 × 2 = 12 with the unit weeks; twelve monthly ones give 12 × 1 = 12 months. Without the
  // step, the two-weekly loan would start out at half its term.
  const initial: NewTerms = { duration: totalInstallments * step, durationUnit, interestRatePerAnnum, reason: '' };
  const principal = formatMoney(loan.outstandingPrincipal);
  // A percentage from the tenant's settings. At 0 the description leaves out the clause about the
  // fee.
  const fee = policyNumber(tenantSettings.data, 'mfPolicyRestructuringFee');
  const withFee =
    fee > 0 ? lang(`, with a restructuring fee of ${fee}%`, `, pamoja na ada ya kurekebisha ya ${fee}%`) : '';
  return openFormDialog({
    title: lang(`Reschedule ${loanNumber}`, `Panga upya ${loanNumber}`),
    description: lang(
      `The ${principal} still owed is spread over a new term from today. Unpaid interest, fees and penalties fall due with the first new instalment${withFee}.`,
      `${principal} iliyobaki inagawanywa kwa muda mpya kuanzia leo. Riba, ada na faini zisizolipwa zinadaiwa na awamu mpya ya kwanza${withFee}.`,
    ),
    submitLabel: lang('Reschedule', 'Panga upya'),
    initial,
    validate: ({ reason }) => ({ reason: !isReason(reason) && lang('Enter a reason.', 'Andika sababu.') }),
    // The form's values go out as they are, under the names in `NewTerms`.
    submit: (body) => lendingData.call('POST /mf/loans/:loanId/reschedule', { params: loan, body }),
    failure: serverReason(),
    success: lang('Loan rescheduled.', 'Mkopo umepangwa upya.'),
    // `values` holds what is typed at the moment, which is what keeps the estimate in step with
    // the term, unit and rate.
    body: ({ fields, values }) => (
      <>
        <NumberField label={lang('New term', 'Muda mpya')} field={fields.duration} min={1} whole required />
        <SelectField
          label={lang('Counted in', 'Kipimo')}
          field={fields.durationUnit}
          options={durationUnits.options()}
        />
        <NumberField
          label={lang('Interest a year', 'Riba kwa mwaka')}
          hint={newRepayments(loan, values)}
          field={fields.interestRatePerAnnum}
          min={0}
          suffix="%"
          wide
        />
        <TextAreaField
          label={WORDS.reason()}
          field={fields.reason}
          rows={2}
          required={lang('Enter a reason.', 'Andika sababu.')}
          wide
        />
      </>
    ),
  });
}

/**
 * Asks for confirmation and an optional reason, then moves the loan to Trash. `onDeleted` runs
 * after a successful deletion, letting the caller close whatever still shows the loan.
 */
export function deleteLoan(loan: Loan, onDeleted: () => void) {
  return openFormDialog({
    title: dotted(lang('Delete loan', 'Futa mkopo'), loan.loanNumber),
    description: lang(
      'Send this loan to Trash? It will stay 30 days before permanent deletion.',
      'Tuma mkopo huu kwenye Tupio? Utakaa siku 30 kabla ya kufutwa kabisa.',
    ),
    size: 'small',
    danger: true,
    submitLabel: lang('Move to Trash', 'Tuma kwenye Tupio'),
    initial: { reason: '' },
    // A reason of only spaces counts as none and is sent as undefined. `acting()` is spread first,
    // so the reason typed here would win over a field of the same name.
    submit: ({ reason }) =>
      lendingData.call('DELETE /mf/loans/:loanId', {
        params: loan,
        body: { ...acting(), reason: reason.trim() || undefined },
        bare: true,
      }),
    failure: errorAndReason(),
    success: lang('Loan moved to Trash.', 'Mkopo umehamishiwa kwenye Tupio.'),
    onSaved: onDeleted,
    body: ({ fields }) => (
      <TextField
        label={lang('Reason (optional)', 'Sababu (hiari)')}
        placeholder={lang('e.g. created in error', 'mf. kosa la usajili')}
        field={fields.reason}
      />
    ),
  });
}
