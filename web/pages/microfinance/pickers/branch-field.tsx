/*
 * Renders a picker over the session's branches, with the branch id as the value, and lets an
 * administrator save a new branch whose option is then read back from the same shared list.
 */
import { isAdministrator } from '#contract/auth/role-access.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { actor } from '#core/session/session-store.ts';
import { branchValues, saveBranch } from '#features/branch-form.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { serverReason } from '../lending-data.ts';

async function createBranch(name: string): Promise<Option | undefined> {
  await runRequest({
    request: () => saveBranch({ ...branchValues(), name }),
    success: lang(`Branch created: ${name}`, `Tawi limetengenezwa: ${name}`),
    failure: serverReason(lang('Failed to create branch: ', 'Imeshindwa kutengeneza tawi: ')),
  });
  // The id is taken from the list once the save has settled, so a name that the list does not hold
  // by then, as after a failed save, gives undefined and no option.
  const branch = branches.data?.find((one) => isSameName(one.name, name));
  return branch && { value: branch.branchId, label: branch.name };
}

/** Offers an administrator to create a branch from a name that it does not find. */
export function BranchField(props: FieldProps & { field: Field<string> }) {
  const create = isAdministrator(actor.value) ? createBranch : undefined;
  const options = branches.data?.map(({ branchId, name }) => ({ value: branchId, label: name }));
  // The caller's props come last, so a label, options or `create` given there replaces the one set
  // here.
  return <PickerField label={WORDS.branch()} options={options} madeFrom={branches} create={create} {...props} />;
}
