import { getDocument, GlobalWorkerOptions, type PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
// oxlint-disable-next-line import/default -- the build turns this import into the file's address
import workerUrl from './pdf-worker.ts?worker&url';

// The legacy build, because the web views of inexpensive phones are years behind.
GlobalWorkerOptions.workerSrc = workerUrl;

const CSS_PIXELS_PER_POINT = 96 / 72;

export function openPdf(
  source: { url: string; withCredentials: boolean } | { data: ArrayBuffer },
): Promise<PDFDocumentProxy> {
  return getDocument(source).promise;
}

/** Draws one page after another, each shown as soon as it is done, and then lets go of the file. */
export async function drawPages(pdf: PDFDocumentProxy, container: HTMLElement, scale: number): Promise<void> {
  try {
    for (let number = 1; number <= pdf.numPages; number += 1) {
      const page = await pdf.getPage(number);
      const viewport = page.getViewport({ scale });
      const canvas = Object.assign(document.createElement('canvas'), {
        width: viewport.width,
        height: viewport.height,
      });
      canvas.style.width = `${(viewport.width / scale) * CSS_PIXELS_PER_POINT}px`;
      await page.render({ canvas, viewport }).promise;
      container.append(canvas);
    }
  } finally {
    await pdf.loadingTask.destroy();
  }
}
