import { escapeHtml } from '#core/outside-text/escape-html.ts';

const KEPT = new Set('p br b strong i em u ul ol li a h1 h2 h3 h4 blockquote span div hr code pre'.split(' '));
const DROPPED_WHOLE = new Set(['script', 'style', 'iframe']);
const WITHOUT_END_TAG = new Set(['br', 'hr']);
const LINK_SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:']);

/** The browser's own parser names the scheme, so that no blank or control character can hide one. */
function isAllowedLink(href: string): boolean {
  try {
    return LINK_SCHEMES.has(new URL(href, 'https://relative.invalid').protocol);
  } catch {
    return false;
  }
}

function linkAttributes(link: Element): string {
  const href = link.getAttribute('href')?.trim();
  return href && isAllowedLink(href) ? ` href="${escapeHtml(href)}" target="_blank" rel="noopener nofollow"` : '';
}

function cleanChildren(parent: Node): string {
  return Array.from(parent.childNodes, cleanNode).join('');
}

function cleanNode(node: Node): string {
  if (node instanceof Text) return escapeHtml(node.data);
  if (!(node instanceof Element) || DROPPED_WHOLE.has(node.localName)) return '';
  const name = node.localName;
  if (!KEPT.has(name)) return cleanChildren(node);
  if (WITHOUT_END_TAG.has(name)) return `<${name}>`;
  return `<${name}${name === 'a' ? linkAttributes(node) : ''}>${cleanChildren(node)}</${name}>`;
}

/** A job's description is shown to the public: text, headings, lists and links, but no pictures or tables. */
export function sanitizeHtml(html: string): string {
  return cleanChildren(new DOMParser().parseFromString(html, 'text/html').body);
}
