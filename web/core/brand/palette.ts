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

const READABLE_CONTRAST = 4.5;

export function isColour(text: string | null | undefined): text is string {
  return /^#[\da-f]{3,8}$/i.test(text ?? '');
}

/** Red, green and blue from 0 to 255. Short forms double their digits, and an alpha is ignored. */
function channelsOf(colour: string): number[] {
  const digits = colour.length < 7 ? colour.slice(1).replaceAll(/./g, '$&$&') : colour.slice(1);
  return [0, 2, 4].map((start) => Number.parseInt(digits.slice(start, start + 2), 16));
}

export function toHsl(colour: string) {
  const [red = 0, green = 0, blue = 0] = channelsOf(colour).map((channel) => channel / 255);
  const most = Math.max(red, green, blue);
  const spread = most - Math.min(red, green, blue);
  const lightness = most - spread / 2;
  if (spread === 0) return { hue: 0, saturation: 0, lightness: lightness * 100 };

  let sector = (red - green) / spread + 4;
  if (most === red) sector = (green - blue) / spread + 6;
  else if (most === green) sector = (blue - red) / spread + 2;
  return {
    hue: (sector % 6) * 60,
    saturation: (spread / (1 - Math.abs(2 * lightness - 1))) * 100,
    lightness: lightness * 100,
  };
}

function toHex(hue: number, saturation: number, lightness: number): string {
  const reach = (saturation * Math.min(lightness, 100 - lightness)) / 100;
  const channels = [0, 8, 4].map((offset) => {
    const turn = (offset + hue / 30) % 12;
    return Math.round(((lightness - reach * clamp(Math.min(turn - 3, 9 - turn), -1, 1)) / 100) * 255);
  });
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

function contrastWithWhite(colour: string): number {
  const [red = 0, green = 0, blue = 0] = channelsOf(colour).map((channel) =>
    channel <= 10 ? channel / 255 / 12.92 : ((channel / 255 + 0.055) / 1.055) ** 2.4,
  );
  return 1.05 / (0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05);
}

/** Keeps the brand's hue, and bounds its saturation and lightness so that any colour works as an accent. */
export function generatePalette(colour: string, isDark: boolean): Palette {
  const given = toHsl(colour);
  const saturation = clamp(given.saturation, 30, 85);
  const lightness = isDark ? clamp(given.lightness, 55, 75) : clamp(given.lightness, 30, 55);
  const primary = toHex(given.hue, saturation, lightness);
  const rgb = channelsOf(primary).join(',');
  return {
    primary,
    deep: toHex(given.hue, saturation, Math.max(isDark ? 40 : 20, lightness - 12)),
    soft: toHex(given.hue, Math.min(isDark ? 40 : 60, saturation), isDark ? 18 : 95),
    link: isDark ? toHex(given.hue, saturation, Math.min(75, lightness + 8)) : primary,
    textOnPrimary: contrastWithWhite(primary) < READABLE_CONTRAST ? '#1a1a1a' : '#ffffff',
    rgb,
    sidebarActiveBg: `rgba(${isDark ? rgb : '255,255,255'},0.18)`,
  };
}
