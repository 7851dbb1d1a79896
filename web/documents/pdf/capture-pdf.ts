import { type ComponentChildren, render } from 'preact';
import { saveFile } from '#core/files/save-file.ts';
import { pause } from '#core/time/pause.ts';
import { paginate } from './paginate.ts';
import { loadPdfEngine, type PdfEngine } from './pdf-engine.ts';
import { showPdfProgress } from './pdf-progress.tsx';
import sheetStyles from './sheet.css?inline';

/** A4, in pixels at 96 dots an inch and in millimetres. */
const PAPER = {
  portrait: { width: 794, height: 1123, millimetres: [210, 297] },
  landscape: { width: 1123, height: 794, millimetres: [297, 210] },
} as const;

const CAPTURE = {
  pixelRatio: 2,
  skipFonts: true,
  // Pictures are remembered by their address, and two QR codes differ only in its query.
  includeQueryParams: true,
  // A logo that fails to load leaves a gap; it does not stop the document.
  onImageErrorHandler: () => undefined,
};

const PROBE = { width: 192, height: 256, palestInk: 245 };

/** Safari, every browser of an iPhone and WebKitGTK. */
const isWebKit = () => navigator.vendor.startsWith('Apple');

type Margin = (page: number, pageCount: number) => ComponentChildren;

export interface PdfDocument {
  /**
   * Flows over as many pages as it needs. `break-inside: avoid` holds, and on its own blocks so does `break-before`:
   * `page`, or `avoid`, which brings the end of what stands before it along.
   */
  content: ComponentChildren;
  /** The document's own CSS (`./report.css?inline`); none of the page's applies. `.sheet` is one page. */
  styles: string;
  header?: Margin;
  footer?: Margin;
  orientation?: keyof typeof PAPER;
  /** Above the progress bar. */
  progressTitle?: string;
}

const addBox = (parent: ParentNode, className = '') =>
  parent.appendChild(Object.assign(document.createElement('div'), { className }));

const picturesLoaded = (parent: ParentNode) =>
  Promise.allSettled(Array.from(parent.querySelectorAll('img'), (picture) => picture.decode()));

/** Some web views answer a capture with an empty picture and no error. */
function hasInk(picture: HTMLCanvasElement): boolean {
  const { width, height, palestInk } = PROBE;
  const probe = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d');
  if (!probe) return true;
  probe.fillStyle = '#fff';
  probe.fillRect(0, 0, width, height);
  probe.drawImage(picture, 0, 0, width, height);
  return probe.getImageData(0, 0, width, height).data.some((channel) => channel < palestInk);
}

/** WebKit decodes a sheet's pictures anew while it draws, and leaves out those that are not ready the first time. */
async function drawSheet(toCanvas: PdfEngine['toCanvas'], sheet: HTMLElement): Promise<HTMLCanvasElement> {
  if (isWebKit() && sheet.querySelector('img')) await toCanvas(sheet, CAPTURE);
  return toCanvas(sheet, CAPTURE);
}

/** Lays the document out on sheets, off screen and apart from the page's styles. */
async function layOutSheets(stage: HTMLElement, pdfDocument: PdfDocument): Promise<HTMLElement[]> {
  const { content, styles, header, footer, orientation = 'portrait' } = pdfDocument;
  const { width, height } = PAPER[orientation];
  const root = stage.attachShadow({ mode: 'open' });
  const styleSheet = new CSSStyleSheet();
  styleSheet.replaceSync(sheetStyles + styles);
  root.adoptedStyleSheets = [styleSheet];

  function addSheet() {
    const sheet = addBox(root, 'sheet');
    Object.assign(sheet.style, { width: `${width}px`, height: `${height}px` });
    const [top, area, bottom] = [addBox(sheet), addBox(sheet, 'sheet-area'), addBox(sheet)];
    function number(page: number, pageCount: number) {
      render(header?.(page, pageCount), top);
      render(footer?.(page, pageCount), bottom);
    }
    // Drawn now for the room that they take, and again once the pages are counted.
    number(1, 1);
    return { sheet, area, number };
  }

  const draft = addSheet();
  render(content, draft.area);
  await picturesLoaded(root);

  const sheets: ReturnType<typeof addSheet>[] = [];
  paginate(draft.area, () => {
    const next = addSheet();
    sheets.push(next);
    return next.area;
  });
  for (const [index, { number }] of sheets.entries()) number(index + 1, sheets.length);
  await picturesLoaded(root);
  return sheets.map(({ sheet }) => sheet);
}

/**
 * Makes a PDF one page at a time, so that a long report never outgrows a canvas, and shows its progress.
 * Resolves with nothing when the user cancels, and rejects when the PDF cannot be made.
 */
export async function capturePdf(pdfDocument: PdfDocument): Promise<Blob | undefined> {
  const { orientation = 'portrait' } = pdfDocument;
  const [width, height] = PAPER[orientation].millimetres;
  const progress = showPdfProgress(pdfDocument.progressTitle);
  const stage = addBox(document.body);
  stage.inert = true;
  try {
    const { toCanvas, jsPDF } = await loadPdfEngine();
    const sheets = await layOutSheets(stage, pdfDocument);
    const pdf = new jsPDF({ unit: 'mm', format: 'a4', orientation });
    for (const [index, sheet] of sheets.entries()) {
      progress.showPage(index + 1, sheets.length);
      // Lets the bar move and a click on Cancel arrive.
      await pause(0);
      const picture = await drawSheet(toCanvas, sheet);
      if (progress.isCancelled()) return undefined;
      if (index > 0) pdf.addPage();
      else if (!hasInk(picture)) throw new Error('The capture came out blank.');
      pdf.addImage(picture.toDataURL('image/jpeg', 0.9), 'JPEG', 0, 0, width, height);
    }
    return pdf.output('blob');
  } finally {
    stage.remove();
    progress.close();
  }
}

export async function savePdf(fileName: string, pdfDocument: PdfDocument): Promise<void> {
  const pdf = await capturePdf(pdfDocument);
  if (pdf) await saveFile(pdf, fileName);
}
