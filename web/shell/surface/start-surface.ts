import { afterFirstReads } from '#core/requests/page-reads.ts';
import { disableServiceWorkers } from '#core/surface/disable-service-workers.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { holdInstallPrompt } from '#core/web-app/install-prompt.ts';

/** Every page calls this as it starts. All but the first moments load apart, off the first view's path. */
export function startSurface(): void {
  if (isInstalledAppShell()) disableServiceWorkers();
  else holdInstallPrompt();

  function startServices() {
    // An installed app has its files at hand. In a browser they would share the link with the page's data.
    (isInstalledAppShell() ? Promise.resolve() : afterFirstReads())
      .then(() => import('./surface-services.ts'))
      .then(({ startSurfaceServices }) => startSurfaceServices())
      .catch((error: unknown) => console.warn('[vexla-capacitor] did not start', error));
  }

  if (document.readyState === 'complete') startServices();
  else addEventListener('load', startServices, { once: true });
}
