/*
 * Creates, edits and deletes the groups that tasks are filed under. Tasks and time entries hold a
 * group's name, not its id, so a rename is a chain of saves: `saveGroup` writes the group list,
 * then the task details, then the time entries, and stops at the first failure. Deleting frees the
 * tasks before it removes the group. The set of names made in `openGroupForm` lasts as long as the
 * dialog, so a second submit can finish a rename that stopped half-way.
 */
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { randomUuid } from '#core/uuid.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { logActivity, taskDetails, type TaskGroup, taskGroups } from '../tasks/task-store.ts';
import { PROJECT_COLORS, TASK_WORDS } from '../tasks/task-terms.ts';
import { teammateOptions } from '../tasks/team.ts';
import { timeEntries } from '../time/time-entries.ts';

const groupStatuses = vocabulary<TaskGroup['status']>({
  active: ['Active', 'Hai'],
  'on-hold': ['On Hold', 'Limesitishwa'],
  completed: ['Completed', 'Limekamilika'],
  archived: ['Archived', 'Limehifadhiwa'],
});

/**
 * Names are matched to `PROJECT_COLORS` by position, so both languages must keep its order and use
 * one word for each colour. A colour beyond the last name is labelled with its own value.
 */
const colourNames = () =>
  lang(
    'Blue Green Amber Red Violet Teal Pink Grey',
    'Buluu Kijani Manjano Nyekundu Zambarau Feruzi Waridi Kijivu',
  ).split(' ');

/**
 * With `from` ['Q1'] and `to` 'Q2', a holder in 'Q1' is copied with 'Q2', while one in 'Q3' or in
 * no project is returned as it is.
 */
const renaming =
  (from: readonly string[], to: string) =>
  <Holder extends { project?: string }>(holder: Holder): Holder =>
    holder.project && from.includes(holder.project) ? { ...holder, project: to } : holder;

/** Tasks name their group, so they follow a new name. */
function moveTasks(from: readonly string[], to: string): Promise<Result> {
  const rename = renaming(from, to);
  return taskDetails.change((all) =>
    Object.fromEntries(Object.entries(all).map(([taskId, details]) => [taskId, rename(details)])),
  );
}

/** `names` holds those that the group has had since the form opened: an earlier try may have moved no or some tasks. */
async function saveGroup(group: TaskGroup, names: Set<string>): Promise<Result> {
  // Replaces the group by id, or appends it if the id is new. `blankGroup` draws the id once, when
  // the form opens, so a repeated create replaces its own earlier entry instead of adding a
  // second.
  const saved = await taskGroups.change((all) =>
    all.some(({ id }) => id === group.id)
      ? all.map((other) => (other.id === group.id ? group : other))
      : [...all, group],
  );
  if (!saved.ok) return saved;
  // Recorded before any task moves. If A is renamed to B, the move fails and the user then submits
  // C, the set holds A, B and C, and tasks under both A and B are moved to C.
  names.add(group.name);
  // An earlier name that another group holds by now is left out, or that group's tasks would be
  // drawn into this one.
  const others = new Set(taskGroups.data?.flatMap(({ id, name }) => (id === group.id ? [] : [name])));
  const earlier = [...names].filter((name) => name !== group.name && !others.has(name));
  if (earlier.length === 0) return saved;
  const moved = await moveTasks(earlier, group.name);
  return moved.ok ? timeEntries.change((all) => all.map(renaming(earlier, group.name))) : moved;
}

export function deleteProject({ id, name }: TaskGroup): Promise<boolean> {
  return runRequest({
    confirm: {
      message: lang(`Delete ${name}? Its tasks stay, without a group.`, `Futa ${name}? Kazi zake zitabaki bila kundi.`),
      danger: true,
      okText: WORDS.delete(),
    },
    async request() {
      // An empty name means no group. If freeing the tasks fails, the group stays listed and the
      // delete can be tried again.
      const freed = await moveTasks([name], '');
      return freed.ok ? taskGroups.change((all) => all.filter((group) => group.id !== id)) : freed;
    },
  });
}

