/*
 * Fetches one device position that is exact enough for its use, or a translated reason why there
 * is none. The limit for the use goes to the sampling call and is then tested again on the reading
 * that comes back, so a poor best reading ends as a refusal and not as a fix.
 */
import { normalizeLatLng, pointText } from '#contract/farming/map/coordinates.ts';
import type { Point } from '#contract/farming/map/geometry.ts';
import { bestPosition, isFresh, POSITION_SAMPLES, positionProblem } from '#core/device-position.ts';
import { lang } from '#core/language.ts';

/** A boundary is walked to within a few paces; a project only needs to be found. */
export const MOST_ERROR_M = { boundary: 25, project: 50 };

export interface Fix {
  /**
   * May be undefined even in a fix whose accuracy passes, since only the accuracy is tested below;
   * check it before use.
   */
  point: Point | undefined;
  accuracyM: number;
  isFresh: boolean;
}

export function fixOf(position: GeolocationPosition): Fix {
  const { coords } = position;
  return {
    point: normalizeLatLng(coords.latitude, coords.longitude),
    accuracyM: coords.accuracy,
    isFresh: isFresh(position),
  };
}

export const accuracyText = (metres: number) => `+/- ${Math.round(metres)} m`;
export const locationFailed = (reason: string) =>
  lang('Location failed: ', 'Imeshindwa kupata mahali ulipo: ') + reason;

function tooRough({ accuracyM, point }: Fix, use: keyof typeof MOST_ERROR_M): string {
  const [most, found] = [MOST_ERROR_M[use], accuracyText(accuracyM)];
  // When there is no point this is empty, and the message then leaves out its "at" part too.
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
  const reading = await bestPosition(MOST_ERROR_M[use], (attempt) =>
    onProgress(
      lang(
        `Requesting high-accuracy device GPS... sample ${attempt} of ${POSITION_SAMPLES}`,
        `Inatafuta GPS sahihi ya kifaa... jaribio ${attempt} kati ya ${POSITION_SAMPLES}`,
      ),
    ),
  );
  if (!reading)
    return { failure: locationFailed(lang('No fresh device GPS fix was returned.', 'Kifaa hakikutoa GPS mpya.')) };
  // A geolocation error carries a code and a position does not, which tells the two apart.
  if ('code' in reading) return { failure: locationFailed(positionProblem(reading)) };
  const fix = fixOf(reading);
  // The limit itself passes: for a boundary 25 m is accepted, while 25.4 m is refused although the
  // message rounds it to 25. Only this failure sets isTooRough, so a caller can tell a poor
  // reading from none.
  return fix.accuracyM <= MOST_ERROR_M[use] ? fix : { failure: tooRough(fix, use), isTooRough: true };
}
