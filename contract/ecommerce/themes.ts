/*
 * Holds the gallery of store themes and turns a choice of theme into the CSS custom properties of
 * a shop. `themeValues` lays the saved settings over the theme's own colours and sample texts;
 * `themeProperties` then takes those values and derives the page, text, card and line colours from
 * them. Both look the theme up through `themeOf`, so they should be given the same key. Saved
 * colours pass through `normalizeHex` on the way, so what reaches the CSS is a six-digit hex
 * colour or the theme's own.
 */
import type { Language, Words } from '../wording.ts';
import { mixHex, normalizeHex, readableTextColour } from './colour-harmony.ts';
import type { StoreTheme } from './records.ts';

export interface ThemeDefinition {
  id: string;
  name: Words;
  colors: Record<'primary' | 'accent' | 'secondary' | 'danger', string>;
  light: { bg: string };
  /**
   * `fg` is a wish: `themeProperties` replaces it where it is too hard to read on the page.
   */
  dark: Record<'bg' | 'fg' | 'card', string>;
  banner: Words;
  tagline: Words;
  cta: Words;
  categories: Words[];
}

/** What the AI proposes. */
export type ThemeDesign = {
  [Name in 'primaryColor' | 'accentColor' | 'backgroundColor' | 'fontFamily']?: string | undefined;
};

export const DEFAULT_FONT = 'Open Sans';
export const DEFAULT_CALL_TO_ACTION = 'Shop Now';
export const STORE_FONTS = [DEFAULT_FONT, 'Inter', 'Roboto', 'Poppins', 'Trebuchet MS', 'Verdana', 'Georgia'];

/**
 * Stands apart from the list because it is also the fallback of `themeOf`, which therefore always
 * finds a theme.
 */
const RETAIL: ThemeDefinition = {
  id: 'retail',
  name: ['Retail', 'Duka la rejareja'],
  colors: { primary: '#1f63d6', accent: '#d11f66', secondary: '#c2381f', danger: '#d92d3a' },
  light: { bg: '#f7f9fc' },
  dark: { bg: '#0f172a', fg: '#e8edf7', card: '#1b2640' },
  banner: ['We deliver across Tanzania', 'Tunafikisha Tanzania nzima'],
  tagline: ['Everything you need, in one shop', 'Kila unachohitaji, duka moja'],
  cta: [DEFAULT_CALL_TO_ACTION, 'Nunua Sasa'],
  categories: [
    ['New In', 'Mpya'],
    ['Home', 'Nyumbani'],
    ['Everyday', 'Kila siku'],
    ['Offers', 'Ofa'],
  ],
};

/**
 * Each `id` must be unique, as the first match wins. It is also the key that stores save: after a
 * rename, a store with the old key would get Retail's colours and samples wherever it saved none
 * of its own.
 */
export const THEMES: readonly ThemeDefinition[] = [
  RETAIL,
  {
    id: 'grocery',
    name: ['Fresh Market', 'Sokoni'],
    colors: { primary: '#1d7a3c', accent: '#e8890c', secondary: '#0f6b63', danger: '#d1342f' },
    light: { bg: '#f6faf3' },
    dark: { bg: '#0e1c13', fg: '#e7f3e8', card: '#182d1f' },
    banner: ['Order by noon, cook it tonight', 'Agiza kabla ya saa 6 mchana, upike leo jioni'],
    tagline: ['Fresh from the farm to your door', 'Kutoka shambani hadi mlangoni kwako'],
    cta: ['Fill Your Basket', 'Jaza Kikapu'],
    categories: [
      ['Rice & Grains', 'Mchele na nafaka'],
      ['Vegetables', 'Mboga'],
      ['Fruit', 'Matunda'],
      ['Spices', 'Viungo'],
    ],
  },
  {
    id: 'fashion',
    name: ['Boutique', 'Mitindo'],
    colors: { primary: '#9c2458', accent: '#c9922b', secondary: '#5a2a82', danger: '#c62f3e' },
    light: { bg: '#fdf7f8' },
    dark: { bg: '#1d0f17', fg: '#f8e9ef', card: '#2e1925' },
    banner: ['New kitenge prints every week', 'Vitenge vipya kila wiki'],
    tagline: ['Dress for the day you want', 'Vaa upendeze kila siku'],
    cta: ['See the Collection', 'Ona Mitindo'],
    categories: [
      ['Dresses', 'Magauni'],
      ['Kitenge', 'Kitenge'],
      ['Shoes', 'Viatu'],
      ['Bags', 'Mikoba'],
    ],
  },
  {
    id: 'electronics',
    name: ['Electronics', 'Vifaa vya kielektroniki'],
    colors: { primary: '#3730a3', accent: '#0aa5c2', secondary: '#1e4f9c', danger: '#dc2f45' },
    light: { bg: '#f5f6fc' },
    dark: { bg: '#0c0e22', fg: '#e6e8fb', card: '#191c3a' },
    banner: ['Genuine goods with a warranty', 'Bidhaa halisi zenye dhamana'],
    tagline: ['The latest devices at fair prices', 'Vifaa vya kisasa kwa bei nzuri'],
    cta: ['Browse Devices', 'Ona Vifaa'],
    categories: [
      ['Phones', 'Simu'],
      ['Laptops', 'Kompyuta'],
      ['Solar', 'Sola'],
      ['Accessories', 'Vifaa vidogo'],
    ],
  },
  {
    id: 'hardware',
    name: ['Builders', 'Vifaa vya ujenzi'],
    colors: { primary: '#b4470f', accent: '#f2b705', secondary: '#37474f', danger: '#c5221f' },
    light: { bg: '#faf7f3' },
    dark: { bg: '#1a1512', fg: '#f4ece4', card: '#2a231d' },
    banner: ['Delivered to your building site', 'Tunafikisha hadi eneo lako la ujenzi'],
    tagline: ['From the foundation to the roof', 'Kuanzia msingi hadi paa'],
    cta: ['Order Materials', 'Agiza Vifaa'],
    categories: [
      ['Cement', 'Saruji'],
      ['Steel', 'Nondo'],
      ['Roofing', 'Mabati'],
      ['Paint', 'Rangi'],
    ],
  },
  {
    id: 'beauty',
    name: ['Health & Beauty', 'Afya na urembo'],
    colors: { primary: '#0d7377', accent: '#e2718f', secondary: '#6b5ca5', danger: '#cf3347' },
    light: { bg: '#f3fafa' },
    dark: { bg: '#0b1c1e', fg: '#e3f4f4', card: '#152d30' },
    banner: ['Discreet delivery, every day', 'Tunafikisha kwa usiri kila siku'],
    tagline: ['Care that shows', 'Matunzo yanayoonekana'],
    cta: ['Find Your Routine', 'Tafuta Kinachokufaa'],
    categories: [
      ['Skin', 'Ngozi'],
      ['Hair', 'Nywele'],
      ['Fragrance', 'Manukato'],
      ['Wellness', 'Afya'],
    ],
  },
];

