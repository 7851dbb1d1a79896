/*
 * Lists worker groups and opens a drawer for a single group, with forms to create or edit a group,
 * add members, change a member's weight and remove a member. The list reads the shared
 * workerGroups source, while the drawer fetches its group by id together with the members. Adding
 * members and changing a weight end in the same request, which carries a list of member records.
 * Weights can be seen and edited only while the group's split rule is 'custom'.
 */
import { today } from '#contract/calendar-day.ts';
import type { GroupMember, WorkerGroup } from '#contract/farming/labour/labour-records.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { addAction, editAction } from '../../manage/actions.ts';
import { kept } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { workerGroups } from '../../store/farm-view.ts';
import { subjectName } from '../labour-data.ts';
import { FAILED, groupStatuses, LABOUR_WORDS, splitRules } from '../labour-terms.ts';
import { logWorkAction } from '../open.ts';
import { activeWorkers, workerOption } from '../pickers.tsx';
import { sentFields, startingValues } from '../sent-fields.ts';
import { EntriesOf } from '../work-log/entry-list.tsx';
import { advanceAction } from './worker-actions.ts';

/**
 * The labels shared by the form, the facts and the columns are functions, so lang runs at each use
 * and not once when the module loads.
 */
const leader = () => lang('Leader (kiongozi)', 'Kiongozi');
const splitRule = () => lang('Payment Split Rule', 'Kanuni ya Kugawana');
const formedOn = () => lang('Formed On', 'Kiliundwa');
const members = () => lang('Members', 'Wanachama');
const weight = () => lang('Weight', 'Uzito');
/**
 * Wraps the leader's id in the shape subjectName reads, so the leader is named in the same way as
 * the rows of the member table.
 */
const leaderOf = ({ leaderWorkerId }: WorkerGroup) => subjectName({ workerId: leaderWorkerId });

/**
 * Gives the form its values, from a stored group or, without one, for a new group dated today. The
 * dialog uses it for its initial values and also hands it to editedRecord, so both work with the
 * same field shape. A missing rule or status becomes 'equal' or 'active'.
 */
const valuesOf = (stored?: WorkerGroup) => ({
  ...startingValues({ groupName: '', leaderWorkerId: '', formedAt: today(), notes: '' }, stored),
  paymentSplitRule: stored?.paymentSplitRule ?? 'equal',
  status: stored?.status ?? 'active',
});

/**
 * Edits the group it is given and creates one when called without an argument. That one
 * distinction picks the title, the button label, the request and the success text.
 */
function openGroupDialog(stored?: WorkerGroup) {
  return openFormDialog({
    title: stored ? lang('Edit group', 'Hariri kikundi') : lang('New worker group', 'Kikundi kipya'),
    submitLabel: stored ? WORDS.save() : LABOUR_WORDS.create(),
    initial: valuesOf(stored),
    record: editedRecord(workerGroups, 'groupId', stored, valuesOf),
    // The leader is picked from activeWorkers(), which need not contain the stored leader;
    // valueLabel therefore supplies that person's name separately.
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Group Name', 'Jina la Kikundi')}
          required={lang('Group name is required', 'Jina la kikundi linahitajika')}
          wide
          field={fields.groupName}
        />
        <PickerField
          label={leader()}
          placeholder={lang('Search worker or kibarua…', 'Tafuta mfanyakazi au kibarua…')}
          options={activeWorkers().map(workerOption)}
          ofPeople
          valueLabel={stored && leaderOf(stored)}
          field={fields.leaderWorkerId}
        />
        <SelectField label={splitRule()} options={splitRules.options()} field={fields.paymentSplitRule} />
        <DateField label={formedOn()} field={fields.formedAt} />
        <SelectField label={WORDS.status()} options={groupStatuses.options()} field={fields.status} />
        <TextAreaField label={WORDS.notes()} rows={2} wide field={fields.notes} />
      </>
    ),
    submit(values) {
      // An emptied date is sent as null and not as an empty string. The trimmed name comes after
      // the spread so that it replaces the raw one: ' North ' is sent as 'North'.
      const body = {
        ...sentFields({ ...values, formedAt: values.formedAt || null }, stored),
        groupName: values.groupName.trim(),
      };
      // The stored group itself serves as params, since it has the groupId that the path needs.
      return stored
        ? manageData.call('PATCH /contract-farming/worker-groups/:groupId', { params: stored, body })
        : manageData.call('POST /contract-farming/worker-groups', { body });
    },
    failure: FAILED.save(),
    success: stored ? lang('Group updated', 'Kikundi kimesasishwa') : lang('Group created', 'Kikundi kimeundwa'),
  });
}

