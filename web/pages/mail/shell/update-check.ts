/*
 * Decides whether the installed Android app should be offered a newer installer. It finds the
 * installed version, reads a version hint and a release policy side by side, and leaves the
 * verdict to updateOffer.
 */
import { INSTALLER_FILES, MIRROR_PATH } from '#contract/releases/installers.ts';
import { deployment } from '#core/deployment.ts';
import { readPublic, readPublicFile } from '#core/requests/public-reads.ts';
import { withQuery } from '#core/requests/request.ts';
import { readAppInfo } from '#core/surface/product.ts';
import { phonePlugins, shellPlatform } from '#core/surface/surface.ts';
import { askShell, detectRuntime } from './mail-shell.ts';
import { type UpdateOffer, updateOffer, type VersionHint } from './update-offer.ts';

const agentVersion = () => /VexlaMailShell\/(\d[\w.+-]*)/i.exec(navigator.userAgent)?.[1];

function isAndroid(): boolean {
  if (detectRuntime() === 'desktop') return false;
  if (shellPlatform() !== 'web') return shellPlatform() === 'android';
  const agent = navigator.userAgent;
  // A browser-like platform is judged by its user agent: the shell's own version tag counts as
  // Android unless the agent names Windows or an Apple phone or tablet.
  return /android/i.test(agent) || (!/windows nt|iphone|ipad|ipod/i.test(agent) && agentVersion() !== undefined);
}

async function installedShellVersion(): Promise<string | undefined> {
  const known = (await readAppInfo()).version || agentVersion();
  // The plugin is asked only when neither the app info nor the user agent gave a version.
  return known || (await askShell(() => phonePlugins().VexlaAppUpdate?.getInstalledVersion?.()))?.version;
}

/** Empty for a failed read. */
async function orNothing<Reply>(read: () => Promise<Reply | undefined>): Promise<Partial<Reply>> {
  return (await askShell(read)) ?? {};
}

/** The Android app comes from an installer file, so no store tells it of a newer one. */
export async function checkShellUpdate(): Promise<UpdateOffer | undefined> {
  // Off Android this is false and no version is read; an unknown version ends the check as well,
  // since there is nothing to compare.
  const appVersion = isAndroid() && (await installedShellVersion());
  if (!appVersion) return undefined;
  const [hint, policy] = await Promise.all([
    orNothing(() => readPublicFile<VersionHint>(withQuery(deployment.mailVersionHintUrl, { t: Date.now() }))),
    orNothing(() => readPublic('GET /releases/app-version', { platform: 'android', appVersion, product: 'mail' })),
  ]);
  // Fallback for an empty mailInstallerUrl. One trailing slash is cut, and an empty publicWebUrl
  // gives the page's own origin.
  const mirrored = `${deployment.publicWebUrl.replace(/\/$/, '') || location.origin}${MIRROR_PATH}${INSTALLER_FILES['mail-android']}`;
  return updateOffer(appVersion, { hint, policy, defaultUrl: deployment.mailInstallerUrl || mirrored });
}
