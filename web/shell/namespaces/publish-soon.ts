const SETTLE_MS = 1500;

/** No screen needs the published names, so they wait until the page has had the network to itself. */
export function publishNamespacesSoon(loadPageNames?: () => Promise<object>): void {
  async function publishAll() {
    const [foundations, pageNames] = await Promise.all([import('./foundations.ts'), loadPageNames?.()]);
    foundations.publish();
    Object.assign(globalThis, pageNames);
  }
  // Offline a file may be missing, and the page is none the worse for it.
  setTimeout(() => publishAll().catch(() => {}), SETTLE_MS);
}
