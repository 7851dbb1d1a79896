import { startRequestLayer } from '#core/offline/vexla-net.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { showNotices } from './notices.tsx';
import { startWebApp } from './vexla-pwa.ts';

export async function startSurfaceServices(): Promise<void> {
  startRequestLayer();
  startWebApp();
  showNotices();
  if (isInstalledAppShell()) (await import('./installed-app.ts')).startInstalledApp();
}
