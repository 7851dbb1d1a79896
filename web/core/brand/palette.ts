/*
 * Derives a whole set of accent colours from one brand colour. `generatePalette` splits it into
 * hue, saturation and lightness, bounds the last two for the theme and builds the shades from the
 * result. It does not check its input; `isColour` is the test to run before it.
 */
import { channelsOf, contrastRatio, READABLE_CONTRAST, toHex, toHsl } from '#contract/colour.ts';
import { clamp } from '#contract/numbers.ts';

export interface Palette {
  primary: string;
  deep: string;
  soft: string;
  link: string;
  textOnPrimary: string;
  /** As `25,90,254`. */
  rgb: string;
  sidebarActiveBg: string;
}

export function isColour(text: string | null | undefined): text is string {
  return /^#[\da-f]{3,8}$/i.test(text ?? '');
}

/** Keeps the brand's hue, and bounds its saturation and lightness so that any colour works as an accent. */
export function generatePalette(colour: string, isDark: boolean): Palette {
  const given = toHsl(colour);
  // `#ff0` comes in with a saturation of 100 and leaves with 85. Its lightness of 50 stays in
  // light and rises to 55 in dark.
  const saturation = clamp(given.saturation, 30, 85);
  const lightness = isDark ? clamp(given.lightness, 55, 75) : clamp(given.lightness, 30, 55);
  const primary = toHex(given.hue, saturation, lightness);
  const rgb = channelsOf(primary).join(',');
  return {
    primary,
    deep: toHex(given.hue, saturation, Math.max(isDark ? 40 : 20, lightness - 12)),
    soft: toHex(given.hue, Math.min(isDark ? 40 : 60, saturation), isDark ? 18 : 95),
    link: isDark ? toHex(given.hue, saturation, Math.min(75, lightness + 8)) : primary,
    textOnPrimary: contrastRatio(primary, '#ffffff') < READABLE_CONTRAST ? '#1a1a1a' : '#ffffff',
    rgb,
    sidebarActiveBg: `rgba(${isDark ? rgb : '255,255,255'},0.18)`,
  };
}
