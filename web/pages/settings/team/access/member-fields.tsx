/*
 * Holds the form body shared by the member dialogs, together with the functions that carry a
 * member into the form and out again. memberValuesOf fills the form, MemberFields edits it,
 * memberErrors checks it, and newMemberRequest or changedMemberRequest turns it into a request
 * body. The access part of each step is handed to access-values. A change of role rewrites several
 * access values at once, so it goes through chooseRole and not only through the role field.
 */
import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import { isAdminRole } from '#contract/company/role-modules.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import { companyApps, roleCatalogs } from '#features/team/role-catalogs.ts';
import { WORDS } from '#ui/common-words.ts';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { catalogLabel } from '../app-name.ts';
import { describeRole, roleLabel, roleOptions } from '../roles/team-roles.ts';
import {
  type AccessChoices,
  accessErrors,
  accessRequest,
  accessValuesOf,
  changedAccess,
  changesForRole,
  specialtyCatalogs,
  startingBranches,
  tickedApps,
} from './access-values.ts';
import { type AccessProps, AppsField } from './apps-field.tsx';
import { ScopeFields } from './scope-fields.tsx';

/**
 * Reads the loaded lists at the moment of the call. Validation and requests run later than the
 * render that drew the form, so they work from the lists as they are by then.
 */
function currentChoices(): AccessChoices {
  return { apps: companyApps.data, catalogs: roleCatalogs.data, branches: branches.data, warehouses: warehouses.data };
}

/**
 * Without a member this gives the blank form. The password starts empty for an existing member
 * too; it is here so that add and edit share one type of values.
 */
export function memberValuesOf(member?: TeamMember) {
  const { fullName = '', email = '', phone = '' } = member ?? {};
  return { ...accessValuesOf(member), fullName, email, phone, password: '' };
}

export type MemberValues = ReturnType<typeof memberValuesOf>;

/**
 * Name and email share one sentence, so it appears once: if both are blank, only the name carries
 * it, and the email gets it once a name is there. Entries that are false mean no error.
 */
export function memberErrors(values: MemberValues, member?: TeamMember) {
  const required = lang('Full name and email are required.', 'Jina kamili na barua pepe vinahitajika.');
  const hasName = values.fullName.trim() !== '';
  return {
    fullName: !hasName && required,
    email: hasName && !values.email.trim() && required,
    ...accessErrors(values, currentChoices(), member),
  };
}

/**
 * Leaves out the password, which the caller adds if it has one. A blank phone becomes undefined,
 * not an empty string.
 */
export function newMemberRequest(values: MemberValues) {
  return {
    fullName: values.fullName.trim(),
    email: values.email.trim(),
    phone: values.phone.trim() || undefined,
    ...accessRequest(values, currentChoices()),
  };
}

/**
 * Unlike for a new member, a blank phone is sent as an empty string, so that clearing the field is
 * part of the change. The email is left out because its field is disabled while editing.
 * changedAccess needs the member to work out what differs.
 */
export function changedMemberRequest(values: MemberValues, member: TeamMember) {
  return {
    fullName: values.fullName.trim(),
    phone: values.phone.trim(),
    ...changedAccess(values, currentChoices(), member),
  };
}

/**
 * Every group binds to the same specialtyRoles field, so ticks from different catalogs and modes
 * end up in one list. A mode whose id is the app's own key takes the catalog's label in place of
 * its own.
 */
function SpecialtyRoles({ fields, values, choices }: AccessProps) {
  return specialtyCatalogs(values, choices).map((catalog) => (
    <FieldSet
      key={catalog.app.key}
      legend={catalogLabel(catalog)}
      description={catalog.hintEn && lang(catalog.hintEn, catalog.hintSw ?? catalog.hintEn)}
    >
      {catalog.modes.map(({ id, labelEn, labelSw = labelEn, roles }) => (
        <CheckboxGroupField
          key={id}
          layout="grid"
          field={fields.specialtyRoles}
          label={id === catalog.app.key ? catalogLabel(catalog) : lang(labelEn, labelSw)}
          options={roles.map((role) => ({ value: role.key, label: roleLabel(role) }))}
        />
      ))}
    </FieldSet>
  ));
}

/**
 * Hiding the two boxes doesn't reset them: posMayDiscount and posRequiresApproval keep their form
 * values while pos is unticked or the role is an administrator's.
 */
function TillRights({ fields, values, choices }: AccessProps) {
  if (isAdminRole(values.role) || !tickedApps(values, choices).some(({ key }) => key === 'pos')) return null;
  return (
    <FieldSet legend={lang('At the point of sale', 'Kwenye mauzo')}>
      <CheckboxField field={fields.posMayDiscount} label={lang('May give discounts', 'Anaweza kutoa punguzo')} />
      <CheckboxField
        field={fields.posRequiresApproval}
        label={lang('Sales need approval', 'Mauzo yake yanahitaji idhini')}
      />
    </FieldSet>
  );
}

interface MemberFieldsProps {
  form: Pick<FormState<MemberValues>, 'fields' | 'values' | 'set'>;
  /** The member being edited. */
  member?: TeamMember;
  /** Further fields, after the contact details. */
  children?: ComponentChildren;
}

/** The body of the add, invite and edit dialogs. */
export function MemberFields({ form: { fields, values, set }, member, children }: MemberFieldsProps) {
  const choices = currentChoices();
  const access = { fields, values, choices };
  // The last access values held under a role that isn't an administrator's, starting with the
  // saved ones. A ref keeps them between renders without causing one.
  const ordinary = useRef(accessValuesOf(member));

  function chooseRole(role: string) {
    // Must come before `set`, while `values` still belongs to the old role. Going from cashier to
    // administrator stores the cashier's values; going back skips this line, so changesForRole
    // starts from those and not from the administrator's.
    if (!isAdminRole(values.role)) ordinary.current = values;
    // Only a new member with no branch picked yet gets the role's starting branch mode. It is
    // spread last so that it wins over a branchMode from changesForRole; when the condition is
    // false, the spread adds nothing.
    const isBranchOpen = !member && values.branchIds.length === 0;
    set({
      ...changesForRole(role, choices, ordinary.current),
      ...(isBranchOpen && { branchMode: startingBranches(role) }),
    });
  }

  const undefinedScope = lang(
    'This is a legacy role without a defined permission scope. Choose one of the supported roles before saving.',
    'Hili ni jukumu la zamani lisilo na ruhusa zilizoainishwa. Chagua mojawapo ya majukumu yanayotumika kabla ya kuhifadhi.',
  );
  // The role options are built from the saved role, not from the one now selected, so a role the
  // member already holds is passed in whatever is chosen meanwhile.
  return (
    <>
      <TextField field={fields.fullName} required label={lang('Full name', 'Jina kamili')} />
      <TextField
        type="email"
        field={fields.email}
        required={!member}
        label={WORDS.email()}
        disabled={Boolean(member)}
      />
      <TextField type="tel" field={fields.phone} label={WORDS.phone()} placeholder="+255 7XX XXX XXX" />
      {children}
      <SelectField
        field={fields.role}
        label={lang('Role', 'Jukumu')}
        options={roleOptions(choices.catalogs, accessValuesOf(member).role)}
        hint={describeRole(values.role, choices.catalogs).scope ?? undefinedScope}
        onChange={chooseRole}
      />
      <AppsField {...access} />
      <SpecialtyRoles {...access} />
      <ScopeFields {...access} />
      <TillRights {...access} />
    </>
  );
}
