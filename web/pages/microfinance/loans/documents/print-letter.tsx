import { VexlaDocViewer } from '#documents/document-viewer.ts';
import { capturePdf } from '#documents/pdf/capture-pdf.ts';
import styles from './print-letter.css?inline';

/** The server sets the text in lines, its own letterhead among them. */
export async function printLetter(documentNumber: string, text: string): Promise<void> {
  const pdf = await capturePdf({
    content: text.split('\n').map((line, index) => (
      <div key={index} class="line">
        {line}
      </div>
    )),
    styles,
    footer: (page, pageCount) => <div class="foot">{`${documentNumber} · ${page} / ${pageCount}`}</div>,
  });
  if (pdf) VexlaDocViewer.openPdfBlob(pdf, `${documentNumber}.pdf`);
}
