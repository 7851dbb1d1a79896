/*
 * Opens the member form for an invitation, posts it and then shows the invitation that came back.
 */
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { showInvitation } from '#features/team/invitation-ready.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { memberErrors, MemberFields, memberValuesOf, newMemberRequest } from '../access/member-fields.tsx';

export async function openInviteModal(): Promise<void> {
  const created = await openFormDialog({
    title: lang('Invite a team member', 'Alika mwanatimu'),
    description: lang(
      'They accept from a link and choose their own password.',
      'Atakubali kupitia kiungo na kuchagua nenosiri lake.',
    ),
    size: 'large',
    submitLabel: lang('Create invitation', 'Tengeneza mwaliko'),
    initial: memberValuesOf(),
    validate: memberErrors,
    submit: (values) => companyData.call('POST /auth/team/invite', { body: newMemberRequest(values) }),
    failure: lang('Failed to create the invitation.', 'Imeshindwa kutengeneza mwaliko.'),
    // Passing no member leaves the email editable and required. No password field is added, since
    // the invited person chooses one.
    body: (form) => <MemberFields form={form} />,
  });
  // Without a result from the dialog there is no invitation to show.
  if (created) await showInvitation(created.invite);
}
