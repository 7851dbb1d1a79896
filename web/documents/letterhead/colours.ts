import { contrastRatio, READABLE_CONTRAST } from '#contract/colour.ts';
import { clamp } from '#contract/numbers.ts';

const HEX_COLOUR = /^#[\da-f]{6}$/i;

/** A colour as `#rrggbb`, or nothing when it is written any other way than in hex digits. */
export function hexColour(colour: unknown): string | undefined {
  if (typeof colour !== 'string') return undefined;
  const longForm = colour.trim().replace(/^#(\w)(\w)(\w)$/, '#$1$1$2$2$3$3');
  return HEX_COLOUR.test(longForm) ? longForm.toLowerCase() : undefined;
}

function channels(colour: string): number[] {
  return [1, 3, 5].map((start) => Number.parseInt(colour.slice(start, start + 2), 16));
}

export function readableTextColor(background: string): '#111111' | '#ffffff' {
  const [red = 0, green = 0, blue = 0] = channels(hexColour(background) ?? '#169956')
    .map((channel) => channel / 255)
    .map((share) => (share <= 0.039_28 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.62 ? '#111111' : '#ffffff';
}

/** Mixes a colour toward black: `#408dfb` by 0.25 is `#306abc`. */
export function shade(colour: string, amount: number): string {
  if (!HEX_COLOUR.test(colour)) return colour;
  const darker = channels(colour).map((channel) => clamp(Math.round(channel * (1 - amount)), 0, 255));
  return `#${darker.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

/** The accent as a ground for small print, darkened as far as its white text needs. */
function readableBand(accent: string, text: string): string {
  let amount = 0;
  while (amount < 1 && contrastRatio(shade(accent, amount), text) < READABLE_CONTRAST) amount += 0.05;
  return shade(accent, amount);
}

/** The colour properties that every printed page is styled from. */
export function accentProperties(accent: string): Record<string, string> {
  const onAccent = readableTextColor(accent);
  return {
    '--accent': accent,
    '--on-accent': onAccent,
    '--accent-band': readableBand(accent, onAccent),
    // A pale brand needs far more darkening before it reads as text on paper.
    '--accent-ink': shade(accent, onAccent === '#ffffff' ? 0.3 : 0.6),
    '--accent-wash': `${accent}14`,
  };
}
