import { signal } from '@preact/signals';
import { deployment } from '#core/deployment.ts';
import { pause } from '../time/pause.ts';

const PROBE_TIMEOUT_MS = 5000;
const PROBE_PAUSE_MS = 1200;

/** Set while the screen on show can do its work without a network, so that no notice covers it. */
export const worksOffline = signal(false);

function probeOrigins(): string[] {
  const publicHost = deployment.publicWebUrl || globalThis.VexlaHostRuntime?.serverUrl || location.href;
  return /^https?:$/.test(location.protocol) ? [location.origin, publicHost] : [publicHost];
}

/** Any reply at all, a 404 too, shows that the network is there. */
export async function probe(attempt = 0): Promise<boolean> {
  const origins = probeOrigins();
  try {
    await fetch(new URL(`/favicon.ico?nc=${Date.now()}`, origins[attempt % origins.length]), {
      method: 'HEAD',
      mode: 'no-cors',
      cache: 'no-store',
      signal: AbortSignal.timeout(PROBE_TIMEOUT_MS),
    });
    return true;
  } catch {
    return false;
  }
}

/** One slow reply never declares the app offline: every address is tried, and then the first once more. */
export async function checkConnectivity(): Promise<boolean> {
  if (!navigator.onLine) return false;
  for (let attempt = 0; attempt <= probeOrigins().length; attempt += 1) {
    if (attempt > 0) await pause(PROBE_PAUSE_MS);
    if (await probe(attempt)) return true;
  }
  return false;
}
