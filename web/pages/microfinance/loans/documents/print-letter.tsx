import { VexlaDocViewer } from '#documents/document-viewer.ts';
import { capturePdf } from '#documents/pdf/capture-pdf.ts';
import styles from './print-letter.css?inline';

/** A clause, or the places to sign, stay on one page. A longer table runs on, but not from its headings. */
const MOST_LINES_KEPT = 16;
const LINES_OF_HEADINGS = 6;

const drawLines = (lines: string[]) =>
  lines.map((line, index) => (
    <div key={index} class="line">
      {line}
    </div>
  ));

function drawBlock(block: string, index: number) {
  const lines = block.split('\n');
  const kept = lines.length > MOST_LINES_KEPT ? LINES_OF_HEADINGS : lines.length;
  return (
    <div key={index} class={lines[0] ? 'block' : 'block closing'}>
      <div class="kept">{drawLines(lines.slice(0, kept))}</div>
      {drawLines(lines.slice(kept))}
    </div>
  );
}

/** The server sets the text in lines, its own letterhead among them. A wider gap sets off the places to sign. */
export async function printLetter(documentNumber: string, text: string): Promise<void> {
  const pdf = await capturePdf({
    content: text.split('\n\n').map(drawBlock),
    styles,
    footer: (page, pageCount) => <div class="foot">{`${documentNumber} · ${page} / ${pageCount}`}</div>,
  });
  if (pdf) VexlaDocViewer.openPdfBlob(pdf, `${documentNumber}.pdf`);
}
