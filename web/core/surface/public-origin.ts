import { deployment } from '../deployment.ts';

/** Where the system is found from outside this page: by the system browser, or by whoever gets a link. */
export function publicOrigin(): string {
  // A shell's own origin means nothing elsewhere.
  const site = deployment.publicWebUrl || globalThis.VexlaHostRuntime?.serverUrl;
  return URL.parse(site ?? '')?.origin ?? location.origin;
}
