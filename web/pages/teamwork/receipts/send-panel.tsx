/*
 * Draws one send run as a card with a title, a progress bar and a row for each channel. It keeps
 * no state of its own: everything is worked out from the run it is given, so a new run object
 * redraws the whole. The channel states are computed once and feed the bar, the row texts and the
 * tones alike. A footer appears only when there is an outcome.
 */
import { CircleCheck } from 'lucide-preact';
import type { TrackedMessage } from '#contract/notifications/tracking-requests.ts';
import { lang } from '#core/language.ts';
import { ALL_CHANNELS, channelName } from '#documents/send-progress/channel-outcome.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { type RowState, rowState, type SendOutcome } from './fiscal-task.ts';
import type { SendRun } from './send-run.ts';

/**
 * States left out here get no tone, so skipped, none, sending and waiting are not coloured as
 * success or failure.
 */
const TONES: Partial<Record<RowState, Tone>> = { ok: 'success', failed: 'danger' };

/**
 * With no outcome, any phase but completing reads as sending. A refused run would too, which is
 * why ReceiptSteps keeps refused runs away from this panel.
 */
function titleOf({ phase, outcome }: SendRun): string {
  if (phase === 'completing') return lang('Completing task…', 'Inakamilisha kazi…');
  if (!outcome) return lang('Sending receipt to the customer…', 'Inamtumia mteja risiti…');
  return {
    ok: lang('Receipt sent to the customer', 'Mteja ametumiwa risiti'),
    failed: lang('Task completed — some messages failed', 'Kazi imekamilika — baadhi ya jumbe zimeshindwa'),
    nothing: lang('Task completed — no message could be sent', 'Kazi imekamilika — hakuna ujumbe uliotumwa'),
    slow: lang('Task completed — still sending in the background', 'Kazi imekamilika — bado inatuma'),
  }[outcome];
}

/**
 * The nothing outcome shares the failed one's text, since in both cases the task is done and a
 * resend is the way on.
 */
function footOf(outcome: SendOutcome): string {
  if (outcome === 'ok') return lang('Closing…', 'Inafunga…');
  return outcome === 'slow'
    ? lang(
        'The task is done. Check Settings → Notifications for the final delivery status.',
        'Kazi imekamilika. Angalia Mipangilio → Arifa kuona hali ya mwisho ya ujumbe.',
      )
    : lang(
        'The task is done. You can resend the receipt from this task.',
        'Kazi imekamilika. Unaweza kutuma risiti tena kutoka kwenye kazi hii.',
      );
}

function rowText(state: RowState, message?: TrackedMessage): string {
  // Without a reason the dash is left out too, so the row reads just 'Failed'. A skipped message
  // falls back to its failure code when it has no message.
  const because = (reason?: string) => (reason ? ` — ${reason}` : '');
  return {
    ok: message?.status === 'delivered' ? lang('Delivered', 'Imefika') : lang('Sent', 'Imetumwa'),
    failed: lang('Failed', 'Imeshindwa') + because(message?.failureMessage),
    skipped: lang('Skipped', 'Imerukwa') + because(message?.failureMessage || message?.failureCode),
    none: lang('Not sent — no phone number', 'Haikutumwa — hakuna namba ya simu'),
    sending: lang('Sending…', 'Inatuma…'),
    waiting: lang('Waiting…', 'Inasubiri…'),
  }[state];
}

/**
 * Completing stands at 8 and sending starts at 15, so the bar moves at the change of phase even
 * with nothing settled. With one of three channels settled it shows 33; an outcome makes it 100.
 */
function progressOf({ phase, outcome }: SendRun, states: RowState[]): number {
  if (outcome) return 100;
  const settled = states.filter((state) => state !== 'waiting' && state !== 'sending');
  return phase === 'completing' ? 8 : Math.max(15, Math.round((settled.length / states.length) * 100));
}

export function SendPanel({ run }: { run: SendRun }) {
  const { channels, outcome } = run;
  // Each known channel gets a row from the start, even while the report is still an empty object.
  const rows = ALL_CHANNELS.map((channel) => ({ channel, state: rowState(channels, channel, outcome) }));
  // The status role makes this a live region, so screen readers announce the changing title and
  // rows.
  return (
    <div role="status">
      <Card title={titleOf(run)} icon={outcome === 'ok' ? CircleCheck : undefined}>
        <Stack gap="small">
          <Progress
            label={titleOf(run)}
            value={progressOf(
              run,
              rows.map(({ state }) => state),
            )}
          />
          <Facts
            layout="rows"
            facts={rows.map(({ channel, state }) => ({
              label: channelName(channel),
              value: rowText(state, channels[channel]),
              tone: TONES[state],
            }))}
          />
          {outcome && <Text tone="neutral">{footOf(outcome)}</Text>}
        </Stack>
      </Card>
    </div>
  );
}
