/*
 * Sends a document over the chosen channels behind a dialog that shows each channel's state, then
 * tells the caller what came of it. showSendProgress mounts the sheet first with no outcome, so
 * the rows spin, and starts the sending after that. The one outcome then drives both sides:
 * written into a signal it redraws the sheet, and read through resultOf it yields the returned
 * SendProgress. A failure thrown by the sending becomes an ordinary outcome, so both sides handle
 * it like any other.
 */
import { signal } from '@preact/signals';
import { CircleCheck, Mail, MessageCircle, MessageSquareText } from 'lucide-preact';
import type { Channel, ChannelResult } from '#contract/documents/sending.ts';
import { lang } from '#core/language.ts';
import { createSave, isWithinSave } from '#core/saves/save.ts';
import { whileSaving } from '#core/saves/underway.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { wentThrough } from '#ui/form/form-save.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { mountDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { channelName, type ChannelOutcome, isUnconfirmed, reasonText } from './channel-outcome.ts';

const ICONS = { email: Mail, sms: MessageSquareText, whatsapp: MessageCircle };
/**
 * Runs from the moment the outcome is shown. The toast starts at the same time with 4200 ms, so it
 * is still there about three seconds after the sheet has closed.
 */
const SUCCESS_SHOWN_MS = 1200;
const TOAST_MS = 4200;

export interface SendProgressOptions {
  title: string;
  subtitle?: string;
  channels: Channel[];
  send: () => Promise<ChannelOutcome>;
}

/**
 * Gives a requested channel a result even when the outcome does not mention it. With an overall
 * error the channel counts as failed with that error, without one as skipped: if only email is
 * reported as sent and there is no error, sms comes out as skipped.
 */
function resultOf(channel: Channel, { channels, error }: ChannelOutcome): ChannelResult {
  return channels[channel] ?? (error ? { status: 'failed', error } : { status: 'skipped' });
}

/**
 * An undefined result means that the sending is still under way, not that the channel was skipped.
 */
function RowState({ result }: { result: ChannelResult | undefined }) {
  if (!result) {
    return (
      <Row>
        <Spinner />
        {lang('Sending…', 'Inatuma…')}
      </Row>
    );
  }
  const looks: Record<ChannelResult['status'], BadgeLook> = {
    sent: { label: lang('Sent', 'Imetumwa'), tone: 'success' },
    skipped: { label: lang('Not sent', 'Haikutumwa'), tone: 'neutral' },
    failed: { label: lang('Failed', 'Imeshindwa'), tone: 'danger' },
  };
  const unconfirmed: BadgeLook = { label: lang('Not confirmed', 'Haijathibitishwa'), tone: 'warning' };
  // The unconfirmed look is tested first, since such a result also has a status of its own and
  // would otherwise get that status's badge.
  const { label, tone } = isUnconfirmed(result) ? unconfirmed : looks[result.status];
  return (
    <Badge tone={tone} icon={result.status === 'sent' ? CircleCheck : undefined}>
      {label}
    </Badge>
  );
}

/**
 * Until there is an outcome the dialog can't be dismissed and has no close button, so the user
 * can't leave while the sending runs.
 */
function ProgressSheet({ title, subtitle, channels, outcome }: SendProgressOptions & { outcome?: ChannelOutcome }) {
  const rows = channels.map((channel) => ({ channel, result: outcome && resultOf(channel, outcome) }));
  // Unconfirmed channels stay out of the red notice, because it says outright that sending failed,
  // while their own badge says only that it is not confirmed.
  const failed = rows
    .filter(({ result }) => result?.status === 'failed' && !isUnconfirmed(result))
    .map(({ channel }) => channelName(channel));
  return (
    <Dialog
      title={title}
      description={subtitle}
      size="small"
      dismissible={outcome !== undefined}
      footer={outcome && <CancelButton>{WORDS.close()}</CancelButton>}
    >
      <div aria-live="polite">
        <ItemList>
          {rows.map(({ channel, result }) => (
            <Item
              key={channel}
              leading={<IconBox icon={ICONS[channel]} />}
              title={channelName(channel)}
              detail={result?.error && reasonText(result.error)}
              trailing={<RowState result={result} />}
            />
          ))}
        </ItemList>
      </div>
      {failed.length > 0 && (
        <Notice tone="danger">{lang('Could not send by ', 'Imeshindwa kutuma kwa ') + failed.join(', ')}</Notice>
      )}
    </Dialog>
  );
}

/**
 * What the caller learns from one press. The failed list goes by status alone, so a channel with
 * status failed is in it even where its badge reads as unconfirmed.
 */
export interface SendProgress {
  any: boolean;
  failed: Channel[];
  /** What else there is to say where it did not go out by this press. */
  why: string;
}

/** An earlier try may have gone out: without a reply, or before the letter was corrected. */
function whyNot(results: ChannelResult[]): string {
  // One channel with this error is enough, and it goes before the advice to send again.
  if (results.some(({ error }) => error === wentThrough())) return wentThrough();
  // The length is checked because every() is true for an empty list, which would call a send
  // without failures unconfirmed. One definite failure among unconfirmed ones gives an empty text.
  const failed = results.filter(({ status }) => status === 'failed');
  return failed.length > 0 && failed.every(isUnconfirmed)
    ? lang(
        'Not confirmed. Send it again: it goes out only once.',
        'Haijathibitishwa. Tuma tena: itatumwa mara moja tu.',
      )
    : '';
}

/** Closes by itself only when every channel went out: anything else is for the user to read. */
export async function showSendProgress(options: SendProgressOptions): Promise<SendProgress> {
  const shown = signal<ChannelOutcome>();
  const sheet = mountDialog(() => <ProgressSheet {...options} outcome={shown.value} />);
  // A channel that went out, or may have, is not used again when the same is sent after a failure. A letter's form knows
  // that by itself, also of a letter that was corrected since.
  const sending = isWithinSave() ? options.send() : whileSaving(() => createSave().attempt(options.send));
  // With no channels and an overall error, resultOf turns every requested channel into a failed
  // one, so the sheet still leaves its spinners and can be closed.
  const outcome = await sending.catch((error: unknown): ChannelOutcome => {
    reportError(error);
    return { channels: {}, error: 'unknown_error' };
  });
  // Until this is set the sheet keeps its spinners and can't be dismissed, so every path has to
  // reach it.
  shown.value = outcome;

  const having = (status: ChannelResult['status']) =>
    options.channels.filter((channel) => resultOf(channel, outcome).status === status);
  const sent = having('sent');
  // Skipped channels count against this too: email sent and sms skipped is one of two, so the
  // sheet stays open. The timer is not awaited, so the caller gets its answer while the sheet is
  // still showing.
  if (sent.length === options.channels.length) {
    toast(lang('Sent by ', 'Imetumwa kwa ') + sent.map(channelName).join(', '), 'success', { duration: TOAST_MS });
    setTimeout(sheet.close, SUCCESS_SHOWN_MS);
  }
  const why = whyNot(options.channels.map((channel) => resultOf(channel, outcome)));
  return { any: sent.length > 0, failed: having('failed'), why };
}
