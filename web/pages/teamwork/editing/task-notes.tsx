/*
 * Shows a task's subtasks and comments and lets the user add to both; subtasks can also be ticked
 * or removed. Both lists share one composer, which keeps unsent words in a draft for each task and
 * passes the trimmed words to the list's own add function. Changes reach changeDetails as
 * functions of the current details, so they build on the list given to them then and not on the
 * one that was drawn. The result travels back to the composer, which restores the words when
 * saving fails.
 */
import { X } from 'lucide-preact';
import { joinTexts, textDraft } from '#core/drafts/text-draft.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { memberName } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Text } from '#ui/display/text.tsx';
import { FormMessage, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { changeDetails } from '../tasks/task-requests.ts';
import { logActivity } from '../tasks/task-store.ts';
import './task-notes.css';

type Subtasks = LocalTask['subtasks'];

interface ComposerProps {
  id: string;
  task: LocalTask;
  label: string;
  add: (text: string) => Promise<Result>;
}

function Composer({ id, task, label, add }: ComposerProps) {
  // The key joins both ids, as in new-comment:42, so the two boxes of one task, and the same box
  // on two tasks, keep separate words.
  const { text, hold } = textDraft(`${id}:${task.id}`);
  const form = useForm({ initial: { text: '' }, submit: (sent) => add(sent.text) });
  async function submit(event: Event) {
    event.preventDefault();
    const typed = text.value.trim();
    // Blank words, or a second submit while the first is being saved, stop here and leave the box
    // as it is.
    if (!typed || form.busy.value) return;
    // The form takes its own copy before the box is emptied, because add is given the form's text
    // and not the draft's.
    form.set({ text: typed });
    const release = hold(typed);
    // The next one may be typed while this one is being saved.
    text.value = '';
    const isSaved = await form.submit();
    release();
    // The failed words go in front of anything typed during the save, so neither is lost.
    if (!isSaved) text.value = joinTexts([typed, text.value]);
  }
  return (
    <form class="task-composer" onSubmit={submit}>
      <TextField id={id} field={text} aria-label={label} placeholder={label} />
      <SubmitButton of={form} variant="secondary">
        {WORDS.add()}
      </SubmitButton>
      <FormMessage form={form} />
    </form>
  );
}

export function SubtaskList({ task }: { task: LocalTask }) {
  // Details without subtasks count as an empty list, so every edit receives an array.
  const change = (edit: (current: Subtasks) => Subtasks) =>
    changeDetails(task.id, ({ subtasks = [] }) => ({ subtasks: edit(subtasks) }));

  /** A colleague may have added or removed one meanwhile, so it is found by its words when its place has changed. */
  function replace(place: number, text: string, ...replacement: Subtasks) {
    const edit = (current: Subtasks) => {
      // If a colleague removed an earlier row, the subtask drawn at place 2 now stands at place 1
      // and is found there by its words. Where several share those words, the search takes the
      // first.
      const found = current[place]?.text === text ? place : current.findIndex((subtask) => subtask.text === text);
      // A subtask that is gone leaves the list unchanged, so a late tick does not bring it back.
      // Calling replace without a replacement removes the row.
      return found < 0 ? current : current.toSpliced(found, 1, ...replacement);
    };
    return runRequest({ request: () => change(edit) });
  }

  return (
    <Stack gap="small">
      {task.subtasks.map(({ text, done }, place) => (
        <Row justify="between" wrap={false}>
          <CheckboxField
            label={text}
            value={done}
            onChange={(ticked) => replace(place, text, { text, done: ticked })}
          />
          <IconButton icon={X} size="small" label={`${WORDS.remove()}: ${text}`} onClick={() => replace(place, text)} />
        </Row>
      ))}
      <Composer
        id="new-subtask"
        task={task}
        label={lang('Add a subtask', 'Ongeza kazi ndogo')}
        add={(text) => change((current) => [...current, { text, done: false }])}
      />
    </Stack>
  );
}

export function CommentList({ task }: { task: LocalTask }) {
  async function add(text: string) {
    const comment = { text, user: memberName() || 'Me', ts: new Date().toISOString() };
    const result = await changeDetails(task.id, ({ comments = [] }) => ({ comments: [...comments, comment] }));
    // Only a saved comment is logged, but the result is returned either way, since the composer
    // decides by it whether to restore the words.
    if (result.ok) logActivity('update', lang('Commented on task', 'Maoni yameongezwa kwenye kazi'));
    return result;
  }
  return (
    <Stack>
      {task.comments.map(({ text, user, ts }) => (
        <Row align="start" wrap={false}>
          <Avatar name={user} size="small" />
          <Stack gap="tight">
            <Text size="small" tone="neutral">{`${user} · ${formatDateTime(ts)}`}</Text>
            <Text block>{text}</Text>
          </Stack>
        </Row>
      ))}
      <Composer id="new-comment" task={task} label={lang('Write a comment', 'Andika maoni')} add={add} />
    </Stack>
  );
}
