/*
 * Tests how long the copies on a device last and who may read them: after a session that ran out,
 * a change of member or company, a full device and a sign-out. Each test begins with a fresh page
 * and one stored task list.
 */
import { beforeEach, expect, test } from 'vitest';
import { clearAuth, saveAuth } from '../session/session-store.ts';
import { openFakePage, signInTo } from '../session/testing/fake-page.ts';
import { eraseCompanyCopies } from './company-copies.ts';
import { companyCopy, memberJson, outlivesFullDevice, tenantText } from './tenant-storage.ts';

const tasks = companyCopy<string[]>('vexla-tw-tasks-');
const notes = memberJson<string[]>('vexla_sm_inbox_notes_');
const signInAsColleague = () => signInTo('t-1', undefined, 'user-2');

beforeEach(() => {
  openFakePage();
  tasks.write(['Wall off the case']);
});

test('copies outlive a session that ran out, but only for the same person', () => {
  clearAuth();
  signInTo('t-1');
  expect(tasks.read()).toEqual(['Wall off the case']);
  saveAuth({ token: 'other', actor: { tenantId: 't-2', userId: 'user-9' } }, 'switch');
  // Looked up by its full key, since `tasks` goes by the company signed in, which is now t-2.
  expect(localStorage.getItem('vexla-tw-tasks-t-1')).toContain('Wall');
  clearAuth();
  signInAsColleague();
  expect(tasks.read()).toBeNull();
});

test('what is on this device alone waits for its author', () => {
  // This key names the company but no member. Once a member has read and rewritten the notes, a
  // colleague must not get them through it either.
  localStorage.setItem('vexla_sm_inbox_notes_t-1', '["From an older release"]');
  expect(notes.read()).toEqual(['From an older release']);
  notes.write(['Call back']);
  signInAsColleague();
  expect(notes.read()).toBeNull();
  signInTo('t-1');
  expect(notes.read()).toEqual(['Call back']);
});

test('what a full device refuses lives on in the page, for its own company', () => {
  const place = outlivesFullDevice(tenantText('vexla-mfg-loc:'));
  // Leaves an older value on the device, so the read below shows that the refused 'loc-2' comes
  // before it.
  place.write('loc-1');
  const { setItem } = localStorage;
  localStorage.setItem = () => {
    throw new DOMException('Full', 'QuotaExceededError');
  };
  expect(place.write('loc-2')).toBe(false);
  expect(place.read()).toBe('loc-2');
  // With storage working again, the null below can only come from the change of company.
  localStorage.setItem = setItem;
  signInTo('t-2');
  expect(place.read()).toBeNull();
  signInTo('t-1');
  // A write that succeeds has to replace the value that the page was holding.
  place.write('loc-3');
  expect(place.read()).toBe('loc-3');
});

test('a sign-out leaves choices, unsent messages and the chosen shop, and a page that is still open adds nothing', () => {
  tenantText('activeWarehouse:').write('shop-2');
  companyCopy('vexla-warehouses:').write([{ warehouseId: 'shop-1' }, { warehouseId: 'shop-2' }]);
  // Only the second has no `position` and counts as unsent, so it alone is kept.
  const messages = [{ text: 'Sent', position: 1 }, { text: 'Not sent' }];
  localStorage.setItem('vexla-chat-messages:t-1:user-1', JSON.stringify(messages));
  localStorage.setItem('vexla-setting-paymentDetails', 'CRDB 0150');
  localStorage.setItem('vexla-hotel-roles:t-1', '{}');

  eraseCompanyCopies();
  expect(tasks.write(['Late reply'])).toBe(false);
  const kept = Object.entries(localStorage).filter(([key]) => !key.startsWith('vexla-auth-'));
  // Compares everything that is left, so what is absent matters too: the tasks, the late write and
  // the payment setting are gone, and of the two shops only the chosen one stays.
  expect(Object.fromEntries(kept)).toEqual({
    'activeWarehouse:t-1': 'shop-2',
    'vexla-warehouses:t-1': '[{"warehouseId":"shop-2"}]',
    'vexla-chat-messages:t-1:user-1': '[{"text":"Not sent"}]',
    'vexla-hotel-roles:t-1': '{}',
  });
});
