import { BRAND_COLOUR_KEY } from '#core/brand/brand-keys.ts';
import { applyBrandColors, claimBrandCache } from '#core/brand/paint-brand.ts';
import { leaveForeignFrame } from '#core/session/foreign-frame.ts';
import { isPublicPage, prefetchSession } from '#core/session/session-check.ts';
// Runs inline in every page's head, before the first paint. Keep it tiny.
import { markAppearance, storedDensity, storedTheme } from '#core/storage/appearance-storage.ts';
import { markLanguage, storedLanguage } from '#core/storage/language-storage.ts';
import { readStored } from '#core/storage/storage.ts';
import { startNamedSection } from './sections/head-start.ts';

function startPage(): void {
  // First of all, because the page's data waits for this answer.
  if (!isPublicPage()) prefetchSession();
  markLanguage(storedLanguage());
  markAppearance(storedTheme(), storedDensity());
  globalThis.__vexlaPaintBrand = applyBrandColors;
  if (!isPublicPage()) {
    claimBrandCache();
    applyBrandColors(readStored(BRAND_COLOUR_KEY));
  }
  startNamedSection();
}

if (!leaveForeignFrame(storedLanguage() === 'sw' ? 'Fungua Vexla' : 'Open Vexla')) startPage();
