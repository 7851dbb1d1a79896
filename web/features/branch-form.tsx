import type { Branch } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import type { Fields } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';

export function branchValues(branch?: Branch) {
  return { name: branch?.name ?? '', location: branch?.location ?? '', managerEmail: branch?.managerEmail ?? '' };
}

type BranchValues = ReturnType<typeof branchValues>;

/** Adds a branch, or changes the one given. The top bar's picker follows. */
export async function saveBranch({ name, location, managerEmail }: BranchValues, branch?: Branch): Promise<Result> {
  const input = {
    body: { name: name.trim(), location: location.trim(), managerEmail: managerEmail.trim() },
  };
  const result = await (branch
    ? companyInQuery.call('PUT /tenants/branches/:branchId', { ...input, params: branch })
    : companyInQuery.call('POST /tenants/branches', input));
  if (result.ok) await Promise.all([branches.reload(), warehouses.reload()]);
  return result;
}

export function BranchFields({ fields }: { fields: Fields<BranchValues> }) {
  return (
    <>
      <TextField
        id="branch-name"
        field={fields.name}
        label={lang('Branch name', 'Jina la tawi')}
        required={lang('Branch name is required.', 'Jina la tawi linahitajika.')}
        placeholder={lang('e.g. Mwanza Branch', 'mf. Tawi la Mwanza')}
      />
      <TextField
        id="branch-location"
        field={fields.location}
        label={lang('Area', 'Eneo')}
        placeholder={lang('e.g. Mikocheni, Dar es Salaam', 'mf. Mikocheni, Dar es Salaam')}
      />
      <TextField
        id="branch-manager"
        type="email"
        field={fields.managerEmail}
        label={lang('Manager email', 'Barua pepe ya meneja')}
        placeholder="meneja@example.co.tz"
      />
    </>
  );
}
