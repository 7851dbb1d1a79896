/*
 * Lists the people who run an event, with name, role and contact, and lets all but super admins be
 * removed. The two format functions choose the best text available for a member, falling back to
 * the session's own details when the row is the signed-in user. Adding goes through the page
 * action "new-admin", while removal asks for confirmation and then calls the server.
 */
import { formatPhone } from '#contract/phone-number.ts';
import type { EventAdmin } from '#contract/solvane/organisers.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { actingUserId, actor, memberName } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { solvaneRoleLabel } from '../committees/roles.ts';
import { eventAdmins, eventData } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS, TAB_NAMES } from '../words.ts';

function formatMemberName({ displayName, userId, email }: EventAdmin): string | undefined {
  // Names that start with "user-" are passed over here and serve only as the last resort below.
  if (displayName && !displayName.startsWith('user-')) return displayName;
  // For 'user-41' this gives the session's name if the row is the signed-in user, then the email,
  // and 'user-41' itself only when neither exists.
  return (userId === actingUserId() && memberName()) || email || displayName;
}

/**
 * Details on the member's row come first, phone before email. The session's details fill in only
 * when the row has neither.
 */
function formatMemberContact({ phone, email, userId }: EventAdmin): string | undefined {
  // Stays undefined for everyone else, so the signed-in user's phone never appears on another
  // person's row.
  const own = userId === actingUserId() ? actor.value : undefined;
  return formatPhone(phone) || email || formatPhone(own?.phone) || own?.email;
}

function AdminList({ workspace: { params } }: InEvent) {
  // The confirmation carries the member's name as its title, chosen by the same function as the
  // name column, so it matches the row that was clicked.
  const removeAdmin = (admin: EventAdmin) =>
    runRequest({
      confirm: { message: `${WORDS.delete()}?`, title: formatMemberName(admin), danger: true },
      // The event's params are copied and the member's id added, because the path needs both.
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/admins/:memberId', {
          params: { ...params, memberId: admin.id },
        }),
      success: EVENT_WORDS.saved(),
    });
  // A super admin's row yields false in place of the delete action. The screen's main action only
  // runs "new-admin" and does not open the dialog directly.
  return (
    <Screen
      title={TAB_NAMES.admins()}
      description={lang(
        'They sign in with their phone number, and work on this event only.',
        'Wanaingia kwa namba zao za simu, na kufanya kazi kwenye tukio hili tu.',
      )}
      mainAction={{ label: lang('Add admin', 'Ongeza msimamizi'), run: () => runPageAction('new-admin') }}
    >
      <RecordList<EventAdmin>
        source={eventAdmins}
        rowKey={(admin) => admin.id}
        search={false}
        columns={[
          textColumn(WORDS.name(), formatMemberName, { strong: true }),
          badgeColumn(lang('Role', 'Jukumu'), ({ role }) => ({
            label: solvaneRoleLabel(role),
            tone: role === 'super_admin' ? 'accent' : 'neutral',
          })),
          textColumn(lang('Contact', 'Mawasiliano'), formatMemberContact, { phone: 'wide' }),
        ]}
        rowActions={(admin) => [
          admin.role !== 'super_admin' && { label: WORDS.delete(), danger: true, run: () => removeAdmin(admin) },
        ]}
      />
    </Screen>
  );
}

/**
 * The admins resource is passed along with the view that reads it as its source.
 */
export const View = eventView(AdminList, [eventAdmins]);