function blankGroup(): TaskGroup {
  const createdAt = new Date().toISOString();
  return {
    id: randomUuid(),
    name: '',
    description: '',
    status: 'active',
    color: PROJECT_COLORS[0],
    deadline: '',
    members: [],
    createdAt,
  };
}

/**
 * Since tasks refer to groups by name, two groups with one name could not be told apart. The typed
 * name is trimmed but case counts: 'Ops ' clashes with 'Ops', 'ops' does not. The group's own id
 * is skipped, so an unchanged name passes.
 */
function isNameTaken({ id, name }: TaskGroup): boolean {
  return (taskGroups.data ?? []).some((other) => other.id !== id && other.name === name.trim());
}

export function openGroupForm(stored?: TaskGroup) {
  const names = new Set(stored && [stored.name]);
  return openFormDialog({
    title: stored ? lang('Edit Project', 'Hariri Mradi') : lang('New Project', 'Mradi Mpya'),
    description: TASK_WORDS.taskGroup(),
    submitLabel: stored ? lang('Save Changes', 'Hifadhi Mabadiliko') : lang('Create Project', 'Unda Mradi'),
    discardMessage: TASK_WORDS.discard(),
    initial: stored ?? blankGroup(),
    record: editedRecord(taskGroups, 'id', stored, (group) => group),
    // Closes the form only if the delete went through; otherwise the dialog stays open.
    footer: (close) =>
      stored && (
        <Button variant="danger" onClick={async () => (await deleteProject(stored)) && close()}>
          {WORDS.delete()}
        </Button>
      ),
    validate: (group) => ({
      name: isNameTaken(group) && lang('Another group has this name.', 'Kundi lingine lina jina hili.'),
    }),
    async submit(typed, before) {
      const name = typed.name.trim();
      // Undefined for a new group, and spreading that adds nothing, so only edits get `updatedAt`.
      const stamp = stored && { updatedAt: new Date().toISOString() };
      if (stored) names.add(before.name);
      const result = await saveGroup({ ...typed, ...stamp, name, description: typed.description.trim() }, names);
      if (!result.ok) return result;
      if (stored) logActivity('update', lang(`Updated project: ${name}`, `Mradi umesasishwa: ${name}`));
      else logActivity('create', lang(`Created project: ${name}`, `Mradi umeundwa: ${name}`));
      return result;
    },
    body: ({ fields }) => (
      <>
        <TextField
          id="mp-name"
          field={fields.name}
          label={lang('Project Name', 'Jina la Mradi')}
          placeholder={lang('e.g. Q1 Marketing Campaign', 'mf. Kampeni ya Masoko')}
          required={lang('Project name is required.', 'Jina la mradi linahitajika.')}
          wide
          autoFocus
        />
        <SelectField id="mp-status" field={fields.status} label={WORDS.status()} options={groupStatuses.options()} />
        <DateField id="mp-deadline" field={fields.deadline} label={lang('Deadline', 'Tarehe ya Mwisho')} />
        <RadioField<string>
          id="mp-color"
          field={fields.color}
          label={lang('Color', 'Rangi')}
          layout="row"
          wide
          options={PROJECT_COLORS.map((value, place) => ({ value, label: colourNames()[place] ?? value }))}
        />
        <TextAreaField
          id="mp-desc"
          field={fields.description}
          label={WORDS.description()}
          placeholder={lang('What is this project about?', 'Mradi huu unahusu nini?')}
          rows={2}
          wide
        />
        <MultiPickerField
          id="mp-members"
          field={fields.members}
          label={lang('Team Members', 'Wanatimu')}
          options={teammateOptions(fields.members.value)}
          ofPeople
          wide
        />
      </>
    ),
  });
}
