/*
 * Lets a user create, edit, switch off and delete custom fleet roles, and supplies role names and
 * descriptions in both languages. Custom roles are stored as one list, so creating, editing,
 * switching and deleting all pass a change function to saveCustomRoles, which applies it to the
 * freshly read list and posts the result. RoleBuilder is the dialog for one role, opened through
 * openRoleBuilder, blank, from an existing role to edit, or with another role as its starting
 * point. Built-in roles come from the catalogue and are used here as templates and for checking
 * that keys are unique.
 */
import { type FleetPermission, type FleetRole, fleetRoles, ROLE_KEY } from '#contract/fleet/fleet-roles.ts';
import { MODE_API } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { optionsOf } from '../register/display.ts';
import { access, fleetData, rowsOf } from '../register/records.ts';

/**
 * Typed as a record over FleetPermission, so a permission added to that type without words here
 * fails type checking. The dialog reads these pairs for its tick boxes.
 */
const PERMISSION_WORDS: Record<FleetPermission, [english: string, swahili: string]> = {
  'records.view': ['See records', 'Kuona rekodi'],
  'fleet.manage': ['Keep fleet records', 'Kutunza rekodi za magari'],
  'clearing.manage': ['Keep clearing records', 'Kutunza rekodi za ugomboaji'],
  'rental.manage': ['Keep rental records', 'Kutunza rekodi za ukodishaji'],
  'sales.manage': ['Keep vehicle sales', 'Kutunza mauzo ya magari'],
  'finance.manage': ['Request invoices and link payments', 'Kuomba ankara na kuunganisha malipo'],
  'reports.view': ['See the financial report', 'Kuona ripoti ya fedha'],
  'settings.manage': ['Change settings and locations', 'Kubadili mipangilio na maeneo'],
  'access.manage': ['Manage roles and access', 'Kusimamia majukumu na ruhusa'],
};

/**
 * Messages by refusal code. They serve the requests that save roles and, in part, the form's own
 * checks, so a problem reads the same whether it is caught before or after sending. As a function
 * it picks the language when called.
 */
const refusals = () => ({
  custom_role_key_reserved: lang(
    'That key belongs to a built-in role. Choose another.',
    'Ufunguo huo ni wa jukumu la mfumo. Chagua mwingine.',
  ),
  custom_role_key_invalid: lang(
    'Key must start with a letter and use only letters, numbers and underscores.',
    'Ufunguo uanze kwa herufi na uwe na herufi, namba na mistari ya chini tu.',
  ),
  custom_role_key_duplicate: lang('Two roles share the same key.', 'Majukumu mawili yana ufunguo mmoja.'),
  custom_role_label_required: lang('Give the role a name.', 'Lipe jukumu jina.'),
  custom_role_permissions_required: lang('Tick at least one permission.', 'Chagua angalau ruhusa moja.'),
  custom_roles_limit: lang('You can keep up to 40 custom roles.', 'Unaweza kuwa na majukumu maalum hadi 40.'),
  permission_denied: lang(
    'Only someone who can manage access may edit roles.',
    'Ni anayesimamia ruhusa pekee anayeweza kuhariri majukumu.',
  ),
});

/**
 * Names by role key for the built-in roles. A custom role is not found here and keeps its own
 * label in both languages.
 */
const swahiliNames = new Map(Object.entries(fleetRoles.roles).map(([key, role]) => [key, role.swahiliLabel]));

/**
 * Swahili descriptions by role key. A role without an entry falls back to its stored description.
 */
const SWAHILI_DESCRIPTIONS = new Map([
  ['tarvolt_admin', 'Kila hali, mipangilio yake na wanaoruhusiwa kuitumia.'],
  ['fleet_manager', 'Magari, safari, mafuta na gereji, pamoja na ankara na ripoti.'],
  ['fleet_dispatcher', 'Rekodi za kila siku za magari, bila ankara wala ripoti.'],
  ['clearing_officer', 'Kazi za ugomboaji, nyaraka, tozo na ankara zake.'],
  ['rental_agent', 'Ukodishaji, makabidhiano, amana na ankara.'],
  ['vehicle_sales_officer', 'Stoki ya kuuza, mikataba na makusanyo.'],
  ['tarvolt_auditor', 'Husoma kila rekodi na ripoti, bila kubadili chochote.'],
]);

