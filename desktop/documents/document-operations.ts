/*
 * Prints, saves and opens documents that a page sends as HTML or base64. The request arrives as an
 * unknown value, and small readers take its text fields out, throwing where the content is empty.
 * What a document window shows is first written to a temporary file, since such a window loads
 * from a file. Whichever operation made that file also arranges its removal: at once, after a
 * delay, or when the window closes.
 */
import { writeFile } from 'node:fs/promises';
import path from 'node:path';
import {
  isOutsideAddress,
  type OpenOutcome,
  type PrintOutcome,
  type SaveOutcome,
} from '#contract/app/desktop-bridge.ts';
import { cleanFileName, fileExtension } from '#contract/files/file-name.ts';
import type { DesktopHost, DocumentWindowOptions } from '../host/desktop-host.ts';
import { reasonText, textOf } from '../loose-values.ts';
import { removeQuietly, writeTempDocument } from './temp-documents.ts';

export type DocumentHost = Pick<
  DesktopHost,
  'paths' | 'createDocumentWindow' | 'chooseSavePath' | 'openPath' | 'openExternal'
>;

const PRINT_SPOOL_MS = 5000;
const SYSTEM_OPEN_MS = 600_000;
const LONGEST_TITLE = 160;

/** Types that the system shows rather than runs. Web pages, SVG and the macro formats can carry code. */
const OPENABLE_EXTENSION = /^(pdf|txt|csv|docx|xlsx|pptx|odt|ods|odp|png|jpe?g|gif|webp|bmp|tiff?|heic)$/i;

function htmlOf(request: unknown): string {
  const html = textOf(request, 'html');
  if (!html) throw new Error('html_required');
  return html;
}

function bytesOf(request: unknown): Buffer {
  const base64 = textOf(request, 'base64');
  if (!base64) throw new Error('bytes_required');
  return Buffer.from(base64, 'base64');
}

/**
 * `||` makes an empty name count as a missing one, and the fallback goes through the same
 * cleaning.
 */
function nameOf(request: unknown, fallback: string): string {
  return cleanFileName(textOf(request, 'fileName') || fallback);
}

/**
 * Gives the window back only once the file has loaded. After a failed load the caller would have
 * no window to close, so both window and file are disposed of here before the error goes on.
 */
async function showFile(host: DocumentHost, file: string, options: DocumentWindowOptions) {
  const window = await host.createDocumentWindow(options);
  try {
    await window.loadFile(file);
    return window;
  } catch (error) {
    window.close();
    removeQuietly(file);
    throw error;
  }
}

async function openDocumentWindow(host: DocumentHost, html: string, visible: boolean) {
  const file = await writeTempDocument(host.paths.temp, html, 'html');
  const window = await showFile(host, file, { title: 'Vexla Business — Document', width: 900, height: 1000, visible });
  return { window, file };
}

/**
 * A print that fails becomes an answer with a reason. Missing HTML or a failed load comes before
 * the `try` and rejects instead.
 */
export async function printHtml(host: DocumentHost, request: unknown): Promise<PrintOutcome> {
  // On Windows the print dialog of a hidden window would stay behind the application.
  const { window, file } = await openDocumentWindow(host, htmlOf(request), true);
  try {
    return await window.print();
  } catch (error) {
    return { printed: false, reason: reasonText(error) };
  } finally {
    // The window can go at once, but the file stays five seconds longer, as the system may still
    // be spooling.
    removeQuietly(file, PRINT_SPOOL_MS);
    window.close();
  }
}

export async function savePdfFromHtml(host: DocumentHost, request: unknown): Promise<SaveOutcome> {
  const name = nameOf(request, 'document.pdf');
  const { window, file } = await openDocumentWindow(host, htmlOf(request), false);
  try {
    // Rendered before the dialog opens, so a document that cannot be rendered fails before the
    // user has picked a place for it.
    const pdf = await window.renderPdf();
    const savePath = await host.chooseSavePath({
      title: 'Save document as PDF',
      defaultPath: path.join(host.paths.downloads, name.endsWith('.pdf') ? name : `${name}.pdf`),
      filters: [{ name: 'PDF', extensions: ['pdf'] }],
    });
    if (!savePath) return { canceled: true };
    await writeFile(savePath, pdf);
    // Not awaited, and its failure is dropped: the PDF is already saved, so trouble with showing
    // it must not turn the answer into an error.
    host.openPath(savePath).catch(() => {});
    return { savePath };
  } finally {
    removeQuietly(file);
    window.close();
  }
}

export async function saveBytes(host: DocumentHost, request: unknown): Promise<SaveOutcome> {
  // Read first, so that a request without content fails before any dialog appears.
  const bytes = bytesOf(request);
  const name = nameOf(request, 'download');
  const extension = fileExtension(name);
  const savePath = await host.chooseSavePath({
    title: 'Save file',
    defaultPath: path.join(host.paths.downloads, name),
    filters: extension ? [{ name: extension.toUpperCase(), extensions: [extension] }] : [],
  });
  if (!savePath) return { canceled: true };
  await writeFile(savePath, bytes);
  return { savePath };
}

/**
 * Answers once the PDF is shown, not when its window closes. The file stays until then.
 */
export async function openPdfWindow(host: DocumentHost, request: unknown): Promise<OpenOutcome> {
  const title = (textOf(request, 'fileName') || 'Document').replaceAll(/[\r\n]/g, ' ').slice(0, LONGEST_TITLE);
  const file = await writeTempDocument(host.paths.temp, bytesOf(request), 'pdf');
  const window = await showFile(host, file, { title, width: 980, height: 1000, visible: true });
  window.setTitle(title);
  window.onClosed(() => removeQuietly(file));
  return { opened: true };
}

export async function openBytes(host: DocumentHost, request: unknown): Promise<OpenOutcome | SaveOutcome> {
  const bytes = bytesOf(request);
  const extension = fileExtension(nameOf(request, 'document.pdf')) || 'pdf';
  // `report.docx` goes on to be opened, while `page.html` is offered for saving instead. A name
  // without an extension counts as `pdf`.
  if (!OPENABLE_EXTENSION.test(extension)) return saveBytes(host, request);

  const file = await writeTempDocument(host.paths.temp, bytes, extension);
  // Scheduled before the file is opened, so it is also removed when opening fails. The ten minutes
  // give the other program time to read it.
  removeQuietly(file, SYSTEM_OPEN_MS);
  const systemError = await host.openPath(file);
  // `openPath` reports a failure as text rather than by rejecting, so it has to be turned into an
  // error here.
  if (systemError) throw new Error(systemError);
  return { opened: true };
}

export async function openOutsideAddress(host: DocumentHost, address: unknown): Promise<OpenOutcome> {
  if (typeof address !== 'string' || !isOutsideAddress(address)) throw new Error('unsupported_url');
  await host.openExternal(address);
  return { opened: true };
}
