/*
 * Holds the benefit plan and enrolment lists, the plan type labels, and the actions that change
 * them. Two actions open a form dialog and post what was entered; the third asks for confirmation
 * and then ends an enrolment. The enrolment dialog is given its plans by the caller instead of
 * reading the list itself, so the caller decides which plans can be chosen.
 */
import { today } from '#contract/calendar-day.ts';
import type { BenefitEnrolment, BenefitPlan } from '#contract/hr-payroll/benefit.ts';
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { distinctName } from '#features/hr/people.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Both lists are created once at module level, so each importer works with the same instance.
 */
export const benefitPlans = hrData.list('GET /hr-payroll/benefit-plans', 'plans?');
export const enrolments = hrData.list('GET /hr-payroll/benefit-enrolments', 'enrolments?');

/**
 * The keys are the values stored in a plan's type, and each pair holds the English and Swahili
 * label. The plan form starts on 'medical', so that key has to remain here.
 */
export const benefitTypes = vocabulary({
  medical: ['Medical', 'Afya'],
  life: ['Life cover', 'Bima ya maisha'],
  pension: ['Pension', 'Pensheni'],
  transport: ['Transport', 'Usafiri'],
  meals: ['Meals', 'Chakula'],
  other: ['Other', 'Mengineyo'],
});

/**
 * Opens the form for a new plan. Contributions start at 0 and there is no validate step, so a plan
 * may be saved with nothing paid by either side. The name is the one field marked required.
 */
export function openPlanDialog() {
  return openFormDialog({
    id: 'benPlanModal',
    messageId: 'bp-err',
    title: lang('New Plan', 'Mpango Mpya'),
    initial: { name: '', type: 'medical', provider: '', employerContribution: 0, employeeContribution: 0 },
    // The trimmed values come after the spread so that they replace the raw ones. A provider of
    // only spaces trims to an empty string and is sent as undefined, meaning no provider.
    submit: (values) =>
      hrData.call('POST /hr-payroll/benefit-plans', {
        body: { ...values, name: values.name.trim(), provider: values.provider.trim() || undefined },
      }),
    success: lang('Plan created', 'Mpango umeundwa'),
    body: ({ fields }) => (
      <>
        <TextField
          id="bp-name"
          label={WORDS.name()}
          field={fields.name}
          required={lang('Name is required.', 'Jina linahitajika.')}
          wide
        />
        <SelectField id="bp-type" label={WORDS.type()} field={fields.type} options={benefitTypes.options()} />
        <TextField id="bp-provider" label={lang('Provider', 'Mtoa huduma')} field={fields.provider} />
        <MoneyField
          id="bp-er"
          label={lang('Employer pays monthly', 'Mwajiri hulipa kwa mwezi')}
          field={fields.employerContribution}
        />
        <MoneyField
          id="bp-ee"
          label={lang('Employee pays monthly', 'Mfanyakazi hulipa kwa mwezi')}
          field={fields.employeeContribution}
          hint={lang(
            'Payroll does not deduct it by itself. Type it under Other Deductions.',
            'Mishahara haikikati yenyewe. Kiandike kwenye Makato Mengine.',
          )}
        />
      </>
    ),
  });
}

/**
 * Opens the enrolment form with the first plan already picked and today as the effective date.
 * With an empty plan list the plan starts as an empty string, which validate then refuses.
 */
export function openEnrolmentDialog(plans: BenefitPlan[]) {
  return openFormDialog({
    id: 'enrolModal',
    title: lang('Enrol Employee', 'Andikisha Mfanyakazi'),
    submitLabel: lang('Enrol', 'Andikisha'),
    initial: { employeeId: '', planId: plans[0]?.planId ?? '', effectiveDate: today(), dependants: 0 },
    // Gives the message when either choice is empty, and false when both are made. One message
    // covers both fields, so it doesn't say which of them is missing.
    validate: ({ employeeId, planId }) =>
      (!employeeId || !planId) && lang('Select both an employee and a plan.', 'Chagua mfanyakazi na mpango.'),
    // Dependants go out as a whole number: 2.7 typed in the field is sent as 2. The other values
    // are sent as entered.
    submit: (values) =>
      hrData.call('POST /hr-payroll/benefit-enrolments', {
        body: { ...values, dependants: Math.trunc(values.dependants) },
      }),
    success: lang('Employee enrolled', 'Mfanyakazi ameandikishwa'),
    body: ({ fields }) => (
      <>
        <EmployeeField id="en-emp" field={fields.employeeId} />
        <SelectField
          id="en-plan"
          label={lang('Plan', 'Mpango')}
          field={fields.planId}
          options={plans.map(({ planId, name }) => ({ value: planId, label: name }))}
        />
        <DateField id="en-date" label={lang('Effective', 'Kuanzia')} field={fields.effectiveDate} required />
        <NumberField id="en-dep" label={lang('Dependants', 'Wategemezi')} field={fields.dependants} min={0} />
      </>
    ),
  });
}

/**
 * Ends one enrolment after a confirmation that names the person and the plan. The enrolment is
 * addressed by its id alone and no body is sent, so no end date is chosen here.
 */
export function endBenefitEnrol(enrolment: BenefitEnrolment) {
  const { enrolmentId, planName } = enrolment;
  const name = distinctName(enrolment);
  return runRequest({
    confirm: lang(`Take ${name} out of ${planName}?`, `Mtoe ${name} kwenye ${planName}?`),
    // Wrapped in a function so that the request is not sent while the options are being built,
    // before the confirmation has been answered.
    request: () => hrData.call('POST /hr-payroll/benefit-enrolments/:enrolmentId/end', { params: { enrolmentId } }),
    success: lang('Enrolment ended', 'Uandikishaji umesitishwa'),
  });
}
