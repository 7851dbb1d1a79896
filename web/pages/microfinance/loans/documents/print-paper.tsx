import type { ComponentChildren } from 'preact';
import { VexlaDocViewer } from '#documents/document-viewer.ts';
import { capturePdf } from '#documents/pdf/capture-pdf.ts';
import styles from './loan-papers.css?inline';

/** Makes a PDF on the device and opens it in the viewer: the browser's own print dialog would drop its backgrounds. */
export async function printPaper(name: string, content: ComponentChildren): Promise<void> {
  const pdf = await capturePdf({
    content,
    styles,
    footer: (page, pageCount) => <div class="foot">{`${name} · ${page} / ${pageCount}`}</div>,
  });
  if (pdf) VexlaDocViewer.openPdfBlob(pdf, `${name}.pdf`);
}
