/*
 * Prints, saves and opens the overlay's document by whichever route the surface offers. PDFs work
 * from their bytes, and other pages from the markup now in the frame. Desktop bridge functions
 * come first for HTML, then publishing to the system browser in an installed shell, and the web
 * view's own print dialog last. Failures mostly end in a toast or the next route instead of
 * reaching the caller.
 */
import type { SaveOutcome } from '#contract/app/desktop-bridge.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { desktopBridge, isInstalledAppShell, isPhoneShell } from '#core/surface/surface.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DOCUMENT_MEDIA_PATH, pdfViewerPageUrl, withBaseHref } from '../output/addresses.ts';
import { publishHtml, safeFileName } from './publish-html.ts';
import { ensurePdfBlob, renderPdfInFrame } from './view-content.ts';
import type { View } from './view-state.ts';

/**
 * Empty when the frame's page cannot be read or its body has no content, which callers take as
 * nothing to output yet. The doctype is added because `outerHTML` leaves it out.
 */
function markupOf({ frame }: View): string {
  const page = frame.contentDocument;
  // oxlint-disable-next-line no-restricted-properties -- read, never written
  return page?.body?.hasChildNodes() ? `<!doctype html>${page.documentElement.outerHTML}` : '';
}

function announceSaved({ savePath }: SaveOutcome): void {
  if (savePath) toast(lang('Saved to ', 'Imehifadhiwa ') + savePath);
}

/**
 * Accepts a promise so that a failed fetch is caught here too and shown as a failed save.
 */
async function saveBytes(bytes: Blob | Promise<Blob>, fileName: string): Promise<void> {
  try {
    announceSaved(await saveFile(await bytes, fileName));
  } catch (error) {
    console.warn('[Vexla Doc] save failed:', String(error));
    toast(lang('Could not save this document.', 'Imeshindikana kuhifadhi hati hii.'), 'error');
  }
}

/** Publishes the document and opens it in the system browser. Answers whether that worked. */
async function handOff(view: View, html: string): Promise<boolean> {
  try {
    // Stored on the view before opening, so a later `openInBrowser` can use the published copy
    // even if this attempt to open it fails.
    view.publicUrl = await publishHtml(html, view.fileName);
    return openAnsweredPage(view.publicUrl) !== false;
  } catch (error) {
    console.warn('[Vexla Doc] publish failed:', String(error));
    return false;
  }
}

/** The web view's own print dialog, which can also print to a PDF. */
function fallbackPrint(view: View, bridgeError?: unknown): void {
  if (bridgeError) console.warn('[Vexla Doc] print bridge failed:', bridgeError);
  view.frame.contentWindow?.focus();
  // The first printer that does not throw ends the loop. The toast below appears only when neither
  // could run.
  for (const printer of [view.nativePrint, () => window.print()]) {
    try {
      if (printer) return printer();
    } catch {
      // The next one may still work.
    }
  }
  toast(
    lang(
      'Printing is not available here — use “Open in browser”.',
      'Uchapishaji haupatikani hapa — tumia “Fungua kwenye kivinjari”.',
    ),
    'error',
  );
}

/**
 * Tries the browser first. If publishing or opening fails, the HTML itself is saved, so the user
 * still has a file to print from.
 */
async function handOffHtmlForPrint(view: View, html: string): Promise<void> {
  if (await handOff(view, html)) {
    toast(
      lang('Opened in your browser — use its Print menu.', 'Imefunguliwa kwenye kivinjari — tumia menyu ya Print.'),
      'info',
    );
    return;
  }
  toast(
    lang(
      'Print preview is not available in this app. Saving the document so you can open and print it.',
      'Muhtasari wa uchapishaji haupatikani kwenye programu hii. Inahifadhi hati ili uweze kuifungua na kuichapisha.',
    ),
    'info',
  );
  await saveBytes(
    new Blob([withBaseHref(html)], { type: 'text/html;charset=utf-8' }),
    safeFileName(view.fileName, '.html'),
  );
}

