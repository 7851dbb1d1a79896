/*
 * Asks how much of a payroll run's wages to approve as paid, and on which day, and posts that. The
 * sums paid and outstanding are worked out once as the dialog opens; the check and the preview
 * measure the typed amount against them. The day that the form starts with is kept too, because
 * both the request and the success message compare the chosen day with it. The reply's status, not
 * the form, decides whether that message speaks of a full or a partial payment.
 */
import { today } from '#contract/calendar-day.ts';
import type { ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { roundMoney, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { formerRun, runName } from './payroll-data.ts';

/**
 * Drawn from the typed amount, before anything is sent. With 516,000 due and 20,000 typed it shows
 * 20,000 disbursed and 496,000 remaining, as partly paid. With nothing remaining the last entry is
 * `false` instead of a row.
 */
function PaymentPreview({ disbursed, remaining }: { disbursed: number; remaining: number }) {
  const status = WORDS.status();
  return (
    <Card id="pp-preview" title={lang('After payment:', 'Baada ya malipo:')}>
      <Facts
        layout="rows"
        facts={[
          remaining > 0
            ? { label: status, value: lang('Partially Paid', 'Imelipwa Sehemu'), tone: 'warning' }
            : { label: status, value: lang('Fully Paid', 'Imelipwa Yote'), tone: 'success' },
          { label: lang('Total Disbursed', 'Jumla Iliyolipwa'), value: formatMoney(disbursed) },
          remaining > 0 && { label: lang('Remaining', 'Kilichobaki'), value: formatMoney(remaining), tone: 'danger' },
        ]}
      />
    </Card>
  );
}

/** A run that replaces a paid one is booked on that one's day, while its month is open, unless a day was typed. */
function whenBooked(payDate: string | undefined, formerDay: string | undefined, isTyped: boolean): string {
  // A typed day goes first, so it is named even where the run replaces a cancelled one.
  if (payDate && isTyped) return lang(` on ${formatCalendarDate(payDate)}`, ` ya ${formatCalendarDate(payDate)}`);
  // Nothing is added where the reply has no day, where no paid run is replaced, or where that
  // run's day is today: there is no difference to explain.
  if (!payDate || !formerDay || formerDay === today()) return '';
  const day = formatCalendarDate(formerDay);
  return payDate === formerDay
    ? lang(` on ${day}, like the cancelled run that it replaces`, ` ya ${day}, kama mzunguko ulioghairiwa`)
    : lang(` today, since ${day} is in a locked period`, ` ya leo, kwa sababu ${day} iko kwenye kipindi kilichofungwa`);
}

export function markPayrollPaid(run: ServedRun) {
  const paid = toAmount(run.paidAmount);
  // Rounded, since the check and the preview compare with it and a stray fraction would upset
  // both. A total of 516,000 with 20,000 paid leaves 496,000.
  const outstanding = roundMoney(toAmount(run.totalNetPay) - paid);
  // `formerRun` reads the list of runs in memory. Without that list the form starts at today, as
  // it does for a run that replaces nothing.
  const former = formerRun(run);
  const formerDay = former?.payDate;
  const startDay = formerDay ?? today();

  return openFormDialog({
    title: lang('Salary Payment', 'Malipo ya Mshahara'),
    description: runName(run),
    size: 'small',
    submitLabel: lang('Approve Payment', 'Idhinisha Malipo'),
    busyLabel: lang('Approving...', 'Inaidhinisha...'),
    messageId: 'pp-error',
    initial: { amount: outstanding, payDate: startDay },
    // Allowed is an amount above zero, up to and including what is outstanding, so part payments
    // pass. With 496,000 outstanding, 496,000 passes and 496,001 is refused.
    validate({ amount }) {
      if (amount <= 0) return lang('Enter a valid amount', 'Weka kiasi sahihi');
      return amount > outstanding && lang('Amount exceeds outstanding balance', 'Kiasi kinazidi kilichobaki');
    },
    // The day goes along only where it differs from the one that the form started with; otherwise
    // the server settles it. Choosing the starting day by hand therefore counts as not choosing.
    submit: ({ amount, payDate }) =>
      hrData.call('POST /hr-payroll/payroll-runs/:payrollRunId/pay', {
        params: run,
        body: { amount, ...(payDate !== startDay && { payDate }) },
      }),
    failure: lang('Failed', 'Imeshindwa'),
    // `payDate` is the day in the reply and `typed` the one in the form. Keep them apart: the
    // first is the day that gets told, the second only shows whether the user changed it.
    success: ({ status, payDate }, { amount, payDate: typed }) =>
      status === 'paid'
        ? lang(
            `Salary payment approved and recorded in Expenses${whenBooked(payDate, formerDay, typed !== startDay)}`,
            `Malipo ya mshahara yameidhinishwa na kuingia kwenye Matumizi${whenBooked(payDate, formerDay, typed !== startDay)}`,
          )
        : lang(
            `Partial payment of ${formatMoney(amount)} approved. It reaches Expenses once the full amount is paid.`,
            `Malipo ya sehemu ya ${formatMoney(amount)} yameidhinishwa. Yataingia kwenye Matumizi mshahara wote ukilipwa.`,
          ),
    body: ({ fields, values }) => (
      <>
        <Facts
          layout="rows"
          facts={[
            { label: lang('Net Pay', 'Mshahara Halisi'), value: formatMoney(run.totalNetPay) },
            { label: lang('Paid so far', 'Kilicholipwa'), value: formatMoney(paid) },
            { label: lang('Outstanding', 'Kinachodaiwa'), value: formatMoney(outstanding), strong: true },
            // Their money has left the bank once already.
            former && {
              label: lang('Paid in the cancelled run', 'Kilicholipwa kwenye mzunguko ulioghairiwa'),
              value: formatMoney(former.totalNetPay),
            },
          ]}
        />
        <MoneyField
          label={WORDS.amount()}
          field={fields.amount}
          signed
          hint={
            former
              ? lang(
                  'The wages leave the account that the cancelled run was paid from. Afterwards that can be changed in Accounting → Expenses: Edit, “Paid From”.',
                  'Mishahara inatoka kwenye akaunti iliyolipa mzunguko ulioghairiwa. Baadaye unaweza kubadilisha kwenye Uhasibu → Matumizi: Hariri, “Imelipwa Kutoka”.',
                )
              : lang(
                  'The wages leave Bank Account. Afterwards that can be changed in Accounting → Expenses: Edit, “Paid From”.',
                  'Mishahara inatoka kwenye Akaunti ya Benki. Baadaye unaweza kubadilisha kwenye Uhasibu → Matumizi: Hariri, “Imelipwa Kutoka”.',
                )
          }
        />
        <DateField
          label={lang('Payment Date', 'Tarehe ya Malipo')}
          field={fields.payDate}
          required
          max={today()}
          hint={
            values.amount < outstanding &&
            lang('The books follow the day of the last payment.', 'Vitabu vinafuata siku ya malipo ya mwisho.')
          }
        />
        <PaymentPreview disbursed={paid + values.amount} remaining={roundMoney(outstanding - values.amount)} />
      </>
    ),
  });
}
