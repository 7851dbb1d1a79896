/*
 * Takes one receipt task from missing receipt to delivered receipt: fetch it by code or attach a
 * file, complete the task, watch the delivery, and resend once the task is done. The run is read
 * from the sendRuns signal by task id, so its state outlives this component. While mounted, the
 * component lists the task in watchedRuns, which keeps send-run.ts from raising toasts for
 * refusals and for outcomes other than ok.
 */
import { useSignal } from '@preact/signals';
import { CloudDownload, Send } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { OUTREACH_MODULES } from '#contract/company/module-keys.ts';
import { lang } from '#core/language.ts';
import { type Failure, isNetworkFailure } from '#core/requests/request.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { fetchByCode } from '#features/fiscal-capture/capture-steps.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { TaskFiles, useStatusLine } from '../editing/task-files.tsx';
import { fileCount, isDone, type LocalTask } from '../tasks/local-task.ts';
import { resendFiscalReceipt } from './resend-receipt.ts';
import { SendPanel } from './send-panel.tsx';
import { completeEfdTask, sendRuns, watchedRuns } from './send-run.ts';

/**
 * Leaves the success panel readable for three seconds before the dialog closes itself.
 */
const SEND_CLOSE_MS = 3000;

/**
 * The order of the tests matters: 'tra_receipt_not_pdf' and 'task_not_found' also fit the general
 * pattern further down, so they must be met first to keep their own advice.
 */
function humanizeTraFetchError(failure: Failure): string {
  if (isNetworkFailure(failure)) return lang('Network error — try again.', 'Hitilafu ya mtandao — jaribu tena.');
  const { detail, error = '' } = failure.data;
  // An empty or non-text detail gives way to the error code, and with neither the reader is asked
  // for the code and time.
  const message = (typeof detail === 'string' && detail) || error;
  const advice = lang(
    'Check the code and time, or upload the PDF yourself.',
    'Kagua namba na muda, au pakia PDF mwenyewe.',
  );
  if (!message || message.includes('verification_code_and_time_required')) {
    return lang(
      'Enter the verification code and the time printed on the receipt.',
      'Weka namba ya uthibitisho na muda vilivyo kwenye risiti.',
    );
  }
  if (message.includes('tra_receipt_not_pdf'))
    return lang('TRA did not return a PDF. ', 'TRA haikurudisha PDF. ') + advice;
  if (message.includes('task_not_found')) {
    return lang(
      'This task is no longer on the server. Refresh the page and try again.',
      'Kazi hii haipo tena. Pakia ukurasa upya ujaribu tena.',
    );
  }
  // A message of only lower-case letters, digits and underscores is a machine code, so
  // 'upstream_timeout' is replaced by plain words, while 'Server is busy' is quoted by the last
  // line.
  if (/tra_receipt_fetch_failed|^[a-z\d_]+$/u.test(message))
    return lang('TRA did not return the receipt. ', 'TRA haikurudisha risiti. ') + advice;
  return lang(`Could not fetch the receipt: ${message}. `, `Imeshindwa kuleta risiti: ${message}. `) + advice;
}

function FetchForm({ taskId }: { taskId: string }) {
  const code = useSignal('');
  const time = useSignal('');
  const { run, line } = useStatusLine(taskId, `tra-fetch-status-${taskId}`);
  return (
    <Stack gap="small">
      <FormGrid>
        <TextField id={`tra-code-${taskId}`} field={code} label={lang('Verification code', 'Namba ya uthibitisho')} />
        <TextField id={`tra-time-${taskId}`} field={time} label={lang('Time', 'Muda')} placeholder="18:23:17" />
      </FormGrid>
      <Row>
        <Button icon={CloudDownload} onClick={() => run(fetchByCode(code.value, time.value, humanizeTraFetchError))}>
          {lang('Fetch from TRA', 'Leta kutoka TRA')}
        </Button>
        {line}
      </Row>
    </Stack>
  );
}

function Completion({ task, refusal }: { task: LocalTask; refusal: string | undefined }) {
  const hint = lang('Completing sends the receipt to the customer.', 'Ukikamilisha, mteja atatumiwa risiti.');
  // A refusal for want of a receipt is out of date once there is one.
  const filesWhenTried = useSignal(-1);
  // Tried with 0 files and refused, the text shows; after one upload the count is 1, no longer 0,
  // and the hint returns.
  const shownRefusal = filesWhenTried.value === fileCount(task) && refusal;
  function complete() {
    // Noted before the request goes out, so a file added while it runs also retires the refusal.
    filesWhenTried.value = fileCount(task);
    return completeEfdTask(task.id);
  }
  return (
    <Stack gap="small" align="start">
      <Button variant="primary" icon={Send} onClick={complete}>
        {lang('Complete & send', 'Kamilisha na utume')}
      </Button>
      <div role="status">
        <Text tone={shownRefusal ? 'danger' : 'neutral'}>{shownRefusal || hint}</Text>
      </div>
    </Stack>
  );
}

export function ReceiptSteps({ task, close }: { task: LocalTask; close: () => void }) {
  // Reading the signal's value during render subscribes the component, so each step written by
  // send-run.ts redraws it.
  const run = sendRuns.value[task.id];
  // A run that had ended before the dialog opened is not told again.
  const earlierRun = useRef(run?.outcome && run);
  // Runs are compared by identity, which works because each step stores a new object. A refused
  // run has no panel; its text goes to Completion instead.
  const shownRun = run && run.phase !== 'refused' && run !== earlierRun.current ? run : undefined;
  const isSent = shownRun?.outcome === 'ok';
  const hasReceipt = fileCount(task) > 0;

  useEffect(() => {
    watchedRuns.add(task.id);
    // The void drops the boolean that delete returns, since an effect's cleanup should return
    // nothing.
    return () => void watchedRuns.delete(task.id);
  }, [task.id]);
  // Unmounting clears the timer, so close is not called for a dialog already gone. A changed close
  // function restarts the delay.
  useEffect(() => {
    const timer = isSent ? setTimeout(close, SEND_CLOSE_MS) : undefined;
    return () => clearTimeout(timer);
  }, [isSent, close]);

  return (
    <Stack>
      {shownRun && <SendPanel run={shownRun} />}
      <Row>
        <Text strong>{lang('TRA receipt', 'Risiti ya TRA')}</Text>
        <Text tone={hasReceipt ? 'success' : 'neutral'}>
          {hasReceipt ? lang('(attached)', '(imeambatishwa)') : !isDone(task) && lang('(required)', '(inahitajika)')}
        </Text>
      </Row>
      {!isDone(task) && <FetchForm taskId={task.id} />}
      <TaskFiles task={task} />
      {!isDone(task) && <Completion task={task} refusal={run?.refusal} />}
      {isDone(task) && OUTREACH_MODULES.some(hasAppAccess) && (
        <Row>
          <Button icon={Send} onClick={() => resendFiscalReceipt(task)}>
            {lang('Resend receipt', 'Tuma risiti tena')}
          </Button>
        </Row>
      )}
    </Stack>
  );
}
