/*
 * Reduces HTML to a fixed set of tags, attributes and link schemes, or to bare text. The library
 * loads at the first call that needs it.
 */
import { createRequire } from 'node:module';
import type SanitizeHtml from 'sanitize-html';

const require = createRequire(import.meta.url);
const library = (): typeof SanitizeHtml => require('sanitize-html');

const TAGS = `p div section br hr h1 h2 h3 h4 blockquote pre ul ol li table thead tbody tfoot tr th td
  span b strong i em u s sub sup code a img figure figcaption`.split(/\s+/u);

/** Markup that a public page may show: nothing in it runs, submits or styles. */
export function safeArticle(html: string): string {
  if (!html) return '';
  return library()(html, {
    allowedTags: TAGS,
    allowedAttributes: { a: ['href', 'title'], img: ['src', 'alt', 'loading'], td: ['colspan'], th: ['colspan'] },
    allowedSchemes: ['http', 'https', 'mailto', 'tel'],
  });
}

const ENTITIES: Record<string, string> = { '&lt;': '<', '&gt;': '>', '&quot;': '"', '&amp;': '&' };

/**
 * Line breaks go in before the tags are stripped, so `<p>One</p><p>Two</p>` gives two lines.
 * Entities are decoded last and in one pass: `&amp;lt;` ends as `&lt;`, not `<`.
 */
export function plainText(html: string): string {
  return library()(html.replaceAll(/<br|<\/(?:p|div|li|h\d)/giu, '\n$&'), { allowedTags: [] })
    .replaceAll(/&(?:lt|gt|quot|amp);/gu, (entity) => ENTITIES[entity] ?? entity)
    .trim();
}
