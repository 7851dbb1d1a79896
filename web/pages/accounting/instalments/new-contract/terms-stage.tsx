/*
 * Lays out the last stage of a new contract: price and instalments, money due at signing, and
 * handover, with the quote beside them. All groups read and write the same form, so choosing a
 * plan can fill fields shown elsewhere in the stage. Which optional fields appear is worked out
 * from the current values at each render. The quote comes in ready made, so nothing here requests
 * one.
 */
import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import { cashTotal } from '#contract/accounting/instalment-rules.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { frequencies, methods } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { plans } from '../instalment-requests.ts';
import { deliveryTerms, pricingMethods } from '../instalment-terms.ts';
import { calledFor, type ContractValues, planNumbers, planTerms, readItems } from './contract-values.ts';

interface StageProps {
  form: FormState<ContractValues>;
}

/**
 * Picking a plan copies its terms into the form, where they remain editable. The component
 * remembers the plan applied last, to tell the plan's figures from typed ones.
 */
function PlanField({ form }: StageProps) {
  const state = plans.state.value;
  // Inactive plans are not offered. Until the plans have loaded the list is empty and "No plan" is
  // the sole option.
  const offered = (plans.data ?? []).filter(({ status }) => status === 'active');

  // The plan whose numbers the form carries at present. It is found again on mounting, because the
  // stage is unmounted when the user steps back and the ref is lost with it; later renders do not
  // change it.
  const former = useRef(offered.find(({ planId }) => planId === form.values.planId));

  // Handles both a chosen plan and a return to "No plan". In the second case the deposit is
  // emptied only if it still equals the former plan's figure: with a plan deposit of 50,000, a
  // field holding 50,000 is cleared, while a typed 60,000 stays.
  function apply(chosen: string) {
    // The empty value of "No plan" is expected to match no plan, which leads to the second branch.
    const plan = offered.find(({ planId }) => planId === chosen);
    if (plan) {
      // The former plan goes along with the new one, so it must be read before the next line
      // replaces it.
      form.set(planTerms(form.values, plan, former.current));
      former.current = plan;
    } else if (form.values.depositAmount === planNumbers(form.values, former.current).depositAmount)
      form.set({ depositAmount: null });
  }

  return (
    <SelectField
      label={lang('Payment plan', 'Mpango wa malipo')}
      field={form.fields.planId}
      error={state.status === 'failed' ? failureText(state.failure) : undefined}
      options={[
        { value: '', label: lang('No plan', 'Bila mpango') },
        ...offered.map(({ planId, name }) => ({ value: planId, label: name })),
      ]}
      onChange={apply}
    />
  );
}

/**
 * Shows the price fields that the pricing method and frequency call for. An empty contract price
 * displays the cash total of the goods as a placeholder only; the field itself stays null.
 */
function PriceFields({ form }: StageProps) {
  const { fields, values } = form;
  // Decided by `calledFor` rather than by tests in the markup, so the rule for which fields apply
  // lives with the contract values.
  const shown = calledFor(values);
  return (
    <FieldSet legend={lang('Price and instalments', 'Bei na marejesho')} columns={3}>
      <PlanField form={form} />
      <SelectField
        label={lang('How the price is set', 'Jinsi bei inavyowekwa')}
        field={fields.pricingMethod}
        options={pricingMethods.options()}
      />
      {shown.contractPrice && (
        <MoneyField
          label={lang('Contract price', 'Bei ya mkataba')}
          placeholder={formatNumber(cashTotal(readItems(values.items)))}
          field={fields.contractPrice}
          nullable
        />
      )}
      {shown.markupPercent && (
        <PercentField label={lang('Markup %', 'Asilimia')} field={fields.markupPercent} nullable max={1000} />
      )}
      {shown.installmentAmount && (
        <MoneyField label={lang('Instalment amount', 'Kiasi cha rejesho')} field={fields.installmentAmount} nullable />
      )}
      <SelectField label={lang('Pays', 'Analipa')} field={fields.frequency} options={frequencies.options()} />
      {shown.intervalDays && (
        <NumberField
          label={lang('N (every N days)', 'N (kila siku N)')}
          field={fields.intervalDays}
          nullable
          whole
          min={0}
        />
      )}
      <NumberField
        label={lang('Number of instalments', 'Idadi ya marejesho')}
        field={fields.installmentCount}
        nullable
      />
      <DateField label={lang('Agreement date', 'Tarehe ya mkataba')} field={fields.agreementDate} required />
      <DateField
        label={lang('Date of the first instalment (optional)', 'Tarehe ya rejesho la kwanza (si lazima)')}
        field={fields.firstDueDate}
      />
      <CheckboxField label={lang('Skip Sundays', 'Ruka Jumapili')} field={fields.skipSundays} />
    </FieldSet>
  );
}

/**
 * Method and reference are asked for only when money is paid now. An empty amount is null,
 * `Number(null)` is 0, and so both fields stay hidden; they appear from any amount above 0.
 */
function DepositFields({ form: { fields } }: StageProps) {
  return (
    <FieldSet legend={lang('Due at signing', 'Malipo ya kusaini')} columns={3}>
      <MoneyField label={lang('Deposit', 'Malipo ya awali')} field={fields.depositAmount} nullable />
      <MoneyField label={lang('Contract fee', 'Ada ya mkataba')} field={fields.processingFee} nullable />
      <MoneyField label={lang('Paid now', 'Kinacholipwa sasa')} field={fields.depositPaidNow} nullable />
      {Number(fields.depositPaidNow.value) > 0 && (
        <>
          <SelectField label={WORDS.method()} field={fields.depositMethod} options={methods.options()} />
          <TextField label={WORDS.reference()} field={fields.depositReference} />
        </>
      )}
      <CheckboxField
        label={lang('Accept a deposit under the minimum', 'Kubali malipo ya awali chini ya kiwango')}
        field={fields.allowLowDeposit}
        wide
      />
    </FieldSet>
  );
}

/**
 * The handover date appears only when the delivery terms call for one, and is then required.
 * Hiding the field also takes its required check off the screen.
 */
function HandoverFields({ form: { fields, values } }: StageProps) {
  return (
    <FieldSet legend={lang('Handover and terms', 'Makabidhiano na masharti')} columns={3}>
      <SelectField
        label={lang('Goods handed over', 'Makabidhiano ya bidhaa')}
        field={fields.deliveryTerms}
        options={deliveryTerms.options()}
      />
      {calledFor(values).deliveryDate && (
        <DateField label={lang('Handover date', 'Tarehe ya makabidhiano')} field={fields.deliveryDate} required />
      )}
      <TextField label={lang('Sold by', 'Muuzaji')} field={fields.salesPersonName} />
      <CheckboxField
        label={lang('The goods stay ours until paid in full', 'Bidhaa zinabaki zetu hadi deni liishe')}
        field={fields.ownershipRetained}
        wide
      />
      <TextAreaField label={lang('Special terms', 'Masharti maalum')} field={fields.specialTerms} rows={2} />
      <TextAreaField label={WORDS.notes()} field={fields.notes} rows={2} />
    </FieldSet>
  );
}

/**
 * Takes the quote as a finished node, because the dialog also needs the quote's state to enable
 * its submit button.
 */
export function TermsStage({ form, quote }: StageProps & { quote: ComponentChildren }) {
  return (
    <Grid columns="main-side" align="start">
      <Stack gap="large">
        <PriceFields form={form} />
        <DepositFields form={form} />
        <HandoverFields form={form} />
      </Stack>
      {quote}
    </Grid>
  );
}
