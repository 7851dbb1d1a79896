/*
 * Lets an employee submit expense claims and see the ones already made. The form checks and trims
 * its values, posts them through selfService, and then clears itself for the next claim; the list
 * below reads from the same address.
 */
import type { ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { lang } from '#core/language.ts';
import { claimColumns } from '#features/hr/claim-columns.ts';
import { FormCard } from '#features/hr/self-service/form-card.tsx';
import { isReadOnly, selfService, type PanelProps } from '#features/hr/self-service/portal-data.ts';
import { claimCategories } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { RecordList } from '#ui/table/record-list.tsx';

function ClaimForm() {
  const form = useForm({
    initial: { category: 'travel', amount: 0, description: '' },
    // Gives the message when something is missing and false when the values may be sent. An amount
    // of 0 or -5 is refused, and so is a description of spaces alone.
    validate: ({ amount, description }) =>
      (amount <= 0 || !description.trim()) && lang('Amount and description required', 'Kiasi na maelezo vinahitajika'),
    // The check above ignores outer spaces, and so does what is sent: '  Taxi ' goes out as
    // 'Taxi'. Category and amount are sent unchanged.
    submit: (values) =>
      selfService.call('POST /hr-payroll/me/expense-claims', {
        body: { ...values, description: values.description.trim() },
      }),
    failure: lang('Could not submit', 'Imeshindwa kuwasilisha'),
    // Keeps the category just used, so a run of similar claims needs only a new amount and
    // description. Using form here works because this callback runs after useForm has returned.
    onSaved(_claim, { category }) {
      toast(lang('Expense claim submitted', 'Dai la matumizi limewasilishwa'));
      form.reset({ category, amount: 0, description: '' });
    },
  });
  const { fields } = form;
  return (
    <FormCard
      title={lang('Claim an expense', 'Dai matumizi')}
      form={form}
      submitLabel={lang('Submit claim', 'Wasilisha dai')}
    >
      <SelectField label={WORDS.category()} field={fields.category} options={claimCategories.options()} />
      <MoneyField label={WORDS.amount()} field={fields.amount} />
      <TextField label={WORDS.description()} field={fields.description} />
    </FormCard>
  );
}

/**
 * A read-only viewer sees the list without the form, so nothing can be submitted from this tab in
 * that mode.
 */
export function Claims({ me }: PanelProps) {
  const claims = selfService.useList('GET /hr-payroll/me/expense-claims', 'expenseClaims?');
  return (
    <>
      {!isReadOnly(me) && <ClaimForm />}
      <h2>{lang('My claims', 'Madai yangu')}</h2>
      <RecordList<ExpenseClaim>
        source={claims}
        rowKey={(claim) => claim.expenseClaimId}
        search={false}
        empty={lang('No expense claims yet', 'Bado hakuna madai ya matumizi')}
        columns={claimColumns()}
      />
    </>
  );
}
