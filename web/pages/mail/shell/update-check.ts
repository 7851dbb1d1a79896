import { INSTALLER_FILES, MIRROR_PATH, type UpdatePolicy } from '#contract/releases/installers.ts';
import { deployment } from '#core/deployment.ts';
import { withQuery } from '#core/request.ts';
import { readAppInfo } from '#core/surface/product.ts';
import { phonePlugins, shellPlatform } from '#core/surface/surface.ts';
import { askShell, detectRuntime } from './mail-shell.ts';
import { type UpdateOffer, updateOffer, type VersionHint } from './update-offer.ts';

const agentVersion = () => /VexlaMailShell\/(\d[\w.+-]*)/i.exec(navigator.userAgent)?.[1];

function isAndroid(): boolean {
  if (detectRuntime() === 'desktop') return false;
  if (shellPlatform() !== 'web') return shellPlatform() === 'android';
  const agent = navigator.userAgent;
  return /android/i.test(agent) || (!/windows nt|iphone|ipad|ipod/i.test(agent) && agentVersion() !== undefined);
}

async function installedShellVersion(): Promise<string | undefined> {
  const known = (await readAppInfo()).version || agentVersion();
  return known || (await askShell(() => phonePlugins().VexlaAppUpdate?.getInstalledVersion?.()))?.version;
}

async function readPublic<Reply>(address: string): Promise<Partial<Reply>> {
  const read = () =>
    fetch(address, { credentials: 'omit', cache: 'no-store' }).then((reply) => reply.ok && reply.json());
  return Object(await askShell(read));
}

/** The Android app comes from an installer file, so no store tells it of a newer one. */
export async function checkShellUpdate(): Promise<UpdateOffer | undefined> {
  const appVersion = isAndroid() && (await installedShellVersion());
  if (!appVersion) return undefined;
  const [hint, policy] = await Promise.all([
    readPublic<VersionHint>(withQuery(deployment.mailVersionHintUrl, { t: Date.now() })),
    readPublic<UpdatePolicy>(
      withQuery('/api/releases/app-version', { platform: 'android', appVersion, product: 'mail' }),
    ),
  ]);
  const mirrored = `${deployment.publicWebUrl.replace(/\/$/, '') || location.origin}${MIRROR_PATH}${INSTALLER_FILES['mail-android']}`;
  return updateOffer(appVersion, { hint, policy, defaultUrl: deployment.mailInstallerUrl || mirrored });
}
