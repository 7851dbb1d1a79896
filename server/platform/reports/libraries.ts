import { createRequire } from 'node:module';
import type * as Spreadsheets from '@e965/xlsx';
import type * as Pdf from 'jspdf';

// Both are large, so they load on first use; by `require`, since a route cannot wait.
const require = createRequire(import.meta.url);

export function spreadsheetLibrary(): typeof Spreadsheets {
  return require('@e965/xlsx');
}

/** An empty A4 document, measured in points. */
export function newPdf(orientation: 'portrait' | 'landscape' = 'portrait'): Pdf.jsPDF {
  const { jsPDF: PdfDocument }: typeof Pdf = require('jspdf');
  return new PdfDocument({ orientation, unit: 'pt', format: 'a4' });
}
