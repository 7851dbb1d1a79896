/*
 * Starts the request layer, the web app, the notices and the toast placement in that order, and
 * loads the installed-app code only inside the installed shell.
 */
import { startRequestLayer } from '#core/offline/vexla-net.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { keepToastClear } from '#ui/feedback/toast-place.ts';
import { showNotices } from './notices.tsx';
import { startWebApp } from './vexla-pwa.ts';

export async function startSurfaceServices(): Promise<void> {
  startRequestLayer();
  startWebApp();
  showNotices();
  keepToastClear();
  if (isInstalledAppShell()) (await import('./installed-app.ts')).startInstalledApp();
}
