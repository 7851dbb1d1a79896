import { publicOrigin } from '#core/surface/public-origin.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';

export const DOCUMENT_MEDIA_PATH = '/messaging/document-media/';
export const PDF_VIEWER_PATH = '/pdf-viewer.html';

export function looksLikePdf(address: string): boolean {
  return /\.pdf(?:$|[?#])/i.test(address) || address.includes(DOCUMENT_MEDIA_PATH);
}

/** A site path is given the public origin inside a shell, whose own origin means nothing elsewhere. */
export function absoluteUrl(address: string): string {
  const text = address.trim();
  if (!text || /^(?:https?|blob|data|about|mailto|tel):/i.test(text)) return text;
  const base = text.startsWith('/') && isInstalledAppShell() ? publicOrigin() : location.href;
  return URL.parse(text, base)?.href ?? text;
}

function sitePath(address: string): string {
  const url = URL.parse(address, 'https://host.invalid');
  return url ? url.pathname + url.search : address;
}

/** The path under `/api/` of a file that the server announced, whichever host it named. */
export function apiPathOf(downloadUrl: string | undefined): string {
  if (!downloadUrl?.trim()) return '';
  const path = sitePath(downloadUrl.trim());
  return path.startsWith('/api/') ? path : `/api${path}`;
}

/** The PDF viewer page takes only files of its own site, so it is given a path. */
export function pdfViewerPath(address: string, fileName: string): string {
  const source = sitePath(address).replace(/^\/messaging\//, '/api/messaging/');
  return `${PDF_VIEWER_PATH}?src=${encodeURIComponent(source)}&name=${encodeURIComponent(fileName || 'document.pdf')}`;
}

/** The address at which the system browser shows a PDF that a shell hands over. */
export function pdfViewerPageUrl(address: string, fileName: string): string {
  const absolute = absoluteUrl(address);
  const needsViewer = isInstalledAppShell() && !absolute.includes(PDF_VIEWER_PATH) && looksLikePdf(absolute);
  return needsViewer ? absoluteUrl(pdfViewerPath(absolute, fileName)) : absolute;
}

/** Keeps fonts, pictures and the QR code loading once the markup has left this page. */
export function withBaseHref(html: string, origin = publicOrigin()): string {
  const page = html.replaceAll(`${location.origin}/`, `${origin}/`);
  if (!page || /<base[\s>]/i.test(page)) return page;
  const base = `<base href="${origin}/">`;
  const [head, root] = [/<head(?:\s[^>]*)?>/i, /<html(?:\s[^>]*)?>/i];
  if (head.test(page)) return page.replace(head, (tag) => tag + base);
  return root.test(page) ? page.replace(root, (tag) => `${tag}<head>${base}</head>`) : base + page;
}
