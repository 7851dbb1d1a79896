/*
 * Turns a titled text under the firm's letterhead into a downloadable PDF or Word file. A caller
 * builds a Paper, usually with letterheadOf for its top lines, and paperReply picks the writer by
 * format. The PDF is drawn at once, line by line down the page, while the Word file is built
 * asynchronously and streamed. Both are made in the paper's own language, or in the reader's when
 * it names none.
 */
import type { Language } from '#contract/wording.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { inLanguage, readersLanguage } from '#server/platform/language.ts';
import { newPdf, wordLibrary } from '#server/platform/reports/libraries.ts';
import { directionOf, setFontFor } from '#server/platform/reports/pdf-letters.ts';
import { downloadReply } from '#server/platform/reports/table-report.ts';
import { firmSettings } from './firm-records.ts';

export interface Passage {
  text: string;
  isHeading?: boolean;
}

/** A text under the firm's letterhead. */
export interface Paper {
  /** Without its ending. */
  fileName: string;
  /** The paper's own language, whoever asks for it. */
  language?: Language;
  letterhead: string[];
  title: string;
  passages: Passage[];
}

/**
 * Each key serves both as the format's name and as the file ending in paperReply.
 */
export const FILE_TYPES = {
  pdf: 'application/pdf',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
};
export type PaperFormat = keyof typeof FILE_TYPES;

const MARGIN = 56;

/** The firm's name comes first. */
export function letterheadOf(context: TenantContext): string[] {
  const lines = (firmSettings.read(context).letterhead ?? '').split('\n').map((line) => line.trim());
  // The result has at least one line: a letterhead that is missing or only blanks gives way to the
  // company's display name.
  return lines.some(Boolean) ? lines.filter(Boolean) : [companyOf(context).displayName];
}

function drawPdf({ letterhead: [firmName = '', ...address], title, passages }: Paper) {
  const pdf = newPdf();
  const [width, height] = [pdf.internal.pageSize.getWidth(), pdf.internal.pageSize.getHeight()];
  // The height of the next line, shared by all calls of write, so the order of the calls is the
  // order on the page.
  let top = MARGIN;

  function write(text: string, size: number, style: 'normal' | 'bold', spaceAbove = 0) {
    // A heading keeps two lines of its text with it.
    const bottom = height - MARGIN - (style === 'bold' ? 3 * size : 0);
    top += spaceAbove;
    for (const paragraph of text.split('\n')) {
      // The font and size must be set before the text is split, since the split measures with the
      // current font.
      const written = setFontFor(pdf.setFontSize(size), paragraph, style);
      const direction = directionOf(paragraph);
      const [side, align] = direction.isInputRtl ? ([width - MARGIN, 'right'] as const) : ([MARGIN, 'left'] as const);
      const lines: string[] = pdf.splitTextToSize(written, width - 2 * MARGIN);
      for (const line of lines) {
        // Checked for each line, so a long paragraph can run over several pages. A new page starts
        // at the margin and drops any space above.
        if (top > bottom) {
          pdf.addPage();
          top = MARGIN;
        }
        pdf.text(line, side, top, { ...direction, align });
        top += size * 1.45;
      }
    }
  }

  write(firmName, 15, 'bold');
  for (const line of address) write(line, 9, 'normal');
  pdf.setDrawColor(170).line(MARGIN, top, width - MARGIN, top);
  write(title, 17, 'bold', 32);
  for (const { text, isHeading } of passages) {
    if (isHeading) write(text, 12, 'bold', 14);
    else write(text, 10.5, 'normal', 4);
  }
  // Numbered last, because the total is known only once all the text is placed.
  const pages = pdf.getNumberOfPages();
  for (let page = 1; page <= pages; page += 1) {
    pdf.setPage(page).setFont('helvetica', 'normal').setFontSize(8);
    pdf.text(`${page} / ${pages}`, width - MARGIN, height - MARGIN / 2, { align: 'right' });
  }
  return Buffer.from(pdf.output('arraybuffer'));
}

export const pdfBytes = (paper: Paper) => inLanguage(paper.language ?? readersLanguage(), () => drawPdf(paper));

async function wordBytes({ letterhead, title, passages }: Paper): Promise<Uint8Array> {
  const { Document, Packer, Paragraph, TextRun } = await wordLibrary();
  const paragraph = ({ text, isHeading }: Passage) =>
    new Paragraph({
      heading: isHeading ? 'Heading2' : undefined,
      spacing: { after: 160 },
      children: text.split('\n').map((line, index) => new TextRun({ text: line, break: index > 0 ? 1 : 0 })),
    });
  const children = [
    paragraph({ text: letterhead.join('\n') }),
    new Paragraph({ heading: 'Heading1', text: title }),
    ...passages.map(paragraph),
  ];
  return Packer.toBuffer(new Document({ sections: [{ children }] }));
}

export function paperReply(paper: Paper, format: PaperFormat): Response {
  const file = { name: `${paper.fileName}.${format}`, type: FILE_TYPES[format] };
  if (format === 'pdf') return downloadReply({ ...file, bytes: pdfBytes(paper) });
  // A route cannot wait, so the file follows as a stream.
  const bytes = new ReadableStream({
    // The stream calls start while it is being constructed, so the reader's language is still read
    // during the request. If the writing fails, the stream fails after the reply has been handed
    // over.
    async start(stream) {
      stream.enqueue(await inLanguage(paper.language ?? readersLanguage(), () => wordBytes(paper)));
      stream.close();
    },
  });
  return downloadReply({ ...file, bytes });
}
