/*
 * Opens a small dialog that asks for a message channel and then runs the caller's own request with
 * the answer. The caller brings the wording, the request and the success text, so the dialog knows
 * nothing of what is sent.
 */
import type { Channel } from '#contract/microfinance/lending-policy.ts';
import type { Result } from '#core/requests/request.ts';
import { channels } from '#features/microfinance/terms.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { serverReason } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';

/**
 * `Sent` is the answer's type, carried from `send` to `success`.
 */
interface Sending<Sent> {
  title: string;
  submitLabel: string;
  busyLabel?: string;
  send: (channel: Channel) => Promise<Result<Sent>>;
  success: (sent: Sent, channel: Channel) => string;
}

export function askChannelAndSend<Sent>({ send, success, ...words }: Sending<Sent>) {
  return openFormDialog<{ channel: Channel }, Sent>({
    ...words,
    size: 'small',
    initial: { channel: 'sms' },
    submit: ({ channel }) => send(channel),
    failure: serverReason(),
    // Unpacks the form's values, so callers deal with a plain channel.
    success: (sent, { channel }) => success(sent, channel),
    body: ({ fields }) => (
      <SelectField label={LOAN_WORDS.channel()} field={fields.channel} options={channels.options()} />
    ),
  });
}
