import { afterEach, expect, test, vi } from 'vitest';
import { poll } from './polling.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('polling rests while the page is hidden, and looks once more on its return even after its time', async () => {
  vi.useFakeTimers();
  const page = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', page);
  const isPaid = vi.fn(() => false);
  const outcome = poll(isPaid, { everyMs: 1000, forMs: 10_000 });

  // Looks fall at 1000 and 2000 ms; the third comes due while the page is hidden.
  await vi.advanceTimersByTimeAsync(2500);
  page.hidden = true;
  // Runs well past the ten-second limit, yet the waiting look must still be made.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(isPaid).toHaveBeenCalledTimes(2);

  isPaid.mockReturnValue(true);
  page.hidden = false;
  page.dispatchEvent(new Event('visibilitychange'));
  expect(await outcome).toBe(true);
});
