const SETTLE_MS = 1500;

/** No screen needs the published names, so they wait until the page has had the network to itself. */
export function publishNamespacesSoon(): void {
  // Offline the file may be missing, and the page is none the worse for it.
  setTimeout(() => import('./foundations.ts').then(({ publish }) => publish()).catch(() => {}), SETTLE_MS);
}
