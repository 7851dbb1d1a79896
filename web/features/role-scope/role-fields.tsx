/*
 * Draws the fields of a custom role's form and turns a role into the values that the form edits.
 * roleValues fills in complete values, for a new role as well as an existing one; RoleFields binds
 * them to inputs, with one TickList for each kind of grant. Choosing a built-in role replaces the
 * ticks with that role's grants, which can then be adjusted. Nothing is saved here, as the fields
 * and `set` belong to the form around it.
 */
import type { ComponentChildren } from 'preact';
import type { PageRole } from '#contract/auth/permissions.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Fold } from '#ui/display/fold.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';

/** What a custom role can be given, in the page's language. */
export interface RoleOffer {
  /** Listed under their `group`. A disabled one is held by everybody: it is shown ticked and never stored. */
  permissions: Option[];
  tabs: Option[];
  flows: Option[];
  reports: Option[];
  kpis: Option[];
  /** The built-in roles that can be started from. */
  presets: Option[];
  /**
   * A list that is left out here becomes empty in roleValues.
   */
  grantsOf: (preset: string) => Pick<PageRole, 'permissions' | 'tabs' | 'flows' | 'reports' | 'kpis'>;
}

export type RoleValues = ReturnType<typeof roleValues>;

/**
 * Called without a role, it gives an empty, active one. The permissions are copied and the other
 * lists are passed on as they are, so a change has to replace a list, as TickList does, and not
 * alter it in place.
 */
export function roleValues(role: Partial<PageRole> = {}) {
  const { label = '', description = '', basedOn = '', active = true, permissions = [] } = role;
  const { tabs = [], flows = [], reports = [], kpis = [] } = role;
  return { label, description, basedOn, active, permissions: [...permissions], tabs, flows, reports, kpis };
}

interface TickListProps {
  title: string;
  field: Field<string[]>;
  options: Option[];
}

export function TickList({ title, field, options }: TickListProps) {
  // Options held by everybody stay out of both numbers: with five options, one of them disabled,
  // and two of the rest ticked, the fold reads 2/4.
  const offered = options.filter(({ disabled }) => !disabled);
  const held = offered.filter(({ value }) => field.value.includes(value));
  // Added to the shown value so that disabled boxes appear ticked, and filtered out of what comes
  // back so that they do not reach the field. A group is given the whole field value and not just
  // its own part, because what it reports replaces the whole field.
  const always = options.flatMap(({ value, disabled }) => (disabled ? [value] : []));
  const groups = [...Map.groupBy(options, ({ group }) => group)];
  if (options.length === 0) return null;
  return (
    <Fold title={title} meta={`${held.length}/${offered.length}`}>
      {groups.map(([group, members]) => (
        <CheckboxGroupField
          key={group}
          layout="grid"
          label={group}
          aria-label={title}
          options={members}
          value={[...field.value, ...always]}
          onChange={(ticked) => (field.value = ticked.filter((value) => !always.includes(value)))}
        />
      ))}
    </Fold>
  );
}

interface RoleFieldsProps {
  fields: Fields<RoleValues>;
  /** Takes the values of a role that was started from a built-in one. */
  set: (values: RoleValues) => void;
  offer: RoleOffer;
  /** What only this module's roles have. */
  children?: ComponentChildren;
}

/** The form of a custom role. */
export function RoleFields({ fields, set, offer, children }: RoleFieldsProps) {
  function startFrom(basedOn: string) {
    // A typed name wins over the preset's. With the name left blank, a preset labelled Cashier
    // names the role Cashier; a typed Night shift stays.
    const label = fields.label.value.trim() || offer.presets.find(({ value }) => value === basedOn)?.label;
    // The description is carried over, while earlier ticks are replaced by the preset's grants and
    // not merged with them.
    set(roleValues({ ...offer.grantsOf(basedOn), basedOn, label, description: fields.description.value }));
  }
  return (
    <>
      <TextField
        autoFocus
        field={fields.label}
        label={WORDS.name()}
        required={lang('Role name is required.', 'Jina la jukumu linahitajika.')}
      />
      <SelectField
        label={lang('Start from', 'Anza na')}
        placeholder={lang('A built-in role', 'Jukumu lililopo')}
        options={offer.presets}
        value={fields.basedOn.value}
        onChange={startFrom}
      />
      <TextField wide field={fields.description} label={WORDS.description()} />
      <SwitchField
        wide
        field={fields.active}
        label={lang('Active', 'Linatumika')}
        hint={lang('A suspended role grants nothing.', 'Jukumu lililosimamishwa halitoi ruhusa yoyote.')}
      />
      <TickList title={lang('Screens', 'Skrini')} field={fields.tabs} options={offer.tabs} />
      <TickList title={lang('Permissions', 'Ruhusa')} field={fields.permissions} options={offer.permissions} />
      <TickList title={lang('Actions', 'Vitendo')} field={fields.flows} options={offer.flows} />
      <TickList title={WORDS.reports()} field={fields.reports} options={offer.reports} />
      <TickList title={lang('Dashboard figures', 'Takwimu za dashibodi')} field={fields.kpis} options={offer.kpis} />
      {children}
    </>
  );
}
