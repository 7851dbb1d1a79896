import DOMPurify from 'dompurify';

const BLOCK_TAGS = 'p div br hr h1 h2 h3 h4 blockquote pre ul ol li table thead tbody tfoot tr th td';
const INLINE_TAGS = 'span font b strong i em u s sub sup code a img';
const ALLOWED_TAGS = `${BLOCK_TAGS} ${INLINE_TAGS}`.split(' ');
const ALLOWED_ATTR = ['href', 'src', 'alt', 'title', 'color', 'align', 'colspan', 'rowspan'];

/**
 * The wider allow-list for long texts such as letters and job descriptions: headings, lists, links,
 * pictures and tables. Kept apart so that only the screens that need it load the library.
 */
export function sanitizeArticleHtml(html: string, ownMarkers: string[] = []): string {
  const clean = DOMPurify.sanitize(html, {
    ALLOWED_TAGS,
    ALLOWED_ATTR: [...ALLOWED_ATTR, ...ownMarkers],
    ALLOW_DATA_ATTR: false,
  });
  return /^(?:\s|&nbsp;|<\/?(?:br|div|p)>)*$/.test(clean) ? '' : clean.trim();
}
