import { DESKTOP_APP_SCHEME, IPHONE_APP_SCHEME } from '#contract/app/app-schemes.ts';
import { isOurOriginUrl } from '#core/session/fetch/own-origin.ts';

const APP_ORIGIN = new RegExp(`^(${DESKTOP_APP_SCHEME}|${IPHONE_APP_SCHEME})://`);

/** Another site shows this page in a frame, where it could lay its own buttons over ours and have them pressed. */
export function isInForeignFrame(): boolean {
  if (window === window.top) return false;
  // Firefox does not tell, but names the page around the frame.
  const around = location.ancestorOrigins ? [...location.ancestorOrigins] : [document.referrer];
  return !around.every((origin) => APP_ORIGIN.test(origin) || isOurOriginUrl(origin));
}
