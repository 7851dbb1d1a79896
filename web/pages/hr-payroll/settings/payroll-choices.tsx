/*
 * Provides the two payroll choices of the settings page: whether payroll is prepared at month end,
 * and who carries the employee's NSSF share. Both controls save as soon as they are changed,
 * through useSavedChoice. Their setters send the request with runRequest and, once it has
 * succeeded, write the new value into the shared resource from which the control is drawn. The
 * NSSF choice also works out an example on a fixed salary.
 */
import type { PayrollSettings } from '#contract/hr-payroll/hr-settings.ts';
import type { StatutoryDefaults } from '#contract/hr-payroll/pay-rules.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { statutoryDefaults } from '../payroll/payroll-data.ts';
import { useSavedChoice } from './use-saved-choice.ts';

const EXAMPLE_SALARY = 1_000_000;

type NssfShare = StatutoryDefaults['nssfEmployeeShare'];

/**
 * Shared with the notification list, whose month-end note reads monthEndAutoRun from here.
 */
export const payrollSettings = hrData.resource('GET /hr-payroll/payroll-settings', { bare: true });

async function setAutoRun(monthEndAutoRun: boolean): Promise<void> {
  const stopping = lang(
    'Stop preparing payroll automatically at month end? You will run payroll yourself from the Payroll tab.',
    'Acha kuandaa mishahara kiotomatiki mwisho wa mwezi? Utaandaa mishahara mwenyewe kwenye kichupo cha Mishahara.',
  );
  // Only switching off asks for confirmation. If the request does not go through, isSaved is
  // falsy, the resource keeps its old value and the switch falls back to it.
  const isSaved = await runRequest({
    confirm: monthEndAutoRun ? undefined : stopping,
    request: () => hrData.call('PUT /hr-payroll/payroll-settings', { body: { monthEndAutoRun }, bare: true }),
    success: monthEndAutoRun
      ? lang('Monthly payroll will be prepared automatically', 'Mishahara itaandaliwa kiotomatiki kila mwezi')
      : lang('Automatic monthly payroll is off', 'Mishahara ya kiotomatiki imezimwa'),
    failure: lang('Could not change that setting', 'Imeshindwa kubadilisha'),
  });
  if (isSaved) payrollSettings.update(() => ({ monthEndAutoRun }));
}

/**
 * The settings may be partial: a missing monthEndAutoRun is shown as off.
 */
export function AutoRunSwitch({ settings }: { settings: Partial<PayrollSettings> }) {
  return (
    <SwitchField
      {...useSavedChoice(settings.monthEndAutoRun === true, setAutoRun)}
      label={lang('Prepare payroll at month end', 'Andaa mishahara mwisho wa mwezi')}
      hint={lang(
        'A draft is made for you to check. Nothing is processed or paid without you.',
        'Rasimu huandaliwa ili uikague. Hakuna kinachothibitishwa wala kulipwa bila wewe.',
      )}
    />
  );
}

async function setNssf(nssfEmployeeShare: NssfShare): Promise<void> {
  const isSaved = await runRequest({
    request: () => hrData.call('PUT /hr-payroll/statutory/defaults', { body: { nssfEmployeeShare } }),
    success:
      nssfEmployeeShare === 'withheld'
        ? lang('NSSF: employee share will be deducted', 'NSSF: sehemu ya mfanyakazi itakatwa')
        : lang('NSSF: only your share will be paid', 'NSSF: sehemu yako pekee italipwa'),
    failure: lang('Could not save the NSSF setting', 'Imeshindwa kuhifadhi NSSF'),
  });
  // Only the share is replaced, so the rates already held stay as they are. This must happen
  // before the promise settles: useSavedChoice then drops its pending value and shows what is
  // stored.
  if (isSaved) statutoryDefaults.update((rates) => ({ ...rates, nssfEmployeeShare }));
}

/**
 * Rates are fractions, so 0.1 is multiplied to 10 before it is formatted.
 */
const percent = (rate: number) => `${formatNumber(rate * 100, 1)}%`;
const ofExample = (rate: number) => <strong>{formatMoney(EXAMPLE_SALARY * rate)}</strong>;

export function NssfChoice({ rates }: { rates: StatutoryDefaults }) {
  const { nssfEmployeeRate, nssfEmployerRate } = rates;
  const choice = useSavedChoice(rates.nssfEmployeeShare, setNssf);
  // The two rates are added before formatting, so the total is not built from figures that were
  // already rounded.
  const [staff, employer, both] = [nssfEmployeeRate, nssfEmployerRate, nssfEmployeeRate + nssfEmployerRate].map(
    percent,
  );
  // Follows choice.value rather than the stored share, so the example changes with the click,
  // while the save is still running. With both rates at 0.1, 'withheld' shows staff 100,000,
  // employer 100,000 and NSSF 200,000; 'not_withheld' shows 0, 100,000 and 100,000.
  const staffRate = choice.value === 'withheld' ? nssfEmployeeRate : 0;

  return (
    <>
      <RadioField<NssfShare>
        {...choice}
        aria-label="NSSF"
        layout="cards"
        options={[
          {
            value: 'withheld',
            label: lang(
              `Deduct the employee's ${staff} and pay both shares`,
              `Kata ${staff} ya mfanyakazi na ulipe sehemu zote mbili`,
            ),
            sub: lang(
              `${staff} comes off each salary, you add your ${employer}, and you remit ${both} in total.`,
              `${staff} inakatwa kwenye kila mshahara, unaongeza ${employer} yako, na unawasilisha jumla ${both}.`,
            ),
          },
          {
            value: 'not_withheld',
            label: lang(`Pay only the employer's ${employer}`, `Lipa ${employer} ya mwajiri pekee`),
            sub: lang(
              `Nothing comes off salaries. You remit your own ${employer} only.`,
              `Hakuna kinachokatwa kwenye mishahara. Unawasilisha ${employer} yako pekee.`,
            ),
          },
        ]}
      />
      <p class="muted">
        {lang('On a salary of ', 'Kwa mshahara wa ')}
        {ofExample(1)}: {lang('staff pay ', 'mfanyakazi analipa ')}
        {ofExample(staffRate)} · {lang('you pay ', 'wewe unalipa ')}
        {ofExample(nssfEmployerRate)} · {lang('NSSF receives ', 'NSSF inapokea ')}
        {ofExample(staffRate + nssfEmployerRate)}
      </p>
    </>
  );
}
