/*
 * Checks which origins the session bridge answers and what a put may change in the stored session.
 */
import { expect, test } from 'vitest';
import { openFakePage } from '#core/session/testing/fake-page.ts';
import { answerBridgeMessage } from './bridge-messages.ts';

const get = { type: 'vexla-auth-get' };

test('only an installed app may read or replace the session', () => {
  openFakePage();
  // The last origin differs from an accepted one by a single letter in its scheme, so comparing
  // the scheme without its '://' would let it through.
  for (const origin of ['https://app.vexla.test', 'null', 'vexla-apps://app']) {
    expect(answerBridgeMessage(origin, get)).toBeUndefined();
  }

  const put = (snapshot: unknown) => answerBridgeMessage('vexla-app://app', { type: 'vexla-auth-put', snapshot });
  expect(put('nonsense')).toEqual({ type: 'vexla-auth-put-ok' });
  expect(localStorage.getItem('vexla-auth-token')).toBe('token-t-1');

  // The language is not one of the session's keys, so it must be dropped while the token is taken
  // over.
  put({ 'vexla-auth-token': 'new', 'vexla-lang': 'sw' });
  expect(answerBridgeMessage('vexla-ios://localhost', get)).toEqual({
    type: 'vexla-auth-snapshot',
    snapshot: { 'vexla-auth-token': 'new' },
  });
  expect(localStorage.getItem('vexla-lang')).toBeNull();
});
