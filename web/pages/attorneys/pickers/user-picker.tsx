/*
 * Lets a form choose one or several team members by user id, and lets an administrator add a
 * member on the spot. Both pickers draw on teamSource, which offers the assignable people of
 * firmTeam. Adding opens a dialog that posts the new member, and the reply becomes the option to
 * pick. Ids already chosen get their labels from the team's names and not from the options, so a
 * person who is not offered can still be shown by name.
 */
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { textsToSend } from '../form-values.ts';
import type { FirmPickerProps } from './picker-source.ts';
import { firmTeam, personLabel, teamMemberName } from './team.ts';

/**
 * A role without a Swahili label shows the same label in both languages.
 */
const firmRoleOptions = () =>
  Object.entries(firmRoles.roles).map(([value, { label, swahiliLabel }]) => ({
    value,
    label: lang(label, swahiliLabel ?? label),
  }));

/**
 * What was typed in the picker becomes the full name to start from, so the user does not type it
 * twice.
 */
function createMember(typed: string) {
  return openFormDialog({
    title: lang('New team member', 'Mwanatimu mpya'),
    submitLabel: lang('Create User', 'Unda Mtumiaji'),
    busyLabel: lang('Creating…', 'Inaunda…'),
    initial: { fullName: typed, email: '', phone: '', password: '', role: 'attorneys_advocate' },
    // Gives one message for the whole form, or false when it may be sent. A name or an email made
    // of blanks counts as empty. The password is measured as typed, spaces included: seven
    // characters are refused and eight pass.
    validate({ fullName, email, password }) {
      if (!fullName.trim() || !email.trim())
        return lang('Full name and email are required.', 'Jina kamili na barua pepe vinahitajika.');
      return (
        password.length < 8 &&
        lang('Password must be at least 8 characters.', 'Nenosiri lazima liwe na angalau herufi 8.')
      );
    },
    // The name and the email are trimmed, but the password goes exactly as it was typed. Access is
    // given to the attorneys module alone.
    submit: ({ fullName, email, phone, password, role }) =>
      companyData.call('POST /auth/team/members', {
        body: {
          fullName: fullName.trim(),
          email: email.trim(),
          ...textsToSend({ phone }),
          password,
          role,
          moduleAccess: ['attorneys'],
        },
      }),
    failure: lang('Failed to create member', 'Imeshindwa kuunda mwanatimu'),
    body: ({ fields }) => (
      <>
        <TextField wide field={fields.fullName} required label={lang('Full name', 'Jina kamili')} />
        <TextField type="email" field={fields.email} required label={WORDS.email()} />
        <TextField type="tel" field={fields.phone} label={WORDS.phone()} />
        <PasswordField
          field={fields.password}
          required
          label={lang('Password', 'Nenosiri')}
          autoComplete="new-password"
        />
        <SelectField field={fields.role} label={lang('Role', 'Jukumu')} options={firmRoleOptions()} />
      </>
    ),
  });
}

/**
 * Gives undefined when the dialog yields no member, so nothing is picked. The label falls back
 * from the name to the email and then to personLabel, because an option must show something.
 */
async function create(typed: string): Promise<Option | undefined> {
  const member = (await createMember(typed))?.member;
  return member && { value: member.userId, label: member.fullName || member.email || personLabel(member.userId) };
}

/**
 * A function, so that each render reads the current team and actor. For anyone but an
 * administrator create is undefined, and the picker only searches.
 */
const teamSource = () => ({
  options: firmTeam.data?.assignable,
  madeFrom: firmTeam,
  placeholder: lang('Search team member…', 'Tafuta mwanatimu…'),
  create: isAdministrator(actor.value) ? create : undefined,
});

interface UserPickerProps extends FirmPickerProps {
  /** The user ids that cannot be chosen. */
  except?: (string | undefined)[];
}

export function UserPicker({ except = [], ...props }: UserPickerProps) {
  // The options are taken out of the source because they must be filtered first. An excluded id
  // that the field already holds still gets its name through valueLabel.
  const { options, ...source } = teamSource();
  return (
    <PickerField
      {...source}
      ofPeople
      options={options?.filter(({ value }) => !except.includes(value))}
      valueLabel={teamMemberName(props.field.value)}
      {...props}
    />
  );
}

export function UsersPicker(props: FirmPickerProps<string[]>) {
  // Each chosen id gets a label even when its person is not among the options; an id without a
  // name reads as a general team member.
  const known = props.field.value.map((value) => ({ value, label: personLabel(value) }));
  return <MultiPickerField {...teamSource()} ofPeople known={known} {...props} />;
}
