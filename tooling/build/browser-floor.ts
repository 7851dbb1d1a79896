/** The oldest browsers that the pages run in: the last Chrome for Windows 7 and 8, and the last iOS for an iPhone 8. */
export const BROWSER_FLOOR = ['chrome109', 'safari16.4'];

// The scripts below are written out, not bundled: the oldest browser of all must still be able to read them.

/** The unit `lh` came with exactly Chromium 109 and Safari 16.4. */
const MEETS_FLOOR = `window.CSS&&CSS.supports('height','1lh')&&CSS.supports('selector(:has(*))')`;

/** The last arrivals among `web/core/polyfills.ts`: a browser that has these has the rest. */
const NEEDS_NO_POLYFILLS = 'RegExp.escape&&Promise.try&&URL.parse&&self.Iterator';

const TOO_OLD = [
  '<body style="margin:15% 24px;font:18px/1.5 sans-serif;text-align:center">',
  '<p lang="en">This browser is too old for Vexla Business: please update it, or use Chrome 109, Safari 16.4 or newer.</p>',
  '<p lang="sw">Kivinjari hiki ni cha zamani mno kwa Vexla Business: tafadhali kisasishe, au tumia Chrome 109, Safari 16.4 au toleo jipya zaidi.</p>',
  // The rest of the page becomes hidden text, so none of it loads or runs.
  '<plaintext style="display:none">',
].join('');

/** A page's first script. It writes into the page, since only that holds back the scripts after it. */
export function browserCheck(polyfillsAddress: string): string {
  const polyfills = String.raw`<script src=${polyfillsAddress}><\/script>`;
  return `if(!(${MEETS_FLOOR}))document.write('${TOO_OLD}');else if(!(${NEEDS_NO_POLYFILLS}))document.write('${polyfills}')`;
}

/** The same for a worker, to stand before its code. */
export function workerCheck(polyfillsAddress: string): string {
  return `if(!(${NEEDS_NO_POLYFILLS}))importScripts('${polyfillsAddress}');`;
}
