/*
 * Asks for a repayment, explains what it will pay, and saves it. The dialog starts from the next
 * unpaid instalment, overlaid with whatever the caller proposes. While it is open, paidBy works
 * out which instalments the entered sum would cover and paidText words that for the notice. On
 * submit the same pair words a question if the sum exceeds the instalment, and only an accepted
 * sum reaches saveRepayment. A repayment can be saved while its ledger entry fails, which is
 * reported separately.
 */
import { spreadRepayments, tolerance } from '#contract/accounting/loan-repayments.ts';
import type { Loan, LoanDetail, Repayment, ScheduleRow } from '#contract/accounting/loan.ts';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { DayRateField } from '#features/currency/day-rate-field.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxAlert, vxConfirm } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { saveRepayment } from './loan-requests.ts';

/**
 * The keys are the stored codes. The dialog's default and the methods proposed by repayLoan use
 * the same spellings.
 */
export const repaymentMethods = vocabulary({
  bank_transfer: PAID_BY.bankTransfer,
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  cheque: PAID_BY.cheque,
});

/**
 * A missing row covers both a blank number and a number that the schedule does not have.
 */
function instalmentHint(row: ScheduleRow | undefined, currency: string): string {
  if (!row) {
    return lang(
      'No matching instalment, so this is recorded as a lump sum and applied to the oldest unpaid instalment first.',
      'Hakuna rejesho linalolingana, kwa hiyo hili linarekodiwa kama mkupuo na kulipia kwanza rejesho la zamani zaidi.',
    );
  }
  const [principal, interest] = [formatMoney(row.principal, currency), formatMoney(row.interest, currency)];
  return lang(
    `This instalment is ${principal} principal and ${interest} interest. Paying a different amount is fine — it is recorded as paid, not forced to match.`,
    `Rejesho hili ni ${principal} mtaji na ${interest} riba. Unaweza kulipa kiasi tofauti — kitarekodiwa kama kilivyolipwa.`,
  );
}

/** A server need not tell them. */
const earlierRepayments = ({ repayments }: Partial<Loan>) => repayments ?? [];

/** Which instalments a sum pays, wholly or in part. */
function paidBy({ loan, schedule, progress }: LoanDetail, payment: { amount: number; periodNumber: number | null }) {
  // Compares what is left on each instalment before and after this payment, so the rules for
  // spreading money stay in spreadRepayments alone.
  const repayments = earlierRepayments(loan);
  // The count of paid periods stands in only when no earlier repayments are listed. When they are
  // listed, all rows stay and the repayments are spread over them; dropping the paid rows as well
  // would count the same money twice.
  const isPaid = ({ periodNumber }: ScheduleRow) =>
    repayments.length === 0 && periodNumber <= (progress?.periodsPaid ?? 0);
  const rows = schedule.rows.filter((row) => !isPaid(row));
  // Maps each open instalment's number to what is still left on it. An instalment paid in full is
  // absent from the map.
  const leftAfter = (paid: Parameters<typeof spreadRepayments>[1]) =>
    new Map(spreadRepayments(rows, paid, loan.currencyCode).open.map(({ periodNumber, left }) => [periodNumber, left]));
  // The form holds null for a blank number, where a repayment leaves it undefined.
  const latest = { ...payment, periodNumber: payment.periodNumber ?? undefined };
  // Say instalments 4 and 5 are open at 100 each and a lump sum of 150 comes in. Before is 4: 100
  // and 5: 100, after is 5: 50. Both were touched; 4 is gone from after and so paid whole, while 5
  // is still there and so paid in part.
  const [before, after] = [leftAfter(repayments), leftAfter([...repayments, latest])];
  // An instalment is proposed in whole shillings, and its cents pay nothing of the next.
  const isTouched = ([number, left]: [number, number]) =>
    left - (after.get(number) ?? 0) > tolerance(loan.currencyCode);
  // An instalment that has left the after map counts as having 0 left, so its whole remainder is
  // the change measured against the tolerance.
  const touched = [...before].filter(isTouched).map(([number]) => number);
  return { whole: touched.filter((number) => !after.has(number)), part: touched.filter((number) => after.has(number)) };
}

function paidText({ whole, part }: ReturnType<typeof paidBy>): string {
  // Joins numbers into a range only if there are more than two and none is missing: 4, 5, 6 reads
  // "4 to 6", while 4, 5 and 4, 6, 7 stay lists. In the last case 7 less 4 is 3, not the 2 that
  // three consecutive numbers give. The test relies on ascending numbers without repeats.
  const span = (numbers: number[]) => {
    const [first, last] = [numbers[0], numbers.at(-1)];
    const isRow = numbers.length > 2 && Number(last) - Number(first) === numbers.length - 1;
    const named = isRow ? lang(`${first} to ${last}`, `${first} hadi ${last}`) : numbers.join(', ');
    return numbers.length === 1
      ? lang(`instalment ${named}`, `rejesho la ${named}`)
      : lang(`instalments ${named}`, `marejesho ya ${named}`);
  };
  const texts = [
    whole.length > 0 && lang(`${span(whole)} in full`, `${span(whole)} kikamilifu`),
    part.length > 0 && lang(`a part of ${span(part)}`, `sehemu ya ${span(part)}`),
  ].filter(Boolean);
  // Nothing touched, as with an amount of 0, gives an empty text instead of a sentence without an
  // object.
  if (texts.length === 0) return '';
  return lang(`This pays ${texts.join(' and ')}.`, `Malipo haya yanalipa ${texts.join(' na ')}.`);
}

