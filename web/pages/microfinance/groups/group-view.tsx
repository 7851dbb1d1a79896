/*
 * Shows one group in a drawer with its members, and changes a member's role, group or details or
 * removes them. GroupDrawer loads the group whose id is in shownId and draws a Member for each
 * client. The menu of a Member starts the changes, most of which need just the pair of group and
 * client ids. After a move, onMoved carries the new group's id back to shownId, and the drawer
 * loads that group.
 */
import { useSignal } from '@preact/signals';
import { GROUP_ROLES, type GroupRole } from '#contract/microfinance/clients/client-requests.ts';
import { type Client, clientDisplayName, type Group, OFFICE_FIELDS } from '#contract/microfinance/clients/client.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { textsOf } from '#features/microfinance/form-values.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { mfCan } from '../access.ts';
import { editClient } from '../clients/client-actions.ts';
import { errorAndReason, groups, lendingData } from '../lending-data.ts';
import { staffName } from '../names.ts';
import { groupActions } from './group-actions.ts';
import { groupRoles, meetingTime, type Offices, OFFICES, roleIn, withRole } from './group-terms.ts';

/**
 * The members may be absent, and the code here reads that as an empty list.
 */
type GroupWithMembers = Group & { members?: Client[] };
/**
 * The names equal the placeholders in the request paths, so a membership is passed as `params`
 * unchanged.
 */
type Membership = Record<'groupId' | 'clientId', string>;

/** The form holds the group's offices, since giving one to a member takes it from whoever has it by now. */
function changeRole(group: GroupWithMembers, params: Membership) {
  const { groupId, clientId } = params;
  // Used for the first values and for the record that is read again, so both hold the same offices
  // as texts.
  const values = (from: Group) => ({ offices: textsOf(OFFICES, from) });
  // Looks among the members the group had when the dialog was opened, and gives a dash when no
  // name is found.
  const nameOf = (id: string) => clientDisplayName(group.members?.find((member) => member.clientId === id)) || '—';
  // Names each office that differs between the two versions, with its holder in the first. If only
  // the treasurer has changed, from A to B, the text is the treasurer's label followed by B's
  // name.
  const differing = (offices: Offices, onScreen: Offices) =>
    GROUP_ROLES.flatMap((role) => {
      // A plain member has no office to compare, so this is false and the role adds nothing to the
      // text.
      const office = role !== 'member' && OFFICE_FIELDS[role];
      return office && offices[office] !== onScreen[office]
        ? [`${groupRoles.label(role)}: ${nameOf(offices[office])}`]
        : [];
    }).join(', ');
  return openFormDialog({
    title: lang('Change Role', 'Badilisha Wadhifa'),
    size: 'small',
    initial: values(group),
    record: editedRecord(
      () => lendingData.call('GET /mf/groups/:groupId', { bare: true, params: { groupId } }),
      'groupId',
      group,
      values,
      { inWords: { offices: differing } },
    ),
    // The form holds all offices, but the request carries only this member's role, read back from
    // them.
    submit: ({ offices }) =>
      lendingData.call('PATCH /mf/groups/:groupId/members/:clientId/role', {
        bare: true,
        params,
        body: { role: roleIn(offices, clientId) },
      }),
    success: lang('Role updated!', 'Wadhifa umebadilishwa!'),
    failure: errorAndReason(),
    body: ({ fields: { offices } }) => (
      <SelectField<GroupRole>
        label={lang('Role', 'Wadhifa')}
        options={groupRoles.options()}
        field={{
          name: 'offices',
          // Lets the select work with one role while the form keeps the offices. For a member who
          // is secretary this gives `secretary`; choosing `treasurer` empties the first office and
          // fills the second, so the next read gives `treasurer`.
          get value() {
            return roleIn(offices.value, clientId);
          },
          // Assigns a whole new set of offices, since withRole works on a copy.
          set value(role) {
            offices.value = withRole(offices.value, clientId, role);
          },
        }}
      />
    ),
  });
}

