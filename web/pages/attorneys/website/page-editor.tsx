/*
 * Edits one page of the site in a dialog: its titles, flags, sections, search texts and custom
 * HTML. The page lives in the form's values while the dialog is open, and keepPage puts it into
 * the studio's editor state on submit. Sections and slides are nested, so a change deep inside is
 * passed upwards as a new copy of each level around it. The text specs and page flags are also
 * used by the studio's other editing groups, which keeps labels and defaults the same in both
 * places.
 */
import { Plus, Sparkles } from 'lucide-preact';
import {
  pageIdOf,
  SECTION_TYPES,
  sectionText,
  type SectionType,
  type SitePage,
  type SiteSection,
  slugify,
} from '#contract/attorneys/website/site.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Fold } from '#ui/display/fold.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { shownName, titleCaseEnum } from '../labels/human-label.ts';
import { firmVocabulary } from '../labels/terms.ts';
import { generatePageHtml } from './ai-panel.tsx';
import { aiBusy, edit, editor } from './studio-state.ts';
import { AddButton, Entries, TextFields, type TextSpec } from './text-fields.tsx';

/**
 * The keys are the stored section types; labels can be reworded freely, but a renamed key would no
 * longer match saved sections.
 */
const sectionTypes = firmVocabulary<SectionType>({
  hero: ['Hero', 'Sehemu kuu'],
  ai_ask: ['AI ask', 'Uliza swali'],
  practice_grid: ['Practice areas', 'Maeneo ya utaalamu'],
  services: ['Services', 'Huduma'],
  team: ['Team', 'Timu'],
  testimonials: ['Testimonials', 'Shuhuda'],
  faq: ['FAQ', 'Maswali'],
  cta: ['Call to action', 'Wito wa hatua'],
  rich_text: ['Rich text', 'Maandishi'],
  contact: ['Contact', 'Mawasiliano'],
  stats: ['Stats', 'Takwimu'],
  documents: ['Documents', 'Nyaraka'],
  about: ['About', 'Kuhusu'],
});

export const TITLE: TextSpec = ['title', 'Title', 'Kichwa', 'both'];
export const BODY: TextSpec = ['body', 'Text', 'Maandishi', 'long'];
export const PICTURE: TextSpec = ['imageUrl', 'Picture', 'Picha', 'picture'];
export const NAV_LABEL: TextSpec = ['navLabel', 'Nav label', 'Jina kwenye menyu', 'both'];

/**
 * Shared by the hero, ai_ask and cta sections, so a change here alters all three.
 */
const BUTTON: TextSpec[] = [
  ['ctaText', 'Button', 'Kitufe', 'both'],
  ['ctaLink', 'Button link', 'Kiungo cha kitufe', 'link'],
];

/** What a section holds besides its heading and text. The others draw a content list, or the firm's details. */
const OWN_FIELDS: Partial<Record<string, TextSpec[]>> = {
  hero: [
    ['badge', 'Badge', 'Beji', 'both'],
    ...BUTTON,
    PICTURE,
    ['secondaryCtaText', 'Second button', 'Kitufe cha pili', 'both'],
    ['secondaryCtaLink', 'Second button link', 'Kiungo cha kitufe cha pili', 'link'],
  ],
  ai_ask: BUTTON,
  cta: BUTTON,
  about: [PICTURE],
  stats: [1, 2, 3].flatMap((place): TextSpec[] => [
    [`value${place}`, `Figure ${place}`, `Namba ${place}`, 'both'],
    [`label${place}`, `Caption ${place}`, `Maelezo ${place}`, 'both'],
  ]),
};

const HEADING: TextSpec = ['heading', 'Heading', 'Kichwa', 'both'];

/** Other names for the same texts, shown only where a stored section or slide holds them. */
const OTHER_NAMES: TextSpec[] = [
  HEADING,
  TITLE,
  ['subheading', 'Subheading', 'Kichwa kidogo', 'long'],
  ['subtitle', 'Subtitle', 'Kichwa cha pili', 'long'],
  BODY,
  ['cta', 'Button text', 'Maandishi ya kitufe', 'both'],
  ...(OWN_FIELDS.hero ?? []),
  ['heroImageUrl', 'Hero image', 'Picha kuu', 'picture'],
  ['ogImageUrl', 'Link preview image', 'Picha ya kiungo', 'picture'],
  ['href', 'Link', 'Kiungo', 'link'],
  ['link', 'Link', 'Kiungo', 'link'],
];

