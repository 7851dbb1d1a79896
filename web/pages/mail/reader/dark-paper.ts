// Letters are written for white paper. These rules move their colours onto the dark theme's.
type Colour = [red: number, green: number, blue: number];
/**
 * What a colour is used for: backgrounds, text, or borders and outlines. Each is moved by
 * different rules in projectByRole.
 */
type Role = 'surface' | 'ink' | 'line';

const WHITE: Colour = [255, 255, 255];
/**
 * The same colour as the dark paper in frame-document.ts, #161a23. Change both together, or light
 * surfaces will be blended toward another shade than the page behind them.
 */
const DARK_PAPER: Colour = [22, 26, 35];
const DARK_MAIL_LINE = '#394254';
/**
 * Bare words match too, so "1px solid black" yields both "solid" and "black". Words that
 * cssColorRgb does not know are put back unchanged.
 */
const COLOR_TOKEN = /#[\da-f]{3,8}\b|(?:rgb|hsl)a?\([^()]*\)|(?<![\w-])[a-z]+(?![\w(-])/gi;

/**
 * Names outside this table, such as red, are not read as colours and stay as written.
 */
const MAIL_NAMED_COLORS = new Map(
  Object.entries({
    black: '#000000',
    white: '#ffffff',
    gray: '#808080',
    grey: '#808080',
    silver: '#c0c0c0',
    dimgray: '#696969',
    darkgray: '#a9a9a9',
    lightgray: '#d3d3d3',
    lightgrey: '#d3d3d3',
    whitesmoke: '#f5f5f5',
    navy: '#000080',
    darkblue: '#00008b',
    maroon: '#800000',
    darkred: '#8b0000',
    purple: '#800080',
    yellow: '#ffff00',
  }),
);

