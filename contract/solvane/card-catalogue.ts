/**
 * Holds the choices for designing an invitation card (themes, categories, sizes and photo styles)
 * and looks them up by id. Every list shares the same base of id and label, so one generic
 * function serves them all and falls back to the first item. A category names its themes by id,
 * and these are resolved against the theme list when asked for. A saved design also stores plain
 * ids, so renaming an id here silently turns older designs to the fallback.
 */
export interface CatalogueItem {
  id: string;
  /** In English and in Swahili. */
  label: readonly [string, string];
}

export interface CardTheme extends CatalogueItem {
  pageBg: string;
  accent: string;
  ink: string;
}

/**
 * The label names the category in a list of choices, while the two script texts are separate
 * wording, one for each language. `themes` holds ids from `CARD_THEMES` as plain strings, which
 * the compiler doesn't check.
 */
interface CardCategory extends CatalogueItem {
  scriptSw: string;
  scriptEn: string;
  themes: readonly string[];
}

/**
 * Only the name is required. The choices are plain strings and not unions of the known ids, so an
 * unknown id is possible and has to go through `catalogueItem`.
 */
export interface DesignInput {
  name: string;
  source?: 'generated' | 'uploaded';
  category?: string;
  size?: string;
  theme?: string;
  hostFamily?: string;
  honoreeName?: string;
  contactPhones?: string;
  dressCode?: string;
  whatsappTemplateName?: string;
  whatsappTemplateLang?: string;
  headlineSw?: string;
  headlineEn?: string;
  bodySw?: string;
  bodyEn?: string;
  purposeSw?: string;
  purposeEn?: string;
  pledgeSingleTzs?: number;
  pledgeDoubleTzs?: number;
  pledgeDeadline?: string;
  photoBase64?: string;
  photoMimeType?: string;
  photoStyle?: string;
}

/**
 * A design that has been given its id; the remaining fields are as optional as in the input.
 */
export type InviteDesign = DesignInput & { id: string };

/**
 * The tuple type demands at least one item, which is what lets `catalogueItem` return a value in
 * every case. The order matters too: ivory comes first and so stands in for an unknown theme.
 */
export const CARD_THEMES: [CardTheme, ...CardTheme[]] = [
  { id: 'ivory', label: ['Ivory and gold', 'Pembe na dhahabu'], pageBg: '#fdf8ee', accent: '#85610f', ink: '#2b2113' },
  { id: 'emerald', label: ['Emerald', 'Zumaridi'], pageBg: '#0b3d31', accent: '#ecd08a', ink: '#ffffff' },
  { id: 'navy', label: ['Midnight', 'Usiku'], pageBg: '#14213d', accent: '#f2cf7e', ink: '#ffffff' },
  { id: 'wine', label: ['Wine', 'Divai'], pageBg: '#5a1228', accent: '#f7d6b0', ink: '#ffffff' },
  { id: 'blush', label: ['Blush', 'Waridi'], pageBg: '#fdeef1', accent: '#a82a58', ink: '#3b1622' },
  { id: 'kitenge', label: ['Kitenge', 'Kitenge'], pageBg: '#fff1d6', accent: '#a63c06', ink: '#2e1a08' },
  { id: 'plain', label: ['Plain', 'Ya kawaida'], pageBg: '#ffffff', accent: '#1d4ed8', ink: '#111827' },
];

/**
 * The first category is the fallback for an unknown one. Within a category, the order of `themes`
 * is the order in which `themesFor` returns them.
 */
export const CARD_CATEGORIES: [CardCategory, ...CardCategory[]] = [
  {
    id: 'harusi',
    label: ['Wedding', 'Harusi'],
    scriptSw: 'Mwaliko wa Harusi',
    scriptEn: 'Wedding Invitation',
    themes: ['ivory', 'emerald', 'navy', 'wine', 'blush'],
  },
  {
    id: 'kitchen',
    label: ['Kitchen party', 'Kitchen party'],
    scriptSw: 'Kitchen Party',
    scriptEn: 'Kitchen Party',
    themes: ['blush', 'kitenge', 'wine'],
  },
  {
    id: 'sendoff',
    label: ['Send-off', 'Send-off'],
    scriptSw: 'Send-off',
    scriptEn: 'Send-off',
    themes: ['wine', 'blush', 'emerald', 'ivory'],
  },
  {
    id: 'kikao',
    label: ['Meeting', 'Kikao'],
    scriptSw: 'Mwaliko wa Kikao',
    scriptEn: 'Meeting Invitation',
    themes: ['plain', 'navy', 'ivory'],
  },
  {
    id: 'mchango',
    label: ['Contribution call', 'Mchango'],
    scriptSw: 'Ombi la Mchango',
    scriptEn: 'Contribution',
    themes: ['ivory', 'emerald', 'kitenge', 'plain'],
  },
];

/**
 * Width comes before height. The phone size keeps its ratio exactly: 405 / 720 is 9 / 16.
 */
type CardSize = CatalogueItem & { points: [width: number, height: number] };

export const CARD_SIZES: [CardSize, ...CardSize[]] = [
  { id: 'story', label: ['Phone (9:16)', 'Simu (9:16)'], points: [405, 720] },
  { id: 'a5', label: ['Print (A5)', 'Kuchapisha (A5)'], points: [420, 595] },
  { id: 'square', label: ['Square', 'Mraba'], points: [600, 600] },
];

/**
 * The first style, `background`, is what a design without a photo style resolves to through
 * `catalogueItem`.
 */
export const PHOTO_STYLES: [CatalogueItem, ...CatalogueItem[]] = [
  { id: 'background', label: ['In the background', 'Nyuma ya maandishi'] },
  { id: 'round', label: ['Round portrait', 'Picha ya duara'] },
  { id: 'framed', label: ['Framed', 'Ndani ya fremu'] },
];

/** The first of a list stands for an id that is absent or unknown. */
export function catalogueItem<Item extends CatalogueItem>(items: [Item, ...Item[]], id: string | undefined): Item {
  // The match is exact, including case, so 'Navy' is unknown among the themes and gives ivory. The
  // result is the shared item itself and not a copy, so changing it would change the catalogue for
  // everyone.
  return items.find((item) => item.id === id) ?? items[0];
}

/**
 * Looks up twice: 'kikao' gives plain, navy and ivory, in that order, while an unknown category
 * takes the five wedding themes. A mistyped theme id in a category raises no error but shows up as
 * ivory, perhaps for a second time.
 */
export function themesFor(category: string): CardTheme[] {
  return catalogueItem(CARD_CATEGORIES, category).themes.map((id) => catalogueItem(CARD_THEMES, id));
}

/**
 * Compares the ids directly, without the fallback to a first category, so an absent or unknown
 * category gives false. The two ids must stay equal to those in `CARD_CATEGORIES`.
 */
export const isAboutHonouree = (category: string | undefined) => category === 'kitchen' || category === 'sendoff';
