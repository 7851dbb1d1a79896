/*
 * Keeps groups, their members and their three offices in step. Membership is stored on the client
 * as a group id, while the offices are stored on the group as client ids, so most changes touch
 * both sides. Saving a group makes its officers members and then puts the group at the
 * chairperson's branch. Leaving works the other way round: the offices are emptied first and the
 * client's group id after that.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalDay, requiredName, shortText } from '#contract/field-shapes.ts';
import { FREQUENCIES } from '#contract/microfinance/applications/product.ts';
import { GROUP_ROLES } from '#contract/microfinance/clients/client-requests.ts';
import { type Client, type Group, OFFICE_FIELDS } from '#contract/microfinance/clients/client.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { clearableText, withReason } from '../input-shapes.ts';
import { clients, groups } from '../records.ts';
import { defineTrashable } from '../trash.ts';

/**
 * These are the names of the group's fields that hold an officer's client id, so a group can be
 * searched for any office without naming each one.
 */
const OFFICES = Object.values(OFFICE_FIELDS);

const groupInput = v.object({
  groupName: requiredName(inBoth(['The group needs a name.', 'Kikundi kinahitaji jina.'])),
  formationDate: optionalDay,
  meetingFrequency: v.optional(v.picklist(FREQUENCIES)),
  meetingDay: v.optional(shortText),
  meetingLocation: v.optional(shortText),
  chairpersonClientId: clearableText,
  secretaryClientId: clearableText,
  treasurerClientId: clearableText,
  loanOfficerUserId: v.optional(shortText),
});

/**
 * The count and the names are looked up on each read and not stored, so they follow when a client
 * joins, leaves or changes their name.
 */
function present(context: TenantContext, group: Group): Group {
  return {
    ...group,
    memberCount: clients.count(context, { groupId: group.groupId }),
    chairpersonName: clients.find(context, group.chairpersonClientId ?? '')?.fullName,
    loanOfficerName: members.find(context, group.loanOfficerUserId)?.fullName,
  };
}

/**
 * Gives the changes that empty each office this client holds. If A chairs and B is secretary, A
 * yields `{ chairpersonClientId: null }`; a plain member yields no changes at all.
 */
function withoutOffices(group: Group, clientId: string): Partial<Group> {
  return Object.fromEntries(OFFICES.filter((office) => group[office] === clientId).map((office) => [office, null]));
}

/**
 * A client without a group, or whose group cannot be found, is left as they are. Callers can
 * therefore use it without checking first, as deleting a client does.
 */
export function leaveGroup(context: TenantContext, { clientId, groupId }: Client): void {
  const group = groups.find(context, groupId);
  if (!group) return;
  groups.update(context, group.groupId, withoutOffices(group, clientId));
  changeRecord(context, clients, clientId, { groupId: undefined }, { action: 'left_group' });
}

/** A client answers for one group at a time. */
function join(context: MemberContext, { groupId, status }: Group, clientId: string): void {
  // While a group moves to another branch, some of its members still belong to the former one.
  if (clients.find(context, clientId)?.groupId === groupId) return;
  // Scope is asked only of someone new to the group, which is why the check for present members
  // stands above it.
  const client = getInScope(context, clients, clientId);
  if (status === 'dissolved')
    refuse(409, 'group_dissolved', ['This group has been dissolved.', 'Kikundi hiki kimevunjwa.']);
  // A group id that leads to no group does not block the client from joining this one.
  const current = groups.find(context, client.groupId);
  if (current)
    refuse(409, 'already_in_group', [
      `${client.fullName} is already a member of ${current.groupName}.`,
      `${client.fullName} tayari ni mwanachama wa ${current.groupName}.`,
    ]);
  changeRecord(context, clients, clientId, { groupId }, { action: 'joined_group' });
}

/**
 * Gives undefined when nobody chairs the group or the chairperson is not found.
 */
const chairsBranch = (context: TenantContext, { chairpersonClientId }: Partial<Group>) =>
  clients.find(context, chairpersonClientId ?? '')?.branchId;

/** The officers are members, and the group is at its chairperson's branch. */
function withOfficersJoined(context: MemberContext, group: Group): Group {
  // Empty offices are skipped. A client who holds two offices joins once, since the second call
  // finds them already a member.
  for (const clientId of OFFICES.map((office) => group[office])) if (clientId) join(context, group, clientId);
  const branchId = chairsBranch(context, group);
  // Without a chairperson the group keeps the branch it had.
  const isElsewhere = branchId && branchId !== group.branchId;
  return present(context, isElsewhere ? changeRecord(context, groups, group.groupId, { branchId }) : group);
}

