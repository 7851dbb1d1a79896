import { expect, test, vi } from 'vitest';
import { toast } from '../feedback/toast.tsx';
import { openAnsweredPage } from './answered-page.ts';

vi.mock('../feedback/toast.tsx');

test('a page answered long after the click waits behind a button, and is not said to be open', () => {
  const open = vi.fn();
  vi.stubGlobal('window', { open });
  vi.stubGlobal('navigator', { userActivation: { isActive: false } });
  expect(openAnsweredPage('https://pay.test/1', { opened: 'Opened' })).toBe(true);
  expect(open).not.toHaveBeenCalled();

  const [message, , options] = vi.mocked(toast).mock.lastCall ?? [];
  expect(message).toBe('The page is ready.');
  options?.action?.run();
  expect(open).toHaveBeenCalledWith('https://pay.test/1', '_blank', expect.any(String));
});
