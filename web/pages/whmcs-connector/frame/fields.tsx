/*
 * Gathers what the module's forms share: labels, the product list, two field components and small
 * checks on what was typed. The components write to the field they are given and send nothing
 * themselves, so a form decides when a value is saved. Labels are functions, so that `lang` runs
 * at each use and not once on import.
 */
import type { ComponentChildren } from 'preact';
import type { HostingProduct } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field } from '#ui/form/field.ts';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { connector } from './connector.ts';
import { generatePassword, MIN_PASSWORD_LENGTH } from './rules.ts';

export const CUSTOM = '__custom';

export const products = connector.list('GET /whmcs-connector/products', 'products?');

export const cycleLabel = () => lang('Billing cycle', 'Mzunguko wa malipo');
export const recurringLabel = () => lang('Recurring amount', 'Kiasi cha kila mzunguko');
export const nextDueLabel = () => lang('Next due date', 'Tarehe ya malipo yajayo');
export const domainLabel = () => lang('Domain', 'Kikoa');
const noChanges = () => lang('No changes to save.', 'Hakuna mabadiliko ya kuhifadhi.');

/** Of a form with nothing left to send: what was typed is stored already, as after a lost reply, or nothing was typed. */
export function unlessStored<Reply extends object>(reply: Reply, typed: object) {
  // Only the names of the typed fields matter here. For { city: 'Arusha' } the reply is passed on
  // as a success with updatedFields ['city']; for {} the result is a plain text to show, not a
  // reply.
  const updatedFields = Object.keys(typed);
  return updatedFields.length > 0 ? succeed({ ...reply, updatedFields }) : noChanges();
}

interface Labelled {
  field: Field<string>;
  label: string;
  hint?: ComponentChildren;
}

/** A value that the billing system reports and the list lacks is shown and kept. */
export function ReportedSelect({ options, field, ...look }: Labelled & { options: readonly Option[] }) {
  const held = field.value;
  // Case is ignored: a held 'ACTIVE' selects an option 'Active'. The field itself keeps its
  // spelling until the user chooses something. A held value that no option matches is added at the
  // end, while an empty one adds nothing.
  const listed = options.find(({ value }) => value.toLowerCase() === held.toLowerCase());
  return (
    <SelectField<string>
      {...look}
      value={listed?.value ?? held}
      onChange={(value) => (field.value = value)}
      options={listed || !held ? options : [...options, { value: held, label: held }]}
    />
  );
}

/**
 * A suggestion only fills the field, replacing what was typed there; it is not a password in use
 * until it is sent.
 */
export function NewPasswordField(props: Labelled) {
  return (
    <PasswordField
      {...props}
      autoComplete="new-password"
      labelAction={
        <Button variant="link" size="small" onClick={() => (props.field.value = generatePassword())}>
          {lang('Suggest', 'Pendekeza')}
        </Button>
      }
    />
  );
}

export const domainAddons = vocabulary({
  dnsManagement: ['DNS management', 'Usimamizi wa DNS'],
  emailForwarding: ['Email forwarding', 'Kusambaza barua pepe'],
  idProtection: ['ID protection', 'Ulinzi wa utambulisho'],
});

export const productLabel = ({ name, groupName }: HostingProduct) => (groupName ? `${name} (${groupName})` : name);

/**
 * Gives false when the length will do, otherwise the text to show: 5 characters fail and 6 pass.
 * The wording has its 6 written out, so it must change along with MIN_PASSWORD_LENGTH.
 */
export const passwordProblem = (password: string) =>
  password.length < MIN_PASSWORD_LENGTH &&
  lang('Password must be at least 6 characters.', 'Nenosiri liwe na angalau herufi 6.');

/**
 * Counts UTF-16 units, as `length` does, so many emoji count as 2.
 */
export const characterCount = ({ length }: string) => lang(counted(length, 'character'), `Herufi ${length}`);