/**
 * Posts member records to a group. New members and an existing member with a changed weight both
 * go this way, so a change to the body affects openAddMembers and openWeight alike.
 */
const sendMembers = (groupId: string, added: GroupMember[]) =>
  manageData.call('POST /contract-farming/worker-groups/:groupId/members', {
    params: { groupId },
    body: { members: added },
  });

/**
 * Adds several workers in one request. The present members are passed in by the drawer and serve
 * only to leave those workers out of the choices.
 */
function openAddMembers(groupId: string, present: GroupMember[]) {
  // The annotation is needed because a bare [] in the initial values would not tell the compiler
  // that the field holds worker ids.
  const chosen: string[] = [];
  return openFormDialog({
    title: lang('Add members', 'Ongeza wanachama'),
    submitLabel: WORDS.add(),
    columns: 1,
    initial: { chosen },
    // Workers are compared by id: if A and B are members and A, B and C are active, only C can be
    // ticked.
    body: ({ fields }) => (
      <CheckboxGroupField
        label={lang('Pick one or more workers to add to this group.', 'Chagua mfanyakazi mmoja au zaidi wa kuongeza.')}
        required={lang('Pick at least one worker', 'Chagua angalau mfanyakazi mmoja')}
        layout="column"
        options={activeWorkers()
          .filter(({ workerId }) => !present.some((member) => member.workerId === workerId))
          .map(workerOption)}
        field={fields.chosen}
      />
    ),
    // Each new member starts with the role 'member' and weight 1, so ticking three workers sends
    // three records of equal weight. Another weight is set afterwards through openWeight.
    submit: (values) =>
      sendMembers(
        groupId,
        values.chosen.map((workerId) => ({ workerId, role: 'member', shareWeight: 1 })),
      ),
    failure: FAILED.action(),
    success: lang('Members added', 'Wanachama wameongezwa'),
  });
}

/**
 * Changes the weight of one member. The id and role are sent along unchanged because the request
 * takes whole member records, and the form's only value, shareWeight, completes the record.
 */
function openWeight(groupId: string, { workerId, role, shareWeight }: GroupMember) {
  return openFormDialog({
    title: subjectName({ workerId }),
    size: 'small',
    initial: { shareWeight },
    // The minimum of 0.01 rules out zero and negative weights, and required rules out an empty
    // one.
    body: ({ fields }) => <NumberField label={weight()} min={0.01} required field={fields.shareWeight} />,
    submit: (values) => sendMembers(groupId, [{ workerId, role, ...values }]),
    failure: FAILED.action(),
  });
}

function removeMember(groupId: string, { workerId }: GroupMember) {
  return runRequest({
    confirm: {
      message: lang('Remove this member from the group?', 'Ondoa mwanachama huyu kwenye kikundi?'),
      danger: true,
    },
    // The call is wrapped in a function so that runRequest can put the question first; calling it
    // directly here would send the deletion at once.
    request: () =>
      manageData.call('DELETE /contract-farming/worker-groups/:groupId/members/:workerId', {
        params: { groupId, workerId },
      }),
    success: lang('Member removed', 'Mwanachama ameondolewa'),
    failure: () => lang('Failed to remove', 'Imeshindwa kuondoa'),
  });
}

