import { isSaving } from './saves/save.ts';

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

let isAgreed = false;

/** The member has just let the form go, so that nothing need ask a second time. */
export const mayGoUnasked = () => isAgreed;

/** Runs a step that has been agreed to, or that hands an address to another application, without a question. */
export async function leaveOnPurpose(leave: () => unknown): Promise<void> {
  isAgreed = true;
  try {
    await leave();
  } finally {
    setTimeout(() => (isAgreed = false), LEAVING_MS);
  }
}

// A save may itself lead on, to a payment page for instance.
globalThis.addEventListener?.('beforeunload', (event) => {
  if (isAgreed || isSaving() || !pageHoldsWork()) return;
  event.preventDefault();
  // Chromium before 119 asks only for this.
  Reflect.set(event, 'returnValue', 'unsaved');
});

// The browser asks before it hands over an e-mail address or a phone number, too, though the page stays.
globalThis.document?.addEventListener('click', ({ target }) => {
  const link = target instanceof Element ? target.closest('a') : null;
  if (/^(mailto|tel|sms):/.test(link?.protocol ?? '')) void leaveOnPurpose(() => {});
});
