import { expect, type Page } from '@playwright/test';

/** Makes the page's processor four times slower, like a cheap phone's. */
export async function slowProcessor(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
}

/** Milliseconds from the key press or click that `act` makes until the frame that shows its result. */
export async function timeToPaint(page: Page, act: () => Promise<unknown>): Promise<number> {
  const timing = await page.evaluateHandle(() => ({
    painted: new Promise<number>((resolve) => {
      const finish = (event: Event) => resolve(performance.now() - event.timeStamp);
      // A timer could fire after the page's own ones, and so after the next frame too.
      const afterFrame = (event: Event) =>
        requestAnimationFrame(() => scheduler.postTask(() => finish(event), { priority: 'user-blocking' }));
      for (const type of ['input', 'click']) addEventListener(type, afterFrame, { capture: true, once: true });
    }),
  }));
  await act();
  return timing.evaluate(({ painted }) => painted);
}

/** Runs in the page: tells the time of the first frame in which the main area has content and nothing is loading. */
export function tellWhenShown() {
  const isShown = () => document.querySelector('main')?.textContent && !document.querySelector('[aria-busy="true"]');
  const look = () => (isShown() ? console.debug('shown after', performance.now()) : requestAnimationFrame(look));
  requestAnimationFrame(look);
}

/** Milliseconds until a page shows its data, on which `tellWhenShown` runs from the start. */
export async function timeLoad(page: Page, address: string): Promise<number> {
  await page.goto('about:blank');
  // Asking the page instead would have it parse the driver's scripts while it loads.
  const shown = page.waitForEvent('console', (message) => message.text().startsWith('shown after'));
  await page.goto(address, { waitUntil: 'commit' });
  return Number.parseFloat((await shown).text().replace('shown after', ''));
}

export function median(values: number[]): number {
  return values.toSorted((first, second) => first - second)[Math.floor(values.length / 2)] ?? Number.NaN;
}

/** Prints a figure. One over its limit fails the benchmark, after the other figures have been taken. */
export function report(what: string, value: number, unit: string, limit?: number): void {
  const target = limit === undefined ? '' : ` (at most ${limit})`;
  console.log(`    ${what}: ${value.toFixed(value < 20 ? 1 : 0)} ${unit}${target}`);
  if (limit !== undefined) expect.soft(value, what).toBeLessThanOrEqual(limit);
}

/** Holds both the usual time and the 95th percentile to the limit, since it is the odd slow keystroke that is felt. */
export function reportTimes(what: string, times: number[], limit: number): void {
  const ordered = times.toSorted((first, second) => first - second);
  report(`${what}, median`, median(times), 'ms', limit);
  report(`${what}, 95th percentile`, ordered[Math.ceil(times.length * 0.95) - 1] ?? Number.NaN, 'ms', limit);
}

/** With fewer, the 95th percentile would be no more than the slowest. */
const FEWEST_TIMES = 20;

interface Rounds {
  limit?: number;
  /** What takes the page back to the first step. */
  startAgain?: () => Promise<unknown>;
}

/** Reports how long the steps take to paint, each in turn, and round after round until there are enough times. */
export async function timeSteps<Step>(
  page: Page,
  what: string,
  steps: Iterable<Step>,
  act: (step: Step) => Promise<unknown>,
  { limit = 100, startAgain }: Rounds = {},
): Promise<void> {
  const round = [...steps];
  const times: number[] = [];
  while (times.length < FEWEST_TIMES) {
    if (startAgain && times.length > 0) await timeToPaint(page, startAgain);
    for (const step of round) times.push(await timeToPaint(page, () => act(step)));
  }
  reportTimes(what, times, limit);
}

/** Reports the keystrokes of a text that is typed into the field in focus. */
export function timeTyping(page: Page, what: string, text: string, limit?: number): Promise<void> {
  const startAgain = () => page.locator(':focus').fill('');
  return timeSteps(page, what, text, (key) => page.keyboard.press(key), { limit, startAgain });
}
