/*
 * Supplies the looks that a firm's website can take and builds complete `Website` values from
 * them. A theme key goes through `themeById` to a catalogue entry, whose colours and font
 * `themeLook` renames to the site's own fields. `withTheme` and `wholeWebsite` both spread that
 * result, but in opposite order: applying a theme overwrites the site's look, while completing a
 * stored site lets the stored values win.
 */
import type { SitePage, SiteSection, Website } from './site.ts';

export interface Theme {
  id: string;
  name: string;
  desc: string;
  primary: string;
  secondary: string;
  accent: string;
  background: string;
  fontFamily: string;
  tagline: string;
  taglineSw: string;
}

const COUNSEL: Theme = {
  id: 'counsel_hq',
  name: 'Counsel',
  desc: 'Navy and gold, with a serif face',
  primary: '#14284b',
  secondary: '#27466f',
  accent: '#d8b25c',
  background: '#faf8f3',
  fontFamily: 'Georgia, serif',
  tagline: 'Trusted counsel for every stage',
  taglineSw: 'Ushauri wa kuaminika katika kila hatua',
};

export const THEME_CATALOG: Theme[] = [
  COUNSEL,
  {
    id: 'harbour',
    name: 'Harbour',
    desc: 'Teal, rounded and centred',
    primary: '#0b5563',
    secondary: '#0f766e',
    accent: '#fbbf24',
    background: '#f3faf9',
    fontFamily: 'system-ui, sans-serif',
    tagline: 'Clear advice for growing businesses',
    taglineSw: 'Ushauri wazi kwa biashara zinazokua',
  },
  {
    id: 'chambers',
    name: 'Chambers',
    desc: 'Burgundy on white, like a printed brief',
    primary: '#5b1a24',
    secondary: '#2b2b2b',
    accent: '#e7c9a0',
    background: '#ffffff',
    fontFamily: 'Palatino, Georgia, serif',
    tagline: 'Advocates you can rely on in court',
    taglineSw: 'Mawakili wa kutegemewa mahakamani',
  },
];

export function themeById(id = ''): Theme {
  // `_modern` goes first, then `_classic`: `harbour_modern` becomes `harbour`, and a key ending in
  // `_classic_modern` loses both.
  const base = id.replace(/_modern$/u, '').replace(/_classic$/u, '');
  // A key that matches nothing gets Counsel, so callers need no check for a missing theme.
  return THEME_CATALOG.find((theme) => theme.id === base) ?? COUNSEL;
}

/**
 * Taglines are left out, so spreading the result cannot overwrite a firm's own wording.
 */
export function themeLook({ id, primary, secondary, accent, background, fontFamily }: Theme) {
  return {
    themeKey: id,
    primaryColor: primary,
    secondaryColor: secondary,
    accentColor: accent,
    backgroundColor: background,
    fontFamily,
  };
}

/** A tagline that the firm has already is kept. */
export function withTheme(website: Website, theme: Theme): Website {
  return {
    ...website,
    ...themeLook(theme),
    tagline: website.tagline || theme.tagline,
    taglineSw: website.taglineSw || theme.taglineSw,
  };
}

function page(slug: string, title: string, titleSw: string, types: string[]): SitePage {
  // Each section gets its own `fields` object, so filling one leaves the others empty.
  const sections = types.map((type): SiteSection => ({ type, enabled: true, fields: {} }));
  return { pageId: slug, slug, title, titleSw, sections };
}

/** The stored site, with a new firm's start wherever it holds nothing. */
export function wholeWebsite(stored: Partial<Website> | undefined, firmName: string): Website {
  const theme = themeById(stored?.themeKey);
  // `stored` is spread last and only at the top level: stored `pages` replace all four default
  // pages, and a key held as undefined or empty still overrides its default. A stored
  // `harbour_modern` takes Harbour's colours but remains the `themeKey`.
  return {
    ...themeLook(theme),
    firmName,
    tagline: theme.tagline,
    taglineSw: theme.taglineSw,
    logoUrl: '',
    heroImageUrl: '',
    phone: '',
    email: '',
    whatsapp: '',
    address: '',
    branchAddress: '',
    officeHours: '',
    mapQuery: '',
    mapEmbedUrl: '',
    socialLinks: [],
    practiceAreas: [],
    services: [],
    team: [],
    testimonials: [],
    faqs: [],
    pages: [
      page('home', 'Home', 'Mwanzo', ['hero', 'practice_grid', 'documents', 'testimonials', 'cta']),
      page('about', 'About us', 'Kuhusu sisi', ['about', 'team']),
      page('services', 'Services', 'Huduma', ['services', 'faq']),
      page('contact', 'Contact', 'Mawasiliano', ['contact']),
    ],
    ...stored,
  };
}
