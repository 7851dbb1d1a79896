import { randomUuid } from '../uuid.ts';

/** Names this page to other tabs, as the one that writes a draft. */
export const thisPage = randomUuid();

const nameOf = (page: string) => `vexla-page:${page}`;

let unlock: (() => void) | undefined;
let isLeft = false;

/** Lets other tabs see that this page is open. The lock outlasts the sleep of a hidden page, and no crash. */
export function lockPage(): void {
  if (unlock || isLeft) return;
  const { promise, resolve } = Promise.withResolvers<void>();
  unlock = resolve;
  navigator.locks?.request(nameOf(thisPage), () => promise).catch(() => {});
}

globalThis.addEventListener?.('pagehide', () => {
  isLeft = true;
  unlock?.();
  unlock = undefined;
});
globalThis.addEventListener?.('pageshow', () => (isLeft = false));

/** Where the browser has no locks, every other page passes for closed. */
export async function isPageOpen(page: string): Promise<boolean> {
  const { held = [] } = (await navigator.locks?.query().catch(() => undefined)) ?? {};
  return held.some(({ name }) => name === nameOf(page));
}
