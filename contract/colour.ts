/*
 * Converts colours between hex text and hue, saturation and lightness, and measures the contrast
 * of two colours. Hex text is split by `channelsOf` and put together by `fromChannels`, so both
 * directions of the conversion and the luminance share one format. Hue is in degrees, saturation
 * and lightness are percentages, and nothing is stored between calls.
 */
import { clamp } from './numbers.ts';

export const READABLE_CONTRAST = 4.5;

/**
 * Needs whole numbers from 0 to 255: a fraction would leave a point in the hex text. The padding
 * keeps two digits each, so 5 gives `05`.
 */
export function fromChannels(channels: readonly number[]): string {
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

/** Red, green and blue from 0 to 255. Short forms double their digits, and an alpha is ignored. */
export function channelsOf(colour: string): number[] {
  // `#abc` becomes `aabbcc`, and `#abcd` becomes `aabbccdd`, whose last pair is never read.
  const digits = colour.length < 7 ? colour.slice(1).replaceAll(/./g, '$&$&') : colour.slice(1);
  return [0, 2, 4].map((start) => Number.parseInt(digits.slice(start, start + 2), 16));
}

export function toHsl(colour: string) {
  const [red = 0, green = 0, blue = 0] = channelsOf(colour).map((channel) => channel / 255);
  const most = Math.max(red, green, blue);
  const spread = most - Math.min(red, green, blue);
  const lightness = most - spread / 2;
  // A grey has no hue, and going on would divide by zero.
  if (spread === 0) return { hue: 0, saturation: 0, lightness: lightness * 100 };

  let sector = (red - green) / spread + 4;
  // The 6 keeps the sector positive when blue exceeds green: `#ff00ff` gives (0 - 1) / 1 + 6 = 5,
  // so a hue of 300.
  if (most === red) sector = (green - blue) / spread + 6;
  else if (most === green) sector = (blue - red) / spread + 2;
  return {
    hue: (sector % 6) * 60,
    saturation: (spread / (1 - Math.abs(2 * lightness - 1))) * 100,
    lightness: lightness * 100,
  };
}

export function toHex(hue: number, saturation: number, lightness: number): string {
  const reach = (saturation * Math.min(lightness, 100 - lightness)) / 100;
  // The offsets stand for red, green and blue. For hue 0, saturation 100 and lightness 50, `reach`
  // is 50 and the turns 0, 8 and 4 clamp to -1, 1 and 1, which gives `#ff0000`.
  const channels = [0, 8, 4].map((offset) => {
    const turn = (offset + hue / 30) % 12;
    return Math.round(((lightness - reach * clamp(Math.min(turn - 3, 9 - turn), -1, 1)) / 100) * 255);
  });
  return fromChannels(channels);
}

function luminance(colour: string): number {
  const [red = 0, green = 0, blue = 0] = channelsOf(colour).map((channel) =>
    channel <= 10 ? channel / 255 / 12.92 : ((channel / 255 + 0.055) / 1.055) ** 2.4,
  );
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** From 1 for equal colours to 21 for black on white. */
export function contrastRatio(first: string, second: string): number {
  // The 0.05 keeps black from dividing by zero: white over black is 1.05 / 0.05 = 21. The larger
  // of the ratio and its inverse makes the order of the arguments irrelevant.
  const ratio = (luminance(first) + 0.05) / (luminance(second) + 0.05);
  return Math.max(ratio, 1 / ratio);
}
