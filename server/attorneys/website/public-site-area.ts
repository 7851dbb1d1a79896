/*
 * Serves the public website of a firm as HTML, without a signed-in member. Each route first calls
 * open, which finds the firm, builds a context for it and gathers the site, catalogue and language
 * into one visit. The page functions draw from that visit and end in sitePage, also when a page is
 * not found. Preview and language travel in the query of the visit, so links made from it keep the
 * visitor in the same mode.
 */
import { html, raw } from 'hono/html';
import type { BlogPost } from '#contract/attorneys/website/blog-post.ts';
import { COLOUR_KEYS } from '#contract/attorneys/website/site.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { safeArticle } from '#server/platform/safe-article.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { catalogueOf } from '../shop/shop-records.ts';
import { comingSoon, drawSections, picture } from './render/sections.ts';
import { pathOf, sitePage } from './render/site-frame.ts';
import { pageLink, say, textOf, type Visit } from './render/visit.ts';
import { blogPosts, previewedTenant, sites, websiteOf } from './site-records.ts';

/**
 * The only settings that a preview may override from the address. They are also carried along in
 * its links, so unsaved choices last from page to page.
 */
const PREVIEWED = [...COLOUR_KEYS, 'themeKey', 'firmName', 'tagline', 'logoUrl', 'heroImageUrl'];
const POSTS_ON_A_PAGE = 24;

type Asked = Services & { params: { slug: string }; query: Partial<Record<string, string>> };
type Opened = Visit & { tenant: TenantContext; isPreview: boolean };

/** Anyone may see a live site. A preview needs the token of that firm's studio. */
function open(context: Asked): Opened {
  const { params, query } = context;
  const isPreview = query.preview === '1';
  // The firm is not known yet, so the search runs across tenants. It is a function so that a
  // preview, which gets its firm from the token, does not run it.
  const live = () =>
    sites.acrossTenants(context, { slug: params.slug.toLowerCase() }).find(({ status }) => status === 'live');
  // In a preview the token decides the firm, and the slug in the address has no say in it. When
  // neither way gives a firm, the site is refused as missing.
  const tenantId =
    (isPreview ? previewedTenant(context, query.previewToken) : live()?.tenantId) ?? refuseAsMissing('site');
  const tenant = forTenant(context, tenantId);
  // Empty values are skipped, so a blank parameter does not wipe out a saved setting.
  const picked = (keys: string[]) => Object.fromEntries(keys.flatMap((key) => (query[key] ? [[key, query[key]]] : [])));
  return {
    tenant,
    tenantId,
    isPreview,
    slug: params.slug,
    website: { ...websiteOf(tenant), ...(isPreview && picked(PREVIEWED)) },
    catalogue: catalogueOf(tenant),
    isSwahili: query.lang === 'sw',
    query: picked(isPreview ? ['lang', 'preview', 'previewToken', ...PREVIEWED] : ['lang']),
  };
}

const prose = (content: unknown) => html`<section class="width prose">${content}</section>`;

function notFound(visit: Visit): Response {
  const title = say(visit, 'Page not found', 'Ukurasa haukupatikana');
  const home = html`<a class="button" href="${pageLink(visit)}"
    >${say(visit, 'Back to the home page', 'Rudi mwanzo')}</a
  >`;
  // The visitor stays within the firm's own design, but the response still carries status 404.
  return sitePage(
    visit,
    { path: '', title, status: 404 },
    prose(
      html`<h1>${title}</h1>
        ${home}`,
    ),
  );
}

function ownPage(visit: Opened, path: string): Response {
  const { pages } = visit.website;
  // The empty path is the home page: if no page claims it, the first one stands in. A path that is
  // not empty and matches nothing stays undefined and ends as not found.
  const page = pages.find((one) => pathOf(one) === path) ?? (path ? undefined : pages[0]);
  // A page without the isPublished flag counts as published; only an explicit false hides it, and
  // a preview shows it even then.
  if (!page || (page.isPublished === false && !visit.isPreview)) return notFound(visit);
  const title = page.seoTitle || textOf(visit, page, 'title');
  const content = drawSections(visit, page);
  // raw turns off the escaping that the html template does by itself, so the text has to go
  // through safeArticle first.
  if (page.contentHtml) content.push(prose(raw(safeArticle(page.contentHtml))));
  const head = { path, title, description: page.seoDescription, image: page.ogImageUrl };
  // A page with neither sections nor text shows a notice instead of an empty frame.
  return sitePage(visit, head, content.length > 0 ? content : comingSoon(visit, page));
}