/**
 * Finds a member by the group and client in the path, and treats a client of another group as
 * missing. Scope is checked on the group and not on the client, because a member can be at another
 * branch than the group.
 */
function membership(context: MemberContext, params: { groupId: string; clientId: string }) {
  const group = getInScope(context, groups, params.groupId);
  const client = clients.get(context, params.clientId);
  return client.groupId === group.groupId ? { group, client } : refuseAsMissing('member');
}

const trashGroup = defineTrashable(groups, {
  permission: lending.right('delete_group'),
  beforeTrash(context, { groupId }) {
    // Clients point at their group, so deleting one that still has members would leave their group
    // ids leading nowhere.
    const count = clients.count(context, { groupId });
    if (count > 0)
      refuse(409, 'group_has_members', [
        `This group still has ${count} member(s).`,
        `Kikundi hiki bado kina wanachama ${count}.`,
      ]);
  },
});

const permission = lending.right('manage_clients');

export const groupRoutes = [
  serve('GET /mf/groups', (context) => ({
    groups: listInView(context, groups, {}, { descending: true }).map((group) => present(context, group)),
  })),

  serve('GET /mf/groups/:groupId', (context) => {
    const group = getInScope(context, groups, context.params.groupId);
    return { ...present(context, group), members: clients.list(context, { groupId: group.groupId }) };
  }),

  serve('POST /mf/groups', { permission, body: groupInput }, (context) => {
    // The group starts at the chairperson's branch, and without a chairperson it starts with none.
    const branchId = chairsBranch(context, context.body);
    const draft = { ...context.body, branchId, groupNumber: nextNumber(context, 'GRP-'), status: 'active' };
    // The group must be stored before its officers join, because joining writes its new id on each
    // client.
    return reply(201, withOfficersJoined(context, createRecord(context, groups, draft)));
  }),

  serve(
    'PUT /mf/groups/:groupId',
    { permission, body: v.object({ ...groupInput.entries, ...withReason }) },
    (context) => {
      const { groupId } = getInScope(context, groups, context.params.groupId);
      const { editReason: reason, ...changes } = context.body;
      // The new offices are saved first; the officers and the branch are then worked out from the
      // saved group.
      return withOfficersJoined(context, changeRecord(context, groups, groupId, changes, { reason }));
    },
  ),

  serve('DELETE /mf/groups/:groupId', (context) => trashGroup(context, context.params.groupId)),

  serve('POST /mf/groups/:groupId/members', { permission, body: v.object({ clientId: shortText }) }, (context) => {
    const group = getInScope(context, groups, context.params.groupId);
    // Joining passes silently over someone who is already a member, so a repeated addition has to
    // be refused here.
    if (clients.find(context, context.body.clientId)?.groupId === group.groupId) {
      refuse(409, 'already_in_group', [
        'This client is already a member of the group.',
        'Mteja huyu tayari ni mwanachama wa kikundi.',
      ]);
    }
    join(context, group, context.body.clientId);
    // The group read earlier is still good, as joining writes only the client and the member count
    // is taken anew.
    return present(context, group);
  }),

  serve(
    'PATCH /mf/groups/:groupId/members/:clientId/role',
    { permission, body: v.object({ role: v.picklist(GROUP_ROLES) }) },
    (context) => {
      const { group, client } = membership(context, context.params);
      const { role } = context.body;
      // The role `member` stands for no office: it yields false, which adds nothing when spread.
      const office = role !== 'member' && { [OFFICE_FIELDS[role]]: client.clientId };
      // Emptying comes first and the new office after it, so a client who is given the office they
      // already hold keeps it. A secretary who becomes treasurer yields null for secretary and
      // their id for treasurer; the former treasurer loses the office but stays a member.
      const changes = { ...withoutOffices(group, client.clientId), ...office };
      return withOfficersJoined(context, changeRecord(context, groups, group.groupId, changes));
    },
  ),

  serve(
    'POST /mf/groups/:groupId/members/:clientId/move',
    { permission, body: v.object({ toGroupId: shortText }) },
    (context) => {
      const { client } = membership(context, context.params);
      // Leaving has to come first, because joining refuses a client who is still in another group.
      // The offices in the old group are given up on the way.
      leaveGroup(context, client);
      join(context, getInScope(context, groups, context.body.toGroupId), client.clientId);
      return { ok: true };
    },
  ),

  serve('DELETE /mf/groups/:groupId/members/:clientId', { permission }, (context) => {
    // The membership check keeps a request for one group from removing a client out of another.
    leaveGroup(context, membership(context, context.params).client);
    return { ok: true };
  }),
];