/**
 * Adds inputs for stored texts that the usual specs would leave out of sight. A section whose
 * fields hold subtitle gets heading and body as usual, then a subtitle input; one without it gets
 * no extra input.
 */
function withStoredNames(specs: TextSpec[], record: object): TextSpec[] {
  // Having the key is enough, even with an empty value, so an input doesn't vanish when its text
  // is cleared. A text stored just in Swahili, as in subtitleSw, counts too.
  const isStored = ([key]: TextSpec) => key in record || `${key}Sw` in record;
  // Specs already listed are skipped by key, so a hero's own badge isn't drawn twice and the
  // caller's label wins.
  return [...specs, ...OTHER_NAMES.filter((spec) => isStored(spec) && !specs.some(([key]) => key === spec[0]))];
}

const SEARCH_FIELDS: TextSpec[] = [
  ['seoTitle', 'SEO title', 'Kichwa cha SEO'],
  ['seoDescription', 'SEO description', 'Maelezo ya SEO'],
  ['heroImageUrl', 'Hero image', 'Picha kuu', 'picture'],
  ['ogImageUrl', 'Link preview image', 'Picha ya kiungo', 'picture'],
];

/**
 * Falls back from title to menu name to a readable form of the id, so a page without either still
 * has something to click on.
 */
export const pageLabel = (page: SitePage) => shownName(page.title || page.navLabel) || titleCaseEnum(pageIdOf(page));

/**
 * Absent flags have different defaults: a page with none of them stored is shown in the menu and
 * published, but not in the footer. The comparisons with false and true carry that rule, so
 * replacing them with plain truthiness would hide older pages.
 */
export function PageFlags({ page, onChange }: { page: SitePage; onChange: (changes: SitePage) => void }) {
  return (
    <Row gap="large">
      <CheckboxField
        label={lang('Show in nav', 'Onyesha kwenye menyu')}
        value={page.showInNav !== false}
        onChange={(showInNav) => onChange({ showInNav })}
      />
      <CheckboxField
        label={lang('Show in footer', 'Onyesha chini')}
        value={page.showInFooter === true}
        onChange={(showInFooter) => onChange({ showInFooter })}
      />
      <CheckboxField
        label={lang('Published', 'Umechapishwa')}
        value={page.isPublished !== false}
        onChange={(isPublished) => onChange({ isPublished })}
      />
    </Row>
  );
}

/**
 * Reports partial changes of one section. Since the texts and slides sit together under fields,
 * each handler spreads the current fields first; without that, editing the heading would drop the
 * slides.
 */
function SectionFields({
  section,
  onChange,
}: {
  section: SiteSection;
  onChange: (changes: Partial<SiteSection>) => void;
}) {
  const { type, enabled, fields = {} } = section;
  const { slides = [] } = fields;
  // Slide ids are given anew by position at each change: after removing the first of three, the
  // remaining two become slide-1 and slide-2. They therefore can't serve as lasting references to
  // a slide.
  const setSlides = (next: typeof slides) =>
    onChange({ fields: { ...fields, slides: next.map((slide, index) => ({ ...slide, id: `slide-${index + 1}` })) } });
  return (
    <>
      <CheckboxField
        label={lang('Enabled', 'Imewashwa')}
        value={enabled}
        onChange={(next) => onChange({ enabled: next })}
      />
      <TextFields
        specs={withStoredNames([HEADING, BODY, ...(OWN_FIELDS[type] ?? [])], fields)}
        record={fields}
        onChange={(texts) => onChange({ fields: { ...fields, ...texts } })}
      />
      {type === 'hero' && (
        <>
          <Entries entries={slides} onChange={setSlides} title={({ title }) => title || lang('Slide', 'Slaidi')}>
            {(slide, change) => (
              <TextFields specs={withStoredNames([TITLE, BODY, PICTURE], slide)} record={slide} onChange={change} />
            )}
          </Entries>
          <AddButton label={lang('Add slide', 'Ongeza slaidi')} run={() => setSlides([...slides, { title: '' }])} />
        </>
      )}
    </>
  );
}

/**
 * Tries the plain slug first, then counts up from 2. If a title gives "fees" and both "fees" and
 * "fees-2" are taken, the third try returns "fees-3".
 */
