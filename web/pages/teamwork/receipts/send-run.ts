/*
 * Completes a receipt task and then polls for the delivery of its messages. The state sits in a
 * module-level signal, so polling and its result do not depend on a mounted dialog. A run goes
 * from completing to refused, or through sending to ended, and each step is written by show. The
 * set of watched tasks decides whether a refusal or a poor outcome is also told by toast.
 */
import { signal } from '@preact/signals';
import { receiptMessageKey } from '#contract/fiscal/capture.ts';
import type { ChannelReport } from '#contract/notifications/tracking-requests.ts';
import { lang } from '#core/language.ts';
import { type Failure, isNetworkFailure } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { pause } from '#core/time/pause.ts';
import { ALL_CHANNELS, channelName } from '#documents/send-progress/channel-outcome.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { completeTask } from '../tasks/task-requests.ts';
import { rowState, type SendOutcome, settledOutcome } from './fiscal-task.ts';

const SEND_POLL_MS = 800;
/**
 * The loop counts from 0 up to and including this number, so 31 rounds of 800 ms make about 25
 * seconds of waiting, plus request time, before the outcome is slow.
 */
const SEND_MAX_POLLS = 30;

/** A completion, and the delivery of the receipt that follows it. */
export interface SendRun {
  phase: 'completing' | 'sending' | 'refused' | 'ended';
  channels: ChannelReport;
  outcome?: SendOutcome;
  refusal?: string;
}

/** By task id. A run goes on when its dialog is closed. */
export const sendRuns = signal<Partial<Record<string, SendRun>>>({});

/** The tasks whose panel is on screen, and so reports by itself. */
export const watchedRuns = new Set<string>();

export const needsReceiptText = () =>
  lang(
    '⚠ Upload the TRA receipt PDF first — it is sent to the customer.',
    '⚠ Pakia kwanza PDF ya risiti ya TRA — ndiyo inayotumwa kwa mteja.',
  );

function refusalText(failure: Failure): string {
  if (failure.data.error === 'efd_task_requires_attachment') return needsReceiptText();
  return isNetworkFailure(failure)
    ? lang(
        '⚠ Network error — check your connection and try again.',
        '⚠ Hitilafu ya mtandao — kagua muunganisho ujaribu tena.',
      )
    : lang(
        '⚠ Could not complete the task. Refresh the page and try again.',
        '⚠ Imeshindwa kukamilisha kazi. Pakia ukurasa upya ujaribu tena.',
      );
}

/**
 * Builds a new record because a signal notifies only when its value is replaced; a changed
 * property would redraw nothing. peek reads without subscribing the caller.
 */
function show(taskId: string, run: SendRun): void {
  sendRuns.value = { ...sendRuns.peek(), [taskId]: run };
}

async function trackDelivery(taskId: string): Promise<{ channels: ChannelReport; outcome: SendOutcome }> {
  let channels: ChannelReport = {};
  for (let attempt = 0; attempt <= SEND_MAX_POLLS; attempt += 1) {
    // Shows the last known channels before waiting, so the panel leaves the completing phase at
    // once.
    show(taskId, { phase: 'sending', channels });
    await pause(SEND_POLL_MS);
    const tracked = await companyData.call('GET /notifications/track', {
      query: { prefix: receiptMessageKey(taskId) },
      bare: true,
    });
    // A failed poll uses up its round but keeps the channels already known, so one lost request
    // does not end the tracking.
    if (!tracked.ok) continue;
    const previous = channels;
    channels = tracked.data.channels ?? {};
    // The outcome is judged from this report together with the one before it, which is empty at
    // the first answer.
    const outcome = settledOutcome(channels, previous);
    if (outcome) return { channels, outcome };
  }
  return { channels, outcome: 'slow' };
}

async function followDelivery(taskId: string): Promise<void> {
  const { channels, outcome } = await trackDelivery(taskId);
  show(taskId, { phase: 'ended', channels, outcome });
  // Success is announced even while the panel is on screen, naming only the channels whose own
  // state is ok.
  if (outcome === 'ok') {
    const sent = ALL_CHANNELS.filter((channel) => rowState(channels, channel) === 'ok').map(channelName);
    return toast(lang('Receipt sent — ', 'Risiti imetumwa — ') + sent.join(', '));
  }
  if (watchedRuns.has(taskId)) return;
  const slow = lang('Task completed — receipt still sending', 'Kazi imekamilika — risiti bado inatumwa');
  const partly = lang(
    'Task completed — receipt not sent on every channel',
    'Kazi imekamilika — risiti haikutumwa kwa njia zote',
  );
  toast(outcome === 'slow' ? slow : partly, 'warning');
}

/** Resolves once the task is completed or refused; the delivery is followed after that. */
export async function completeEfdTask(taskId: string): Promise<void> {
  // A second press during a run does nothing, while a refused or ended run may start again. No
  // await stands between this check and the first show, so two quick calls cannot both pass.
  const phase = sendRuns.peek()[taskId]?.phase;
  if (phase === 'completing' || phase === 'sending') return;
  show(taskId, { phase: 'completing', channels: {} });
  const completed = await completeTask(taskId);
  if (completed.ok) return void followDelivery(taskId);
  const refusal = refusalText(completed);
  show(taskId, { phase: 'refused', channels: {}, refusal });
  if (!watchedRuns.has(taskId)) toast(refusal, 'warning');
}
