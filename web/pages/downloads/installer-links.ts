import {
  INSTALLER_FILES,
  mirrorAddress,
  type MirrorManifest,
  type ReleaseManifest,
} from '#contract/releases/installers.ts';

export interface InstallerLink {
  address: string;
  /** For the tile's caption: the version, and the day or the size. */
  facts: string[];
}

/** The platforms that the release check knows, each with its kinds of installer, the best first. */
export const PREFERRED_KINDS: Partial<Record<string, string[]>> = {
  win: ['exe', 'msi'],
  mac: ['dmg', 'zip'],
  linux: ['appimage', 'deb'],
  android: ['apk', 'store'],
  ios: ['store'],
};

/** In this order: an Android browser also names Linux, and an iPhone's also names Mac OS X. */
const PLATFORM_SIGNS = Object.entries({
  ios: /iphone|ipad|ipod/i,
  android: /android/i,
  mac: /mac os x|macintosh/i,
  win: /windows/i,
  linux: /linux/i,
});

export function visitorPlatform(userAgent: string): string | undefined {
  return PLATFORM_SIGNS.find(([, sign]) => sign.test(userAgent))?.[0];
}

const known = (...facts: (string | undefined)[]) => facts.flatMap((fact) => (fact ? [fact] : []));

export function linkFromRelease(manifest: ReleaseManifest, kinds: string[]): InstallerLink | undefined {
  const { version, releasedAt, urls = [] } = manifest;
  const [address] = kinds.flatMap((kind) => known(...urls.map(({ surface, url }) => (surface === kind ? url : ''))));
  return address ? { address, facts: known(version && `v${version}`, releasedAt?.slice(0, 10)) } : undefined;
}

export function linkFromMirror(mirror: MirrorManifest | undefined, key: string): InstallerLink | undefined {
  const name = INSTALLER_FILES[key];
  const file = name && mirror?.files?.[name];
  if (!file) return undefined;

  const version = file.version || mirror.version;
  const megabytes = file.size ? `${(file.size / 1024 / 1024).toFixed(1)} MB` : '';
  return {
    address: mirrorAddress(name, file.sha256 || version || mirror.syncedAt),
    facts: known(version && `v${version}`, megabytes),
  };
}

export function installerFileName(address: string): string | undefined {
  return /\/([^/?#]+\.\w+)(?:[?#]|$)/.exec(new URL(address).pathname)?.[1];
}
