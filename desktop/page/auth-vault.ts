import {
  applySnapshot,
  parseVault,
  serializeVault,
  shouldPersistKey,
  shouldRestore,
  snapshotFromStorage,
} from '#contract/app/auth-snapshot.ts';
import { DESKTOP_CHANNELS } from '#contract/app/desktop-bridge.ts';
import type { PageLink } from '../host/desktop-host.ts';

const localSession = () => snapshotFromStorage((key) => localStorage.getItem(key));

/** Blocks until the file is written, so that a sign-out cannot be overtaken by the next page's restore. */
export function syncAuthVault(link: PageLink): void {
  link.sendSync(DESKTOP_CHANNELS.writeVault, serializeVault(localSession()));
}

/** Puts the kept session back before the page's own scripts look for one, then keeps the vault current. */
export function installAuthVault(link: PageLink): void {
  const kept = parseVault(link.sendSync(DESKTOP_CHANNELS.readVault));
  if (shouldRestore(localSession(), kept)) applySnapshot((key, value) => localStorage.setItem(key, value), kept);

  // This script cannot see the page's own writes, which the page reports through the bridge. It catches
  // up on the rest here. Storage that was merely emptied is not a sign-out: that is what the vault is for.
  function keepSignedInSession() {
    if (localSession()['vexla-auth-token']) syncAuthVault(link);
  }
  keepSignedInSession();
  addEventListener('pagehide', keepSignedInSession);
  addEventListener('storage', ({ key }) => {
    if (shouldPersistKey(key)) syncAuthVault(link);
  });
}
