/*
 * Draws the shell around a storefront page: head, styles, banner, header, main content and footer.
 * A visit carries the tenant's context, the store and the query, and the look is worked out from
 * the last two, with preview values counting only when the query asks for a preview. `contentPage`
 * builds the body of a written page, or a 404 notice, and hands it to `framed`, which sends the
 * response.
 */
import { readFileSync } from 'node:fs';
import { html, raw } from 'hono/html';
import { normalizeHex } from '#contract/ecommerce/colour-harmony.ts';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import { STORE_FONTS, themeOf, themeProperties, themeValues, type ThemeValues } from '#contract/ecommerce/themes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { drawnPage } from '#server/platform/drawn-page.ts';
import { readersLanguage, say } from '#server/platform/language.ts';
import { safeArticle } from '#server/platform/safe-article.ts';
import type { Typed } from '../place-order.ts';
import { contentPages, type Store } from '../store-records.ts';

/**
 * Read once when the module loads, so an edited stylesheet shows only after a restart.
 */
const STYLES = readFileSync(new URL('storefront.css', import.meta.url), 'utf8');

/**
 * Images may come from this origin or over https, forms may post to this origin only, and a base
 * element cannot redirect relative links.
 */
const POLICY = "img-src 'self' https:; form-action 'self'; base-uri 'none'";

export interface Visit {
  context: TenantContext;
  store: Store;
  query: Typed;
}

/**
 * Query text ends up in the page's style, so a colour must pass `normalizeHex` and a font must be
 * in the list, or the saved value stays. The banner and hero texts fall back to empty, not to the
 * saved text, so a cleared field previews as cleared. An empty `ctaText` is kept too, as `??`
 * replaces only a missing one.
 */
function previewed(query: Typed, values: ThemeValues): ThemeValues {
  return {
    primaryColor: normalizeHex(query.primaryColor) ?? values.primaryColor,
    accentColor: normalizeHex(query.accentColor) ?? values.accentColor,
    secondaryColor: normalizeHex(query.secondaryColor) ?? values.secondaryColor,
    dangerColor: normalizeHex(query.dangerColor) ?? values.dangerColor,
    backgroundColor: normalizeHex(query.backgroundColor) ?? values.backgroundColor,
    fontFamily: STORE_FONTS.find((font) => font === query.fontFamily) ?? values.fontFamily,
    showBanner: query.showBanner === '1',
    bannerText: query.bannerText ?? '',
    tagline: query.tagline ?? '',
    heroSubtitle: query.heroSubtitle ?? '',
    ctaText: query.ctaText ?? values.ctaText,
    darkMode: query.mode === 'dark',
  };
}

export function lookOf({ store, query }: Visit) {
  const isPreview = query.preview === '1';
  // Uses `||` so that an empty key also falls through: first the previewed theme, then the saved
  // one, then the default.
  const themeKey = (isPreview && query.themeKey) || store.theme?.theme_key || themeOf(undefined).id;
  const saved = themeValues(themeKey, store.theme);
  return { themeKey, values: isPreview ? previewed(query, saved) : saved };
}

/**
 * Takes `content` as an html result, since a plain string would be escaped.
 */
export function framed(visit: Visit, title: string, content: unknown, status = 200): Response {
  const { context, store } = visit;
  const { themeKey, values } = lookOf(visit);
  const properties = Object.entries(themeProperties(themeKey, values)).map((property) => property.join(':'));
  const home = getStorefrontPath(store.storeSlug);
  const footerPages = contentPages.list(context, { is_published: true, showInFooter: true });
  // The template escapes the values put into it and prints nothing for false or undefined, which
  // is what the `&&` parts rely on. The stylesheet goes through `raw` because escaping would
  // change its quotes and selectors.
  const page = html`<!doctype html>
    <html lang="${readersLanguage()}" style="${properties.join(';')}">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <meta name="description" content="${store.seoDescription}" />
      <title>${title}</title>
      ${raw(`<style>${STYLES}</style>`)}
      <p class="label">
        ${say(['Stand-in storefront of the local server.', 'Duka la majaribio la seva ya ndani.'])}
        ${
          store.storeStatus === 'draft' &&
          html`<strong>
            ${say(['Draft: this store takes no orders yet.', 'Rasimu: duka hili bado halipokei oda.'])}
          </strong>`
        }
      </p>
      ${values.showBanner && values.bannerText && html`<p class="banner">${values.bannerText}</p>`}
      <header><a href="${home}">${store.storeName}</a></header>
      <main>${content}</main>
      <footer>
        <nav>${footerPages.map((link) => html`<a href="${home}pages/${link.slug}">${link.title}</a>`)}</nav>
        <p>${[store.contactPhone, store.contactEmail].filter(Boolean).join(' · ')}</p>
      </footer>
    </html>`;
  return drawnPage(page, { policy: POLICY, status });
}

/**
 * An undefined page gives the 404 notice. Nothing here looks at `is_published`, so the caller
 * decides which pages count as published.
 */
export function contentPage(visit: Visit, page: { title: string; content: string } | undefined): Response {
  if (!page) {
    const missing = say(['This page is not published.', 'Ukurasa huu haujachapishwa.']);
    return framed(visit, say(['Page not found', 'Ukurasa haukupatikana']), html`<h1>${missing}</h1>`, 404);
  }
  // `raw` inserts the article without escaping, so its stored markup has to pass through
  // `safeArticle` first.
  return framed(visit, page.title, html`<article class="card">${raw(safeArticle(page.content))}</article>`);
}
