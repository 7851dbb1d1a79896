import { mixHex, normalizeHex, readableTextColour } from './colour-harmony.ts';
import type { StoreTheme } from './records.ts';

export interface ThemeDefinition {
  id: string;
  name: string;
  colors: Record<'primary' | 'accent' | 'secondary' | 'danger', string>;
  light: { bg: string };
  dark: Record<'bg' | 'fg' | 'card', string>;
  banner: string;
  tagline: string;
  cta: string;
  categories: string[];
}

/** What the AI proposes. */
export type ThemeDesign = {
  [Name in 'primaryColor' | 'accentColor' | 'backgroundColor' | 'fontFamily']?: string | undefined;
};

export const DEFAULT_FONT = 'Open Sans';
export const DEFAULT_CALL_TO_ACTION = 'Shop Now';
export const STORE_FONTS = [DEFAULT_FONT, 'Inter', 'Roboto', 'Poppins', 'Trebuchet MS', 'Verdana', 'Georgia'];

const RETAIL: ThemeDefinition = {
  id: 'retail',
  name: 'Retail',
  colors: { primary: '#1f63d6', accent: '#d11f66', secondary: '#c2381f', danger: '#d92d3a' },
  light: { bg: '#f7f9fc' },
  dark: { bg: '#0f172a', fg: '#e8edf7', card: '#1b2640' },
  banner: 'We deliver across Tanzania',
  tagline: 'Everything you need, in one shop',
  cta: DEFAULT_CALL_TO_ACTION,
  categories: ['New In', 'Home', 'Everyday', 'Offers'],
};

export const THEMES: readonly ThemeDefinition[] = [
  RETAIL,
  {
    id: 'grocery',
    name: 'Fresh Market',
    colors: { primary: '#1d7a3c', accent: '#e8890c', secondary: '#0f6b63', danger: '#d1342f' },
    light: { bg: '#f6faf3' },
    dark: { bg: '#0e1c13', fg: '#e7f3e8', card: '#182d1f' },
    banner: 'Order by noon, cook it tonight',
    tagline: 'Fresh from the farm to your door',
    cta: 'Fill Your Basket',
    categories: ['Rice & Grains', 'Vegetables', 'Fruit', 'Spices'],
  },
  {
    id: 'fashion',
    name: 'Boutique',
    colors: { primary: '#9c2458', accent: '#c9922b', secondary: '#5a2a82', danger: '#c62f3e' },
    light: { bg: '#fdf7f8' },
    dark: { bg: '#1d0f17', fg: '#f8e9ef', card: '#2e1925' },
    banner: 'New kitenge prints every week',
    tagline: 'Dress for the day you want',
    cta: 'See the Collection',
    categories: ['Dresses', 'Kitenge', 'Shoes', 'Bags'],
  },
  {
    id: 'electronics',
    name: 'Electronics',
    colors: { primary: '#3730a3', accent: '#0aa5c2', secondary: '#1e4f9c', danger: '#dc2f45' },
    light: { bg: '#f5f6fc' },
    dark: { bg: '#0c0e22', fg: '#e6e8fb', card: '#191c3a' },
    banner: 'Genuine goods with a warranty',
    tagline: 'The latest devices at fair prices',
    cta: 'Browse Devices',
    categories: ['Phones', 'Laptops', 'Solar', 'Accessories'],
  },
  {
    id: 'hardware',
    name: 'Builders',
    colors: { primary: '#b4470f', accent: '#f2b705', secondary: '#37474f', danger: '#c5221f' },
    light: { bg: '#faf7f3' },
    dark: { bg: '#1a1512', fg: '#f4ece4', card: '#2a231d' },
    banner: 'Delivered to your building site',
    tagline: 'From the foundation to the roof',
    cta: 'Order Materials',
    categories: ['Cement', 'Steel', 'Roofing', 'Paint'],
  },
  {
    id: 'beauty',
    name: 'Health & Beauty',
    colors: { primary: '#0d7377', accent: '#e2718f', secondary: '#6b5ca5', danger: '#cf3347' },
    light: { bg: '#f3fafa' },
    dark: { bg: '#0b1c1e', fg: '#e3f4f4', card: '#152d30' },
    banner: 'Discreet delivery, every day',
    tagline: 'Care that shows',
    cta: 'Find Your Routine',
    categories: ['Skin', 'Hair', 'Fragrance', 'Wellness'],
  },
];

/** A key that is not in the gallery, as that of an AI design, builds on Retail. */
export const themeOf = (themeKey: string | null | undefined) => THEMES.find(({ id }) => id === themeKey) ?? RETAIL;

export type ThemeValues = ReturnType<typeof themeValues>;

/** A theme's own values, under those that were saved for that same theme. */
export function themeValues(themeKey: string, savedTheme: StoreTheme | null | undefined) {
  const { colors, light, banner, tagline, cta } = themeOf(themeKey);
  const saved = savedTheme?.theme_key === themeKey ? savedTheme : {};
  return {
    primaryColor: normalizeHex(saved.primary_color) ?? colors.primary,
    accentColor: normalizeHex(saved.accent_color) ?? colors.accent,
    secondaryColor: normalizeHex(saved.secondary_color) ?? colors.secondary,
    dangerColor: normalizeHex(saved.danger_color) ?? colors.danger,
    backgroundColor: normalizeHex(saved.background_color) ?? light.bg,
    fontFamily: saved.font_family || DEFAULT_FONT,
    showBanner: saved.show_banner ?? true,
    bannerText: saved.banner_text ?? banner,
    tagline: saved.tagline ?? tagline,
    heroSubtitle: saved.hero_subtitle ?? '',
    ctaText: saved.cta_text || cta,
    darkMode: Boolean(saved.dark_mode_bg),
  };
}

/** The custom properties that dress both the design preview and the storefront. */
export function themeProperties(themeKey: string, values: ThemeValues): Record<string, string> {
  const { dark } = themeOf(themeKey);
  const page = values.darkMode ? dark.bg : values.backgroundColor;
  const text = readableTextColour(page, values.darkMode ? dark.fg : undefined);
  const card = values.darkMode ? dark.card : mixHex(page, '#ffffff', text === '#ffffff' ? 0.08 : 0.8);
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
