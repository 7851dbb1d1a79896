import { signal } from '@preact/signals';
import { savesEnd } from '../saves/underway.ts';
import { pageIsNeeded } from '../unsaved-work.ts';

/** A newer version is published, or part of this one can no longer be loaded. Only the user may reload. */
export const reloadIsDue = signal(false);

let isReloading = false;

export async function reloadOnce(): Promise<void> {
  if (isReloading) return;
  isReloading = true;
  await savesEnd();
  location.reload();
}

/** A new version has taken over: reloads where the page stands, unless somebody is at work on it. */
export async function followNewVersion(): Promise<void> {
  await savesEnd();
  if (hasWorkInProgress()) reloadIsDue.value = true;
  else await reloadOnce();
}

function userHasTyped(): boolean {
  const focused = document.activeElement;
  if (focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement) return focused.value !== '';
  return focused instanceof HTMLElement && focused.isContentEditable && focused.textContent.trim() !== '';
}

/** An open dialog counts too: its form is half filled in even while a button has the focus. */
export function hasWorkInProgress(): boolean {
  return userHasTyped() || pageIsNeeded() || document.querySelector('[aria-modal="true"]') !== null;
}
