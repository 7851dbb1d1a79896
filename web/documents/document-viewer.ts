import { saveFile } from '#core/files/save-file.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { writePage } from './output/document-window.ts';
import { interceptDownloads } from './viewer/download-interception.ts';
import { makeProxyWindow, type ProxyWindow } from './viewer/proxy-window.ts';
import type { ViewOptions } from './viewer/view-state.ts';
import { openView } from './viewer/view.tsx';
import { interceptWindowOpening } from './viewer/window-interception.ts';

/** Shows a finished HTML document in the overlay. */
function openHtml(html: string, options?: ViewOptions): ProxyWindow {
  const proxy = makeProxyWindow(openView(options));
  writePage(proxy, html);
  return proxy;
}

/** Shows the bytes of a PDF in the overlay, on every surface. */
function openPdfBlob(bytes: Blob, fileName: string, options?: ViewOptions): ProxyWindow {
  const view = openView({ title: fileName, ...options });
  void view.showPdf(bytes, fileName, options?.publicUrl);
  return makeProxyWindow(view);
}

export const VexlaDocViewer = {
  openHtml,
  openPdfBlob,
  saveBlob: saveFile,
  isShell: isInstalledAppShell,
  needsNativeSave: isInstalledAppShell,
};

/** Makes new windows for documents, and download links, work in the shells as they do in a browser. */
export function installDocumentViewer(): void {
  Object.assign(globalThis, { VexlaDocViewer });
  interceptWindowOpening();
  if (isInstalledAppShell()) interceptDownloads();
}
