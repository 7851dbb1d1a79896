import type { DesktopHost } from './host/desktop-host.ts';
import { reasonText } from './loose-values.ts';

const RESTART_NOW = 0;
const LATER = 1;

/** A new installer is needed only when the shell itself changes; pages arrive as web bundles. */
export function startInstallerUpdates(host: Pick<DesktopHost, 'installerUpdater' | 'showMessageBox'>): void {
  const updater = host.installerUpdater;

  async function offerRestart(version: string) {
    console.info('[updater] update downloaded:', version);
    const choice = await host.showMessageBox({
      title: 'Vexla Business — Update Ready',
      message: `Vexla Business ${version} has been downloaded.`,
      detail: 'Restart now to apply the update, or it will install when you next quit the app.',
      buttons: ['Restart now', 'Later'],
      defaultId: RESTART_NOW,
      cancelId: LATER,
    });
    if (choice === RESTART_NOW) updater.quitAndInstall();
  }

  updater.onDownloaded((version) => void offerRestart(version));
  updater.checkAndDownload().catch((error: unknown) => {
    console.warn('[updater] silent — update check failed:', reasonText(error));
  });
}
