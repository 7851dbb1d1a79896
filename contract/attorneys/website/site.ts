/**
 * Describes a firm's website, with its pages, sections, texts and colours, and offers small
 * helpers for reading and addressing it. Constant lists name the keys and the types are built from
 * them, so a key added to a list becomes part of the type. `Website` is the complete form;
 * `PublicSite` carries it with any part possibly missing.
 */
export const SECTION_TYPES = [
  'hero',
  'ai_ask',
  'practice_grid',
  'services',
  'team',
  'testimonials',
  'faq',
  'cta',
  'rich_text',
  'contact',
  'stats',
  'documents',
  'about',
] as const;
export type SectionType = (typeof SECTION_TYPES)[number];

export const LIST_KEYS = ['practiceAreas', 'services', 'team', 'testimonials', 'faqs'] as const;
export type ListKey = (typeof LIST_KEYS)[number];

/** Texts by key. A key that ends in `Sw` holds the Swahili of the one without. */
export type Texts = Record<string, string>;

/**
 * `type` is a plain string, not `SectionType`, so code that picks a layout by it needs a branch
 * for types outside the list.
 */
export interface SiteSection {
  type: string;
  enabled: boolean;
  /**
   * The index signature lets a field be a text or a list, while `slides` is narrowed to a list.
   */
  fields?: { [key: string]: string | Texts[] | undefined; slides?: Texts[] };
}

export const PAGE_TEXTS = [
  'pageId',
  'slug',
  'title',
  'titleSw',
  'navLabel',
  'navLabelSw',
  'seoTitle',
  'seoDescription',
  'heroImageUrl',
  'ogImageUrl',
  'contentHtml',
] as const;

export interface SitePage extends Partial<Record<(typeof PAGE_TEXTS)[number], string>> {
  showInNav?: boolean;
  showInFooter?: boolean;
  isPublished?: boolean;
  sections?: SiteSection[];
}

/**
 * Spread into `WEBSITE_TEXTS` too, so a colour added here becomes a required text of `Website`.
 */
export const COLOUR_KEYS = ['primaryColor', 'secondaryColor', 'accentColor', 'backgroundColor'] as const;

export const WEBSITE_TEXTS = [
  ...COLOUR_KEYS,
  'themeKey',
  'fontFamily',
  'logoUrl',
  'heroImageUrl',
  'firmName',
  'tagline',
  'taglineSw',
  'phone',
  'email',
  'whatsapp',
  'address',
  'branchAddress',
  'officeHours',
  'mapQuery',
  'mapEmbedUrl',
] as const;
export type WebsiteText = (typeof WEBSITE_TEXTS)[number];

/**
 * All texts and lists are required, so a site that is being edited needs empty strings and empty
 * arrays for what is not filled in.
 */
export interface Website extends Record<WebsiteText, string>, Record<ListKey, Texts[]> {
  socialLinks: { platform: string; url: string }[];
  pages: SitePage[];
}

export interface PublicSite {
  slug?: string;
  status?: string;
  customDomain?: string;
  tenantId?: string;
  branding?: Partial<Record<'title' | 'tagline' | 'primaryColor' | 'logoUrl', string>>;
  website?: Partial<Website>;
  /** Opens a preview for a short while. Production: our own field. */
  previewToken?: string;
}

/** An earlier state of the site, or a design of the firm's own. */
export interface SiteCopy {
  copyId: string;
  label: string;
  /** Absent on a revision. */
  kind?: string | undefined;
  createdAt?: string;
}

/**
 * `||` and not `??`, so an empty `pageId` also gives way to the slug. Pages that have neither
 * share the same empty id.
 */
export const pageIdOf = ({ pageId, slug }: SitePage) => pageId || slug || '';

/**
 * A list such as `slides` gives an empty text, just like a missing field, so the result can be
 * used without a check.
 */
export const sectionText = ({ fields }: SiteSection, key: string) =>
  typeof fields?.[key] === 'string' ? fields[key] : '';

/**
 * Different titles can give the same slug, and this does not look for duplicates. A title with
 * nothing left, such as one in Arabic script, becomes `post`.
 */
export function slugify(title: string): string {
  // Other letters are dropped, not converted: `Café & Bar` becomes `caf  bar`, and the run of
  // spaces then turns into one hyphen, `caf-bar`.
  const plain = title.toLowerCase().replaceAll(/[^a-z\d\s-]/gu, '');
  return (
    plain
      .trim()
      .replaceAll(/[\s-]+/gu, '-')
      .slice(0, 80) || 'post'
  );
}

/**
 * Encoding keeps a slug within one path segment: `a/b` becomes `a%2Fb`. The closing slash makes
 * relative links resolve beneath the site and not beside it.
 */
export const sitePath = (slug: string) => `/api/attorneys/firm-site/${encodeURIComponent(slug)}/`;
