import { channelsOf, contrastRatio, fromChannels, READABLE_CONTRAST, toHex, toHsl } from '../colour.ts';
import { clamp } from '../numbers.ts';

const FALLBACK = '#408dfb';
const DARK_TEXT = '#111827';
const LIGHT_TEXT = '#ffffff';

/** How far round the colour wheel each stands from the primary. */
const TURNS = { primaryColor: 0, accentColor: 120, secondaryColor: 150 };

export type BrandColour = keyof typeof TURNS;

/** `#ABC` gives `#aabbcc`; anything but three or six digits gives nothing. */
export function normalizeHex(text: string | null | undefined): string | undefined {
  const colour = text?.trim() ?? '';
  return /^#(?:[\da-f]{3}){1,2}$/iu.test(colour) ? fromChannels(channelsOf(colour)) : undefined;
}

/** The three brand colours that go with the chosen one, which itself stays as chosen. */
export function harmonise(source: BrandColour, text: string): Record<BrandColour, string> {
  const chosen = normalizeHex(text) ?? FALLBACK;
  const given = toHsl(chosen);
  const saturation = clamp(Math.round(given.saturation), 58, 88);
  const lightness = clamp(Math.round(given.lightness), 42, 58);
  const hueOf = (colour: BrandColour) => (Math.round(given.hue) + 360 - TURNS[source] + TURNS[colour]) % 360;
  return {
    primaryColor: toHex(hueOf('primaryColor'), saturation, clamp(lightness, 42, 56)),
    accentColor: toHex(hueOf('accentColor'), clamp(saturation + 4, 62, 92), clamp(lightness, 45, 56)),
    secondaryColor: toHex(hueOf('secondaryColor'), clamp(saturation - 6, 52, 82), clamp(lightness - 4, 36, 48)),
    [source]: chosen,
  };
}

export function readableTextColour(background: string, preferred?: string): string {
  const [ground, wanted] = [normalizeHex(background), normalizeHex(preferred)];
  if (!ground) return wanted ?? LIGHT_TEXT;
  if (wanted && contrastRatio(ground, wanted) >= READABLE_CONTRAST) return wanted;
  return contrastRatio(ground, DARK_TEXT) >= contrastRatio(ground, LIGHT_TEXT) ? DARK_TEXT : LIGHT_TEXT;
}

/** `weight` is the share of the second colour. */
export function mixHex(first: string, second: string, weight: number): string {
  const [from, to] = [normalizeHex(first), normalizeHex(second)];
  if (!from || !to) return from ?? to ?? DARK_TEXT;
  const share = Number.isNaN(weight) ? 0.5 : clamp(weight, 0, 1);
  const target = channelsOf(to);
  return fromChannels(
    channelsOf(from).map((channel, index) => Math.round(channel + ((target[index] ?? 0) - channel) * share)),
  );
}
