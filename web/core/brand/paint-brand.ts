import { toHsl } from '#contract/colour.ts';
import { storedTenantId } from '#core/session/session-keys.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { BRAND_COLOUR_KEY, LOGO_KEY } from './brand-keys.ts';
import { generatePalette, isColour, type Palette } from './palette.ts';

declare global {
  /** The brand last painted, for whatever draws on a canvas. */
  var __vexlaBrand: { hex: string; palette: Palette; isDark: boolean } | undefined;
  /** From the head script, so that a page's own scripts need no second copy of it. */
  var __vexlaPaintBrand: typeof applyBrandColors | undefined;
}

const BRAND_OWNER_KEY = 'vexla-brand-tenant';

/** The tokens derive the accent and its shades from `--brand`. A malformed colour changes nothing. */
export function applyBrandColors(hex: string | null | undefined): void {
  if (!isColour(hex)) return;
  const root = document.documentElement;
  const isDark = root.dataset.theme === 'dark';
  const palette = generatePalette(hex, isDark);
  root.style.setProperty('--brand', palette.primary);
  root.style.setProperty('--brand-hue', String(toHsl(hex).hue));
  // On a mid-tone such as #c45c4a neither white nor the palette's near-black is readable; black is.
  root.style.setProperty('--on-brand', palette.textOnPrimary === '#ffffff' ? '#fff' : '#000');
  globalThis.__vexlaBrand = { hex, palette, isDark };
}

/** The colour and logo are cached once for the whole browser, so those of another company are dropped first. */
export function claimBrandCache(): void {
  const tenantId = storedTenantId();
  if (tenantId && readStored(BRAND_OWNER_KEY) === tenantId) return;
  writeStored(BRAND_COLOUR_KEY, null);
  writeStored(LOGO_KEY, null);
  writeStored(BRAND_OWNER_KEY, tenantId || null);
}
