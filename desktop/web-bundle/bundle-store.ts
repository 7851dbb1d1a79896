import { createHash } from 'node:crypto';
import { existsSync, readdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import { reasonText } from '../loose-values.ts';
import { readJsonFile, writeFileAtomically } from '../user-files.ts';
import { type BundleState, normalizeState, planStartup, restartOffer, shouldDownload } from './bundle-state.ts';

export type BundleStore = ReturnType<typeof openBundleStore>;

/** The feed chooses the version, so the digest keeps `..` and two look-alike versions from naming one folder. */
function bundleDirName(version: string): string {
  const digest = createHash('sha256').update(version).digest('hex').slice(0, 12);
  return `${version.replaceAll(/[^\w.-]/g, '_').slice(0, 48)}-${digest}`;
}

function removeQuietly(target: string): void {
  try {
    rmSync(target, { recursive: true, force: true });
  } catch {
    // A locked file is removed at a later start.
  }
}

export function openBundleStore(userData: string, appVersion: string) {
  const stateFile = path.join(userData, 'web-ota/state.json');
  const bundlesFolder = path.join(userData, 'web-ota/bundles');
  let state = normalizeState(readJsonFile(stateFile), appVersion);

  const bundlePath = (version: string) => path.join(bundlesFolder, bundleDirName(version));
  const hasBundle = (version: string) => existsSync(bundlePath(version));

  function saveState(next: BundleState): void {
    writeFileAtomically(stateFile, JSON.stringify(next));
    state = next;
  }

  /** A full disk must not keep the window from opening. Answers whether the state reached the file. */
  function adoptState(next: BundleState): boolean {
    try {
      saveState(next);
      return true;
    } catch (error) {
      console.warn('[web-ota] could not write the state:', reasonText(error));
      state = next;
      return false;
    }
  }

  function pruneBundles(): void {
    const kept = [state.active, state.pending].map((bundle) => bundle && bundleDirName(bundle.version));
    try {
      for (const name of readdirSync(bundlesFolder)) {
        if (!kept.includes(name)) removeQuietly(path.join(bundlesFolder, name));
      }
    } catch {
      // No bundle has been downloaded yet.
    }
  }

  /** Called once: the pages of a running window are never replaced. */
  function resolveWebRoot(installerWebRoot: string): string {
    const plan = planStartup(state, appVersion, hasBundle);
    for (const note of plan.notes) console.info('[web-ota]', note);
    if (plan.discard) removeQuietly(plan.discard === 'all' ? bundlesFolder : bundlePath(plan.discard));
    if (adoptState(plan.state)) pruneBundles();

    const webRoot = plan.use === 'ota' ? bundlePath(plan.version) : installerWebRoot;
    console.info(`[web-ota] serving ${plan.version} from ${webRoot}`);
    return webRoot;
  }

  return {
    bundlePath,
    resolveWebRoot,
    currentWebVersion: () => ({
      source: state.active ? 'bundle' : 'installer',
      version: state.active?.version ?? appVersion,
    }),
    confirmActiveBundle(): void {
      if (state.active?.confirmed === false) adoptState({ ...state, active: { ...state.active, confirmed: true } });
    },
    wants: (offeredVersion: string) => shouldDownload(state, offeredVersion, appVersion),
    markPending(version: string): void {
      saveState({ ...state, pending: { version } });
      pruneBundles();
    },
    restartOffer: () => restartOffer(state, appVersion, hasBundle),
  };
}
