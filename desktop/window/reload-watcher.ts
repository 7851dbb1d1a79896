import { watch } from 'node:fs';

const SETTLE_MS = 1500;

/** Development only: reloads the page once a rebuild of the web root has settled. */
export function setupReloadWatcher(webRoot: string, reload: () => void): void {
  let timer: NodeJS.Timeout | undefined;

  const watcher = watch(webRoot, { recursive: true, persistent: false }, (_change, file) => {
    if (file?.split(/[\\/]/).some((segment) => segment.startsWith('.'))) return;
    clearTimeout(timer);
    timer = setTimeout(() => {
      reload();
      // A rebuild replaces whole folders, which the old watcher no longer sees.
      watcher.close();
      setupReloadWatcher(webRoot, reload);
    }, SETTLE_MS);
  });
  watcher.on('error', (error) => console.warn('[reload]', error.message));
}
