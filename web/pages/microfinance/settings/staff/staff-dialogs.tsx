/*
 * Adds, edits and removes the staff of the microfinance module. A person's data lies in two
 * places: the account, reached through the team requests, and a staff profile with branch, limit,
 * status and signature. Adding and editing write the account first and the profile second, and
 * removal follows the same order. Since the second step can fail after the first has succeeded,
 * each flow decides for itself how to report that. Afterwards `reloadStaff` marks both staff lists
 * as out of date.
 */
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { isAdminRole } from '#contract/company/role-modules.ts';
import { type Invitation, memberDisplayName, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { type FailureWording, type Result, succeed } from '#core/requests/request.ts';
import { changeTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { asWords } from '#features/microfinance/terms.ts';
import { accessWithRole } from '#features/team/app-access.ts';
import { showInvitation } from '#features/team/invitation-ready.tsx';
import { roleCatalogs } from '#features/team/role-catalogs.ts';
import { signatureOf } from '#features/team/staff-profiles.ts';
import { teamMembers, readMember } from '#features/team/team-members.ts';
import { uploadFile } from '#features/workspace-images/upload-file.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { FormDialog, openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { saveChanges } from '../../ask-reason.tsx';
import { errorAndReason, lendingData, staff } from '../../lending-data.ts';
import { BranchField } from '../../pickers/branch-field.tsx';
import { PictureUpload } from '../picture-upload.tsx';
import { persistMfStaffProfile, profileOf, roleOf, roleOptions, staffStatuses } from './staff-profile.ts';

/**
 * The keys are the values of `mode`, which `admit` and the dialog compare with `invite` and
 * `password`.
 */
const joiningModes = vocabulary({
  password: ['Set a password', 'Weka nenosiri'],
  invite: ['Send an invitation', 'Tuma mwaliko'],
});

/**
 * Gives the new-staff form its starting values and `admit` its parameter type, so a field added
 * here reaches both.
 */
const NEWCOMER = {
  mode: 'password',
  fullName: '',
  email: '',
  phone: '',
  role: 'loan_officer',
  branchId: '',
  approvalLimit: 0,
  password: '',
};

/**
 * The part that adding and editing have in common, which lets `StaffFields` serve both dialogs.
 */
type StaffValues = Pick<typeof NEWCOMER, 'fullName' | 'email' | 'phone' | 'role' | 'branchId'>;

/**
 * Used by the check in the form and for the server's own error code, so both refusals read the
 * same.
 */
const passwordTooShort = () =>
  lang('Password too short (under 8 characters).', 'Nenosiri ni fupi sana (chini ya herufi 8).');

/**
 * Maps error codes from the server to readable messages. Being a function, it picks the language
 * when the dialog renders and not when the module loads.
 */
function creationFailure(): FailureWording {
  const notAllowed = lang(
    'You do not have permission to add team members. Contact your admin.',
    'Huna ruhusa ya kuongeza mfanyakazi. Wasiliana na msimamizi.',
  );
  return {
    opening: lang('Error: ', 'Hitilafu: '),
    codes: {
      email_already_registered: lang('This email is already registered.', 'Barua pepe hii tayari imesajiliwa.'),
      team_member_password_too_short: passwordTooShort(),
      team_member_missing_fields: lang('Required fields are missing.', 'Sehemu zinazohitajika hazijajazwa.'),
      unauthorized: notAllowed,
      forbidden: notAllowed,
      invite_expired: lang('Invitation expired.', 'Mwaliko umeisha muda.'),
    },
  };
}

/**
 * The panel lists `teamMembers`, while `staff` is a separate resource of the lending data.
 * Invalidating one alone would leave the other with the old people.
 */
function reloadStaff(): void {
  teamMembers.invalidate();
  staff.invalidate();
}

/** A role that is no longer offered stays a choice for whoever holds it. */
function rolesFor(member: TeamMember | undefined): Option[] {
  // For a newcomer there is no role to keep, so the offered list is returned unchanged. For a
  // member, the current role is appended when it is absent; otherwise the select would have no
  // option for its own value. An admin role is appended without the "(legacy)" note.
  const offered = roleOptions();
  const role = member && roleOf(member);
  if (!role || offered.some(({ value }) => value === role)) return offered;
  const note = isAdminRole(role) ? '' : lang(' (legacy)', ' (ya zamani)');
  return [...offered, { value: role, label: asWords(role) + note }];
}

/**
 * Passing `member` means editing: the email can no longer be changed and the branch becomes
 * optional.
 */
function StaffFields({ fields, member }: { fields: Fields<StaffValues>; member?: TeamMember }) {
  return (
    <>
      <TextField
        label={lang('Full name', 'Jina kamili')}
        required={lang('Full name is required.', 'Jina kamili linahitajika.')}
        field={fields.fullName}
      />
      <TextField label={WORDS.email()} type="email" required disabled={Boolean(member)} field={fields.email} />
      <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
      <SelectField<string> label={lang('Role', 'Jukumu')} options={rolesFor(member)} field={fields.role} />
      <BranchField required={!member} field={fields.branchId} />
    </>
  );
}

function LimitField({ field }: { field: Field<number> }) {
  return (
    <MoneyField
      label={lang('Approval limit', 'Kikomo cha kuidhinisha')}
      hint={lang('0 leaves it to the lending policy.', '0 huachia sera ya mikopo.')}
      field={field}
    />
  );
}

/**
 * Both fields are optional, and an object with neither set means that the member was added in
 * full.
 */
interface Admitted {
  invite?: Invitation;
  /** The member is there, without the approval limit. Sent again, the form would add another one. */
  lacksLimit?: boolean;
}

/**
 * Creates the account or sends the invitation. Both requests share one body, with the texts
 * trimmed and an empty phone left out. `primaryBranchId` goes with the account, and the branch is
 * written again into the profile for a member made with a password.
 */
async function admit({
  mode,
  fullName,
  email,
  phone,
  role,
  branchId,
  approvalLimit,
  password,
}: typeof NEWCOMER): Promise<Result<Admitted>> {
  const body = {
    fullName: fullName.trim(),
    email: email.trim(),
    phone: phone.trim() || undefined,
    role,
    moduleAccess: ['microfinance'],
    primaryBranchId: branchId,
  };
  // An invitation ends here: no profile is written, and the password and limit are not sent. The
  // dialog hides those two fields in this mode.
  if (mode === 'invite') return lendingData.call('POST /auth/team/invite', { body });
  const created = await lendingData.call('POST /auth/team/members', { body: { ...body, password } });
  if (!created.ok) return created;
  const userId = created.data.member?.userId;
  // The profile is keyed by the user's id, so it has to wait for the account request to return
  // one.
  const profile = userId && (await persistMfStaffProfile({ userId, branchId, approvalLimit, status: 'active' }));
  // Reports success even when the profile was refused, since the account exists by now and a
  // failure would invite a second submit. A limit of 500,000 with a failed profile sets
  // `lacksLimit`; a limit of 0 does not, as no limit was lost.
  return succeed({ lacksLimit: approvalLimit > 0 && Boolean(profile && !profile.ok) });
}

function NewStaffDialog({ close }: { close: (saved: Admitted) => void }) {
  const form = useForm({
    initial: NEWCOMER,
    // The password counts only in password mode. Without that condition, a short one typed before
    // switching to an invitation would block the form from a field that is no longer shown.
    validate: ({ mode, password }) => ({
      password: mode === 'password' && password.length < SHORTEST_PASSWORD && passwordTooShort(),
    }),
    submit: admit,
    onSaved: close,
    failure: creationFailure(),
  });
  const { fields } = form;
  const invites = form.values.mode === 'invite';
  return (
    <FormDialog
      form={form}
      title={lang('Add team member', 'Ongeza mfanyakazi')}
      submitLabel={invites ? lang('Send Invitation', 'Tuma Mwaliko') : lang('Create Team Member', 'Sajili Mfanyakazi')}
    >
      <RadioField<string>
        label={lang('How they get in', 'Jinsi atakavyoingia')}
        wide
        options={joiningModes.options()}
        field={fields.mode}
      />
      <StaffFields fields={fields} />
      {!invites && <LimitField field={fields.approvalLimit} />}
      {!invites && <PasswordField label={lang('Password', 'Nenosiri')} required field={fields.password} />}
    </FormDialog>
  );
}

/**
 * Opens the dialog and acts on what it hands back. Closing it without saving ends here, with no
 * reload and no message. Otherwise an invitation is shown in its own dialog, a missing limit gives
 * a warning, and a complete member gives a plain confirmation.
 */
export async function createUser(): Promise<void> {
  const saved = await openDialog<Admitted>((close) => <NewStaffDialog close={close} />);
  if (!saved) return;
  reloadStaff();
  if (saved.invite) void showInvitation(saved.invite);
  else if (saved.lacksLimit) {
    const text = lang(
      'Team member created, but without the approval limit. Edit them to add it.',
      'Mfanyakazi ameongezwa, lakini bila kikomo cha kuidhinisha. Mhariri ili kukiweka.',
    );
    toast(text, 'warning');
  } else toast(lang('Team member created!', 'Mfanyakazi ameongezwa!'));
}

/**
 * Saves by itself, without waiting for the submit button of the edit dialog around it. The profile
 * call names just the user and the new address, and the other profile fields are not passed.
 */
function Signature({ userId }: TeamMember) {
  return (
    <PictureUpload
      label={lang('Upload a signature', 'Pakia saini')}
      shape="signature"
      address={signatureOf(tenantSettings.data ?? {}, userId)}
      empty={lang('No signature yet', 'Hakuna saini bado')}
      success={lang('Signature uploaded!', 'Saini imepakiwa!')}
      upload={(file) => uploadFile(file, 'staff_signature', userId)}
      keep={(signatureUrl) => persistMfStaffProfile({ userId, signatureUrl })}
    />
  );
}

/**
 * Used for the starting values and again for comparing with the team list, so both see the same
 * defaults: an empty phone instead of undefined, and `loan_officer` where no role is found.
 */
const accountOf = (member: TeamMember) => ({
  fullName: member.fullName,
  email: member.email,
  phone: member.phone ?? '',
  role: roleOf(member) || 'loan_officer',
});

/**
 * Edits account and profile in one dialog. The email is shown but not sent: it ends up in
 * `person`, from which only the name and phone are taken.
 */
export function openEditMfUser(member: TeamMember) {
  const { userId } = member;
  return openFormDialog({
    title: lang('Edit team member', 'Hariri mfanyakazi'),
    submitLabel: saveChanges(),
    initial: { ...profileOf(member), ...accountOf(member) },
    record: editedRecord(teamMembers, 'userId', member, accountOf),
    async submit({ role, branchId, approvalLimit, status, ...person }) {
      // The member is read again at submit, so the access is worked out from the current record
      // and not from the row that opened the dialog. The role catalogs load at the same time, and
      // both are awaited before `accessWithRole` runs.
      const [current] = await Promise.all([readMember(userId), roleCatalogs.load()]);
      if (!current.ok) return current;
      const access = accessWithRole(current.data, role, 'microfinance');
      const body = { fullName: person.fullName.trim(), phone: person.phone.trim(), ...access };
      const updated = await lendingData.call('PUT /auth/team/members/:userId', { bare: true, params: member, body });
      // A refused account update leaves the profile untouched. If the account is updated and the
      // profile then fails, that failure becomes the result, and submitting again repeats both
      // writes.
      return updated.ok
        ? persistMfStaffProfile({ userId, branchId: branchId || undefined, approvalLimit, status })
        : updated;
    },
    success: lang('User updated!', 'Mtumiaji amesasishwa!'),
    onSaved: reloadStaff,
    failure: errorAndReason(),
    body: ({ fields }) => (
      <>
        <StaffFields fields={fields} member={member} />
        <SelectField<string> label={WORDS.status()} options={staffStatuses.options()} field={fields.status} />
        <LimitField field={fields.approvalLimit} />
        <Signature {...member} />
      </>
    ),
  });
}

/**
 * Asks for confirmation, deletes the account, then drops the member's entry from the stored staff
 * profiles. A refused deletion stops before the settings are changed.
 */
export function removeMfUser(member: TeamMember) {
  const name = memberDisplayName(member);
  return runRequest({
    confirm: { message: lang(`Remove ${name}?`, `Ondoa ${name}?`), okText: WORDS.remove(), danger: true },
    async request() {
      const removed = await lendingData.call('DELETE /auth/team/members/:userId', { bare: true, params: member });
      if (!removed.ok) return removed;
      // Placed before the settings change, so the lists are refreshed even if that second write
      // fails: the account is already gone.
      reloadStaff();
      // Filters the list that the callback receives and keeps everyone else's entry; with no
      // profiles stored it starts from an empty list.
      return changeTenantSettings(({ mfStaffProfiles = [] }) => ({
        mfStaffProfiles: mfStaffProfiles.filter(({ userId }) => userId !== member.userId),
      }));
    },
    success: lang('User removed!', 'Mtumiaji ameondolewa!'),
    failure: errorAndReason(),
  });
}
