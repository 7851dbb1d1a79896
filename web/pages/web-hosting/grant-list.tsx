/*
 * Lists who has been given extra access to web hosting, and lets it be granted or revoked.
 * Granting takes two steps: the hosting server records the grant, then the team feature is asked
 * to open the app to the same person. Grants carry user ids, so names are looked up in the shared
 * list of team members, both for the table and for the question asked before revoking.
 */
import type { AccessGrant } from '#contract/hosting/account-requests.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { openAppTo } from '#features/team/app-access.ts';
import { memberOption, teamMembers } from '#features/team/team-members.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { byMember, hosting } from './account.ts';

/**
 * Has words for the one role that grantAccess sends; a further role would need its entry here for
 * the badge.
 */
const roles = vocabulary({ admin: ['Administrator', 'Msimamizi'] });
const grants = hosting.list('GET /web-hosting/access', 'grants?');

/**
 * Asks for a person and nothing else, because the role sent is fixed.
 */
function grantAccess() {
  void openFormDialog({
    title: lang('Grant access', 'Toa ruhusa'),
    size: 'small',
    submitLabel: lang('Grant access', 'Toa ruhusa'),
    initial: { userId: '' },
    submit: ({ userId }) =>
      hosting.call('POST /web-hosting/access', { body: { ...byMember(), targetUserId: userId, role: 'admin' } }),
    success: lang('Access granted', 'Ruhusa imetolewa'),
    // Runs after a successful save and takes the user id from the submitted values, not from the
    // reply. Its promise is dropped, so the dialog does not wait for this second step.
    onSaved: (_reply, { userId }) => void openAppTo(userId, 'web_hosting'),
    failure: { opening: lang('Could not grant: ', 'Imeshindwa kutoa ruhusa: ') },
    // The choices come from the team members, so the field appears once that list has loaded.
    body: ({ fields }) => (
      <Loaded resource={teamMembers}>
        {(members) => (
          <SearchSelectField
            field={fields.userId}
            label={lang('Team member', 'Mwanatimu')}
            required={lang('Pick a team member', 'Chagua mwanatimu')}
            options={members.map(memberOption)}
            ofPeople
          />
        )}
      </Loaded>
    ),
  });
}

/**
 * Reads whatever is loaded at that moment and neither starts nor awaits a load. Until the members
 * are there, or for someone who is not among them, the id itself is shown; a grant without a
 * granting user gives an empty text.
 */
function nameOf(userId = ''): string {
  const member = teamMembers.data?.find((known) => known.userId === userId);
  return member ? memberDisplayName(member) : userId;
}

/**
 * Called from the row action and, through a dynamic import, by the published page functions. In
 * the second case the members may not be loaded yet, and the question then names the id.
 */
export function revoke(userId: string) {
  return runRequest({
    confirm: lang(`Revoke access for ${nameOf(userId)}?`, `Ondoa ruhusa ya ${nameOf(userId)}?`),
    // Passed as a function, so the deletion is not sent merely by building these options;
    // runRequest decides when to call it.
    request: () => hosting.call('DELETE /web-hosting/access/:userId', { params: { userId } }),
    success: lang('Access revoked', 'Ruhusa imeondolewa'),
    failure: { opening: lang('Could not revoke: ', 'Imeshindwa kuondoa: ') },
  });
}

export function View() {
  return (
    <Screen
      title={lang('Access', 'Ruhusa')}
      mainAction={{ label: lang('Grant access', 'Toa ruhusa'), run: grantAccess }}
    >
      <RecordList<AccessGrant>
        source={grants}
        rowKey={({ userId }) => userId}
        empty={lang(
          'No additional access grants. Owner, admin, and director roles already have access by default.',
          'Hakuna ruhusa za ziada. Mmiliki, msimamizi na mkurugenzi wanayo tayari.',
        )}
        columns={[
          textColumn(lang('User', 'Mtumiaji'), (grant) => nameOf(grant.userId), { strong: true }),
          textColumn(lang('Granted by', 'Imetolewa na'), (grant) => nameOf(grant.grantedByUserId)),
          dateColumn(WORDS.date(), (grant) => grant.grantedAt, { withTime: true }),
          badgeColumn(lang('Role', 'Jukumu'), (grant) => roles.look(grant.role)),
        ]}
        rowActions={(grant) => [{ label: lang('Revoke', 'Ondoa'), danger: true, run: () => revoke(grant.userId) }]}
      />
    </Screen>
  );
}
