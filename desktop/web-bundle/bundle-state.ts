import { isOlderVersion } from '#contract/app/versions.ts';
import { memberOf, textOf } from '../loose-values.ts';

const BLOCKED_KEPT = 20;
const LAUNCHES_BEFORE_ROLLBACK = 2;

export interface BundleState {
  /** The installer version under which the state was written. */
  baseline: string;
  /** `confirmed` once a page has rendered from it. */
  active: { version: string; confirmed: boolean; launches: number } | null;
  /** Unpacked, and waiting for the next start. */
  pending: { version: string } | null;
  /** Rolled back, and never downloaded again. */
  blocked: string[];
}

export interface StartupPlan {
  state: BundleState;
  notes: string[];
  /** `all`, or the version of one bundle. */
  discard?: string;
  use: 'ota' | 'installer';
  version: string;
}

type HasBundle = (version: string) => boolean;

export function emptyState(appVersion: string): BundleState {
  return { baseline: appVersion, active: null, pending: null, blocked: [] };
}

function normalizeActive(raw: unknown): BundleState['active'] {
  const version = textOf(raw, 'version');
  const launches = memberOf(raw, 'launches');
  if (!version) return null;
  return {
    version,
    confirmed: memberOf(raw, 'confirmed') === true,
    launches: typeof launches === 'number' && Number.isFinite(launches) ? launches : 0,
  };
}

/** A truncated, hand-edited or older state file must never stop the start. */
export function normalizeState(raw: unknown, appVersion: string): BundleState {
  const baseline = memberOf(raw, 'baseline');
  const pendingVersion = textOf(memberOf(raw, 'pending'), 'version');
  const blocked = memberOf(raw, 'blocked');
  return {
    baseline: typeof baseline === 'string' ? baseline : appVersion,
    active: normalizeActive(memberOf(raw, 'active')),
    pending: pendingVersion ? { version: pendingVersion } : null,
    blocked: Array.isArray(blocked)
      ? blocked.filter((version) => typeof version === 'string').slice(-BLOCKED_KEPT)
      : [],
  };
}

function isUsableUpdate(state: BundleState, version: string, appVersion: string): boolean {
  return (
    version !== '' &&
    version !== state.active?.version &&
    !state.blocked.includes(version) &&
    !isOlderVersion(version, appVersion)
  );
}

const installerChanged = ({ baseline }: BundleState, appVersion: string) => baseline !== '' && baseline !== appVersion;

export function shouldDownload(state: BundleState, offeredVersion: string, appVersion: string): boolean {
  return offeredVersion !== state.pending?.version && isUsableUpdate(state, offeredVersion, appVersion);
}

/** The version that a restart would apply, or an empty text. */
export function restartOffer(state: BundleState, appVersion: string, hasBundle: HasBundle): string {
  const version = state.pending?.version ?? '';
  const applies = !installerChanged(state, appVersion) && isUsableUpdate(state, version, appVersion);
  return applies && hasBundle(version) ? version : '';
}

export function planStartup(stored: BundleState, appVersion: string, hasBundle: HasBundle): StartupPlan {
  const state = { ...emptyState(appVersion), blocked: stored.blocked };
  const installerPlan: StartupPlan = { state, notes: [], use: 'installer', version: appVersion };
  if (installerChanged(stored, appVersion)) {
    return { ...installerPlan, discard: 'all', notes: [`installer changed from ${stored.baseline} to ${appVersion}`] };
  }

  const promoted = restartOffer(stored, appVersion, hasBundle);
  const active = promoted ? { version: promoted, confirmed: false, launches: 0 } : stored.active;
  if (!active) return installerPlan;

  const { version, confirmed, launches } = active;
  if (isOlderVersion(version, appVersion) || !hasBundle(version)) {
    return { ...installerPlan, discard: version, notes: [`dropped ${version}: it is missing or too old`] };
  }
  if (!confirmed && launches >= LAUNCHES_BEFORE_ROLLBACK) {
    return {
      ...installerPlan,
      state: { ...state, blocked: [...state.blocked, version].slice(-BLOCKED_KEPT) },
      discard: version,
      notes: [`rolled back ${version}: no page ever rendered from it`],
    };
  }
  return {
    state: { ...state, active: { ...active, launches: launches + 1 } },
    notes: promoted ? [`activated ${version}`] : [],
    use: 'ota',
    version,
  };
}
