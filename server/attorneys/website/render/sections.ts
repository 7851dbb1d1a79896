/*
 * Turns the sections of a site page into HTML. drawSections finds a drawer in SECTIONS by the
 * section's type and calls it with the visit, the section's fields and the page. Drawers take
 * their texts from the fields and their lists from the website or the catalogue, and all but hero
 * hand the result to band for a common frame. Texts go through hono's html tag, which escapes
 * plain strings and leaves nested markup as it is. An empty string from a drawer means that there
 * is nothing to draw, and drawSections drops it.
 */
import { html } from 'hono/html';
import { swahiliDocument } from '#contract/attorneys/shop/swahili-documents.ts';
import type { ListKey, SectionType, SitePage, SiteSection } from '#contract/attorneys/website/site.ts';
import { type Markup, safeLink, safePicture, say, shopLink, textOf, type Visit } from './visit.ts';

type Draw = (visit: Visit, fields: SiteSection['fields'], page: SitePage) => Markup | '';

/**
 * safePicture answers an empty string for an address that is neither https nor under /api/media/,
 * and then no img tag is drawn at all. The empty alt text tells screen readers to pass over the
 * picture.
 */
export function picture(address: string | undefined, className = ''): Markup | '' {
  const source = safePicture(address);
  return source && html`<img class="${className}" src="${source}" alt="" loading="lazy" />`;
}

/**
 * A run of line breaks counts as one, so "a\n\nb" gives two paragraphs. Splitting an empty text
 * still gives one empty line, which the && keeps from becoming an empty p tag.
 */
const paragraphs = (text: string) => text.split(/\n+/u).map((line) => line && html`<p>${line}</p>`);

/** An older site may hold its texts under another name. */
const BODY = ['body', 'subheading', 'subtitle'];

/**
 * With the name 'cta' the label comes from ctaText, then from cta, then from the usual text; the
 * link comes from ctaLink, then from the usual link. No label means no button, so a caller that
 * passes '' as the usual text gets a button only where the section names one.
 */
function button(
  visit: Visit,
  fields: object | undefined,
  usual: [text: string, link: string],
  name = 'cta',
): Markup | '' {
  const text = textOf(visit, fields, `${name}Text`, name) || usual[0];
  return (
    text &&
    html`<a class="button" href="${safeLink(visit, textOf(visit, fields, `${name}Link`) || usual[1])}">${text}</a>`
  );
}

/**
 * The heading in the fields wins over the one passed in, and no h2 is drawn when both are empty.
 * Since the body texts are read from the same fields, a caller that has already shown them must
 * pass other fields, as hero does for its slides.
 */
function band(visit: Visit, fields: object | undefined, heading: string, content: unknown, className = ''): Markup {
  const title = textOf(visit, fields, 'heading') || heading;
  return html`<section class="${className}">
    <div class="width">${title && html`<h2>${title}</h2>`}${paragraphs(textOf(visit, fields, ...BODY))}${content}</div>
  </section>`;
}

/**
 * '/contact' is a path within the site: safeLink turns it into a page link that keeps the visit's
 * query.
 */
const askButton = (visit: Visit, fields: object | undefined) =>
  button(visit, fields, [say(visit, 'Get help now', 'Pata msaada sasa'), '/contact']);

/**
 * Draws list entries, hero slides and the figures of stats alike, so any record passed here must
 * use the keys title, subtitle, body and imageUrl. Only the title's h3 is drawn even when empty.
 */
function card(visit: Visit, entry: object): Markup {
  const role = textOf(visit, entry, 'subtitle');
  return html`<article class="card">
    ${picture(textOf(visit, entry, 'imageUrl'))}
    <h3>${textOf(visit, entry, 'title')}</h3>
    ${role && html`<small>${role}</small>`}${paragraphs(textOf(visit, entry, 'body'))}
  </article>`;
}

const cards = (visit: Visit, entries: object[]) =>
  html`<div class="cards">${entries.map((entry) => card(visit, entry))}</div>`;

/**
 * Returns a drawer and does not draw yet: the list is read from the visit at each call, so the
 * table below can be built once when the module loads. The key must name a list of the website.
 */
function listBand(list: ListKey, english: string, swahili: string): Draw {
  return (visit, fields) => {
    const entries = visit.website[list];
    return entries.length > 0 ? band(visit, fields, say(visit, english, swahili), cards(visit, entries)) : '';
  };
}

/**
 * Each part falls back by itself: the picture goes from section to page to website, the heading to
 * the tagline, and the body to the firm's name. The second button has no usual text and so appears
 * only when set. Slides get a band with empty fields, or the hero's heading and body would be
 * shown twice.
 */
const hero: Draw = (visit, fields, page) => {
  const { website } = visit;
  const badge = textOf(visit, fields, 'badge');
  return html`<section class="hero">
      ${picture(textOf(visit, fields, 'imageUrl') || page.heroImageUrl || website.heroImageUrl, 'backdrop')}
      <div class="width">
        ${badge && html`<small>${badge}</small>`}
        <h1>${textOf(visit, fields, 'heading') || textOf(visit, website, 'tagline')}</h1>
        <p>${textOf(visit, fields, ...BODY) || website.firmName}</p>
        ${askButton(visit, fields)} ${button(visit, fields, ['', '/'], 'secondaryCta')}
      </div>
    </section>
    ${fields?.slides?.length ? band(visit, {}, '', cards(visit, fields.slides), 'slides') : ''}`;
};

