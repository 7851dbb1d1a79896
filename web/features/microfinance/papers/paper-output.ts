import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { VexlaDocViewer } from '#documents/document-viewer.ts';
import { openPrintableWindow, writePage } from '#documents/output/document-window.ts';
import { capturePdf } from '#documents/pdf/capture-pdf.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Paper } from './paper.tsx';

/** The last resort: the person prints from the window's own menu. */
async function printHtml({ title, accent, styles, content, orientation }: Paper): Promise<void> {
  try {
    const { renderPrintPage } = await import('#documents/layouts/print-page.tsx');
    const page = renderPrintPage({ title, accent, styles, content, landscape: orientation === 'landscape' });
    writePage(openPrintableWindow('width=900,height=1100'), page);
  } catch {
    toast(lang('Pop-up blocked. Allow pop-ups to print.', 'Pop-up imezuiliwa.'), 'error');
  }
}

/** Opens the same PDF that a download saves, since the browser's own print would drop the backgrounds. */
export async function printPaper(paper: Paper, fileName: string): Promise<void> {
  try {
    const pdf = await capturePdf({ ...paper, progressTitle: lang('Preparing print…', 'Inatayarisha kuchapisha…') });
    if (pdf) VexlaDocViewer.openPdfBlob(pdf, fileName);
    else toast(lang('Print cancelled.', 'Imeghairiwa.'), 'info');
  } catch (error) {
    console.warn('[mf-reports] PDF print failed, opening HTML fallback:', error);
    await printHtml(paper);
  }
}

/** Answers whether the file was saved. A PDF that cannot be made is offered for printing instead. */
export async function downloadPaper(paper: Paper, fileName: string): Promise<boolean> {
  try {
    const pdf = await capturePdf({ ...paper, progressTitle: lang('Building PDF download…', 'Inatengeneza PDF…') });
    if (!pdf) {
      toast(lang('PDF generation cancelled.', 'Uundaji wa PDF umeghairiwa.'), 'info');
      return false;
    }
    const isSaved = !(await saveFile(pdf, fileName)).canceled;
    if (isSaved) toast(lang('PDF downloaded.', 'PDF imepakuliwa.'));
    return isSaved;
  } catch (error) {
    console.warn('[mf-reports] true PDF failed, opening print dialog:', error);
    await printPaper(paper, fileName);
    return false;
  }
}
