/*
 * Wraps drawn content in the whole HTML document of a firm's site. sitePage adds the head, the
 * header with its navigation and language switch, and the footer, then answers through drawnPage
 * with a content policy. The look comes from site.css, preceded by the variables that tokensOf
 * works out from the website and its theme. Links between the site's pages go through pageLink, so
 * they carry the visit's query along.
 */
import { readFileSync } from 'node:fs';
import { html, raw } from 'hono/html';
import { COLOUR_KEYS, pageIdOf, type SitePage, type Website } from '#contract/attorneys/website/site.ts';
import { themeById, themeLook } from '#contract/attorneys/website/themes.ts';
import { drawnPage } from '#server/platform/drawn-page.ts';
import { picture } from './sections.ts';
import { type Markup, pageLink, safeLink, safePicture, say, shopLink, textOf, type Visit } from './visit.ts';

/**
 * Read once when the module loads, so a changed style sheet shows only after a restart, and a
 * missing one stops the import.
 */
const STYLE = readFileSync(new URL('site.css', import.meta.url), 'utf8');

const POLICY = "img-src 'self' https:; base-uri 'none'; form-action 'none'";

/** Only a plain colour or a list of font names reaches the style sheet. */
function tokensOf(website: Website): string {
  const usual = themeLook(themeById(website.themeKey));
  // A key loses the word Color, so primaryColor would become --primary. Only six hex digits pass:
  // '#1a2b3c' is kept, while '#abc' or 'red' gives way to the theme's colour. The test matters
  // because sitePage puts this text into the style tag unescaped.
  const colours = COLOUR_KEYS.map(
    (key) => `--${key.replace('Color', '')}:${/^#[\da-f]{6}$/iu.test(website[key]) ? website[key] : usual[key]}`,
  );
  // The pattern admits no quotes, semicolons or braces, so a font value cannot end its
  // declaration. An empty or unfit value falls back to the theme's font.
  return `:root{${colours.join(';')};--font:${/^[\w ,-]+$/u.test(website.fontFamily) ? website.fontFamily : usual.fontFamily}}`;
}

/**
 * The home page has the empty path, so its link is the bare address of the site. A page without a
 * slug is reached by its id.
 */
export const pathOf = (page: SitePage) =>
  pageIdOf(page) === 'home' ? '' : encodeURIComponent(page.slug || pageIdOf(page));

/**
 * A page counts as published unless the flag is exactly false, so pages without the flag are
 * listed. The callers differ in the same way: the navigation shows a page by default, the footer
 * only when asked.
 */
function links(visit: Visit, isListed: (page: SitePage) => boolean | undefined): Markup[] {
  return visit.website.pages
    .filter((page) => page.isPublished !== false && isListed(page))
    .map(
      (page) =>
        html`<a href="${pageLink(visit, pathOf(page))}"
          >${textOf(visit, page, 'navLabel') || textOf(visit, page, 'title')}</a
        >`,
    );
}

interface Head {
  path: string;
  title: string;
  description?: string | undefined;
  image?: string | undefined;
  status?: number;
}

export function sitePage(
  visit: Visit,
  { path, title, description, image, status = 200 }: Head,
  content: unknown,
): Response {
  const { website } = visit;
  // Links to the same page with only lang changed. The rest of the query is copied, so a preview
  // stays a preview in the other language.
  const otherLanguage = pageLink({ ...visit, query: { ...visit.query, lang: say(visit, 'sw', 'en') } }, path);
  const page = html`<!doctype html>
    <html lang="${say(visit, 'en', 'sw')}" class="${themeById(website.themeKey).id}">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title} · ${website.firmName}</title>
      <meta name="description" content="${description || textOf(visit, website, 'tagline')}" />
      <meta property="og:image" content="${safePicture(image || website.heroImageUrl)}" />
      ${raw(`<style>${tokensOf(website)}${STYLE}</style>`)}
      <header class="width">
        <a class="brand" href="${pageLink(visit)}">${picture(website.logoUrl)}${website.firmName}</a>
        <nav>
          ${links(visit, ({ showInNav }) => showInNav !== false)}
          <a href="${pageLink(visit, 'blog')}">${say(visit, 'Blog', 'Blogu')}</a>
          <a href="${shopLink(visit)}">${say(visit, 'Legal shop', 'Duka la sheria')}</a>
          <a href="${otherLanguage}">${say(visit, 'Kiswahili', 'English')}</a>
        </nav>
      </header>
      <main>${content}</main>
      <footer>
        <div class="width">
          <p>${[website.firmName, website.address, website.phone].filter(Boolean).join(' · ')}</p>
          ${links(visit, ({ showInFooter }) => showInFooter)}
          ${website.socialLinks.map(({ platform, url }) => url && html`<a href="${safeLink(visit, url)}">${platform || url}</a>`)}
        </div>
      </footer>
    </html>`;
  // A preview's address holds its token in the query, and no-referrer keeps that address from
  // being sent to sites that the page links to.
  return drawnPage(page, { policy: POLICY, status, headers: { 'referrer-policy': 'no-referrer' } });
}
