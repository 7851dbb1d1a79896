/*
 * Follows the updates that the desktop shell announces and puts their progress into words.
 * `followUpdates` registers two listeners that write to `updateProgress`, and does nothing outside
 * the shell.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';

const QUIET_CHECK_MS = 2500;

type UpdateListener = (update: { latestVersion?: string }) => void;

declare global {
  interface Window {
    vexlaSolvaneUpdater?: {
      check?: (options: { interactive: boolean }) => unknown;
      onReady?: (listener: UpdateListener) => void;
      onAvailable?: (listener: UpdateListener) => void;
    };
  }
}

/** The line that Settings shows while an update downloads. */
export const updateProgress = signal('');

export function followUpdates(): void {
  const updater = window.vexlaSolvaneUpdater;
  if (!window.vexlaSolvaneShell?.isShell || !updater) return;
  // The delay of 2.5 seconds also means that both listeners below are registered before the check
  // runs.
  setTimeout(() => updater.check?.({ interactive: false }), QUIET_CHECK_MS);
  updater.onAvailable?.(({ latestVersion: version }) => {
    if (version) updateProgress.value = lang(`Downloading v${version}…`, `Inapakua v${version}…`);
  });
  updater.onReady?.(({ latestVersion: version }) => {
    // Without a version there is nothing to name, so the line and the toast are both left out.
    if (!version) return;
    updateProgress.value = lang(
      `Update v${version} ready — restart from the dialog or Settings.`,
      `Sasisho v${version} tayari — anzisha upya kutoka dialogi au Mipangilio.`,
    );
    toast(updateProgress.value, 'info');
  });
}
