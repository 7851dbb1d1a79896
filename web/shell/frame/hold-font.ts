import { afterFirstReads } from '#core/page-reads.ts';

/** A kept script takes a few milliseconds; one that took this long came over a slow link. */
const SLOW_SCRIPT_MS = 500;

/** The font weighs more than most lists. On a slow link the device's own stands in until the page has its data. */
export async function holdFontOnSlowLink(): Promise<void> {
  const files = performance.getEntriesByType('resource');
  if (!files.some(({ name, duration }) => name.endsWith('.js') && duration > SLOW_SCRIPT_MS)) return;
  const { style } = document.documentElement;
  style.setProperty('--font', 'var(--font-system)');
  await afterFirstReads();
  style.removeProperty('--font');
}
