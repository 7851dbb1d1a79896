import { createRequire } from 'node:module';
import type * as Spreadsheets from '@e965/xlsx';
import type * as Word from 'docx';
import type * as Pdf from 'jspdf';
import { fieldsOf } from '#contract/fields.ts';
import { type Sheet, workbookBytes } from '#contract/files/workbook.ts';
import { readableIn } from '../language.ts';

// Both are large, so they load on first use; by `require`, since a route cannot wait.
const require = createRequire(import.meta.url);

function spreadsheetLibrary(): typeof Spreadsheets {
  return require('@e965/xlsx');
}

type Text = string | string[];

const shown = <Given extends Text>(text: Given): Given => readableIn(text);

/** An empty A4 document, measured in points. What is written in it is in the reader's language. */
export function newPdf(orientation: 'portrait' | 'landscape' = 'portrait'): Pdf.jsPDF {
  const { jsPDF: PdfDocument }: typeof Pdf = require('jspdf');
  const pdf = new PdfDocument({ orientation, unit: 'pt', format: 'a4' });
  const { text, splitTextToSize } = pdf;
  pdf.text = (words: Text, ...place: unknown[]) => Reflect.apply(text, pdf, [shown(words), ...place]);
  pdf.splitTextToSize = (words, ...room) => Reflect.apply(splitTextToSize, pdf, [shown(words), ...room]);
  return pdf;
}

/** The parts of a Word file. Its paragraphs and runs are written in the reader's language. */
export async function wordLibrary(): Promise<typeof Word> {
  const word = await import('docx');
  const inReadersWords = <Options>(options: Options): Options => {
    if (typeof options === 'string') return readableIn(options);
    const { text }: { text?: unknown } = fieldsOf(options);
    return typeof text === 'string' ? { ...options, text: readableIn(text) } : options;
  };
  class Paragraph extends word.Paragraph {
    constructor(options: ConstructorParameters<typeof word.Paragraph>[0]) {
      super(inReadersWords(options));
    }
  }
  class TextRun extends word.TextRun {
    constructor(options: ConstructorParameters<typeof word.TextRun>[0]) {
      super(inReadersWords(options));
    }
  }
  return { ...word, Paragraph, TextRun };
}

export function workbook(sheets: readonly Sheet[], kind?: 'xlsx' | 'xls'): Buffer<ArrayBuffer> {
  return Buffer.from(workbookBytes(spreadsheetLibrary(), readableIn(sheets), undefined, kind));
}
