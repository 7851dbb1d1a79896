/*
 * Plays out two tabs of one device against the draft store. `openDevice` sets up the fake page,
 * and `show` then swaps the global `sessionStorage` between two stores while `localStorage` stays
 * common to both. Whichever tab was shown last is the one that reads and writes. No browser passes
 * storage events on here, so the last test catches the listeners and calls them itself.
 */
import { signal } from '@preact/signals';
import { expect, test, vi } from 'vitest';
import { openFakePage, signInTo } from '../session/testing/fake-page.ts';
import { draftKey, openDraft } from './draft-store.ts';
import { keepSignals } from './keep-signals.ts';
import { textDraft } from './text-draft.ts';

/** Each tab has the device's storage, and some of its own. */
function openDevice() {
  openFakePage();
  vi.stubGlobal('document', { documentElement: { dataset: { access: 'signed-in' } } });
  const tabs = [new Storage(), new Storage()];
  return { show: (tab: number) => vi.stubGlobal('sessionStorage', tabs[tab]) };
}

test('a draft waits for its author, and two tabs keep one each', () => {
  const device = openDevice();
  device.show(0);
  const key = draftKey('letter');
  const first = openDraft<string>(key);
  const second = openDraft<string>(key);
  first.write('To the bank');
  device.show(1);
  second.write('To the landlord');
  device.show(0);
  expect(openDraft(key).read()).toBe('To the bank');
  // Tab 0 gives up its own draft, and the next read finds the one that tab 1 left.
  first.write(undefined);
  expect(openDraft(key).read()).toBe('To the landlord');

  signInTo('t-2');
  expect(openDraft(draftKey('letter')).read()).toBeUndefined();
});

test('a draft that another tab went on with and sent does not come back', () => {
  const device = openDevice();
  device.show(0);
  const key = draftKey('letter');
  openDraft(key).write('Dear');
  device.show(1);
  const next = openDraft<string>(key);
  // This read takes up 'Dear' for tab 1. Without it the write would start a second draft, as in
  // the test above, and 'Dear' would still wait in tab 0.
  next.read();
  next.write('Dear Asha');
  next.write(undefined);
  device.show(0);
  expect(openDraft(key).read()).toBeUndefined();
});

test('a message on its way is kept until it went', () => {
  openDevice().show(0);
  const { text, hold } = textDraft('chat:1');
  text.value = 'Habari';
  const release = hold('Habari');
  text.value = 'Uko wapi?';
  expect(openDraft(draftKey('chat:1')).read()).toBe('Habari\nUko wapi?');
  // Releasing removes only the held message, and the effect in `textDraft` stores what is left in
  // the box.
  release();
  expect(openDraft(draftKey('chat:1')).read()).toBe('Uko wapi?');
});

test('a sale that was put aside and then charged in another tab is gone from this one', () => {
  const device = openDevice();
  const listeners: ((event: object) => void)[] = [];
  vi.stubGlobal('addEventListener', (_type: string, listener: (event: object) => void) => listeners.push(listener));
  device.show(0);
  const cart = signal<string[]>([]);
  keepSignals('sale', { cart });
  cart.value = ['Mkate'];
  device.show(1);
  const other = signal<string[]>([]);
  keepSignals('sale', { cart: other });
  expect(other.value).toEqual(['Mkate']);
  other.value = [];
  device.show(0);
  const key = draftKey('sale');
  // Called after `show(0)`, so that the listener acts as tab 0. Index 0 is the listener that the
  // first `keepSignals` registered.
  listeners[0]?.({ key, newValue: localStorage.getItem(key) });
  expect(cart.value).toEqual([]);

  // Of a running timer there is only one, so a tab without it takes up what another begins.
  const timer = signal('');
  // `isShared` defaults to `isOnlyOne`, so on the event this tab shows the stored draft instead of
  // going back to its first value.
  keepSignals('timer', { timer }, { isOnlyOne: true });
  device.show(1);
  openDraft(draftKey('timer')).write({ timer: 'Paint the shop' });
  device.show(0);
  listeners.at(-1)?.({ key: draftKey('timer'), newValue: localStorage.getItem(draftKey('timer')) });
  expect(timer.value).toBe('Paint the shop');
});
