/*
 * Checks what `openAnsweredPage` returns and tells when a window is blocked, when it opens and
 * when the address is refused, with a stubbed `window` and a mocked toast.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { toast } from '../feedback/toast.tsx';
import { openAnsweredPage } from './answered-page.ts';

vi.mock('../feedback/toast.tsx');
// Calls must not carry over, as the second test expects exactly one toast.
afterEach(() => vi.clearAllMocks());

test('a page whose window is blocked waits behind a button, and is not said to be open', () => {
  const open = vi.fn(() => null);
  vi.stubGlobal('window', { open });
  expect(openAnsweredPage('https://pay.test/1', { opened: 'Opened' })).toBe('offered');

  const [message, , options] = vi.mocked(toast).mock.lastCall ?? [];
  expect(message).toBe('The page is ready.');
  options?.action?.run();
  // Once for the first try, once for the button's action.
  expect(open).toHaveBeenCalledTimes(2);
});

test('a page that opens is told, and cannot reach back', () => {
  const tab = { opener: 'this page' };
  vi.stubGlobal('window', { open: () => tab });
  expect(openAnsweredPage('https://pay.test/1', { opened: 'Opened' })).toBe('open');
  expect(toast).toHaveBeenCalledExactlyOnceWith('Opened');
  expect(tab.opener).toBeNull();
  expect(openAnsweredPage('javascript:alert(1)')).toBe(false);
});
