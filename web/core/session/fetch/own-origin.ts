import { deployment } from '#core/deployment.ts';

export function isOurOriginUrl(address: string, ownHosts = deployment.ownHosts): boolean {
  if (!address) return false;
  try {
    // Resolved, never judged by its first characters: a browser takes `/\evil.example` to another host.
    const url = new URL(address, location.href);
    // A shell's own scheme has no comparable `origin`.
    if (url.protocol === location.protocol && url.host === location.host) return true;
    return ownHosts.some((host) => url.hostname === host || url.hostname.endsWith(`.${host}`));
  } catch {
    return false;
  }
}
