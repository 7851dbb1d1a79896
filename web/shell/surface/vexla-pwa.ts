import { effect } from '@preact/signals';
import { webAppProofHeaders } from '#core/surface/app-proof.ts';
import { isInstalledAppShell, isStandalone } from '#core/surface/surface.ts';
import { heldInstallPrompt } from '#core/web-app/install-prompt.ts';
import { installKind, promptInstall } from '#core/web-app/install.ts';
import { ensureAppleMeta } from '#core/web-app/product-brand.ts';
import { watchPublishedWeb } from '#core/web-app/published-web.ts';
import { applyUpdate, register, workerState } from '#core/web-app/worker-registration.ts';
import { offerInstall, showInstallHelp } from './install-offer.ts';

const INSTALL_LINK_DELAY_MS = 450;

const VexlaPwa = {
  isStandalone,
  getAppProofHeaders: async () => webAppProofHeaders(),
  installKind,
  promptInstall,
  showInstallHelp,
  applyUpdate,
  /** Calls the listener now and at every change, and answers the way to stop. */
  subscribe: (listener: (state: object) => void) =>
    effect(() => listener({ ...workerState.value, canPrompt: heldInstallPrompt.value !== undefined })),
};

function maybeOpenInstallFromHash(): void {
  const isAsked = () => location.hash.toLowerCase() === '#install';
  if (!isAsked()) return;

  setTimeout(() => {
    // A browser that is late with its own offer follows the instructions with the real dialog.
    if (!heldInstallPrompt.peek()) {
      addEventListener('beforeinstallprompt', () => isAsked() && void offerInstall(), { once: true });
    }
    void offerInstall();
  }, INSTALL_LINK_DELAY_MS);
}

export function startWebApp(): void {
  Object.assign(globalThis, { VexlaPwa });
  if (isInstalledAppShell()) return;

  ensureAppleMeta();
  maybeOpenInstallFromHash();
  // With hot reloading there is no published build to keep or to watch.
  if (import.meta.env.DEV) return;
  void register();
  watchPublishedWeb();
}
