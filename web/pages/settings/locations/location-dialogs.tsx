/*
 * Opens the form dialogs that add or edit branches, shops and warehouses. Whether a record is
 * passed in decides the mode: without one the form starts from defaults and creates, with one it
 * starts from that record and updates it. A refused save is returned to the form as text, and a
 * successful one is announced in a toast. The lists of branches and warehouses come from the
 * shared session resources.
 */
import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import { BranchFields, branchValues, saveBranch } from '#features/branch-form.tsx';
import { kindLabel } from '#features/location-kind.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { changesTo } from '../frame/changes-to.ts';
import { isActive, locationError, secondLocationNotice, sortedBranches } from './location-rules.ts';

/** Adds a branch, or edits the one given. */
export function openBranchDialog(branch?: Branch) {
  const title = branch ? lang('Edit branch', 'Hariri tawi') : lang('Add branch', 'Ongeza tawi');
  // Taken from the list as it stands before the save, and shown only after adding.
  const notice = secondLocationNotice('branch', branches.data);
  return openFormDialog({
    id: 'branch-modal',
    title,
    size: 'small',
    submitLabel: branch ? undefined : title,
    busyLabel: WORDS.saving(),
    initial: branchValues(branch),
    record: editedRecord(branches, 'branchId', branch, branchValues),
    async submit(values) {
      const result = await saveBranch(values, branch);
      const refused = branch
        ? lang('Could not save the branch.', 'Imeshindikana kuhifadhi tawi.')
        : lang('Could not add the branch.', 'Imeshindikana kuongeza tawi.');
      return result.ok ? result : locationError(result, refused);
    },
    onSaved(_reply, values) {
      const name = values.name.trim();
      // `notice` can be empty; the outer trim then removes the space left in front of it.
      if (branch) toast(lang(`Branch "${name}" saved.`, `Tawi "${name}" limehifadhiwa.`));
      else toast(`${lang(`Branch "${name}" added.`, `Tawi "${name}" limeongezwa.`)} ${notice}`.trim());
    },
    body: ({ fields }) => <BranchFields fields={fields} />,
  });
}

type ShopValues = Pick<Warehouse, 'name' | 'kind' | 'code' | 'branchId'>;

/**
 * The `branchId` argument counts only without a shop, so an edited shop keeps its own branch. A
 * missing code becomes an empty text, the same as an untouched field, and so is not taken for a
 * change.
 */
const shopValues = (shop?: Warehouse, branchId = ''): ShopValues => ({
  name: shop?.name ?? '',
  kind: shop?.kind ?? 'shop',
  code: shop?.code ?? '',
  branchId: shop?.branchId ?? branchId,
});

/**
 * `stored` has the same shape as the form's values, which lets the two be compared key by key. It
 * matters only for an edit; a new shop is sent whole.
 */
function saveShop(values: ShopValues, stored: ShopValues, shop?: Warehouse): Promise<Result> {
  // Trimmed before the comparison, so that typing 'Main ' over a stored 'Main' is no change of
  // name.
  const body = { ...values, name: values.name.trim(), code: values.code.trim() };
  if (!shop) return companyInQuery.call('POST /tenants/warehouses', { body });
  const changes = changesTo(stored, body);
  // With nothing changed, no request is sent and the edit still counts as a success, so the dialog
  // takes its usual path.
  if (Object.keys(changes).length === 0) return Promise.resolve(succeed({}));
  // The path takes its `warehouseId` from the shop itself, and the body holds only the changed
  // keys.
  return companyInQuery.call('PUT /tenants/warehouses/:warehouseId', { params: shop, body: changes });
}

/** Adds a shop or a warehouse, or edits the one given. */
export function openShopDialog(shop?: Warehouse) {
  const notice = secondLocationNotice('shop', warehouses.data);
  const known = sortedBranches(branches.data ?? []);
  // The shop's own branch stays on offer even when it is no longer active. Without it the field
  // would have no option for the stored value, and editing just the name would force a move.
  const offered = known.filter((branch) => isActive(branch) || branch.branchId === shop?.branchId);
  // A new shop starts in the first active branch in sorted order. If there is none, the branch
  // stays empty and the required field asks for one.
  return openFormDialog({
    id: 'warehouse-modal',
    title: shop
      ? lang('Edit shop or warehouse', 'Hariri duka au ghala')
      : lang('Add shop or warehouse', 'Ongeza duka au ghala'),
    size: 'small',
    busyLabel: WORDS.saving(),
    initial: shopValues(shop, activeLocations(known)[0]?.branchId),
    record: editedRecord(warehouses, 'warehouseId', shop, (stored) => shopValues(stored)),
    // `stored` comes from the form's record and not from `shop`, so the changes are measured
    // against the values the form holds as saved.
    async submit(values, stored) {
      const result = await saveShop(values, stored, shop);
      return result.ok ? result : locationError(result, lang('Could not save it.', 'Imeshindikana kuhifadhi.'));
    },
    onSaved(_reply, values) {
      // Trimmed as in `saveShop`, so that the toast shows the name as it was sent.
      const name = values.name.trim();
      if (shop) toast(lang(`"${name}" saved.`, `"${name}" limehifadhiwa.`));
      else toast(`${lang(`"${name}" added.`, `"${name}" limeongezwa.`)} ${notice}`.trim());
    },
    // Shops and warehouses are one record type told apart by `kind`, so one set of fields serves
    // both. The hint about an empty code is given only when adding.
    body: ({ fields }) => (
      <>
        <TextField
          required
          field={fields.name}
          label={WORDS.name()}
          placeholder={lang('e.g. Kariakoo Shop', 'mf. Duka la Kariakoo')}
        />
        <RadioField
          field={fields.kind}
          label={WORDS.type()}
          options={(['shop', 'warehouse'] as const).map((kind) => ({ value: kind, label: kindLabel(kind) }))}
        />
        <SelectField
          required
          field={fields.branchId}
          label={WORDS.branch()}
          options={offered.map(({ branchId, name }) => ({ value: branchId, label: name }))}
        />
        <TextField
          field={fields.code}
          label={lang('Code', 'Msimbo')}
          hint={!shop && lang('Leave it empty to have one made.', 'Acha wazi ili utengenezwe.')}
        />
      </>
    ),
  });
}
