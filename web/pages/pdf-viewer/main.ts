/*
 * Shows the PDF named by the `src` query parameter, and prints it when `autoprint` is 1. The
 * source is checked first, then the drawing module is loaded and the pages are drawn. The page
 * shows either a message or the pages, and any failure on the way ends in a message.
 */
import { clamp } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import '#documents/viewer/pdf-pages.css';
import './pdf-viewer.css';

const BASE_SCALE = 1.25;
const AUTOPRINT_DELAY_MS = 250;

const query = new URLSearchParams(location.search);
const status = document.querySelector<HTMLElement>('#status')!;
const pages = document.querySelector<HTMLElement>('#pages')!;

/** Shows the message, or with none the pages. */
function show(message = ''): void {
  status.textContent = message;
  status.hidden = !message;
  pages.hidden = Boolean(message);
}

async function draw(url: string): Promise<void> {
  const { drawPages, openPdf } = await import('#documents/viewer/pdf-pages.ts');
  const pdf = await openPdf({ url, withCredentials: true });
  document.title = `${query.get('name') || 'Document'} · ${pdf.numPages}p`;
  show();
  // The status is cleared before drawing, so an error here relies on the catch in `start` to hide
  // the pages again. A pixel ratio of 2 is held to 1.5, giving a scale of 1.875.
  await drawPages(pdf, pages, BASE_SCALE * clamp(devicePixelRatio || 1, 1, 1.5));
  if (query.get('autoprint') === '1') requestAnimationFrame(() => setTimeout(() => print(), AUTOPRINT_DELAY_MS));
}

function start(source: string): void {
  // Needs a leading slash or an http(s) address, so an empty or bare relative source stops here.
  if (!/^(?:https?:\/)?\//i.test(source)) return show(lang('Missing document URL.', 'Anwani ya hati haipo.'));
  const url = URL.parse(source, location.href);
  if (!url) return show(lang('Could not open this document.', 'Imeshindwa kufungua hati hii.'));
  if (url.protocol !== location.protocol || url.host !== location.host) {
    return show(lang('Document must be on this site.', 'Hati lazima iwe kwenye tovuti hii.'));
  }

  show(WORDS.loading());
  draw(url.href).catch((error: unknown) => {
    console.warn('[pdf-viewer]', error);
    show(
      lang(
        'Could not render this PDF. Use Save PDF or Open in browser.',
        'Imeshindwa kuonyesha PDF hii. Tumia Hifadhi PDF au Fungua kwenye kivinjari.',
      ),
    );
  });
}

start(query.get('src') ?? '');