/**
 * The repayment already exists at this point, so the message asks for the journal only. Recording
 * the payment again would enter it twice.
 */
function reportPostingError(reason: string): void {
  void vxAlert(
    lang(
      `Repayment recorded, but the ledger entry failed: ${reason}\n\nThe payment is saved — post the journal by hand.`,
      `Rejesho limerekodiwa, lakini ingizo la leja limeshindwa: ${reason}\n\nMalipo yamehifadhiwa — ingiza jarida kwa mkono.`,
    ),
  );
}

/** Shillings are shown whole, so an instalment of 110,015.99 is paid with the 110,016 that it reads. */
const shownAmount = (amount: number, currency: string) => (currency === BASE_CURRENCY ? Math.round(amount) : amount);

/**
 * The instalment number is not among the fields a caller may propose; it comes from the loan's
 * progress.
 */
type Proposed = Partial<Pick<Repayment, 'amount' | 'paidOn' | 'paymentMethod' | 'reference'>>;

export function recordRepayment(detail: LoanDetail, proposed: Proposed = {}) {
  const { loan, schedule, progress } = detail;
  // Looks up by period number, not by position. Null matches no row, which is how a lump sum ends
  // up without an instalment.
  const instalment = (number: number | null) => schedule.rows.find((row) => row.periodNumber === number);
  const isForeign = loan.currencyCode !== BASE_CURRENCY;
  // With 3 periods paid this is instalment 4. After the last one it is undefined, and the dialog
  // opens with a blank number and, unless one is proposed, an amount of 0.
  const next = instalment((progress?.periodsPaid ?? 0) + 1);

  /** A slip of a digit would pay instalments that are not yet due. */
  function agreesToMore(values: { amount: number; periodNumber: number | null }): boolean | Promise<boolean> {
    // A lump sum is measured against the next instalment. The comparison uses the rounded figure
    // that the form proposes: for a total of 110,015.99, paying 110,016 is not more and raises no
    // question.
    const proposed = shownAmount((instalment(values.periodNumber) ?? next)?.total ?? 0, loan.currencyCode);
    // With no instalment to compare against, the sum is accepted as it is.
    if (proposed === 0 || values.amount <= proposed) return true;
    const [sum, usual] = [values.amount, proposed].map((amount) => formatMoney(amount, loan.currencyCode));
    const question = lang(
      `${sum} is more than the instalment of ${usual}. ${paidText(paidBy(detail, values))} Record it?`,
      `${sum} ni zaidi ya rejesho la ${usual}. ${paidText(paidBy(detail, values))} Rekodi?`,
    );
    return vxConfirm(question, { okText: lang('Record payment', 'Rekodi malipo') });
  }

  return openFormDialog({
    title: lang('Record a repayment', 'Rekodi rejesho'),
    submitLabel: lang('Record payment', 'Rekodi malipo'),
    initial: {
      periodNumber: next?.periodNumber ?? null,
      amount: shownAmount(next?.total ?? 0, loan.currencyCode),
      paidOn: today(),
      paymentMethod: 'bank_transfer',
      reference: '',
      exchangeRate: rateFor(loan.currencyCode),
      hasOwnRate: false,
      ...proposed,
    },
    // A declined question yields undefined, so no request is sent. The rate goes along only for a
    // foreign loan and only when positive, and hasOwnRate, which belongs to the form, is left out
    // of the body.
    submit: async ({ exchangeRate, hasOwnRate: _ownRate, ...values }) =>
      (await agreesToMore(values))
        ? saveRepayment(loan, {
            ...values,
            periodNumber: values.periodNumber ?? undefined,
            ...(isForeign && exchangeRate > 0 && { exchangeRate }),
          })
        : undefined,
    failure: lang('Could not record the repayment.', 'Imeshindwa kurekodi rejesho.'),
    // Runs after a successful save; postingError is set when the journal could not be posted.
    onSaved: ({ postingError }) => postingError && reportPostingError(postingError),
    // The notice is worked out from the current field values, by the same functions that word the
    // question on submit, so both describe the payment alike.
    body: ({ fields, prefill }) => (
      <>
        <NumberField
          label={lang('Instalment number', 'Namba ya rejesho')}
          hint={lang('leave blank for a lump sum', 'acha wazi kwa malipo ya mkupuo')}
          field={fields.periodNumber}
          nullable
          whole
          min={1}
        />
        <MoneyField
          label={lang('Amount paid', 'Kiasi kilicholipwa')}
          field={fields.amount}
          currency={loan.currencyCode}
          required={lang('How much was paid?', 'Kiasi gani kililipwa?')}
        />
        <DateField label={lang('Paid on', 'Tarehe ya malipo')} field={fields.paidOn} />
        <SelectField label={WORDS.method()} field={fields.paymentMethod} options={repaymentMethods.options()} />
        {isForeign && (
          <DayRateField
            id="ln_pay_rate"
            form={{ fields, prefill }}
            currency={loan.currencyCode}
            on={fields.paidOn.value}
          />
        )}
        <TextField
          label={WORDS.reference()}
          placeholder={lang('Bank reference', 'Kumbukumbu ya benki')}
          field={fields.reference}
          wide
        />
        <Notice
          title={paidText(paidBy(detail, { amount: fields.amount.value, periodNumber: fields.periodNumber.value }))}
        >
          {instalmentHint(instalment(fields.periodNumber.value), loan.currencyCode)}
        </Notice>
      </>
    ),
  });
}
