/*
 * Opens the dialogs that add and edit a team member. Both use the values, checks and fields from
 * member-fields; adding puts a password on top, and editing a signature and a check on the team's
 * administrators. Saving an edit runs in a fixed order: find the current record, work out the
 * changes against it, ask about apps that would close, then send what is left.
 */
import { type MemberAccess, memberRoles, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { closingApp } from '#features/team/app-access.ts';
import { roleCatalogs } from '#features/team/role-catalogs.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { refusedOrRetry } from '../frame/network-wording.ts';
import { teamAdminFloorMessage } from './access/access-values.ts';
import {
  changedMemberRequest,
  memberErrors,
  MemberFields,
  memberValuesOf,
  newMemberRequest,
} from './access/member-fields.tsx';
import { appName } from './app-name.ts';
import { shortPasswordError } from './member-requests.ts';
import { SignatureField } from './signatures/signature-field.tsx';

export function openAddMemberModal() {
  const refused = lang('Failed to create member.', 'Imeshindwa kumwongeza mwanatimu.');
  const wording = { ...refusedOrRetry(refused), order: ['message', 'error'] };
  return openFormDialog({
    title: lang('Add team member', 'Ongeza mwanatimu'),
    size: 'large',
    submitLabel: lang('Create User', 'Fungua Akaunti'),
    busyLabel: lang('Creating...', 'Inafungua...'),
    initial: memberValuesOf(),
    // memberErrors knows nothing of the password, so its check is added here, for the one dialog
    // that has the field.
    validate: (values) => ({ ...memberErrors(values), password: shortPasswordError(values.password) }),
    // Gives back the reply on success and a text on failure. newMemberRequest leaves the password
    // out, so it is added to the body, exactly as typed and not trimmed.
    async submit(values) {
      const result = await companyData.call('POST /auth/team/members', {
        body: { ...newMemberRequest(values), password: values.password },
      });
      return result.ok ? result : failureText(result, wording);
    },
    success: (_reply, { fullName }) =>
      lang(`Team member ${fullName.trim()} created successfully.`, `Mwanatimu ${fullName.trim()} ameongezwa.`),
    body: (form) => (
      <MemberFields form={form}>
        <PasswordField
          field={form.fields.password}
          label={lang('Password', 'Nenosiri')}
          placeholder={lang('At least 8 characters', 'Angalau herufi 8')}
        />
      </MemberFields>
    ),
  });
}

/** They are open whole to whoever has them ticked and holds none of their roles. */
const OPEN_WITHOUT_ROLE = ['manufacturing', 'tarvolt360'] as const;

/** Asks about the apps in which the member has a role until this save. */
async function closingApps<Change extends MemberAccess>(
  member: TeamMember,
  change: Change,
): Promise<Change | undefined> {
  const held = memberRoles(member);
  // The change is handed from one closingApp call to the next, so each works on what the one
  // before returned. Once a call gives undefined, the test in the loop skips the remaining apps
  // and the caller gets undefined.
  let closing: Change | undefined = change;
  // A member with a role in manufacturing but none in tarvolt360 leads to one closingApp call, for
  // manufacturing.
  for (const key of OPEN_WITHOUT_ROLE) {
    const catalog = roleCatalogs.data?.find(({ app }) => app.key === key);
    if (closing && catalog?.roles.some((role) => held.includes(role.key)))
      closing = await closingApp(member, key, closing, appName(key));
  }
  return closing;
}

export function openEditMemberModal(member: TeamMember) {
  return openFormDialog({
    title: lang('Edit team member', 'Hariri mwanatimu'),
    size: 'large',
    initial: memberValuesOf(member),
    record: editedRecord(teamMembers, 'userId', member, memberValuesOf),
    validate: (values) => ({
      ...memberErrors(values, member),
      role: teamAdminFloorMessage(teamMembers.data ?? [], member, values.role),
    }),
    async submit(values) {
      // Read again for this save: somebody else may have changed the member's access.
      const now = teamMembers.data?.find(({ userId }) => userId === member.userId) ?? member;
      // Both steps take `now` and not `member`: compared with the record from when the dialog
      // opened, a change made meanwhile by somebody else could be mistaken for part of this edit.
      const body = await closingApps(now, changedMemberRequest(values, now));
      // No body means that closingApps ended without a change to save, so no request is sent.
      return body && companyData.call('PUT /auth/team/members/:userId', { params: member, body });
    },
    failure: lang('Failed to update member.', 'Imeshindwa kusasisha mwanatimu.'),
    success: lang('Member updated.', 'Mwanatimu amesasishwa.'),
    // The signer follows the form as it is typed, with the saved name standing in while the name
    // field is blank.
    body: (form) => (
      <>
        <MemberFields form={form} member={member} />
        <SignatureField
          userId={member.userId}
          signer={{ fullName: form.values.fullName.trim() || member.fullName, role: form.values.role }}
        />
      </>
    ),
  });
}