const colourOf = (channel: (at: 0 | 1 | 2) => number): Colour => [channel(0), channel(1), channel(2)];
const rgbToHex = (colour: Colour) => `#${colour.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;

/**
 * Takes the hue in degrees and the other two as shares of 1. Hue 0, saturation 1, lightness 0.5
 * gives a reach of 0.5 and the channels 255, 0, 0. The doubled remainder brings a negative hue
 * into the range from 0 to 12.
 */
function hslToRgb(hue: number, saturation: number, lightness: number): Colour {
  const reach = saturation * Math.min(lightness, 1 - lightness);
  return colourOf((at) => {
    const turn = (((at * 8 + hue / 30) % 12) + 12) % 12;
    return Math.round(255 * (lightness - reach * Math.max(-1, Math.min(turn - 3, 9 - turn, 1))));
  });
}

function cssColorRgb(value: string): Colour | undefined {
  const text = value.trim().toLowerCase();
  // The hash is optional, as old colour attributes often lack it. Three digits are doubled, so abc
  // reads as aabbcc; four or eight digits do not match, and such a colour is left alone.
  const hex = /^#?([\da-f]{3}|[\da-f]{6})$/.exec(MAIL_NAMED_COLORS.get(text) ?? text)?.[1];
  if (hex) {
    const digits = hex.length === 3 ? hex.replaceAll(/./g, '$&$&') : hex;
    return colourOf((at) => Number.parseInt(digits.slice(at * 2, at * 2 + 2), 16));
  }
  const rgb = /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*(?:,[^()]*)?\)$/.exec(text);
  if (rgb) return colourOf((at) => Math.min(255, Number(rgb[at + 1])));
  const hsl = /^hsla?\(\s*(-?[\d.]+)\s*,\s*([\d.]+)%?\s*,\s*([\d.]+)%?\s*(?:,[^()]*)?\)$/.exec(text);
  return hsl ? hslToRgb(Number(hsl[1]), Number(hsl[2]) / 100, Number(hsl[3]) / 100) : undefined;
}

const mix = (from: Colour, toward: Colour, share: number) =>
  rgbToHex(colourOf((at) => Math.round(from[at] + (toward[at] - from[at]) * share)));

/** A colour moved this share of the way toward white; anything that is no colour stays. */
export function lighten(value: string, share: number): string {
  const colour = cssColorRgb(value);
  return colour ? mix(colour, WHITE, share) : value;
}

/**
 * Brightness from 0 for black to 1 for white, with green weighing most.
 */
const lumaOf = ([red, green, blue]: Colour) => (0.299 * red + 0.587 * green + 0.114 * blue) / 255;

/** Empty for a colour that gives way to the paper's own ink. */
function projectByRole(role: Role, colour: Colour): string {
  const peak = Math.max(...colour);
  const luma = lumaOf(colour);
  // Grey means that the channels differ by less than 35% of the strongest. Black is tested first,
  // since dividing by its peak of 0 would give NaN.
  const isGrey = peak === 0 || (peak - Math.min(...colour)) / peak < 0.35;
  // White has a luma of 1 and counts as grey, so it moves 94% of the way and becomes #242830, just
  // lighter than the paper. Tinted surfaces move less and keep some of their hue.
  if (role === 'surface') return luma > 0.58 ? mix(colour, DARK_PAPER, isGrey ? 0.94 : 0.72) : rgbToHex(colour);
  // Dark grey text such as #333333, luma 0.2, would vanish on dark paper.
  if (role === 'ink' && isGrey && luma < 0.58) return '';
  if (role === 'line' && isGrey && luma > 0.45) return DARK_MAIL_LINE;
  // Navy text has a luma of about 0.06 and a peak of 128, so it is lifted to #7a7abd. Pure blue is
  // dark by luma too, but its peak of 255 keeps it as it is.
  const isTooDark = !isGrey && luma < 0.18 && peak < 170;
  return isTooDark ? mix(colour, WHITE, role === 'ink' ? 0.48 : 0.35) : rgbToHex(colour);
}

function projectCssValue(value: string, role: Role): string {
  if (/gradient/i.test(value)) return value;
  const whole = cssColorRgb(value);
  if (whole) return projectByRole(role, whole);
  return value.replaceAll(COLOR_TOKEN, (token, at: number) => {
    // A word inside an unclosed url( belongs to a file name, as in url(white.png), and must not be
    // rewritten.
    const colour = !/url\([^)]*$/i.test(value.slice(0, at)) && cssColorRgb(token);
    return (colour && projectByRole(role, colour)) || token;
  });
}

/**
 * Other properties give undefined and are left untouched, border-radius among them.
 */
function mailColorRole(property: string): Role | undefined {
  if (/^color$/i.test(property)) return 'ink';
  if (/^background(-color)?$/i.test(property)) return 'surface';
  return /^(border(-(top|right|bottom|left))?|outline)(-color)?$/i.test(property) ? 'line' : undefined;
}

/** Serves a `style` attribute and a style sheet alike. */
export function rewriteMailColors(css: string): string {
  // The lookbehind makes a match start at the beginning of a name, so background-color is not
  // taken for color.
  return css.replaceAll(
    /(?<![a-z-])([a-z-]+)\s*:\s*([^;{}]*)(;?)/gi,
    (declaration, name: string, value: string, end: string) => {
      const role = mailColorRole(name);
      if (!role) return declaration;
      const projected = projectCssValue(value.trim(), role);
      // An empty result removes the declaration along with its semicolon, and the inherited ink
      // applies.
      return projected && `${name}:${projected}${end}`;
    },
  );
}

export function adaptToDarkPaper(body: HTMLElement): void {
  for (const sheet of body.querySelectorAll('style')) sheet.textContent = rewriteMailColors(sheet.textContent);
  const rewrites: [selector: string, attribute: string, rewrite: (value: string) => string][] = [
    [':not(img)', 'bgcolor', (value) => projectCssValue(value, 'surface')],
    [':not(img, a)', 'color', (value) => projectCssValue(value, 'ink')],
    [':not(img)', 'style', rewriteMailColors],
  ];
  for (const [selector, attribute, rewrite] of rewrites) {
    // querySelectorAll returns a fixed list, so removing the attribute that it matched on does not
    // disturb the loop.
    for (const element of body.querySelectorAll(`[${attribute}]${selector}`)) {
      const projected = rewrite(element.getAttribute(attribute) ?? '').trim();
      if (projected) element.setAttribute(attribute, projected);
      else element.removeAttribute(attribute);
    }
  }
}