function freeSlug(title: string, count = 1): string {
  const slug = `${slugify(title)}${count > 1 ? `-${count}` : ''}`;
  // Both slug and pageId are compared because a new page uses the result for both. The word "blog"
  // is kept back even when no page has it, so a page titled "Blog" gets "blog-2".
  const isTaken = slug === 'blog' || editor.value.pages.some((page) => page.slug === slug || page.pageId === slug);
  return isTaken ? freeSlug(title, count + 1) : slug;
}

function keepPage(page: SitePage) {
  const { pages } = editor.value;
  // Used for a new page alone. An existing page keeps its slug when its title changes, so its
  // address stays the same.
  const slug = freeSlug(page.title ?? '');
  // Looked up at submit time in the current list rather than remembered from opening, so the
  // position is right even if pages were added or removed meanwhile.
  const place = pages.findIndex((one) => pageIdOf(one) === pageIdOf(page));
  // A page not found is appended with its new slug as id; a found one is replaced at its place.
  // The with method copies the array, leaving the old list untouched.
  edit({ pages: place < 0 ? [...pages, { ...page, slug, pageId: slug }] : pages.with(place, page) });
  return succeed(page);
}

/** Without an id it makes a new page. Nothing reaches the site until the studio is saved. */
export function openPage(pageId?: string) {
  // An id that matches no page gives undefined as well, so the dialog then opens as for a new
  // page.
  const stored = editor.value.pages.find((page) => pageIdOf(page) === pageId);
  return openFormDialog<SitePage, SitePage>({
    size: 'large',
    columns: 1,
    // The studio joins its pages with the stored ones when it saves them.
    // oxlint-disable-next-line vexla/edited-forms-name-their-record
    title: stored ? `${lang('Edit page', 'Hariri ukurasa')}: ${pageLabel(stored)}` : lang('New page', 'Ukurasa mpya'),
    submitLabel: lang('Done', 'Tayari'),
    initial: stored ?? {},
    // A title of spaces is refused, which also means keepPage has real text to build a slug from.
    validate: ({ title }) => !title?.trim() && lang('Title is required.', 'Kichwa kinahitajika.'),
    submit: keepPage,
    body: function Fields({ values: page, set }) {
      // A new page starts as an empty object, so sections and HTML need these defaults before they
      // can be listed or shown.
      const { sections = [], contentHtml = '' } = page;
      const { isOpen } = useDialog();
      // Returns a handler for the given type, ready for the menu. The new section goes last,
      // enabled and with no texts.
      const add = (type: string) => () => set({ sections: [...sections, { type, enabled: true, fields: {} }] });
      // The page type sent to the AI is the first of slug, pageId and slugified title that has a
      // value. A new page has neither of the first two, so its title decides, and "about" stands
      // in when that is empty too.
      const write = () =>
        generatePageHtml(page.slug || page.pageId || (page.title ? slugify(page.title) : 'about'), {
          isWanted: isOpen,
          // Replaces the HTML in the form alone; it reaches the editor state when the dialog is
          // submitted. The text area is disabled while the AI is busy, so typing there can't be
          // overwritten by the reply.
          onHtml: (html) => set({ contentHtml: html }),
        });
      return (
        <>
          <TextFields specs={[TITLE, NAV_LABEL]} record={page} onChange={set} />
          <PageFlags page={page} onChange={set} />
          <Entries
            entries={sections}
            onChange={(next) => set({ sections: next })}
            title={(section) => dotted(sectionTypes.label(section.type), sectionText(section, 'heading'))}
          >
            {(section, change) => <SectionFields section={section} onChange={change} />}
          </Entries>
          <Row>
            <Menu
              size="small"
              variant="secondary"
              icon={Plus}
              label={lang('Add section', 'Ongeza sehemu')}
              actions={SECTION_TYPES.map((type) => ({ label: sectionTypes.label(type), run: add(type) }))}
            />
          </Row>
          <Fold title={lang('Search engines and pictures', 'Injini za utafutaji na picha')}>
            <TextFields specs={SEARCH_FIELDS} record={page} onChange={set} />
          </Fold>
          <TextAreaField
            rows={6}
            label={lang('Custom HTML', 'HTML yako')}
            value={contentHtml}
            disabled={aiBusy.value}
            onChange={(html) => set({ contentHtml: html })}
            labelAction={
              <Button size="small" variant="link" icon={Sparkles} disabled={aiBusy.value} onClick={write}>
                {lang('Write with AI', 'Andika kwa AI')}
              </Button>
            }
          />
        </>
      );
    },
  });
}
