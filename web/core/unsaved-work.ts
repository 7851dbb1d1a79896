import { isSaving } from './saves/underway.ts';

/** Outlasts the moment between the decision to leave and the browser's own question. */
const LEAVING_MS = 3000;

/** Each tells whether its form holds something that was typed and not saved. */
export const formsOnScreen = new Set<() => boolean>();

/** For whatever is about to take the screen away, such as a choice in the sidebar. */
export function hasUnsavedChanges(): boolean {
  return [...formsOnScreen].some((hasChanges) => hasChanges());
}

/** The same for what a section keeps while others are shown, and what goes only with the page. */
export const keptOnPage = new Set<() => boolean>();

/** For whatever is about to take the whole page away. */
export function pageHoldsWork(): boolean {
  return hasUnsavedChanges() || [...keptOnPage].some((hasChanges) => hasChanges());
}

/** Going now would cut a save short, or lose what was typed. */
export const pageIsNeeded = () => isSaving() || pageHoldsWork();

let isAgreed = false;

/** The member has just let the form go, so that nothing need ask a second time. */
export const mayGoUnasked = () => isAgreed;

/** Runs a step that has been agreed to, or that hands an address to another application, without a question. */
export async function leaveUnasked(leave: () => unknown): Promise<void> {
  isAgreed = true;
  try {
    await leave();
  } finally {
    setTimeout(() => (isAgreed = false), LEAVING_MS);
  }
}

globalThis.addEventListener?.('beforeunload', (event) => {
  if (isAgreed || !pageIsNeeded()) return;
  event.preventDefault();
  // Chromium before 119 asks only for this.
  Reflect.set(event, 'returnValue', 'unsaved');
});

/** For a step that leads to another page by design, as a save does that ends at a payment page. */
export const goToUnasked = (address: string) => leaveUnasked(() => location.assign(address));

// The browser asks before it hands over an e-mail address or a phone number, too, though the page stays.
globalThis.document?.addEventListener('click', ({ target }) => {
  const link = target instanceof Element ? target.closest('a') : null;
  if (/^(mailto|tel|sms):/.test(link?.protocol ?? '')) void leaveUnasked(() => {});
});
