/*
 * Builds the headers by which a sign-in names the installed app it comes from. A native shell
 * takes precedence and brings its device id from the keychain module; a standalone page uses an id
 * in local storage instead.
 */
import { readStored, writeStored } from '#core/storage/storage.ts';
import { randomUuid } from '#core/uuid.ts';
import { detectCapacitorSurface, isStandalone } from './surface.ts';

const WEB_APP_DEVICE_KEY = 'vexla-pwa-device-id';
const SHORTEST_DEVICE_ID = 16;

function webAppDeviceId(): string {
  const stored = readStored(WEB_APP_DEVICE_KEY) ?? '';
  if (stored.length >= SHORTEST_DEVICE_ID) return stored;
  // Without its hyphens a UUID has 32 characters, so it passes the length check on the next call,
  // while a shorter leftover is replaced.
  const minted = randomUuid().replaceAll('-', '');
  writeStored(WEB_APP_DEVICE_KEY, minted);
  return minted;
}

export function webAppProofHeaders(): Record<string, string> {
  return { 'X-Vexla-App-Shell': 'pwa', 'X-Vexla-App-Device-Id': webAppDeviceId() };
}

/**
 * Shows the server that a sign-in comes from an installed app; null in a plain browser tab.
 * Rejects when a phone's keychain fails.
 */
export async function getAppProofHeaders(): Promise<Record<string, string> | null> {
  const surface = detectCapacitorSurface();
  if (!surface) return isStandalone() ? webAppProofHeaders() : null;

  const [{ getOrCreateDeviceId }, { getSmsOtpAppHash }] = await Promise.all([
    import('./keychain.ts'),
    import('./sms-autofill.ts'),
  ]);
  const deviceId = await getOrCreateDeviceId();
  const smsHash = await getSmsOtpAppHash();
  // Spreading an empty hash adds nothing, so that header is then absent.
  return {
    'X-Vexla-App-Shell': surface.platform,
    'X-Vexla-App-Device-Id': deviceId,
    ...(smsHash && { 'X-Vexla-App-Sms-Hash': smsHash }),
  };
}
