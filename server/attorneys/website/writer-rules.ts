// The sandbox's answers to the website's and the blog's AI requests.
import type { AiPostDraft } from '#contract/attorneys/website/blog-post.ts';
import { slugify, type Website } from '#contract/attorneys/website/site.ts';
import { themeById, themeLook } from '#contract/attorneys/website/themes.ts';
import { escapeHtml } from '#contract/escape-html.ts';
import { capitalise } from '#contract/wording.ts';
import { paintPng } from '#server/outside/plain-picture.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { storePicture } from '#server/platform/files.ts';

/**
 * The order matters: writeCopy builds the tagline from the first area that matches, and takes the
 * first three when none does. The patterns hold word stems in English and Swahili, so 'compan'
 * finds both company and companies. They must not get the g flag, with which test() would remember
 * its position between calls.
 */
const AREAS: [words: RegExp, title: string, titleSw: string][] = [
  [/corporate|compan|business|kampuni/iu, 'Corporate and commercial', 'Kampuni na biashara'],
  [/land|conveyanc|property|ardhi/iu, 'Land and conveyancing', 'Ardhi na uhamisho wa mali'],
  [/litigat|court|dispute|mahakama/iu, 'Litigation', 'Mashauri'],
  [/employ|labour|ajira/iu, 'Employment', 'Ajira'],
  [/family|probate|mirathi/iu, 'Family and probate', 'Familia na mirathi'],
  [/tax|kodi/iu, 'Tax', 'Kodi'],
];

/**
 * The first pattern wins, so a brief for 'a modern court practice' gets harbour, not chambers. A
 * brief that matches neither gets counsel_hq.
 */
export function suggestDesign(brief: string): Partial<Website> {
  if (/modern|startup|business|kisasa/iu.test(brief)) return themeLook(themeById('harbour'));
  return themeLook(themeById(/litigat|court|classic|mahakama/iu.test(brief) ? 'chambers' : 'counsel_hq'));
}

export function writeCopy(brief: string, firmName: string): Partial<Website> {
  // Matches keep the table's order, not the brief's: 'tax and land' puts land first, and the
  // tagline reads 'Advocates for land and conveyancing matters'.
  const named = AREAS.filter(([words]) => words.test(brief));
  const areas = named.length > 0 ? named : AREAS.slice(0, 3);
  return {
    firmName,
    tagline: `Advocates for ${areas[0]?.[1].toLowerCase()} matters`,
    taglineSw: `Mawakili wa masuala ya ${areas[0]?.[2].toLowerCase()}`,
    practiceAreas: areas.map(([, title, titleSw]) => ({
      title,
      titleSw,
      body: `${firmName} advises and acts for clients in ${title.toLowerCase()} matters.`,
      bodySw: `${firmName} inashauri na kuwakilisha wateja katika ${titleSw.toLowerCase()}.`,
    })),
  };
}

/**
 * The result is HTML, so the values from the request are escaped. The hyphens go before capitalise
 * runs, so 'about-us' reaches it as 'about us'.
 */
export function writePage({
  pageType,
  firmName,
  practiceFocus,
}: {
  pageType: string;
  firmName: string;
  practiceFocus?: string | undefined;
}) {
  const opening = `${firmName} gives practical legal advice${practiceFocus ? ` in ${practiceFocus}` : ''}.`;
  return {
    html: `<h2>${escapeHtml(capitalise(pageType.replaceAll('-', ' ')))}</h2><p>${escapeHtml(opening)}</p><p>Tell us what you need, and an advocate will explain your options and our fees.</p>`,
  };
}

/**
 * The mode 'improve' returns only the body, so the draft proposes no new title or slug. Other
 * modes write a whole draft from the prompt.
 */
export function writePost(order: { mode: string; prompt: string; existingTitle: string; existingHtml: string }): {
  draft: AiPostDraft;
} {
  if (order.mode === 'improve') {
    // Runs of two or more spaces are joined first, because the next step looks for exactly one
    // space after a full stop: 'Done.  next' becomes 'Done. next' and then 'Done. Next'. A single
    // &nbsp; stays.
    const tidy = order.existingHtml.replaceAll(/(?:&nbsp;| ){2,}/gu, ' ');
    return { draft: { bodyHtml: tidy.replaceAll(/(?<=^|<p>|[.!?] )[a-z]/gu, (letter) => letter.toUpperCase()) } };
  }
  // An existing title is kept whole; one made from the prompt is cut at 120 characters. The slug
  // and the search title follow from it.
  const title = order.existingTitle || capitalise(order.prompt).slice(0, 120);
  const excerpt = `What to know about ${order.prompt}, and when to ask an advocate.`;
  const steps =
    '<ol><li>Gather your papers.</li><li>Note every deadline.</li><li>Take advice before you sign.</li></ol>';
  // Only bodyHtml is markup, so the excerpt is escaped there and left as plain text in the other
  // fields.
  return {
    draft: {
      title,
      excerpt,
      slug: slugify(title),
      seoTitle: title,
      seoDescription: excerpt,
      bodyHtml: `<p>${escapeHtml(excerpt)}</p><h3>Where to begin</h3>${steps}`,
    },
  };
}

export function paintCover(context: TenantContext): string {
  // Shifting by 3 divides by eight, which gives a slow gradient: from 20, 40, 75 in the first
  // corner to 53, 99, 168 at x 479 and y 269. A larger picture must keep each value within 255.
  const bytes = paintPng(480, 270, (x, y) => [20 + (y >> 3), 40 + (x >> 3), 75 + ((x + y) >> 3)]);
  return storePicture(context, { name: 'sandbox-cover.png', bytes }).url;
}
