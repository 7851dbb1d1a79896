/*
 * Draws a letterhead document as a PDF by way of a cursor, top, that moves down the page in
 * millimetres. The header is painted as soon as the sheet is created, and the returned functions
 * share the cursor and the PDF's current page. Text, rule and picture draw at a given place and
 * leave the cursor alone, while reserve and paragraph advance it and open new pages. Calling
 * finish comes last, because the frames and page counts need the final number of pages.
 */
import type { Letterhead } from '#contract/filing-pro/letterhead-designs.ts';
import { newPdf } from '#server/platform/reports/libraries.ts';

/**
 * An inch is 72 points or 25.4 mm, so 20 mm come to about 56.7 points.
 */
const POINTS_IN_A_MILLIMETRE = 72 / 25.4;
const pt = (millimetres: number) => millimetres * POINTS_IN_A_MILLIMETRE;

export const LEFT = 20;
export const RIGHT = 190;
/**
 * The first page starts lower to clear the header, whose logo reaches down to 32 mm. Later pages
 * carry no header.
 */
const FIRST_TOP = 52;
const LATER_TOP = 24;
const BOTTOM = 270;
const LINE_HEIGHT = 5.4;
export const MUTED = '#6b7280';

interface TextStyle {
  size?: number;
  bold?: boolean;
  colour?: string;
  align?: 'left' | 'center' | 'right';
  /** A longer text is set smaller, to fit on its line. */
  fit?: number;
}

export interface Masthead {
  name: string;
  logo: Uint8Array | undefined;
  addressLine: string;
  contacts: string[];
  headerText: string;
  footerText: string;
  reference: string;
}

/** The standard fonts know Western letters only, and any other would garble its whole line. */
function printable(text: string): string {
  // NFKD splits a letter from its accent, so "ń" keeps its "n". A letter with no plain form, such
  // as "Ω", becomes "?".
  return text
    .replaceAll('\t', ' ')
    .replaceAll(
      /[^\n -~\u00A0-\u00FF‘’“”–—…•€]/gu,
      (letter) => letter.normalize('NFKD').replaceAll(/[^ -~]/gu, '') || '?',
    );
}

/** A4 pages on a letterhead, measured in millimetres and filled from the top down. */
export function createSheet(letterhead: Letterhead, masthead: Masthead) {
  const pdf = newPdf();
  const { design, accent } = letterhead;
  let top = FIRST_TOP;

  // The PDF keeps its last font, size and colour, so all three are set each time and none leaks
  // from an earlier call.
  function applyStyle({ size = 10.5, bold, colour = design.bodyFg }: TextStyle) {
    pdf.setFont(design.fontHint === 'Serif' ? 'times' : 'helvetica', bold ? 'bold' : 'normal');
    pdf.setFontSize(size).setTextColor(colour);
  }

  function text(words: string, x: number, y: number, style: TextStyle = {}) {
    const line = printable(words).replaceAll('\n', ', ');
    applyStyle(style);
    // The width is measured at the size just set, and the factor never exceeds 1. A 17-point name
    // 152.5 mm wide with a fit of 122 shrinks by 0.8 to 13.6 points.
    if (style.fit) pdf.setFontSize(pdf.getFontSize() * Math.min(1, pt(style.fit) / pdf.getTextWidth(line)));
    pdf.text(line, pt(x), pt(y), { align: style.align ?? 'left' });
  }

  function rule(from: number, to: number, y: number, colour = MUTED) {
    pdf.setDrawColor(colour).setLineWidth(0.5).line(pt(from), pt(y), pt(to), pt(y));
  }

  function picture(bytes: Uint8Array | undefined, [x, y]: [number, number], width: number, height: number) {
    if (!bytes) return;
    try {
      const found = pdf.getImageProperties(bytes);
      // Keeps the proportions within the box. A 400 by 200 picture in a 20 by 20 box scales by
      // 0.05 to 20 by 10, and is then moved down 5 to sit in the middle.
      const scale = Math.min(width / found.width, height / found.height);
      const y0 = y + (height - found.height * scale) / 2;
      pdf.addImage(
        bytes,
        found.fileType,
        pt(x),
        pt(y0),
        pt(found.width * scale),
        pt(found.height * scale),
        undefined,
        'FAST',
      );
    } catch {
      // A damaged picture leaves its place empty; the document can still be signed by hand.
    }
  }

  /** Takes this much height, on a new page if need be, and tells where it begins. */
  function reserve(height: number): number {
    keepTogether(height);
    top += height;
    return top - height;
  }

  // Opens a new page if the height does not fit, without taking it, so a caller can keep several
  // later pieces on one page.
  function keepTogether(height: number) {
    if (top + height <= BOTTOM) return;
    pdf.addPage();
    top = LATER_TOP;
  }

  function paragraph(words: string, style: TextStyle = {}, gapAfter = 3) {
    // Must come before the split, which measures words in the current font.
    applyStyle(style);
    const lines: string[] = pdf.splitTextToSize(printable(words), pt(RIGHT - LEFT));
    for (const line of lines) text(line, style.align === 'center' ? 105 : LEFT, reserve(LINE_HEIGHT), style);
    top += gapAfter;
  }

  function drawHeader() {
    for (const { points, fill } of letterhead.shapes) {
      pdf.setFillColor(fill).path(points.map(([x, y], index) => ({ op: index ? 'l' : 'm', c: [pt(x), pt(y)] })));
      pdf.fill();
    }
    const { align, nameColour, contactColour, logoX } = letterhead;
    // Without a logo, a left-aligned name moves to the margin instead of leaving a gap.
    const x = align === 'left' && !masthead.logo ? LEFT : letterhead.nameX;
    const placed = { align, fit: 122 };
    picture(masthead.logo, [logoX, 12], 20, 20);
    text(masthead.name, x, 20, { ...placed, size: 17, bold: true, colour: nameColour });
    text(masthead.addressLine, x, 26, { ...placed, size: 8.5, colour: contactColour });
    text(masthead.headerText, x, 31, { ...placed, size: 8.5, colour: contactColour });
  }

  function drawFrame(page: number, pages: number) {
    for (const inset of letterhead.border.insets) {
      pdf.setDrawColor(letterhead.border.colour).setLineWidth(0.6);
      pdf.rect(pt(inset), pt(inset), pt(210 - 2 * inset), pt(297 - 2 * inset));
    }
    const small = { size: 7.5, colour: MUTED };
    text(masthead.footerText, 105, 277, { ...small, align: 'center', fit: RIGHT - LEFT });
    rule(LEFT, RIGHT, 279.5, '#e5e7eb');
    for (const [index, contact] of masthead.contacts.entries()) {
      // Contacts stand 44 mm apart. The first one's text runs from 24 to at most 62, short of the
      // next dot's edge at 64.
      pdf.setFillColor(accent).circle(pt(LEFT + 1.3 + index * 44), pt(284), pt(1.3), 'F');
      text(contact, LEFT + 4 + index * 44, 284.9, { ...small, fit: 38 });
    }
    text(`${masthead.reference}${pages > 1 ? ` · ${page}/${pages}` : ''}`, RIGHT, 284.9, { ...small, align: 'right' });
  }

  function finish(): Uint8Array<ArrayBuffer> {
    const pages = pdf.getNumberOfPages();
    for (let page = 1; page <= pages; page += 1) {
      pdf.setPage(page);
      drawFrame(page, pages);
    }
    return new Uint8Array(pdf.output('arraybuffer'));
  }

  drawHeader();
  return { text, rule, picture, reserve, keepTogether, paragraph, finish };
}

export type Sheet = ReturnType<typeof createSheet>;
