// A worker has globals of its own, and even the library's legacy build expects more of them than Chromium 109 has.
import '#core/polyfills.ts';
import 'pdfjs-dist/legacy/build/pdf.worker.mjs';