/**
 * Missing parts are filtered out before joining, so no stray dots are left around them.
 */
const byline = ({ category, authorName, publishedAt }: BlogPost) =>
  html`<small
    >${[category, authorName, publishedAt && formatDayFirst(publishedAt)].filter(Boolean).join(' · ')}</small
  >`;

function blogIndex(visit: Opened, skipped: number): Response {
  const order = { orderBy: 'publishedAt', descending: true, limit: POSTS_ON_A_PAGE, offset: skipped } as const;
  const { rows, total } = blogPosts.page(visit.tenant, { status: 'published' }, order);
  const title = say(visit, 'Blog', 'Blogu');
  // With 60 posts, skip=24 gives 48 here, and as 60 is more than 48 the link to older posts
  // appears. At skip=48 it gives 72 and the link is gone.
  const next = skipped + POSTS_ON_A_PAGE;
  // The query is copied and not changed, because the links to the posts below use the same visit
  // and must not carry skip.
  const older = pageLink({ ...visit, query: { ...visit.query, skip: String(next) } }, 'blog');
  const cards = rows.map(
    (post) =>
      html`<a class="card" href="${pageLink(visit, `blog/${post.slug}`)}">
        ${picture(post.coverImageUrl)}
        <h3>${textOf(visit, post, 'title')}</h3>
        ${byline(post)}
        <p>${textOf(visit, post, 'excerpt')}</p>
      </a>`,
  );
  const content = html`<section class="width">
    <h1>${title}</h1>
    <div class="cards">${total > 0 ? cards : say(visit, 'No articles yet.', 'Bado hakuna makala.')}</div>
    ${total > next ? html`<a class="button" href="${older}">${say(visit, 'Older articles', 'Makala za awali')}</a>` : ''}
  </section>`;
  return sitePage(visit, { path: 'blog', title }, content);
}

function article(visit: Opened, slug: string): Response {
  const post = blogPosts.findBy(visit.tenant, { slug });
  // A draft or scheduled post gets the same answer as an unknown address, unless this is a
  // preview.
  if (!post || (post.status !== 'published' && !visit.isPreview)) return notFound(visit);
  const title = textOf(visit, post, 'title');
  const head = {
    title: post.seoTitle || title,
    description: post.seoDescription,
    image: post.ogImageUrl || post.coverImageUrl,
  };
  // savePost has cleaned the text already, but it is cleaned again here because raw prints it as
  // it stands.
  const body = raw(safeArticle(textOf(visit, post, 'bodyHtml')));
  return sitePage(
    visit,
    { ...head, path: `blog/${post.slug}` },
    prose(
      html`${picture(post.coverImageUrl, 'cover')}
        <h1>${title}</h1>
        ${byline(post)}
        <div>${body}</div>`,
    ),
  );
}

export const publicSiteArea = defineArea({
  modules: [],
  routes: [
    servePublic('GET /attorneys/firm-site/:slug/', (context) => ownPage(open(context), '')),
    servePublic('GET /attorneys/firm-site/:slug/:page', (context) => {
      // The name blog is taken by the list of posts, so a page of the firm with that path is not
      // reached here. Other names are encoded before they are compared with pathOf: “about us”
      // becomes “about%20us”.
      const { page } = context.params;
      // A missing skip or one such as “abc” gives NaN and falls back to 0, “-5” is raised to 0,
      // and “30.7” is cut to 30. The cap below also brings “Infinity” down to a usable offset.
      const skipped = Math.max(0, Math.trunc(Number(context.query.skip)) || 0);
      return page === 'blog'
        ? blogIndex(open(context), Math.min(skipped, 1e6))
        : ownPage(open(context), encodeURIComponent(page));
    }),
    servePublic('GET /attorneys/firm-site/:slug/blog/:post', (context) => article(open(context), context.params.post)),
  ],
});