/** A key that is not in the gallery, as that of an AI design, builds on Retail. */
export const themeOf = (themeKey: string | null | undefined) => THEMES.find(({ id }) => id === themeKey) ?? RETAIL;

/**
 * Derived from the function, so a field added there becomes required in what `themeProperties`
 * accepts.
 */
export type ThemeValues = ReturnType<typeof themeValues>;

/** A theme's own values, with its sample texts in one language, under those that were saved for that same theme. */
export function themeValues(themeKey: string, savedTheme: StoreTheme | null | undefined, language: Language = 'en') {
  const sample = ([english, swahili]: Words) => (language === 'sw' ? swahili : english);
  const { colors, light, banner, tagline, cta } = themeOf(themeKey);
  // Compares the raw keys, not the themes found. An AI design's key is in no gallery, yet its
  // saved values still apply, over Retail. Under any other key the saved values are ignored, so
  // switching themes shows the new one's own look.
  const saved = savedTheme?.theme_key === themeKey ? savedTheme : {};
  // The operators differ on purpose-bearing values: `??` keeps an empty banner text or tagline and
  // a `show_banner` of false, so a text can be cleared, while `||` replaces an empty font or
  // button text, which the shop can't do without. A saved colour that isn't valid hex falls back
  // to the theme's.
  return {
    primaryColor: normalizeHex(saved.primary_color) ?? colors.primary,
    accentColor: normalizeHex(saved.accent_color) ?? colors.accent,
    secondaryColor: normalizeHex(saved.secondary_color) ?? colors.secondary,
    dangerColor: normalizeHex(saved.danger_color) ?? colors.danger,
    backgroundColor: normalizeHex(saved.background_color) ?? light.bg,
    fontFamily: saved.font_family || DEFAULT_FONT,
    showBanner: saved.show_banner ?? true,
    bannerText: saved.banner_text ?? sample(banner),
    tagline: saved.tagline ?? sample(tagline),
    heroSubtitle: saved.hero_subtitle ?? '',
    ctaText: saved.cta_text || sample(cta),
    darkMode: Boolean(saved.dark_mode_bg),
  };
}

/** The custom properties that dress both the design preview and the storefront. */
export function themeProperties(themeKey: string, values: ThemeValues): Record<string, string> {
  const { dark } = themeOf(themeKey);
  // Dark colours come from the theme; the saved `dark_mode_bg` only decides whether they are used.
  const page = values.darkMode ? dark.bg : values.backgroundColor;
  // In light mode no colour is preferred, so the better contrast decides between dark text and
  // white.
  const text = readableTextColour(page, values.darkMode ? dark.fg : undefined);
  // A card is a little lighter than its page. With dark text it goes 80% of the way to white:
  // `#f7f9fc` gives `#fdfefe`. With white text it goes only 8%, so `#000000` gives `#141414` and
  // the text stays readable. The comparison relies on `readableTextColour` answering white as
  // exactly `#ffffff`.
  const card = values.darkMode ? dark.card : mixHex(page, '#ffffff', text === '#ffffff' ? 0.08 : 0.8);
  // The price keeps the primary colour only where that is readable on the card. Text on the brand
  // colours is white unless the contrast is too low. The dividing line is the page with 16% of the
  // text colour, so it shows on light and dark pages alike.
  return {
    '--shop-font': `${values.fontFamily}, system-ui, sans-serif`,
    '--shop-page': page,
    '--shop-text': text,
    '--shop-card': card,
    '--shop-line': mixHex(page, text, 0.16),
    '--shop-price': readableTextColour(card, values.primaryColor),
    '--shop-primary': values.primaryColor,
    '--shop-on-primary': readableTextColour(values.primaryColor, '#ffffff'),
    '--shop-accent': values.accentColor,
    '--shop-on-accent': readableTextColour(values.accentColor, '#ffffff'),
    '--shop-secondary': values.secondaryColor,
    '--shop-on-secondary': readableTextColour(values.secondaryColor, '#ffffff'),
    '--shop-danger': values.dangerColor,
  };
}
