/*
 * Calculates what an employee is owed on leaving and shows the result beneath the form. The inputs
 * are posted to the server, which does the arithmetic; the code here only formats the figures it
 * returns. The latest answer is held in a signal and is shown only while the form still counts as
 * saved, so changed inputs need another calculation before figures appear again.
 */
import { useSignal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { SettlementInput } from '#contract/hr-payroll/final-settlement.ts';
import type { ServedSettlement } from '#contract/hr-payroll/staff-requests.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The keys are the values sent to the server, and the type ties them to the reasons it accepts.
 * Each pair holds the English and the Swahili label.
 */
const reasons = vocabulary<SettlementInput['reason']>({
  redundancy: ['Redundancy', 'Kupunguzwa kazini'],
  termination: ['Terminated by the employer', 'Kuachishwa na mwajiri'],
  resignation: ['Resignation', 'Kujiuzulu'],
  retirement: ['Retirement', 'Kustaafu'],
  contract_end: ['End of contract', 'Mwisho wa mkataba'],
  misconduct: ['Misconduct', 'Utovu wa nidhamu'],
});

/**
 * Null in the two number fields means that nothing was entered, which differs from an entered 0.
 */
interface Values {
  terminationDate: string;
  reason: SettlementInput['reason'];
  accruedLeaveDays: number | null;
  noticePeriodMonths: number | null;
}

function Settlement({ settlement }: { settlement: ServedSettlement }) {
  // Allowances and deductions may be absent from the answer; as 0 they drop out of the rows below.
  const { yearsOfService, otherAllowances = 0, otherDeductions = 0 } = settlement;
  // Amounts to be subtracted are passed in negated, so a deduction of 20000 is formatted as -20000
  // and the column reads as a sum down to the net.
  const row = (label: string, amount: number) => ({ label, value: formatMoney(amount) });
  return (
    <Card
      id="fs-result"
      title={lang(`${counted(yearsOfService, 'year')} of service`, `Miaka ${yearsOfService} ya utumishi`)}
    >
      <Facts
        layout="rows"
        facts={[
          row(lang('Severance pay', 'Kiinua mgongo'), settlement.severancePay),
          row(lang('Accrued leave', 'Likizo iliyobaki'), settlement.accruedLeavePay),
          row(lang('Notice pay', 'Malipo ya notisi'), settlement.noticePay),
          otherAllowances !== 0 && row(lang('Other allowances', 'Posho nyingine'), otherAllowances),
          otherDeductions !== 0 && row(lang('Less: deductions', 'Toa: makato'), -otherDeductions),
          row(lang('Gross settlement', 'Malipo ghafi'), settlement.grossSettlement),
          row(lang('Less: PAYE (indicative)', 'Toa: PAYE (makadirio)'), -settlement.payeOnSettlement),
          { ...row(lang('Net settlement', 'Malipo halisi'), settlement.netSettlement), strong: true },
        ]}
      />
      <Text tone="neutral" size="small">
        {settlement.notes?.join(' ')}
      </Text>
    </Card>
  );
}

function SettlementDialog({ employee }: { employee: Employee }) {
  // Lives as long as the dialog, so reopening it starts without a result.
  const settlement = useSignal<ServedSettlement | undefined>(undefined);
  // Proposes the contract's end as the last day, or today if none is recorded. The saved employee
  // is not altered by changing it here.
  const form = useForm<Values, ServedSettlement>({
    initial: {
      terminationDate: employee.contractEndDate || today(),
      reason: 'redundancy',
      accruedLeaveDays: null,
      noticePeriodMonths: null,
    },
    // Turns an empty number into undefined, so that no figure is claimed for it. Since ?? replaces
    // only null and undefined, an entered 0 is passed on as 0: no leave days left, or no notice.
    submit: ({ terminationDate, reason, accruedLeaveDays, noticePeriodMonths }) =>
      hrData.call('POST /hr-payroll/employees/:employeeId/final-settlement', {
        params: employee,
        body: {
          terminationDate,
          reason,
          accruedLeaveDays: accruedLeaveDays ?? undefined,
          noticePeriodMonths: noticePeriodMonths ?? undefined,
        },
      }),
    failure: lang('Failed', 'Imeshindwa'),
    // Each successful calculation replaces the one before. A failed one does not come through here
    // and leaves the signal as it was, which is why the signal alone cannot decide whether the
    // result is shown.
    onSaved: (computed) => (settlement.value = computed),
  });
  const { fields } = form;
  // Built apart from the form because it goes into the footer; `of` links the button to the form
  // it submits.
  const calculate = (
    <SubmitButton id="fs-calc" of={form} busyLabel={lang('Calculating…', 'Inakokotoa…')}>
      {lang('Calculate', 'Kokotoa')}
    </SubmitButton>
  );

  // The result stands outside the form, so it is not an input and is not sent with the next
  // calculation.
  return (
    <Dialog title={lang('Final Settlement', 'Malipo ya Mwisho')} description={employee.fullName}>
      <Form form={form} footer={calculate}>
        <DateField
          id="fs-date"
          label={lang('Termination date', 'Siku ya mwisho kazini')}
          field={fields.terminationDate}
        />
        <SelectField id="fs-reason" label={WORDS.reason()} field={fields.reason} options={reasons.options()} />
        <NumberField
          id="fs-leave"
          label={lang('Accrued leave days', 'Siku za likizo zilizobaki')}
          placeholder={lang('Earned so far, less taken', 'Zilizopatikana, toa zilizotumika')}
          field={fields.accruedLeaveDays}
          min={0}
          nullable
        />
        <NumberField
          id="fs-notice"
          label={lang('Notice months', 'Miezi ya notisi')}
          field={fields.noticePeriodMonths}
          min={0}
          nullable
        />
      </Form>
      {/* Figures of earlier inputs would pass for those of the ones now shown. */}
      {settlement.value && form.saved.value && <Settlement settlement={settlement.value} />}
    </Dialog>
  );
}

/**
 * Hands back what openDialog returns, so a caller can wait on it; the drawer's action chooses not
 * to.
 */
export function openFinalSettlement(employee: Employee) {
  return openDialog(() => <SettlementDialog employee={employee} />);
}