const faq: Draw = (visit, fields) => {
  const answers = visit.website.faqs.map(
    (entry) =>
      html`<details class="card">
        <summary>${textOf(visit, entry, 'title')}</summary>
        ${paragraphs(textOf(visit, entry, 'body'))}
      </details>`,
  );
  return answers.length > 0 ? band(visit, fields, say(visit, 'Common questions', 'Maswali ya kawaida'), answers) : '';
};

const contact: Draw = (visit, fields) => {
  const { phone, email, whatsapp, address, branchAddress, officeHours, mapQuery, mapEmbedUrl } = visit.website;
  // An embed address wins over a search made from mapQuery. With neither, this is empty and the
  // office is shown as plain text without a link.
  const map =
    mapEmbedUrl || (mapQuery && `https://www.google.com/maps/search/?api=1&query=${encodeURIComponent(mapQuery)}`);
  // Links are built even for empty texts, because a row without text is dropped below. A WhatsApp
  // link needs the number in international form without signs: '0712 345 678' becomes 0712345678
  // and then 255712345678, while '+255 712 345 678' only loses its plus and spaces.
  const facts: [label: string, text: string, link?: string][] = [
    [say(visit, 'Phone', 'Simu'), phone, `tel:${phone}`],
    [say(visit, 'Email', 'Barua pepe'), email, `mailto:${email}`],
    ['WhatsApp', whatsapp, `https://wa.me/${whatsapp.replaceAll(/\D/gu, '').replace(/^0/u, '255')}`],
    [say(visit, 'Office', 'Ofisi'), address || mapQuery, map],
    [say(visit, 'Branch', 'Tawi'), branchAddress],
    [say(visit, 'Hours', 'Saa za kazi'), officeHours],
  ];
  const shown = facts.map(
    ([label, text, link]) =>
      text &&
      html`<div class="card">
        <h3>${label}</h3>
        ${link ? html`<a href="${safeLink(visit, link)}">${text}</a>` : text}
      </div>`,
  );
  return band(visit, fields, say(visit, 'Talk to us', 'Wasiliana nasi'), html`<div class="cards">${shown}</div>`);
};

/**
 * Reads value1 to value3 with label1 to label3 and renames each pair to title and body, the keys
 * that card reads. The language is already chosen here. A figure without a value is left out even
 * if it has a label, so an empty value2 leaves two cards.
 */
const stats: Draw = (visit, fields) => {
  const figures = [1, 2, 3].map((place) => ({
    title: textOf(visit, fields, `value${place}`),
    body: textOf(visit, fields, `label${place}`),
  }));
  return band(
    visit,
    fields,
    '',
    cards(
      visit,
      figures.filter(({ title }) => title),
    ),
    'stats',
  );
};

/**
 * Offers the first six templates in catalogue order. A Swahili title is used only when the visit
 * is in Swahili and the template has one. A price of 15000 is shown as "TSh 15,000", and a missing
 * price as 0.
 */
const documents: Draw = (visit, fields) => {
  const offers = visit.catalogue.slice(0, 6).map(
    (template) =>
      html`<a class="card" href="${shopLink(visit, template.slug)}"
        ><h3>${(visit.isSwahili && swahiliDocument(template)?.title) || template.title}</h3>
        TSh ${(template.priceTzs ?? 0).toLocaleString('en-US')}</a
      >`,
  );
  return offers.length > 0
    ? band(
        visit,
        fields,
        say(visit, 'Ready legal documents', 'Nyaraka za kisheria zilizo tayari'),
        html`<div class="cards">${offers}</div>`,
      )
    : '';
};

/**
 * The Record type makes the compiler ask for a drawer whenever a section type is added to the
 * contract.
 */
const SECTIONS: Record<SectionType, Draw> = {
  hero,
  faq,
  contact,
  stats,
  documents,
  practice_grid: listBand('practiceAreas', 'Practice areas', 'Maeneo ya utaalamu'),
  services: listBand('services', 'Our services', 'Huduma zetu'),
  team: listBand('team', 'Our team', 'Timu yetu'),
  testimonials: listBand('testimonials', 'What clients say', 'Wateja wanasemaje'),
  ai_ask: (visit, fields) =>
    band(visit, fields, say(visit, 'Ask a legal question', 'Uliza swali la kisheria'), askButton(visit, fields)),
  cta: (visit, fields) =>
    band(visit, fields, say(visit, 'Need an advocate?', 'Unahitaji wakili?'), askButton(visit, fields), 'call'),
  rich_text: (visit, fields) => band(visit, fields, '', ''),
  about(visit, fields) {
    const { firmName, tagline, taglineSw } = visit.website;
    // Without a body of its own, the section shows the firm's tagline. Both languages are filled
    // in, so that textOf can still choose between them, and the spread keeps the section's other
    // fields, such as its heading.
    const text = textOf(visit, fields, 'body') ? fields : { ...fields, body: tagline, bodySw: taglineSw };
    return band(visit, text, firmName, picture(textOf(visit, fields, 'imageUrl')));
  },
};

/** Nothing, when every list that the page draws is still empty. */
export function drawSections(visit: Visit, page: SitePage): Markup[] {
  // The save shape accepts any short text as a section type. Map.get answers undefined for an
  // unknown one, even for a name such as "constructor" that a plain object would inherit, and the
  // section is skipped.
  const known = new Map<string, Draw>(Object.entries(SECTIONS));
  return (page.sections ?? [])
    .filter(({ enabled }) => enabled)
    .flatMap(({ type, fields }) => known.get(type)?.(visit, fields, page) || []);
}

/** Stands in for a page that has nothing to show yet. */
export const comingSoon = (visit: Visit, page: SitePage) =>
  SECTIONS.cta(visit, { heading: textOf(visit, page, 'title') }, page);
