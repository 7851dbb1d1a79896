/*
 * Starts the work that belongs to a native shell: it publishes the plugin helpers as one global,
 * watches the connection and the app's events, and checks for updates. Where
 * `detectCapacitorSurface` finds no shell, it stops before any of this.
 */
import { getAppProofHeaders } from '#core/surface/app-proof.ts';
import { flushDiagnostics, recordDiagnostic } from '#core/surface/diagnostics.ts';
import { keychainClearAll } from '#core/surface/keychain.ts';
import { notificationsLocal } from '#core/surface/local-notifications.ts';
import { attachAppListener, attachNetworkListener } from '#core/surface/native-listeners.ts';
import { checkOnce } from '#core/surface/phone-updates.ts';
import { getProductId } from '#core/surface/product.ts';
import { startSmsOtpAutofill } from '#core/surface/sms-autofill.ts';
import { detectCapacitorSurface } from '#core/surface/surface.ts';
import { watchConnection } from './offline-overlay.tsx';
import { enforceForceUpdate } from './update-gate.tsx';

const VexlaCapacitor = {
  getAppProofHeaders,
  getProductId,
  startSmsOtpAutofill,
  notificationsLocal,
  recordDiagnostic,
  flushDiagnostics,
  keychainClearAll,
};

/** What only the phone and desktop shells need. On the desktop, which has no plugins, most of it does nothing. */
export function startInstalledApp(): void {
  if (!detectCapacitorSurface()) return;
  Object.assign(globalThis, { VexlaCapacitor });

  watchConnection();
  // None of these is awaited, so a slow listener does not hold back the update checks. `checkOnce`
  // is called now and again at each call from the app listener.
  void attachNetworkListener();
  void attachAppListener(() => void checkOnce());
  void checkOnce();
  void enforceForceUpdate();
}
