/*
 * Lists the groups and leads from there to everything that can be done with one. A click on a row
 * opens the members' drawer, and the row's menu offers the same along with the entries of
 * groupActions. The drawer and the form for a new group are imported only when they are asked for.
 */
import type { Group } from '#contract/microfinance/clients/client.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { groups } from '../lending-data.ts';
import { clientName, staffName } from '../names.ts';
import { groupActions } from './group-actions.ts';
import { meetingTime } from './group-terms.ts';

/**
 * forDialog may give nothing, and then no drawer opens. The `void` drops the drawer's own result,
 * so this settles once the drawer is opened, not when it is closed.
 */
const openMembers = async ({ groupId }: Group) =>
  void (await forDialog(import('./group-view.tsx')))?.viewGroup(groupId);

export function View() {
  // The list isn't private to this screen: the drawer's move dialog loads the same resource to
  // offer its target groups.
  useFresh(groups);
  return (
    <Screen
      title={lang('Groups (JLG)', 'Vikundi (JLG)')}
      mainAction={
        mfCan('manage_clients') && {
          label: lang('New group', 'Kikundi kipya'),
          // Needs the same right as adding a member or editing in groupActions; without it the
          // screen gets false in place of an action.
          run: async () => void (await import('./group-form.tsx')).newGroup(),
        }
      }
    >
      <RecordList<Group>
        source={groups}
        rowKey={(group) => group.groupId}
        empty={lang('No groups yet.', 'Bado hakuna vikundi.')}
        columns={[
          textColumn(lang('Group', 'Kikundi'), (group) => group.groupName, {
            strong: true,
            detail: (group) => dotted(group.groupNumber, meetingTime(group)),
          }),
          numberColumn(lang('Members', 'Wanachama'), (group) => group.memberCount ?? 0),
          textColumn(lang('Chairperson', 'Mwenyekiti'), (group) =>
            clientName({ clientId: group.chairpersonClientId, clientName: group.chairpersonName }),
          ),
          textColumn(lang('Meets at', 'Mahali'), (group) => group.meetingLocation),
          textColumn(
            lang('Loan officer', 'Afisa mikopo'),
            (group) => staffName(group.loanOfficerUserId, group.loanOfficerName),
            {
              phone: 'hidden',
            },
          ),
          badgeColumn(WORDS.status(), (group) => statusLook(group.status)),
        ]}
        onRowClick={openMembers}
        rowActions={(group) => [
          { label: lang('Members', 'Wanachama'), run: () => openMembers(group) },
          ...groupActions(group),
        ]}
      />
    </Screen>
  );
}
