import { escapeHtml } from './escape-html.ts';

/** Elements whose content is code, which must not survive as visible text. */
const CODE_ELEMENTS = new Set(['script', 'style']);

/** Parses into a document of its own, where nothing runs or loads. */
function parseInert(html: string): HTMLElement {
  return new DOMParser().parseFromString(html, 'text/html').body;
}

/** Any opaque CSS colour as "#rrggbb"; empty for a transparent colour or text that is none. */
function normalizeRichTextColor(color: string): string {
  const { style } = document.createElement('span');
  style.color = color.trim();
  // Keywords such as "red" keep their name in a style, and only a canvas resolves them unattached.
  if (/^[a-z]+$/.test(style.color)) return keywordColor(style.color);
  const channels = /^rgb\((\d{1,3}), (\d{1,3}), (\d{1,3})\)$/.exec(style.color)?.slice(1);
  if (!channels) return '';
  return `#${channels.map((channel) => Number(channel).toString(16).padStart(2, '0')).join('')}`;
}

function keywordColor(keyword: string): string {
  const context = document.createElement('canvas').getContext('2d');
  if (!context || keyword === 'currentcolor') return '';
  context.fillStyle = 'transparent';
  context.fillStyle = keyword;
  return context.fillStyle.startsWith('#') ? context.fillStyle : '';
}

/** Puts further markup of an element around its cleaned content. */
type Wrap = (element: Element, content: string) => string;

function cleanChildren(parent: Node, wrap?: Wrap): string {
  return Array.from(parent.childNodes, (node) => cleanNode(node, wrap)).join('');
}

function cleanNode(node: Node, wrap?: Wrap): string {
  if (node instanceof Text) return escapeHtml(node.data).replace(/\r\n?|\n/g, '<br>');
  if (!(node instanceof Element) || CODE_ELEMENTS.has(node.localName)) return '';

  const inner = cleanChildren(node, wrap);
  const content = wrap && inner ? wrap(node, inner) : inner;
  switch (node.localName) {
    case 'br':
      return '<br>';
    case 'b':
    case 'strong':
      return content && `<strong>${content}</strong>`;
    case 'i':
    case 'em':
      return content && `<em>${content}</em>`;
    // The web view's own colour command writes `font`.
    case 'font':
    case 'span': {
      const styled = node instanceof HTMLElement ? node.style.color : '';
      const color = normalizeRichTextColor(styled || node.getAttribute('color') || '');
      return color && content ? `<span style="color:${color}">${content}</span>` : content;
    }
    case 'div':
    case 'p':
      return content && content !== '<br>' ? `<div>${content}</div>` : '<br>';
    default:
      return content;
  }
}

/** Reduces any HTML to bold, italic, a text colour, blocks and line breaks. */
export function sanitizeRichTextHtml(html: string): string {
  return sanitize(html);
}

export const isMailLink = (address: string) => /^(https?|mailto):/i.test(address);

function wrapForMail(element: Element, content: string): string {
  const highlight = element instanceof HTMLElement && normalizeRichTextColor(element.style.backgroundColor);
  const shown = highlight ? `<span style="background-color:${highlight}">${content}</span>` : content;
  const name = element.localName;
  const address = element.getAttribute('href')?.trim() ?? '';
  if (name === 'a' && isMailLink(address)) return `<a href="${escapeHtml(address)}">${shown}</a>`;
  return ['u', 'ul', 'ol', 'li'].includes(name) ? `<${name}>${shown}</${name}>` : shown;
}

/** Also keeps links, underlining, lists and a background colour. */
export function sanitizeMailHtml(html: string): string {
  return sanitize(html, wrapForMail);
}

function sanitize(html: string, wrap?: Wrap): string {
  const body = parseInert(html.trim());
  if (!body.textContent.trim()) return '';
  return cleanChildren(body, wrap)
    .replace(/<br>(?:\s*<br>){2,}/g, '<br><br>')
    .replace(/^(?:\s|<br>)+|(?:\s|<br>)+$/g, '');
}

/** The words of an HTML fragment, with a line for each block. */
export function htmlToText(html: string): string {
  const body = parseInert(html);
  for (const code of body.querySelectorAll('script, style')) code.remove();
  for (const lineBreak of body.querySelectorAll('br')) lineBreak.replaceWith('\n');
  for (const block of body.querySelectorAll('div, p, li, tr, h1, h2, h3, h4')) {
    if (block.previousSibling instanceof Text) block.before('\n');
    if (!block.textContent.endsWith('\n')) block.append('\n');
  }
  return body.textContent.replace(/\n{3,}/g, '\n\n').trim();
}
