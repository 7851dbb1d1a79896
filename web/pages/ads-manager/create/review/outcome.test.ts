/*
 * Checks how the launch replies of a submit add up to one outcome, with a table of replies and the
 * outcome expected.
 */
import { expect, it } from 'vitest';
import { fail, succeed } from '#core/requests/request.ts';
import { outcomeOf } from './outcome.ts';

const made = succeed({ campaignId: 'c1' });
const [live, lost, waiting] = [
  succeed({ status: 'active' }),
  { ok: false as const, status: 0, data: { error: 'network_error' } },
  { ok: false as const, status: 409, data: {} },
];

it.each([
  ['live', [live, live]],
  ['paused', [succeed({ status: 'paused' })]],
  ['queued', [succeed({ dryRun: true })]],
  ['approval', [waiting]],
  ['unanswered', [lost]],
  ['launchFailed', [fail('Refused')]],
  ['partial', [live, lost]],
])('a submit ends as %s', (outcome, replies) => {
  // Every row has its campaigns made and `publish` set, so the launch replies alone decide the
  // result.
  const results = replies.map((launched) => ({ target: { account: undefined, platform: 'meta' }, made, launched }));
  expect(outcomeOf(results, true)).toBe(outcome);
});
