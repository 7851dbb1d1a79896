/*
 * Loads a document into the overlay's frame and picks the way to show it. `navigate` resets the
 * view, then sends in-memory bytes, PDF files and ordinary pages down separate paths. PDF bytes
 * are kept in `view.pdfBlob`, which drawing, saving and printing share, so it must be cleared
 * whenever the address changes.
 */
import { lang } from '#core/language.ts';
import { openExternal, safeWebUrl } from '#core/outside-text/safe-url.ts';
import { isInstalledAppShell, isPhoneShell } from '#core/surface/surface.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { absoluteUrl, DOCUMENT_MEDIA_PATH, looksLikePdf, PDF_VIEWER_PATH, pdfViewerPath } from '../output/addresses.ts';
import { isBlank, isInMemory } from './document-targets.ts';
import type { View } from './view-state.ts';
import pageStyles from './pdf-pages.css?inline';

/** Sharp enough to print from: 180 dots an inch. */
const PRINTABLE_SCALE = 2.5;

export async function ensurePdfBlob(view: View): Promise<Blob> {
  if (view.pdfBlob) return view.pdfBlob;
  // A blank page has no bytes of its own, so the public address is used instead.
  const address = isBlank(view.currentUrl) ? view.publicUrl : view.currentUrl;
  if (!address) throw new Error('pdf_unavailable');

  const response = await fetch(address);
  if (!response.ok) throw new Error('pdf_fetch_failed');
  view.pdfBlob = await response.blob();
  return view.pdfBlob;
}

/** Draws the pages itself, since the shells and most phone browsers show nothing for a PDF in a frame. */
export async function renderPdfInFrame(view: View): Promise<void> {
  try {
    const [bytes, { drawPages, openPdf }] = await Promise.all([ensurePdfBlob(view), import('./pdf-pages.ts')]);
    const pdf = await openPdf({ data: await bytes.arrayBuffer() });
    const page = view.frame.contentDocument;
    // The overlay may have closed during the waits, or the frame's page may be out of reach.
    // `drawPages` normally releases the file; it is not reached here, so the file is released on
    // this line.
    if (view.destroyed || !page) return await pdf.loadingTask.destroy();

    page.head.replaceChildren(Object.assign(page.createElement('style'), { textContent: pageStyles }));
    const pages = Object.assign(page.createElement('div'), { id: 'pages' });
    page.body.replaceChildren(pages);
    page.body.removeAttribute('style');
    // Cleared before drawing, so a failure halfway sets it again. `printPdf` reads a remaining
    // message as a sign that the pages need another try.
    view.message.value = '';
    await drawPages(pdf, pages, PRINTABLE_SCALE);
  } catch (error) {
    console.warn('[Vexla Doc] could not load the PDF:', String(error));
    view.message.value = lang(
      'Preview is not available here — use Save PDF or Open in browser.',
      'Onyesho halipatikani hapa — tumia Hifadhi PDF au Fungua kwenye kivinjari.',
    );
  }
}

export function showPdf(view: View, bytes: Blob, fileName?: string, publicUrl?: string): Promise<void> {
  view.kind = 'pdf';
  view.pdfBlob = bytes;
  view.fileName = fileName || view.fileName;
  view.publicUrl = publicUrl || view.publicUrl;
  return renderPdfInFrame(view);
}

async function showBytesAt(view: View, address: string): Promise<void> {
  const bytes = await fetch(address).then(
    (response) => response.blob(),
    () => undefined,
  );
  // The fetch can outlast the overlay, and a closed view must not be filled.
  if (view.destroyed) return;
  // Bytes may lack a PDF type, so the kind that `navigate` read from the address also counts. A
  // failed fetch leaves the address to the frame.
  if (bytes && (bytes.type.includes('pdf') || view.kind === 'pdf')) await showPdf(view, bytes);
  else view.frame.src = address;
}

/**
 * Phone shells hand the file to the browser, and files outside the media path are drawn here.
 * Media files go to the viewer page in an installed shell and to a new tab elsewhere.
 */
async function showPdfAt(view: View, address: string): Promise<void> {
  if (isPhoneShell()) {
    openExternal(view.publicUrl);
    view.message.value = lang('Opened in your browser.', 'Imefunguliwa kwenye kivinjari chako.');
  } else if (!address.includes(DOCUMENT_MEDIA_PATH)) {
    await renderPdfInFrame(view);
  } else if (isInstalledAppShell()) {
    view.frame.src = pdfViewerPath(address, view.fileName);
  } else {
    view.message.value =
      openAnsweredPage(address) === 'open'
        ? lang('Opened the PDF in a new tab.', 'PDF imefunguliwa kwenye kichupo kipya.')
        : lang('The PDF is ready.', 'PDF iko tayari.');
  }
}

export async function navigate(view: View, destination: string): Promise<void> {
  const typed = destination.trim();
  // Blob and data addresses skip `safeWebUrl`; anything it turns down leaves the view as it was.
  const address = isInMemory(typed) ? typed : safeWebUrl(typed);
  if (!address || view.destroyed) return;

  view.currentUrl = address;
  // Without this, `ensurePdfBlob` would return the previous document's bytes for the new address.
  view.pdfBlob = undefined;
  view.message.value = '';
  view.kind = looksLikePdf(address) ? 'pdf' : 'html';
  if (isInMemory(address)) return showBytesAt(view, address);

  const url = new URL(address);
  view.publicUrl = url.host === location.host ? absoluteUrl(url.pathname + url.search) : address;
  if (url.pathname === PDF_VIEWER_PATH) {
    // The viewer page is only the frame: what is saved or printed is the file that it shows.
    view.kind = 'pdf';
    view.currentUrl = safeWebUrl(url.searchParams.get('src')) ?? '';
    // A name that the view already has wins over the one in the address.
    view.fileName ||= url.searchParams.get('name') ?? '';
  } else if (view.kind === 'pdf') {
    return showPdfAt(view, address);
  }
  view.frame.src = address;
}
