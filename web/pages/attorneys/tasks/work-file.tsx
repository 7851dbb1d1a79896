/*
 * Draws the history of a task and the form that adds to it. Entries arrive from the caller as a
 * prop, and each row can open its file or delete itself through its own request. The form sends
 * either a lone note or a run of file uploads, and then clears itself if nothing is left unsaved.
 * Nothing here adds a new entry to the list or takes a deleted one out, so the list changes when
 * the caller passes different entries.
 */
import { type LucideIcon, MessageSquareText, Paperclip, Plus, RefreshCw, Trash2 } from 'lucide-preact';
import type { NewTaskEntry, TaskEntry } from '#contract/attorneys/task-requests.ts';
import { dotted } from '#core/dotted.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { actingUserId, memberName } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { FileField } from '#ui/form/files/file-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { may } from '../access.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { teamMemberName } from '../pickers/team.ts';
import { storedBytes, tooBigText, uploadInTurn } from '../stored-files.ts';
import { taskStatuses } from './task-data.ts';

/**
 * Kinds without an icon here, notes among them, fall back to the message icon in EntryRow, so a
 * new kind still draws.
 */
const ICONS: Partial<Record<string, LucideIcon>> = { created: Plus, status: RefreshCw, file: Paperclip };

export const saveFailure = () => firmFailure(lang('Could not save task', 'Imeshindwa kuhifadhi kazi'));

export function postTaskEntry(taskId: string, body: NewTaskEntry) {
  return firm.call('POST /attorneys/tasks/:taskId/entries', { params: { taskId }, body });
}

/**
 * For a file the title is its name, and its text is left to the detail line of EntryRow. Any kind
 * other than created, status and file is titled with its own text.
 */
function taskEntryLine({ kind, status, file, text }: TaskEntry): string {
  if (kind === 'created') return lang('Task created', 'Kazi imeundwa');
  if (kind === 'status') return `${lang('Status changed to', 'Hali imebadilishwa kuwa')} ${taskStatuses.label(status)}`;
  return kind === 'file' ? file?.fileName || lang('File', 'Faili') : shownName(text);
}

async function openEntryFile(entry: TaskEntry) {
  // The whole entry serves as params because the path needs just its entryId.
  const file = storedBytes(await firm.call('GET /attorneys/task-entries/:entryId/file', { params: entry }));
  if (file.ok) await openUploadedFile(file.data, taskEntryLine(entry));
  else await vxAlert(failureText(file, lang('Could not open the file', 'Imeshindwa kufungua faili')));
}

function deleteEntry(entry: TaskEntry) {
  return runRequest({
    confirm: { message: lang('Delete this entry?', 'Futa ingizo hili?'), danger: true },
    request: () => firm.call('DELETE /attorneys/task-entries/:entryId', { params: entry }),
    failure: firmFailure(),
  });
}

function EntryRow({ entry }: { entry: TaskEntry }) {
  const { kind, text, actorUserId, actorName, createdAt } = entry;
  // The "created" entry can't be deleted by anyone from here. Other entries can be deleted by the
  // person who made them, or by someone with the matters.write right.
  const mayDelete = kind !== 'created' && (actorUserId === actingUserId() || may('matters.write'));
  return (
    <Item
      leading={<IconBox icon={ICONS[kind] ?? MessageSquareText} tone="neutral" />}
      title={<Text block>{taskEntryLine(entry)}</Text>}
      detail={
        <>
          {kind === 'file' && text && <Text block>{shownName(text)}</Text>}
          {dotted(actorName || teamMemberName(actorUserId), formatDateTime(createdAt))}
        </>
      }
      onClick={kind === 'file' ? () => openEntryFile(entry) : undefined}
      trailing={
        mayDelete && <IconButton icon={Trash2} size="small" label={WORDS.delete()} onClick={() => deleteEntry(entry)} />
      }
    />
  );
}

export function WorkFileEntries({ entries }: { entries: TaskEntry[] }) {
  return (
    <ShortList most={entries.length} empty={lang('Nothing posted yet.', 'Bado hakuna kilichowekwa.')}>
      {entries.map((entry) => (
        <EntryRow key={entry.entryId} entry={entry} />
      ))}
    </ShortList>
  );
}

interface Post {
  note: string;
  files: File[];
}

const NO_POST: Post = { note: '', files: [] };

/** The note rides on the first file, or stands alone where there is none. */
function post(taskId: string, { note, files }: Post): Promise<Result> {
  // Validation lets an empty file list through only with a note that isn't blank, so the trimmed
  // text has content here.
  if (files.length === 0) return postTaskEntry(taskId, { kind: 'note', text: note.trim() });
  // With three files and the note "Signed copies", the file at index 0 carries the note and the
  // other two are sent with an empty one, so the history doesn't repeat it.
  return uploadInTurn(files, (file, index) =>
    firm.call('POST /attorneys/tasks/:taskId/files', {
      params: { taskId },
      body: { ...file, ...textsToSend({ actorName: memberName(), note: index === 0 ? note : '' }) },
    }),
  );
}

export function WorkFilePost({ taskId }: { taskId: string }) {
  const form: FormState<Post> = useForm({
    initial: NO_POST,
    // A size complaint about the files wins, and the note is then not checked. Otherwise a note of
    // spaces counts as empty, and one file is enough without any note. The message is false when
    // the form may be sent.
    validate: ({ note, files }) =>
      tooBigText(files) || {
        note:
          !note.trim() && files.length === 0 && lang('Write a note or add a file.', 'Andika maelezo au ongeza faili.'),
      },
    submit: (values) => post(taskId, values),
    staysOpen: true,
    // Runs after the form is assigned, so it may refer to it. Since the form stays open, it is
    // emptied for the next post only if it isn't dirty; text that still counts as unsaved is kept.
    onSaved: () => form.dirty.value || form.reset(NO_POST),
    failure: saveFailure(),
  });
  useUnsavedGuard(() => form.dirty.value);
  // Posting a bare note leaves the busy label undefined, so the uploading text appears just when
  // files are chosen.
  const busyLabel = form.values.files.length > 0 ? lang('Uploading…', 'Inapakia…') : undefined;
  const footer = (
    <Row justify="end">
      <SubmitButton of={form} variant="secondary" busyLabel={busyLabel}>
        {lang('Post', 'Weka')}
      </SubmitButton>
    </Row>
  );
  return (
    <Form form={form} columns={1} footer={footer}>
      <TextAreaField field={form.fields.note} label={lang('Note', 'Maelezo')} rows={2} />
      <FileField multiple field={form.fields.files} label={lang('Files', 'Faili')} />
    </Form>
  );
}
