import { normalizeLatLng, pointText } from '#contract/farming/map/coordinates.ts';
import type { Point } from '#contract/farming/map/geometry.ts';
import { lang } from '#core/language.ts';

const SAMPLES = 3;
const PAUSE_MS = 900;
const STALE_AFTER_MS = 30_000;
const PERMISSION_DENIED = 1;

/** A boundary is walked to within a few paces; a project only needs to be found. */
export const MOST_ERROR_M = { boundary: 25, project: 50 };

export interface Fix {
  point: Point | undefined;
  accuracyM: number;
  isFresh: boolean;
}

export function fixOf({ coords, timestamp }: GeolocationPosition): Fix {
  return {
    point: normalizeLatLng(coords.latitude, coords.longitude),
    accuracyM: coords.accuracy,
    isFresh: Date.now() - timestamp <= STALE_AFTER_MS,
  };
}

export const accuracyText = (metres: number) => `+/- ${Math.round(metres)} m`;
export const locationFailed = (reason: string) =>
  lang('Location failed: ', 'Kupata mahali kumeshindikana: ') +
  (reason || lang('Unable to read device GPS.', 'GPS ya kifaa haisomeki.'));

export function readPosition(): Promise<GeolocationPosition | GeolocationPositionError> {
  const options = { enableHighAccuracy: true, timeout: 25_000, maximumAge: 0 };
  return new Promise((resolve) => navigator.geolocation.getCurrentPosition(resolve, resolve, options));
}

function tooRough({ accuracyM, point }: Fix, use: keyof typeof MOST_ERROR_M): string {
  const [most, found] = [MOST_ERROR_M[use], accuracyText(accuracyM)];
  const at = point ? pointText(point) : '';
  return lang(
    `Only device GPS fixes within ${most} m are accepted. Browser returned ${found}${at && ` at ${at}`}, so it was not ${use === 'boundary' ? 'added' : 'applied'}.`,
    `GPS ya ndani ya m ${most} pekee inakubaliwa. Kivinjari kimetoa ${found}${at && ` kwenye ${at}`}, kwa hiyo haikutumika.`,
  );
}

/** Asks until a reading is fresh and exact enough, or says why none was. */
export async function sampleDeviceGps(
  use: keyof typeof MOST_ERROR_M,
  onProgress: (text: string) => void,
): Promise<Fix | { failure: string; isTooRough?: boolean }> {
  let best: Fix | undefined;
  for (let attempt = 1; attempt <= SAMPLES; attempt += 1) {
    if (attempt > 1) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    onProgress(
      lang(
        `Requesting high-accuracy device GPS... sample ${attempt} of ${SAMPLES}`,
        `Inatafuta GPS sahihi ya kifaa... jaribio ${attempt} kati ya ${SAMPLES}`,
      ),
    );
    const reading = await readPosition();
    if ('code' in reading) {
      if (reading.code === PERMISSION_DENIED || attempt === SAMPLES)
        return { failure: locationFailed(reading.message) };
      continue;
    }
    const fix = fixOf(reading);
    if (fix.isFresh && fix.accuracyM <= MOST_ERROR_M[use]) return fix;
    if (fix.isFresh && fix.accuracyM < (best?.accuracyM ?? Infinity)) best = fix;
  }
  if (best) return { failure: tooRough(best, use), isTooRough: true };
  return { failure: locationFailed(lang('No fresh device GPS fix was returned.', 'Kifaa hakikutoa GPS mpya.')) };
}
