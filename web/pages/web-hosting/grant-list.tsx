import type { AccessGrant } from '#contract/hosting/account-requests.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { runRequest } from '#ui/run-request.ts';
import { Screen } from '#ui/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { byMember, hosting } from './account.ts';

const grants = hosting.list('GET /web-hosting/access', 'grants?');

function grantAccess() {
  void openFormDialog({
    title: lang('Grant access', 'Toa ruhusa'),
    size: 'small',
    initial: { userId: '' },
    submit: ({ userId }) =>
      hosting.call('POST /web-hosting/access', { body: { ...byMember(), targetUserId: userId.trim(), role: 'admin' } }),
    success: lang('Access granted', 'Ruhusa imetolewa'),
    failure: { opening: lang('Could not grant: ', 'Imeshindwa kutoa ruhusa: ') },
    body: ({ fields }) => (
      <TextField
        field={fields.userId}
        label={lang('User ID', 'Namba ya mtumiaji')}
        required={lang('Enter a user id', 'Andika namba ya mtumiaji')}
      />
    ),
  });
}

export function revoke(userId: string) {
  return runRequest({
    confirm: lang(`Revoke access for ${userId}?`, `Ondoa ruhusa ya ${userId}?`),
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
          textColumn(lang('User', 'Mtumiaji'), (grant) => grant.userId, { strong: true }),
          textColumn(lang('Granted by', 'Imetolewa na'), (grant) => grant.grantedByUserId),
          dateColumn(WORDS.date(), (grant) => grant.grantedAt, { withTime: true }),
          badgeColumn(lang('Role', 'Jukumu'), (grant) => ({ label: grant.role ?? '—' })),
        ]}
        rowActions={(grant) => [{ label: lang('Revoke', 'Ondoa'), danger: true, run: () => revoke(grant.userId) }]}
      />
    </Screen>
  );
}
