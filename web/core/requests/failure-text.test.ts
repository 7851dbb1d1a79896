/*
 * Runs sample failures through `failureText` to pin which text the user sees. One table hands over
 * ready refusals with different wordings; the other starts from raw replies, so that `readResult`
 * first decides what counts as a reason.
 */
import { expect, test } from 'vitest';
import { failureText, type FailureWording, messageOr, readResult, type Refusal } from './request.ts';

const both = { error: 'already_paid', message: 'It was paid on Monday.' };

// A text under `codes` beats both `message` and `opening`, so the fourth row has no "Failed: "
// before it. `constructor` must not match a property that every object inherits.
test.each<[Refusal, FailureWording, string]>([
  [{ message: 'Locked' }, 'Save failed', 'Locked'],
  [both, {}, 'It was paid on Monday.'],
  [both, { order: ['error', 'message'] }, 'Already paid: It was paid on Monday.'],
  [both, { codes: { already_paid: 'Paid before.' }, opening: 'Failed: ' }, 'Paid before.'],
  [{ detail: 'Error: already_paid' }, { codes: { already_paid: 'Paid before.' } }, 'Paid before.'],
  [{ ...both, detail: 'Bank says no' }, { order: ['detail', 'message'] }, 'Bank says no'],
  [{ error: 'forbidden' }, 'Save failed', 'You do not have permission to do this.'],
  [{ error: 'period_closed' }, { opening: 'Failed: ' }, 'Failed: Period closed'],
  [{ error: 'No such tax_code here' }, {}, 'No such tax_code here'],
  [{ error: 'constructor' }, { codes: {} }, 'Constructor'],
  [{ error: 'internal_error' }, 'Save failed', 'Save failed'],
  [{ error: 'x' }, messageOr('Failed to update.'), 'Failed to update.'],
  [{}, { codes: { 409: 'Changed meanwhile.' } }, 'Changed meanwhile.'],
  [{ error: 'network_error' }, { opening: 'Failed: ', unreachable: 'Offline.' }, 'Offline.'],
])('%j with %j reads "%s"', (data, wording, text) => {
  // The fixed 409 is what the key `409` in `codes` matches.
  expect(failureText({ ok: false, status: 409, data }, wording)).toBe(text);
});

// Markup gives no reason, so 403 falls back, while 413 has words of its own. A 502 that is not
// JSON counts as no reply.
test.each([
  [422, 'Only PDF files.', 'Only PDF files.'],
  [400, '"Only PDF files."', 'Only PDF files.'],
  [403, '<html><h1>Forbidden</h1></html>', 'Save failed'],
  [413, '<html><h1>Request Entity Too Large</h1></html>', 'This is too large to send.'],
  [502, 'Bad gateway', 'Network error.'],
])('a %i reply with the body %s reads "%s"', async (status, body, text) => {
  const result = await readResult(new Response(body, { status }));
  expect(!result.ok && failureText(result, 'Save failed')).toBe(text);
});
