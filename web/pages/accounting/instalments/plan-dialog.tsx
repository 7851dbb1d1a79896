/*
 * Opens the dialog that creates or edits a payment plan. A plan is turned into form values on the
 * way in and into the server's input on the way out, and the two conversions must stay matched. In
 * the form an empty number is null and the status is a tick; in the input these become undefined
 * and a status word.
 */
import type { PaymentPlan, PlanInput } from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { frequencies } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { savePlan, plans } from './instalment-requests.ts';
import { categories, pricingMethods } from './instalment-terms.ts';

/**
 * Gives each field a value, from the plan or from the defaults of a new one. A field added to the
 * dialog needs an entry here, and a conversion in `planOf` if it can be null.
 */
function valuesOf(plan: PaymentPlan | undefined) {
  // The count of 6 is for new plans only: an existing plan without a count shows an empty field,
  // so that opening and saving it does not bring in a 6. `active` is true for a missing plan too,
  // because undefined is not 'inactive'.
  return {
    name: plan?.name ?? '',
    category: plan?.category ?? 'any',
    frequency: plan?.frequency ?? 'monthly',
    intervalDays: plan?.intervalDays ?? null,
    installmentCount: plan ? (plan.installmentCount ?? null) : 6,
    pricingMethod: plan?.pricingMethod ?? 'markup',
    markupPercent: plan?.markupPercent ?? null,
    installmentAmount: plan?.installmentAmount ?? null,
    minimumDepositPercent: plan?.minimumDepositPercent ?? null,
    graceDays: plan?.graceDays ?? null,
    skipSundays: plan?.skipSundays ?? false,
    active: plan?.status !== 'inactive',
    notes: plan?.notes ?? '',
  };
}

/**
 * Takes `active` out of the values, since the input carries `status` instead.
 */
function planOf({ active, ...values }: ReturnType<typeof valuesOf>): PlanInput {
  // The spread comes first so that the lines after it replace the nulls. `??` touches only null
  // and undefined, so a typed 0 is sent as 0: `graceDays` 0 stays 0, while an emptied field
  // becomes undefined.
  return {
    ...values,
    status: active ? 'active' : 'inactive',
    intervalDays: values.intervalDays ?? undefined,
    installmentCount: values.installmentCount ?? undefined,
    markupPercent: values.markupPercent ?? undefined,
    installmentAmount: values.installmentAmount ?? undefined,
    minimumDepositPercent: values.minimumDepositPercent ?? undefined,
    graceDays: values.graceDays ?? undefined,
  };
}

/**
 * Without a plan the dialog makes a new one; with a plan it edits that one.
 */
export function editPlan(plan?: PaymentPlan) {
  // Shared by the three counting fields: they may be left empty, and otherwise take whole numbers
  // from 0 up.
  const count = { nullable: true, whole: true, min: 0 } as const;
  return openFormDialog({
    title: plan ? lang('Edit payment plan', 'Hariri mpango') : lang('New payment plan', 'Mpango mpya'),
    submitLabel: lang('Save plan', 'Hifadhi'),
    messageId: 'csErr2',
    initial: valuesOf(plan),
    record: editedRecord(plans, 'planId', plan, valuesOf),
    // The original plan goes along with the new values; it is undefined for a new plan, which is
    // how `savePlan` can tell the two cases apart.
    submit: (values) => savePlan(plan, planOf(values)),
    success: lang('Plan saved.', 'Mpango umehifadhiwa.'),
    // Here the markup, the instalment amount and the day interval show whatever pricing method or
    // frequency is chosen, unlike in the terms of a contract, so a plan can carry values that its
    // method does not use.
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Plan name', 'Jina la mpango')}
          placeholder={lang('e.g. Phones — weekly, 12 weeks', 'mf. Simu — kila wiki, wiki 12')}
          field={fields.name}
          wide
        />
        <SelectField
          label={lang('For', 'Kwa')}
          field={fields.category}
          options={[{ value: 'any', label: lang('Any category', 'Aina yoyote') }, ...categories.options()]}
        />
        <SelectField label={lang('Pays', 'Analipa')} field={fields.frequency} options={frequencies.options()} />
        <NumberField label={lang('N (every N days)', 'N (kila siku N)')} field={fields.intervalDays} {...count} />
        <NumberField
          label={lang('Number of instalments', 'Idadi ya marejesho')}
          field={fields.installmentCount}
          {...count}
        />
        <SelectField
          label={lang('How the price is set', 'Jinsi bei inavyowekwa')}
          field={fields.pricingMethod}
          options={pricingMethods.options()}
        />
        <PercentField label={lang('Markup %', 'Asilimia')} field={fields.markupPercent} nullable max={1000} />
        <MoneyField label={lang('Instalment amount', 'Kiasi cha rejesho')} field={fields.installmentAmount} nullable />
        <PercentField
          label={lang('Minimum deposit %', 'Awali chini %')}
          field={fields.minimumDepositPercent}
          nullable
        />
        <NumberField
          label={lang('Extra days before first instalment', 'Siku za ziada')}
          field={fields.graceDays}
          {...count}
          wide
        />
        <CheckboxField label={lang('Skip Sundays', 'Ruka Jumapili')} field={fields.skipSundays} />
        <CheckboxField label={lang('Active', 'Hai')} field={fields.active} />
        <TextAreaField label={WORDS.notes()} field={fields.notes} rows={2} />
      </>
    ),
  });
}
