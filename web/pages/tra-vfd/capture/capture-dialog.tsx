/*
 * Lets the user attach a fiscal receipt to a capture task and then complete that task. The dialog
 * has two faces chosen by `isAttached`: a form that fetches by code or uploads a file, and a
 * confirmation with the send button. Both ways of attaching, and the completion, are steps that go
 * through `run`, which keeps their progress and outcome in `status`. Callers either open the
 * dialog with a task in hand or let `openReceiptCaptureForInvoice` find the task for an invoice.
 */
import { useSignal } from '@preact/signals';
import { CircleCheck, CloudDownload, Send } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import {
  type CaptureStatus,
  type CaptureStep,
  completeTask,
  fetchByCode,
  uploadFile,
} from '#features/fiscal-capture/capture-steps.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { openTasks } from '../fiscal-data.ts';
import { type CaptureTask, type RowInvoice, taskOfInvoice } from '../receipts/receipt-rows.ts';

function CaptureDialog({ task, close }: { task: CaptureTask; close: () => void }) {
  const code = useSignal('');
  const time = useSignal('');
  // The neutral tone doubles as the busy mark: while it is set, the drop zone is disabled, the
  // fetch button is busy and `run` refuses another step.
  const status = useSignal<CaptureStatus | undefined>(undefined);
  // A task that already has attachments opens on the confirmation, ready to send.
  const isAttached = useSignal(Boolean(task.attachments?.length));
  const isWorking = status.value?.tone === 'neutral';

  /** Resolves with the step's words when it succeeded. */
  async function run(step: CaptureStep): Promise<string | undefined> {
    // Reads with `peek` because this is a check at the moment of the call, not something to draw.
    // The refused call gives `undefined`, which `attach` and `send` treat like a failure, so
    // neither goes on.
    if (status.peek()?.tone === 'neutral') return undefined;
    const ended = await step(task.taskId, (text) => (status.value = { tone: 'neutral', text }));
    // The outcome must replace the last progress text, or the neutral tone would stay and block
    // every later step.
    status.value = ended;
    return ended.tone === 'success' ? ended.text : undefined;
  }

  // Takes a step that is ready to run, such as the result of `fetchByCode(code, time)` or
  // `uploadFile(file)`. A failed step leaves the form and the typed values in place, with the
  // reason in the status line, so the user can try again.
  async function attach(step: CaptureStep) {
    if (await run(step)) isAttached.value = true;
  }

  // The dialog closes only after success. Its status line goes with it, so the success words are
  // repeated in a toast, which does not depend on the dialog.
  async function send() {
    const sent = await run(completeTask);
    if (!sent) return;
    toast(sent);
    close();
  }

  // Before a receipt is attached the main button submits the form, which fetches by code;
  // afterwards it is a plain button that calls `send`.
  const primary = isAttached.value ? (
    <Button id="rc-send" variant="primary" icon={Send} onClick={send}>
      {lang('Mark done & send', 'Kamilisha na utume')}
    </Button>
  ) : (
    <Button type="submit" variant="primary" icon={CloudDownload} busy={isWorking}>
      {lang('Fetch from TRA', 'Leta kutoka TRA')}
    </Button>
  );
  // Only switches back to the form. Nothing is removed from the task by this button.
  const replace = (
    <Button size="small" onClick={() => (isAttached.value = false)}>
      {lang('Attach another', 'Ambatisha nyingine')}
    </Button>
  );

  return (
    <Dialog
      id="rcptCaptureOverlay"
      title={lang('Add Fiscal Receipt', 'Ongeza Risiti ya Kodi')}
      description={task.title}
      onSubmit={() => attach(fetchByCode(code.value, time.value))}
      footer={
        <>
          <CancelButton>{WORDS.close()}</CancelButton>
          {primary}
        </>
      }
    >
      {isAttached.value ? (
        <div id="rc-success">
          <EmptyState
            compact
            icon={CircleCheck}
            tone="success"
            title={lang('Receipt attached', 'Risiti imeambatishwa')}
            action={replace}
          >
            {lang(
              'Marking it done sends it to the customer and fiscalizes the invoice.',
              'Ukikamilisha, mteja atatumiwa risiti na ankara itahesabiwa kuwa na risiti ya kodi.',
            )}
          </EmptyState>
        </div>
      ) : (
        <Stack id="rc-form">
          <Text tone="neutral">
            {lang(
              'Issue the receipt with TRA, then enter the code and the time printed on it.',
              'Toa risiti kupitia TRA, kisha weka namba na muda vilivyochapishwa juu yake.',
            )}
          </Text>
          <FormGrid>
            <TextField id="rc-code" field={code} label={lang('Verification code', 'Namba ya uthibitisho')} />
            <TextField id="rc-time" field={time} label={lang('Time', 'Muda')} placeholder="18:23:17" />
          </FormGrid>
          <DropZone
            title={lang('Or upload the receipt', 'Au pakia risiti')}
            note={lang('A PDF or a photo, up to 7 MB', 'PDF au picha, hadi MB 7')}
            input={{ disabled: isWorking }}
            onFiles={([file]) => file && void attach(uploadFile(file))}
          />
        </Stack>
      )}
      <div role="status">{status.value && <Text tone={status.value.tone}>{status.value.text}</Text>}</div>
    </Dialog>
  );
}

export function openReceiptCaptureModal(task: CaptureTask) {
  return openDialog((close) => <CaptureDialog task={task} close={close} />);
}

/**
 * Every way out without a dialog is handled in turn: no result from `forDialog` ends silently, a
 * failed load shows its reason, and an invoice without a task tells the user to retry first.
 */
export async function openReceiptCaptureForInvoice(invoice: RowInvoice): Promise<void> {
  const tasks = await forDialog(openTasks.load());
  if (!tasks) return;
  if (!tasks.ok) return toast(failureText(tasks), 'error');
  // Cancelled tasks are dropped before the match, so one of them cannot be picked in place of a
  // live task for the same invoice.
  const open = tasks.data.filter(({ status }) => status !== 'cancelled');
  const task = taskOfInvoice(open, invoice.invoiceId, invoice.referenceNumber);
  if (task) return void openReceiptCaptureModal(task);
  const noTask = lang(
    'No fiscal task for this invoice yet — click Retry first, then add the receipt.',
    'Bado hakuna kazi ya risiti kwa ankara hii — bofya Jaribu tena kwanza, kisha ongeza risiti.',
  );
  toast(noTask, 'error');
}
