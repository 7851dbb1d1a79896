import { afterFirstReads } from '#core/requests/page-reads.ts';

/** A kept script takes a few milliseconds; one that took this long came over a slow link. */
const SLOW_SCRIPT_MS = 500;

/**
 * The font weighs more than most lists. On a slow link the device's own stands in until the page has its data.
 * Otherwise it is asked for before anything is drawn, so that the page is laid out only once.
 */
export async function loadFontInTurn(): Promise<void> {
  const files = performance.getEntriesByType('resource');
  if (!files.some(({ name, duration }) => name.endsWith('.js') && duration > SLOW_SCRIPT_MS)) {
    await document.fonts.load('1em "Inter Variable"').catch(() => {});
    return;
  }
  const { style } = document.documentElement;
  style.setProperty('--font', 'var(--font-system)');
  await afterFirstReads();
  style.removeProperty('--font');
}
