/*
 * Starts the download of the POS installer that suits the visitor's browser, and draws a page with
 * a status line and a link to the downloads page. The request for the mirror's manifest goes out
 * before the page is drawn, and its answer sends the browser on to the file. If no installer fits
 * or a step fails, the shared statusText signal changes and the link remains as the way on.
 */
import { signal } from '@preact/signals';
import { Download } from 'lucide-preact';
import { INSTALLER_FILES, MIRROR_PATH, mirrorAddress, type MirrorManifest } from '#contract/releases/installers.ts';
import { lang } from '#core/language.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { startPublicPage } from '#shell/start-public-page.tsx';
import { LinkButton } from '#ui/actions/button.tsx';

/**
 * Holds a function rather than a text, so the words are looked up when the page is drawn; a
 * replacement must be a function too.
 */
const statusText = signal(() => lang('Starting your download…', 'Inaanza kupakua…'));

function installerForThisDevice(): string | undefined {
  if (/android/i.test(navigator.userAgent)) return INSTALLER_FILES['pos-android'];
  return /windows/i.test(navigator.userAgent) ? INSTALLER_FILES['pos-win'] : undefined;
}

async function sendToInstaller(fileName: string): Promise<void> {
  const reply = await fetch(`${MIRROR_PATH}manifest.json`, { cache: 'no-store', credentials: 'omit' });
  if (!reply.ok) throw new Error('manifest_unavailable');
  const manifest: MirrorManifest = await reply.json();
  const file = manifest.files?.[fileName];
  if (!file) throw new Error('installer_unavailable');
  // The file's checksum is the first choice for the address, then its version, then the day of the
  // mirror's last sync. With replace, the Back button does not return here and start the download
  // again.
  location.replace(mirrorAddress(fileName, file.sha256 || file.version || manifest.syncedAt));
}

function DownloadPage() {
  return (
    <AuthFrame title={lang('Get Vexla POS', 'Pata Vexla POS')}>
      <p id="status" role="status">
        {statusText.value()}
      </p>
      <LinkButton href="/downloads/#pos" variant="primary" size="large" icon={Download} fullWidth>
        {lang('Open the downloads page', 'Fungua ukurasa wa vipakuliwa')}
      </LinkButton>
    </AuthFrame>
  );
}

const installer = installerForThisDevice();
if (installer) {
  sendToInstaller(installer).catch(() => {
    statusText.value = () =>
      lang('Use the downloads page to get Vexla POS.', 'Tumia ukurasa wa vipakuliwa kupata Vexla POS.');
  });
} else {
  statusText.value = () => lang('Choose the installer for your device.', 'Chagua kisakinishi cha kifaa chako.');
}
startPublicPage(DownloadPage);
