/*
 * Opens the dialog in which an agency package is added or edited. valuesOf turns a package, or
 * none, into the three form values, and the caller's callbacks save them and word the result.
 */
import type { AgencyPackage } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import type { FailureWording, Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { billingCycles } from './agency-words.ts';

interface PackageValues {
  name: string;
  billingCycle: string;
  priceTzs: number;
}

interface PackageFormOptions {
  /**
   * Present when editing, absent when adding.
   */
  plan?: AgencyPackage | undefined;
  /** The list that the package stands in. */
  packages: Pick<Resource<AgencyPackage[]>, 'reload'>;
  /** For a list whose packages keep the cycle that they were added with. */
  keepsCycle?: boolean;
  /**
   * The message shown when the name is left empty.
   */
  nameRequired: string;
  save: (values: PackageValues) => Promise<Result>;
  success: (name: string) => string;
  failure?: FailureWording;
}

/**
 * An empty cycle counts as missing and becomes monthly, while a price of 0 is kept as it is.
 */
const valuesOf = (plan?: AgencyPackage) => ({
  name: plan?.name ?? '',
  billingCycle: plan?.billingCycle || 'monthly',
  priceTzs: plan?.priceTzs ?? 0,
});

export function openPackageForm({
  plan,
  packages,
  keepsCycle,
  nameRequired,
  save,
  success,
  failure,
}: PackageFormOptions) {
  return openFormDialog({
    title: plan ? lang('Edit package', 'Hariri kifurushi') : lang('Add package', 'Ongeza kifurushi'),
    initial: valuesOf(plan),
    record: editedRecord(packages, 'packageId', plan, valuesOf),
    // The name is trimmed for saving and again for the success text, since both receive it as
    // typed.
    submit: (values) => save({ ...values, name: values.name.trim() }),
    success: (_saved, { name }) => success(name.trim()),
    failure,
    // The cycle is locked only when an existing package is edited under keepsCycle; a new one can
    // still choose. A locked cycle is still submitted with its starting value.
    body: ({ fields }) => (
      <>
        <TextField
          wide
          autoFocus
          required={nameRequired}
          field={fields.name}
          label={lang('Package name', 'Jina la kifurushi')}
        />
        <MoneyField field={fields.priceTzs} label={lang('Price (TZS)', 'Bei (TZS)')} />
        <SelectField<string>
          field={fields.billingCycle}
          label={lang('Billing cycle', 'Mzunguko wa malipo')}
          options={billingCycles.options()}
          disabled={plan && keepsCycle}
        />
      </>
    ),
  });
}
