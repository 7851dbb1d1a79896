/*
 * Checks how documentSendOutcome turns a reply into a reason for each channel and an error for the
 * whole send. Each case lists the reply, the expected reasons and the expected error.
 */
import { expect, test } from 'vitest';
import { documentSendOutcome } from './channel-outcome.ts';

/**
 * Carries no reason, so the outcome has to work one out.
 */
const skipped = { status: 'skipped' } as const;
const failed = { status: 'failed', error: 'out_of_sms_credits' } as const;

test.each([
  [
    'says why a channel was skipped, unless the service does',
    {
      ok: true,
      data: { channelResults: { email: skipped, sms: skipped, whatsapp: { ...skipped, error: 'opted_out' } } },
    },
    { email: 'no_email', sms: 'not_requested', whatsapp: 'opted_out' },
    null,
  ],
  [
    'keeps the channels of a refusal',
    { ok: false, data: { channelResults: { sms: failed } } },
    { sms: failed.error },
    null,
  ],
  ['reports a request that did not arrive', { ok: false, data: { error: 'network_error' } }, {}, 'network_error'],
  ['reports a refusal without a reason', { ok: false, data: {} }, {}, 'unknown_error'],
])('%s', (_case, reply, reasons, error) => {
  // SMS is never asked for here, which explains not_requested; email gets no_email because the
  // reply names no recipient address.
  const outcome = documentSendOutcome({ status: 200, ...reply }, { sms: false });
  expect(outcome.error).toBe(error);
  // Only the reasons are compared, so an empty object means that no channel had a result.
  expect(Object.fromEntries(Object.entries(outcome.channels).map(([name, result]) => [name, result.error]))).toEqual(
    reasons,
  );
});