async function printPdf(view: View): Promise<void> {
  // Phone shells print a PDF from the browser, so the bridge and the frame are not tried.
  if (isPhoneShell()) return openInBrowser(view);
  const { openPdfWindow } = desktopBridge();
  try {
    if (openPdfWindow) {
      const base64 = await blobToBase64(await ensurePdfBlob(view));
      await openPdfWindow({ base64, fileName: safeFileName(view.fileName, '.pdf') });
      return;
    }
    // A message means that the pages may not be in the frame, so they are drawn again before the
    // dialog opens. `renderPdfInFrame` handles its own errors, so printing goes on either way.
    if (view.message.value) await renderPdfInFrame(view);
    fallbackPrint(view);
  } catch (error) {
    fallbackPrint(view, error);
  }
}

/**
 * The markup is read at the moment of the call, so the output holds what the frame shows by then.
 * A bridge that rejects falls back on the print dialog.
 */
export async function print(view: View): Promise<void> {
  if (view.kind === 'pdf') return printPdf(view);
  const html = markupOf(view);
  if (!html) return toast(lang('Nothing to print yet.', 'Hakuna cha kuchapisha bado.'), 'error');

  const { printHtml } = desktopBridge();
  if (printHtml) await printHtml({ html: withBaseHref(html) }).catch((error: unknown) => fallbackPrint(view, error));
  else if (isInstalledAppShell()) await handOffHtmlForPrint(view, html);
  else fallbackPrint(view);
}

/**
 * A phone shell gets no PDF file from HTML here: the page opens in the browser, and the user saves
 * it from the Print menu.
 */
async function saveThroughPhoneBrowser(view: View, html: string): Promise<void> {
  if (!(await handOff(view, html))) {
    return toast(lang('Could not prepare this document.', 'Imeshindikana kuandaa hati hii.'), 'error');
  }
  toast(
    lang(
      'Opened in your browser — use its Print menu to save a PDF.',
      'Imefunguliwa kwenye kivinjari — tumia menyu ya Print kuhifadhi PDF.',
    ),
    'info',
  );
}

export async function save(view: View): Promise<void> {
  const fileName = safeFileName(view.fileName, '.pdf');
  // The promise is passed on without `await`, which leaves a failed download to the error handling
  // in `saveBytes`.
  if (view.kind === 'pdf') return saveBytes(ensurePdfBlob(view), fileName);
  const html = markupOf(view);
  if (!html) return toast(lang('Nothing to save yet.', 'Hakuna cha kuhifadhi bado.'), 'error');

  const { savePdfFromHtml } = desktopBridge();
  // Only the bridge makes a PDF from HTML directly. The routes below reach a printable page, from
  // which the user can choose to save one.
  if (savePdfFromHtml) {
    await savePdfFromHtml({ html: withBaseHref(html), fileName }).then(announceSaved, (error: unknown) =>
      fallbackPrint(view, error),
    );
  } else if (isPhoneShell()) await saveThroughPhoneBrowser(view, html);
  else if (isInstalledAppShell()) await handOffHtmlForPrint(view, html);
  else fallbackPrint(view);
}

export async function openInBrowser(view: View): Promise<void> {
  if (view.kind === 'pdf' || view.publicUrl.includes(DOCUMENT_MEDIA_PATH)) {
    // When the viewer address cannot be opened, the document is saved instead, so the action still
    // leads somewhere.
    if (!openExternal(pdfViewerPageUrl(view.publicUrl, view.fileName))) await save(view);
    return;
  }
  // A page that already has a public address is opened there and not published again.
  if (view.publicUrl) return void openExternal(view.publicUrl);

  const html = markupOf(view);
  if (!html) return toast(lang('Nothing to open yet.', 'Hakuna cha kufungua bado.'), 'error');
  if (!(await handOff(view, html))) {
    toast(
      lang('Could not open this document in the browser.', 'Imeshindikana kufungua hati hii kwenye kivinjari.'),
      'error',
    );
  }
}
