/*
 * Gathers the fleet forms into one table keyed by form name, adding the forms for locations and
 * role assignments. Most entries come from the modules of each area. The role form is the
 * intricate one: its scope decides which place field is drawn and sent, and saving it leads on to
 * opening the app to the chosen user.
 */
import { textIn } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { openAppTo } from '#features/team/app-access.ts';
import { memberOption, teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { choice, text, textBased, textHandle } from '../forms/fields.tsx';
import type { FormField, Forms } from '../forms/form-spec.ts';
import { pick } from '../forms/pickers.tsx';
import { label } from '../register/display.ts';
import { access } from '../register/records.ts';
import { roleName } from '../settings/role-builder.tsx';
import { complianceForms } from './compliance/compliance-forms.ts';
import { driverForms } from './drivers/driver-forms.ts';
import { fuelForms } from './fuel/fuel-forms.ts';
import { trackingForms } from './tracking/tracking-forms.ts';
import { tripForms } from './trips/trip-forms.tsx';
import { vehicleForm } from './vehicles/vehicle-form.ts';
import { workshopForms } from './workshop/workshop-forms.tsx';

/** A place chosen for another scope is not sent. */
function forScope(scope: string, name: string, field: FormField): FormField {
  // Reads the scope from the values passed in each time, so a change of scope takes effect at once
  // without rebuilding the field.
  const applies = (values: object) => textIn(values, 'scope') === scope;
  // The spread keeps the field's other behaviour, such as loading, and must come first so that the
  // two conditional versions below win.
  return {
    ...field,
    // Hiding the field is not enough, because its value may linger in the form. If a branch is
    // picked and the scope then changes to location, this returns an empty object and the branch
    // is left out. With tenant scope, neither place is sent.
    send: (values) => (applies(values) ? { [name]: values[name] } : {}),
    draw: (form) => applies(form.values) && field.draw(form),
  };
}

const member = (): FormField => ({
  // Two values are kept for one picker: the id and the name shown for it. Both need a start value
  // because the picker writes through a handle to each.
  load: () => ({ userId: '', userName: '' }),
  draw: (form) => (
    <PickerField
      required
      label={lang('User', 'Mtumiaji')}
      field={textHandle(form, 'userId')}
      nameField={textHandle(form, 'userName')}
      options={teamMembers.data?.map(memberOption) ?? []}
      madeFrom={teamMembers}
      ofPeople
    />
  ),
});

const branch = (): FormField => ({
  ...textBased('scopeBranchId', WORDS.branch()),
  // Replaces only the drawing of the text field. Until the branches are loaded the picker simply
  // gets an empty list of options.
  draw: (form) => (
    <PickerField
      required
      label={WORDS.branch()}
      field={textHandle(form, 'scopeBranchId')}
      options={branches.data?.map(({ branchId, name }) => ({ value: branchId, label: name })) ?? []}
      madeFrom={branches}
    />
  ),
});

/**
 * The names must be unique across the spread modules, since a later entry silently replaces an
 * earlier one with the same key.
 */
export const forms: Forms = {
  vehicle: vehicleForm,
  ...tripForms,
  ...fuelForms,
  ...driverForms,
  ...workshopForms,
  ...complianceForms,
  ...trackingForms,
  location: () => ({
    title: lang('New location', 'Eneo jipya'),
    fields: [
      text('name', WORDS.name(), { required: true }),
      choice('type', WORDS.type(), ['office', 'warehouse', 'garage', 'pickup_point', 'other']),
      text('city', lang('City', 'Mji')),
      text('managerName', lang('Manager', 'Meneja')),
    ],
  }),
  roleAssignment: () => ({
    title: lang('Assign role', 'Toa jukumu'),
    fields: [
      member(),
      choice(
        'roleKey',
        lang('Role', 'Jukumu'),
        [
          { value: '', label: lang('Select Tarvolt role', 'Chagua jukumu la Tarvolt') },
          ...(access.data?.roleCatalog ?? []).map((role) => ({ value: role.key, label: roleName(role) })),
        ],
        { required: true },
      ),
      choice('scope', lang('Scope', 'Wigo'), ['tenant', 'branch', 'location']),
      forScope('branch', 'scopeBranchId', branch()),
      forScope(
        'location',
        'scopeLocationId',
        pick('scopeLocationId', label('location'), 'location', { required: true }),
      ),
    ],
    // Takes the user from the saved record, so access is opened for the user that was stored.
    afterSave: (saved) => openAppTo(textIn(saved, 'userId'), 'tarvolt360'),
  }),
};
