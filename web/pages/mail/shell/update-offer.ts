/*
 * Weighs a version hint and a release policy against the installed version and returns an offer or
 * nothing. The installer address is chosen and checked first, so even a forced update cannot get
 * past those checks.
 */
import type { UpdatePolicy } from '#contract/releases/installers.ts';

const OTHER_APPS = /Business|Solvane|Portal|_POS/i;

export interface VersionHint {
  android?: string;
  version?: string;
  downloadUrl?: string;
}

export interface UpdateOffer {
  currentVersion: string;
  latestVersion: string;
  downloadUrl: string;
}

/** Unlike `isOlderVersion`, it counts every piece and takes `1.2.0-beta` for `1.2.0`. */
function compareSemver(one: string, other: string): number {
  const pieces = (version: string) => version.split(/[.+-]/).map((piece) => Number.parseInt(piece, 10) || 0);
  const [left, right] = [pieces(one), pieces(other)];
  // Joining both lists gives enough places for the longer one, and a missing piece counts as 0.
  // For 1.10.0 against 1.9.0 the steps begin 0, 1, so the result is 1.
  const steps = [...left, ...right].map((_, index) => (left[index] ?? 0) - (right[index] ?? 0));
  return Math.sign(steps.find((step) => step !== 0) ?? 0);
}

export function updateOffer(
  currentVersion: string,
  { hint, policy, defaultUrl }: { hint: VersionHint; policy: UpdatePolicy; defaultUrl: string },
): UpdateOffer | undefined {
  if (policy.product && policy.product !== 'mail') return undefined;
  const latest = (hint.android || hint.version)?.trim() ?? '';
  // A policy that names no product may still force an update, but its address is not used.
  const downloadUrl = (policy.product && policy.downloadUrl) || hint.downloadUrl || defaultUrl;
  const isOtherApp = OTHER_APPS.test(downloadUrl) && !/Vexla_Mail/i.test(downloadUrl);
  // An installer is never taken over a connection that anyone could alter.
  if (isOtherApp || !downloadUrl.startsWith('https://')) return undefined;
  // An empty latest version reads as 0, so without force it yields no offer.
  if (policy.forceUpdate !== true && compareSemver(latest, currentVersion) <= 0) return undefined;
  return { currentVersion, latestVersion: latest || (policy.minVersion ?? ''), downloadUrl };
}