async function moveMember(params: Membership, onMoved: (groupId: string) => void) {
  // The targets come from the shared list of groups, so they must be loaded before the dialog can
  // be built. No result at all ends the move silently, while a failed one is reported in a toast.
  const all = await forDialog(groups.load());
  if (!all) return;
  if (!all.ok) return toast(failureText(all, errorAndReason()), 'error');
  // Leaves out the group the member is in now, and dissolved groups, which take no part as
  // targets.
  const targets = all.data
    .filter(({ groupId, status }) => groupId !== params.groupId && status !== 'dissolved')
    .map(({ groupId, groupNumber, groupName }) => ({ value: groupId, label: `${groupNumber} — ${groupName}` }));
  // Checked before the dialog opens, because the form starts with the first target chosen and
  // would have no value to read from an empty list.
  if (!targets[0]) return toast(lang('No other group to move to.', 'Hakuna kikundi kingine cha kuhamia.'), 'error');

  // Not awaited, so the menu entry is finished once the dialog is open.
  void openFormDialog({
    title: lang('Move to Another Group', 'Hamisha Kwenye Kikundi Kingine'),
    description: lang(
      'The member leaves their current group and joins the selected one.',
      'Mwanachama anaondoka kwenye kikundi cha sasa na kujiunga na kilichochaguliwa.',
    ),
    size: 'small',
    submitLabel: lang('Move', 'Hamisha'),
    initial: { toGroupId: targets[0].value },
    // The path names the group being left, and the body names the one being joined.
    submit: (body) => lendingData.call('POST /mf/groups/:groupId/members/:clientId/move', { bare: true, params, body }),
    // The new group's id is taken from the form's values; the answer to the request is ignored.
    onSaved: (_, { toGroupId }) => onMoved(toGroupId),
    success: lang('Member moved!', 'Mwanachama amehamishwa!'),
    failure: errorAndReason(),
    body: ({ fields }) => <SelectField label={lang('Group', 'Kikundi')} options={targets} field={fields.toGroupId} />,
  });
}

function removeMember(params: Membership) {
  const message = lang('Remove this member from the group?', 'Ondoa mwanachama huyu kwenye kikundi?');
  return runRequest({
    confirm: { message, okText: WORDS.remove(), danger: true },
    // Removes the membership by its two ids; the client's own record is not addressed.
    request: () => lendingData.call('DELETE /mf/groups/:groupId/members/:clientId', { bare: true, params }),
    success: lang('Member removed.', 'Mwanachama ameondolewa.'),
    failure: errorAndReason(),
  });
}

interface MemberProps {
  group: GroupWithMembers;
  client: Client;
  /**
   * Told the id of the group the member has moved to, not the one they left.
   */
  onMoved: (groupId: string) => void;
}

function Member({ group, client, onMoved }: MemberProps) {
  const membership = { groupId: group.groupId, clientId: client.clientId };
  const name = clientDisplayName(client);
  // The role is read from the group's offices and not from the client, so the badge depends on the
  // group being up to date.
  const role = groupRoles.look(roleIn(group, client.clientId));
  // Built for each member, but the menu that shows them is drawn only with the right
  // `manage_clients`.
  const actions = [
    { label: lang('Change role', 'Badilisha wadhifa'), run: () => void changeRole(group, membership) },
    { label: lang('Move to another group', 'Hamisha kikundi'), run: () => moveMember(membership, onMoved) },
    { label: lang('Edit client', 'Hariri mteja'), run: () => editClient(client) },
    { label: lang('Remove from group', 'Ondoa kikundini'), danger: true, run: () => removeMember(membership) },
  ];
  return (
    <Item
      leading={<Avatar name={name} />}
      title={name}
      detail={formatPhone(client.phoneNumber)}
      trailing={
        <>
          <Badge tone={role.tone}>{role.label}</Badge>
          {mfCan('manage_clients') && <Menu size="small" actions={actions} />}
        </>
      }
    />
  );
}

/**
 * firstId only sets the starting group, since useSignal keeps its value across renders. `close` is
 * also handed to groupActions, so deleting the group closes the drawer that shows it.
 */
function GroupDrawer({ firstId, close }: { firstId: string; close: () => void }) {
  // After a move the drawer follows the member to their new group.
  const shownId = useSignal(firstId);
  const label = lang('Members', 'Wanachama');
  return (
    <RecordDrawer
      source={lendingData.useResource('GET /mf/groups/:groupId', { bare: true, params: { groupId: shownId.value } })}
      kind={lang('Group', 'Kikundi')}
      describe={(group) => ({
        name: group.groupName,
        description: dotted(group.groupNumber, meetingTime(group)),
        badge: statusLook(group.status),
        actions: groupActions(group, close),
        summary: (
          <Facts
            facts={[
              { label: lang('Meets at', 'Mahali'), value: group.meetingLocation },
              { label: lang('Formed on', 'Kiliundwa'), value: formatCalendarDate(group.formationDate) },
              {
                label: lang('Loan officer', 'Afisa mikopo'),
                value: staffName(group.loanOfficerUserId, group.loanOfficerName),
              },
            ]}
          />
        ),
        tabs: [
          {
            id: 'members',
            label,
            content: (
              <Card title={label}>
                <ShortList most={Infinity} empty={lang('This group has no members.', 'Kikundi hiki hakina wanachama.')}>
                  {(group.members ?? []).map((client) => (
                    <Member
                      key={client.clientId}
                      group={group}
                      client={client}
                      onMoved={(groupId) => (shownId.value = groupId)}
                    />
                  ))}
                </ShortList>
              </Card>
            ),
          },
        ],
      })}
    />
  );
}

export function viewGroup(groupId: string) {
  // Takes just an id, so an opener needs no loaded group; the drawer reads the group and its
  // members itself.
  return openDialog((close) => <GroupDrawer firstId={groupId} close={close} />);
}