export const roleDescription = ({ key, description = '' }: FleetRole) =>
  lang(description, SWAHILI_DESCRIPTIONS.get(key) ?? description);

/**
 * A role without a label shows its key. The stored label serves as the English name, and also as
 * the Swahili one when the key has no entry in swahiliNames.
 */
export function roleName({ key, label = key }: FleetRole): string {
  return lang(label, swahiliNames.get(key) ?? label);
}

/** The whole list is sent, so it is read afresh first. */
async function saveCustomRoles(change: (roles: FleetRole[]) => FleetRole[]) {
  // A failed read is returned as the result and nothing is posted. Applying the change to an empty
  // list instead would replace the stored roles with almost nothing.
  const stored = await access.reload();
  return stored.ok
    ? fleetData.call('POST /tarvolt360/roles', { body: { customRoles: change(stored.data.customRoles ?? []) } })
    : stored;
}

/**
 * Every role but the one with this key is passed on unchanged, because a role left out of the list
 * would be dropped by the save. If the key is no longer in the list, the list is sent as it was
 * read.
 */
export function setCustomRoleActive(key: string, active: boolean): Promise<boolean> {
  return runRequest({
    request: () => saveCustomRoles((roles) => roles.map((role) => (role.key === key ? { ...role, active } : role))),
    success: active
      ? lang('Role activated.', 'Jukumu limewashwa.')
      : lang(
          'Role deactivated — it grants nothing until reactivated.',
          'Jukumu limezimwa — halitoi ruhusa hadi liwashwe tena.',
        ),
    failure: { codes: refusals() },
  });
}

/**
 * Asks for confirmation, then saves the list without this role. The dialog awaits the returned
 * boolean and closes only when it is true, so a refused or failed deletion leaves it open.
 */
function deleteRole({ key, label }: FleetRole): Promise<boolean> {
  // Assignments that are not revoked are counted from the rows at hand, purely for the warning.
  // With none, the question is asked without the extra sentence.
  const live = rowsOf('role_assignment').filter(
    ({ roleKey, status }) => roleKey === key && status !== 'revoked',
  ).length;
  const warning =
    live > 0
      ? lang(` ${live} active assignment(s) will stop granting access.`, ` Waliopewa (${live}) watapoteza ruhusa zake.`)
      : '';
  return runRequest({
    confirm: { message: lang(`Delete "${label}"?`, `Futa "${label}"?`) + warning, danger: true },
    request: () => saveCustomRoles((roles) => roles.filter((role) => role.key !== key)),
    success: lang('Role deleted.', 'Jukumu limefutwa.'),
    failure: { codes: refusals() },
  });
}

/**
 * The parts a role passes on to one based on it; key, name and description are not among them.
 * Without a role the result is no permissions, mode all and branch scope. The dialog uses it for
 * its first values and again when another base is chosen, which overwrites what was ticked.
 * Choosing the dash clears the permissions but leaves mode and scope.
 */
function takenFrom(role: FleetRole | undefined) {
  return {
    permissions: role?.permissions ?? [],
    mode: role?.mode ?? 'all',
    defaultScope: role?.defaultScope ?? 'branch',
  };
}

/**
 * Gives the form's record check the current list. A missing list becomes an empty one, while a
 * failed read stays a failure through mapResult.
 */
const readCustomRoles = async () =>
  mapResult(await access.reload({ quietly: true }), ({ customRoles }) => customRoles ?? []);

/**
 * With edited the dialog changes that role; with basedOn alone it starts a new role from that
 * one's permissions, mode and scope. With neither it starts blank.
 */
interface BuilderOptions {
  edited?: FleetRole;
  basedOn?: FleetRole;
}

