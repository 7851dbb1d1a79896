/** What the desktop shell's page-start script publishes to the pages, and how it travels. */

export type HtmlDocument = { html: string; fileName?: string };
export type ByteDocument = { base64: string; fileName?: string };

export type PrintOutcome = { printed: boolean; reason?: string };
export type SaveOutcome = { savePath?: string; canceled?: true };
export type OpenOutcome = { opened: true };

/** Published as `VexlaDesktop`. A failure rejects with an error whose message carries its code. */
export type DesktopBridge = {
  printHtml: (document: HtmlDocument) => Promise<PrintOutcome>;
  savePdfFromHtml: (document: HtmlDocument) => Promise<SaveOutcome>;
  /** Saves any bytes, not only a PDF. */
  savePdfBytes: (document: ByteDocument) => Promise<SaveOutcome>;
  openPdfWindow: (document: ByteDocument) => Promise<OpenOutcome>;
  /** Opens a document or an image with the system; any other type is offered for saving. */
  openBytes: (document: ByteDocument) => Promise<OpenOutcome | SaveOutcome>;
  openExternal: (address: string) => Promise<OpenOutcome>;
  /** Also called at once when a bundle was staged before this page opened. */
  onWebOtaReady: (listener: (notice: { version: string }) => void) => void;
  restartToUpdate: () => Promise<void>;
  /** Hears `vexla-business://` links that the operating system hands to the application. */
  onAppLink: (listener: (link: string) => void) => void;
  /** Copies the stored session to the auth vault, and answers once it is on disk. */
  syncAuthVault: () => void;
};

/** Published as `VexlaHostRuntime`: tells a page that it runs in the desktop shell. */
export type HostRuntime = { platform: string; serverUrl: string; plugins: Record<string, never> };

export const DESKTOP_CHANNELS = {
  printHtml: 'vexla:print-html',
  savePdfFromHtml: 'vexla:save-pdf-from-html',
  saveBytes: 'vexla:save-bytes',
  openPdfWindow: 'vexla:open-pdf-window',
  openBytes: 'vexla:open-bytes',
  openExternal: 'vexla:open-external',
  restartOffer: 'vexla:web-ota-offer',
  restart: 'vexla:web-ota-restart',
  runtime: 'vexla:runtime',
  readVault: 'vexla:auth-vault-read',
  writeVault: 'vexla:auth-vault-write',
} as const;

export const WEB_OTA_READY_CHANNEL = 'vexla:web-ota-ready';
export const APP_LINK_CHANNEL = 'vexla:app-link';

/** The only addresses that the desktop shell hands to the operating system. */
export function isOutsideAddress(address: string): boolean {
  return /^(https|mailto|tel):/i.test(address);
}
