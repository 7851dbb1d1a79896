/*
 * Finds where the device is and words its failures in the user's language. `bestPosition` calls
 * `readPosition` up to `POSITION_SAMPLES` times with pauses between, and stops early at a good
 * reading or a refusal.
 */
import { lang } from './language.ts';
import { pause } from './time/pause.ts';

export const POSITION_SAMPLES = 3;
const PAUSE_MS = 900;
const STALE_AFTER_MS = 30_000;
const PERMISSION_DENIED = 1;

export const isFresh = ({ timestamp }: GeolocationPosition) => Date.now() - timestamp <= STALE_AFTER_MS;

/**
 * Errors resolve too, so a caller needs no `catch` but must look for `code` to tell them from a
 * position.
 */
export function readPosition(): Promise<GeolocationPosition | GeolocationPositionError> {
  // A `maximumAge` of 0 asks for a new reading instead of a cached one.
  const options = { enableHighAccuracy: true, timeout: 25_000, maximumAge: 0 };
  return new Promise((resolve) => navigator.geolocation.getCurrentPosition(resolve, resolve, options));
}

/** Asks until a reading is fresh and exact enough. Otherwise it gives the best fresh one, the device's error, or nothing. */
export async function bestPosition(
  mostErrorM: number,
  onAttempt?: (attempt: number) => void,
): Promise<GeolocationPosition | GeolocationPositionError | undefined> {
  let best: GeolocationPosition | undefined;
  for (let attempt = 1; attempt <= POSITION_SAMPLES; attempt += 1) {
    if (attempt > 1) await pause(PAUSE_MS);
    onAttempt?.(attempt);
    const reading = await readPosition();
    if ('code' in reading) {
      // Asking again does not undo a refusal, so it ends the loop at once. Other errors before the
      // last attempt are passed over.
      if (reading.code === PERMISSION_DENIED || attempt === POSITION_SAMPLES) return reading;
    } else if (isFresh(reading)) {
      if (reading.coords.accuracy <= mostErrorM) return reading;
      // With 20 metres allowed, readings of 80, 35 and 50 give the one of 35. `Infinity` lets the
      // first fresh one in.
      if (reading.coords.accuracy < (best?.coords.accuracy ?? Infinity)) best = reading;
    }
  }
  return best;
}

/** Browsers word these for developers, in English. */
export function positionProblem({ code }: GeolocationPositionError): string {
  if (code === PERMISSION_DENIED)
    return lang(
      'This page may not see where you are. Allow “Location” for it in your browser’s site settings, then try again.',
      'Ukurasa huu hauruhusiwi kuona mahali ulipo. Ruhusu “Mahali” (Location) kwenye mipangilio ya tovuti ya kivinjari chako, kisha ujaribu tena.',
    );
  return lang(
    'Your device did not find where you are. Switch on its location (GPS), move into the open and try again.',
    'Kifaa chako hakikupata mahali ulipo. Washa GPS (Location), sogea mahali pa wazi kisha ujaribu tena.',
  );
}