function RoleBuilder({ edited, basedOn, close }: BuilderOptions & { close: () => void }) {
  // Both lists fall back to empty while access has no data, so the dialog can still be drawn,
  // though there is then no role to compare a new key with.
  const { roleCatalog = [] } = access.data ?? {};
  const customRoles = access.data?.customRoles ?? [];
  const words = refusals();
  // Checking and saving both use this form of the key, so " Yard_Clerk " is tested, compared and
  // stored as "yard_clerk".
  const keyOf = (typed: string) => typed.trim().toLowerCase();

  // The pattern is tested first, then uniqueness across built-in and custom roles. An edited role
  // skips the second test, since its own key is in the list and would count as taken. False means
  // no problem.
  function keyProblem(key: string) {
    if (!ROLE_KEY.test(key)) return words.custom_role_key_invalid;
    return (
      !edited &&
      [...roleCatalog, ...customRoles].some((role) => role.key === key) &&
      lang('That key is already used by another role.', 'Ufunguo huo unatumiwa na jukumu jingine.')
    );
  }

  // Shapes a role into form values, both for the first display and for the record check, so the
  // two can be compared field by field. A role that does not say whether it is active counts as
  // active. An edited role's own permissions win over those of basedOn, which only fills in when
  // there is no role.
  const valuesOf = (role?: FleetRole) => ({
    key: role?.key ?? '',
    label: role?.label ?? '',
    description: role?.description ?? '',
    active: role?.active !== false,
    basedOn: basedOn?.key ?? '',
    ...takenFrom(role ?? basedOn),
  });
  const form = useForm({
    initial: valuesOf(edited),
    record: editedRecord(readCustomRoles, 'key', edited, valuesOf),
    // The name is not checked here because its text field carries the required message itself. A
    // role needs at least one ticked permission.
    validate: ({ key, permissions }) => ({
      key: keyProblem(keyOf(key)),
      permissions: permissions.length === 0 && words.custom_role_permissions_required,
    }),
    submit(values) {
      // The typed values are spread first so that the tidied ones replace them. An empty base
      // falls back to the one the edited role already had, because the form does not start with it
      // filled in.
      const role = {
        ...values,
        key: keyOf(values.key),
        label: values.label.trim(),
        description: values.description.trim(),
        basedOn: values.basedOn || edited?.basedOn,
      };
      // Dropping the same key before appending lets one line serve both cases. For a new key
      // nothing is dropped; for an edit of b in a, b, c the list becomes a, c, b, so the edited
      // role moves to the end.
      return saveCustomRoles((roles) => [...roles.filter(({ key }) => key !== role.key), role]);
    },
    failure: { codes: words },
    onSaved() {
      close();
      toast(
        edited
          ? lang('Role updated.', 'Jukumu limesasishwa.')
          : lang(
              'Role created. It is now assignable here and in Settings → Team.',
              'Jukumu limeundwa. Sasa linaweza kutolewa hapa na katika Mipangilio → Timu.',
            ),
      );
    },
  });
  const { fields } = form;

  return (
    <FormDialog
      form={form}
      title={edited ? lang('Edit role', 'Hariri jukumu') : lang('New role', 'Jukumu jipya')}
      footer={
        edited && (
          <Button variant="danger" onClick={async () => (await deleteRole(edited)) && close()}>
            {WORDS.delete()}
          </Button>
        )
      }
    >
      <TextField label={WORDS.name()} required={words.custom_role_label_required} field={fields.label} />
      <TextField
        label={lang('Key', 'Ufunguo')}
        field={fields.key}
        required={!edited}
        disabled={Boolean(edited)}
        placeholder="yard_clerk"
      />
      <TextAreaField label={WORDS.description()} field={fields.description} rows={2} />
      <SelectField<string>
        label={lang('Based on', 'Kwa mfano wa')}
        field={fields.basedOn}
        options={[
          { value: '', label: '—' },
          ...roleCatalog.map((role) => ({ value: role.key, label: roleName(role) })),
        ]}
        onChange={(key) =>
          form.set(key ? takenFrom(roleCatalog.find((role) => role.key === key)) : { permissions: [] })
        }
      />
      <SelectField<string>
        label={lang('Mode', 'Hali')}
        field={fields.mode}
        options={optionsOf(['all', ...Object.values(MODE_API)])}
      />
      <SelectField<string>
        label={lang('Default scope', 'Wigo wa kawaida')}
        field={fields.defaultScope}
        options={optionsOf(['tenant', 'branch', 'location'])}
      />
      <SwitchField label={lang('Active', 'Linatumika')} field={fields.active} />
      <CheckboxGroupField<string>
        layout="grid"
        label={lang('Permissions', 'Ruhusa')}
        field={fields.permissions}
        options={fleetRoles.permissions.map((value) => ({ value, label: lang(...PERMISSION_WORDS[value]) }))}
      />
    </FormDialog>
  );
}

/**
 * Wraps close so that the dialog's own calls pass no value on, which suits a promise that carries
 * none.
 */
export function openRoleBuilder(options: BuilderOptions): Promise<void> {
  return openDialog((close) => <RoleBuilder {...options} close={() => close()} />);
}
