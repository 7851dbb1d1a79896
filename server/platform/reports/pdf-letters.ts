import fs from 'node:fs';
import { createRequire } from 'node:module';
import type { jsPDF, TextOptionsLight } from 'jspdf';
import { readable } from '../language.ts';

type Style = 'normal' | 'bold';

const require = createRequire(import.meta.url);

/** The built-in fonts hold the Western European letters and signs only. */
const WESTERN = /^[\n -~\u00A0-ÿ‘’“”–—•…€]*$/u;
const STARTS_RIGHT = /^[^\p{L}]*[\p{Script=Arabic}\p{Script=Hebrew}]/u;
const WIDE_FAMILY = 'DejaVuSans';
const WIDE_FONTS: Record<Style, string> = {
  normal: require.resolve('dejavu-fonts-ttf/ttf/DejaVuSans.ttf'),
  bold: require.resolve('dejavu-fonts-ttf/ttf/DejaVuSans-Bold.ttf'),
};

function useWideFont(pdf: jsPDF, style: Style): void {
  if (!pdf.getFontList()[WIDE_FAMILY]?.includes(style)) {
    pdf.addFileToVFS(style, fs.readFileSync(WIDE_FONTS[style], 'base64'));
    pdf.addFont(style, WIDE_FAMILY, style);
  }
  pdf.setFont(WIDE_FAMILY, style);
}

/** Sets a font that has the text's letters, such as Arabic or Greek. Answers the text with `?` for what it lacks. */
export function setFontFor(pdf: jsPDF, given: string, style: Style): string {
  const text = readable(given);
  if (WESTERN.test(text)) {
    pdf.setFont('helvetica', style);
    return text;
  }
  useWideFont(pdf, style);
  const { metadata } = pdf.getFont();
  return (
    text
      .replaceAll(/[^\n]/gu, (letter) => (metadata.characterToGlyph(letter.codePointAt(0)) ? letter : '?'))
      // The library writes the name of God as one sign, which the font lacks. A drawn-out letter prevents that.
      .replaceAll('الله', 'اللـه')
  );
}

/** For `pdf.text`: a line that starts in Arabic or Hebrew runs from right to left. */
export function directionOf(text: string): TextOptionsLight {
  return { isInputVisual: false, isOutputVisual: true, isInputRtl: STARTS_RIGHT.test(text), isSymmetricSwapping: true };
}