function Members({ group, rows }: { group: WorkerGroup; rows: GroupMember[] }) {
  // Both the weight column and the weight form depend on this flag. Under any other split rule the
  // table shows names alone, and the stored weights stay as they are.
  const isWeighted = group.paymentSplitRule === 'custom';
  return (
    <>
      <Facts
        facts={[
          { label: leader(), value: leaderOf(group) },
          { label: splitRule(), value: splitRules.label(group.paymentSplitRule) },
          { label: formedOn(), value: formatCalendarDate(group.formedAt) },
          group.notes && { label: WORDS.notes(), value: group.notes, wide: true },
        ]}
      />
      <RecordList<GroupMember>
        label={members()}
        search={false}
        source={rows}
        rowKey={({ workerId }) => workerId}
        columns={[
          textColumn(WORDS.name(), subjectName, { strong: true }),
          isWeighted && numberColumn(weight(), (row) => row.shareWeight),
        ]}
        rowActions={(member) => [
          isWeighted && editAction(() => openWeight(group.groupId, member)),
          kept({ label: WORDS.remove(), run: () => removeMember(group.groupId, member) }),
        ]}
        empty={lang('No members yet.', 'Bado hakuna wanachama.')}
      />
    </>
  );
}

/**
 * Loads the group by id instead of taking the row from the list, because the member records come
 * with this reply and the list shows only their count.
 */
function GroupDrawer({ groupId }: { groupId: string }) {
  // A reply without groupMembers counts as an empty list, so the tab shows 0 and the add form
  // leaves nobody out. In advanceAction the worker id comes first, hence the undefined before the
  // group id.
  return (
    <RecordDrawer
      kind={LABOUR_WORDS.group()}
      source={manageData.useResource('GET /contract-farming/worker-groups/:groupId', { params: { groupId } })}
      describe={({ group, groupMembers = [] }) => ({
        name: group.groupName,
        description: group.groupNumber,
        badge: groupStatuses.look(group.status),
        actions: [
          addAction(lang('Add members', 'Ongeza wanachama'), () => openAddMembers(groupId, groupMembers)),
          logWorkAction({ groupId }),
          advanceAction(undefined, groupId),
          editAction(() => openGroupDialog(group)),
          { label: WORDS.dashboard(), run: () => openDashboard('worker_group', groupId) },
        ],
        tabs: [
          {
            id: 'members',
            label: members(),
            count: groupMembers.length,
            content: <Members group={group} rows={groupMembers} />,
          },
          { id: 'work', label: LABOUR_WORDS.workLog(), content: <EntriesOf field="groupId" id={groupId} /> },
        ],
      })}
    />
  );
}

/**
 * Opens the drawer from an id alone, so a caller needs no loaded group. The result of openDialog
 * is dropped, and callers are not told when the drawer closes.
 */
export function openGroupDrawer(groupId: string): void {
  void openDialog(() => <GroupDrawer groupId={groupId} />);
}

export function GroupList() {
  const title = lang('Groups', 'Vikundi');
  // The same action serves the list's menu and its empty state. The arrow function matters: an
  // argument passed on to openGroupDialog would be taken for a stored group and turn creating into
  // editing.
  const create = addAction(lang('New group', 'Kikundi kipya'), () => openGroupDialog());
  // A row click passes on only the id and the drawer loads the rest, whereas the row's edit action
  // fills the form from the listed record. A group without a memberCount shows 0.
  return (
    <RecordList<WorkerGroup>
      label={title}
      heading={<h2>{title}</h2>}
      search={false}
      source={workerGroups}
      rowKey={({ groupId }) => groupId}
      moreActions={() => [create]}
      emptyAction={create}
      columns={[
        textColumn(LABOUR_WORDS.group(), (group) => group.groupName, {
          strong: true,
          detail: (group) => group.groupNumber,
        }),
        textColumn(leader(), leaderOf, { phone: 'double' }),
        textColumn(splitRule(), (group) => splitRules.label(group.paymentSplitRule), { phone: 'hidden' }),
        numberColumn(members(), (group) => group.memberCount ?? 0),
        badgeColumn(WORDS.status(), (group) => groupStatuses.look(group.status)),
      ]}
      onRowClick={({ groupId }) => openGroupDrawer(groupId)}
      rowActions={(group) => [
        logWorkAction({ groupId: group.groupId }),
        advanceAction(undefined, group.groupId),
        editAction(() => openGroupDialog(group)),
      ]}
      empty={lang(
        'No groups yet. A group logs its work and is paid as one.',
        'Bado hakuna vikundi. Kikundi hurekodi kazi na kulipwa pamoja.',
      )}
    />
  );
}
