/*
 * Finds the installer link for a platform from two sources. The release service is asked first,
 * with an id kept in the browser; if it offers nothing usable or fails, the mirror's manifest is
 * read. Links from both pass through the same address check before they are returned.
 */
import { MIRROR_PATH, type MirrorManifest } from '#contract/releases/installers.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { readPublic, readPublicFile } from '#core/requests/public-reads.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { type InstallerLink, linkFromMirror, linkFromRelease, PREFERRED_KINDS } from './installer-links.ts';

const DEVICE_ID_KEY = 'vexla.dl.deviceId';

/** Keeps a browser in the same bucket of a staged release from one visit to the next. */
function deviceId(): string {
  const random = Math.random().toString(36).slice(2);
  const id = readStored(DEVICE_ID_KEY) ?? `web-${random}${Date.now().toString(36)}`;
  // When the id cannot be stored, a temporary one is used, and the next call draws another.
  return writeStored(DEVICE_ID_KEY, id) ? id : `web-anon-${random}`;
}

async function askReleaseService(platform: string, wantedKind?: string): Promise<InstallerLink | undefined> {
  // Product platforms such as 'pos-android' have no entry here, so they cost no request to the
  // release service.
  const kinds = PREFERRED_KINDS[platform];
  if (!kinds) return undefined;
  const check = await readPublic('GET /releases/check', { platform, deviceId: deviceId() });
  if (!check?.manifest || check.action === 'noop') return undefined;
  // The wanted kind goes first and may then appear twice, which is harmless because the first
  // address found wins: 'exe' for 'win' gives exe, exe, msi.
  return checked(linkFromRelease(check.manifest, wantedKind ? [wantedKind, ...kinds] : kinds));
}

function checked(link: InstallerLink | undefined): InstallerLink | undefined {
  const address = safeWebUrl(link?.address);
  return link && address ? { ...link, address } : undefined;
}

/**
 * Shared by the tiles on the page, so that their lookups cause one request. A failed read is kept
 * as undefined until the page is loaded again.
 */
let mirror: Promise<MirrorManifest | undefined> | undefined;

/** The release promoted for this device, else the mirror's file, else nothing. Never rejects. */
export async function findInstaller(platform: string, wantedKind?: string): Promise<InstallerLink | undefined> {
  const released = await askReleaseService(platform, wantedKind).catch(() => undefined);
  if (released) return released;
  mirror ??= readPublicFile<MirrorManifest>(`${MIRROR_PATH}manifest.json`).catch(() => undefined);
  return checked(linkFromMirror(await mirror, platform));
}
