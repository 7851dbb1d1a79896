/*
 * Lists a task's stored files and takes new ones from a drop zone or from the clipboard. Both ways
 * hand one file to `uploadTaskAttachment`, which runs through `useStatusLine` so that its progress
 * and outcome appear under the drop zone. Stored files are read separately, with the full task.
 */
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { TaskAttachment } from '#contract/teamwork/task.ts';
import { base64ToBytes } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { fail, mapResult, succeed } from '#core/requests/request.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import type { CaptureStatus, CaptureStep } from '#features/fiscal-capture/capture-steps.ts';
import { Text } from '#ui/display/text.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { AttachmentList } from '#widgets/attachment-list.tsx';
import { fileCount, type LocalTask } from '../tasks/local-task.ts';
import { readTask } from '../tasks/task-requests.ts';
import { uploadTaskAttachment } from './upload-attachment.ts';

/** Runs steps on a task, and draws how the last one ended. */
export function useStatusLine(taskId: string, id: string) {
  const status = useSignal<CaptureStatus | undefined>(undefined);
  return {
    async run(step: CaptureStep) {
      // The callback lets a step report in a neutral tone while it is still running. The value it
      // resolves to is written last, so that is the text that stays.
      status.value = await step(taskId, (text) => (status.value = { tone: 'neutral', text }));
    },
    line: (
      <div id={id} role="status">
        {status.value && <Text tone={status.value.tone}>{status.value.text}</Text>}
      </div>
    ),
  };
}

async function bytesOf({ fileData, contentType }: TaskAttachment) {
  try {
    // Content that cannot be decoded becomes a failed result with a message, not a rejected
    // promise. A file without a content type is treated as plain bytes.
    return succeed(new Blob([base64ToBytes(fileData)], { type: contentType || 'application/octet-stream' }));
  } catch {
    return fail(lang('This file could not be read.', 'Faili hili halisomeki.'));
  }
}

function StoredFiles({ taskId }: { taskId: string }) {
  // A task without `attachments` gives an empty list.
  const read = async () => mapResult(await readTask(taskId), ({ attachments = [] }) => attachments);
  const files = useFollow(useResource(read, [taskId]), '/teamwork/tasks');
  return (
    <AttachmentList<TaskAttachment>
      source={files}
      read={bytesOf}
      describe={({ attachmentId, filename, size, uploadedAt }) => ({
        key: attachmentId,
        name: filename || 'file',
        size,
        detail: uploadedAt && formatDateTime(uploadedAt),
      })}
    />
  );
}

export function TaskFiles({ task }: { task: LocalTask }) {
  const { run, line } = useStatusLine(task.id, `att-upload-status-${task.id}`);

  // Without a dependency list the effect runs again after each render, so the listener is replaced
  // and uses the current task's `run`. It sits on the document, so a paste need not be aimed at
  // the drop zone.
  useEffect(() => {
    function uploadPasted(event: ClipboardEvent) {
      const picture = [...(event.clipboardData?.files ?? [])].find(({ type }) => type.startsWith('image/'));
      // Cells copied from a spreadsheet come with a picture of themselves. Into a text box, their text is pasted.
      const isTyping = event.target instanceof Element && event.target.matches('input, textarea');
      // With both text and a picture on the clipboard, a paste into a text box is left to the
      // browser; the same paste elsewhere uploads the picture.
      if (!picture || (isTyping && event.clipboardData?.getData('text/plain'))) return;
      event.preventDefault();
      void run(uploadTaskAttachment(picture));
    }
    document.addEventListener('paste', uploadPasted);
    return () => document.removeEventListener('paste', uploadPasted);
  });

  // Stored files are read only if the task counts any. Of several files dropped together, the
  // first is uploaded.
  return (
    <Stack gap="small">
      {fileCount(task) > 0 && <StoredFiles taskId={task.id} />}
      <DropZone
        id={`att-dropzone-${task.id}`}
        note={lang(
          'A PDF or a photo, up to 7 MB. You can also paste a picture.',
          'PDF au picha, hadi MB 7. Unaweza pia kubandika picha.',
        )}
        onFiles={([file]) => file && void run(uploadTaskAttachment(file))}
      />
      {line}
    </Stack>
  );
}
