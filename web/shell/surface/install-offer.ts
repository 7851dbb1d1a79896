import { type InstallKind, installKind, promptInstall } from '#core/web-app/install.ts';

/** Without a kind the device decides; without a product, the page does. */
export async function showInstallHelp(kind?: InstallKind | null, productId?: string): Promise<void> {
  (await import('./install-help.tsx')).openInstallHelp(kind, productId);
}

/** Installs this page as an app: by the browser's own dialog where it has one, else by instructions. */
export async function offerInstall(productId?: string): Promise<void> {
  const kind = installKind();
  if (kind === 'installed' || (await promptInstall()) === 'accepted') return;
  await showInstallHelp(kind, productId);
}
