import { fileExtension } from '#contract/files/file-name.ts';
import { desktopBridge, isInstalledAppShell } from '#core/surface/surface.ts';
import { blobToBase64 } from './base64.ts';
import { saveFile } from './save-file.ts';

const TAB_LIFETIME_MS = 600_000;

const SHOWABLE_TYPES = [
  { type: 'application/pdf', extension: 'pdf', signature: /^%PDF-/ },
  { type: 'image/png', extension: 'png', signature: /^\u0089PNG/ },
  { type: 'image/jpeg', extension: 'jpg', signature: /^\u00FF\u00D8\u00FF/ },
  { type: 'image/gif', extension: 'gif', signature: /^GIF8[79]a/ },
  { type: 'image/webp', extension: 'webp', signature: /^RIFF.{4}WEBP/s },
];

/**
 * The file under its true type when it is a PDF or a raster image, else null. The bytes decide:
 * the uploader chose the name and the declared type, and a page shown as ours could read the session.
 */
export async function showableFile(blob: Blob): Promise<{ blob: Blob; extension: string } | null> {
  const head = String.fromCharCode(...new Uint8Array(await blob.slice(0, 12).arrayBuffer()));
  const match = SHOWABLE_TYPES.find(({ signature }) => signature.test(head));
  if (!match) return null;
  return { blob: new Blob([blob], { type: match.type }), extension: match.extension };
}

function showInNewTab(blob: Blob): boolean {
  const address = URL.createObjectURL(blob);
  setTimeout(() => URL.revokeObjectURL(address), TAB_LIFETIME_MS);
  return window.open(address, '_blank') !== null;
}

/** Shows an uploaded PDF or raster image. Anything else, or what cannot be shown here, is saved. */
export async function openUploadedFile(blob: Blob, fileName: string): Promise<void> {
  const showable = await showableFile(blob);
  const { openBytes } = desktopBridge();

  if (showable && openBytes) {
    const { extension } = showable;
    const isNamedTruly = fileExtension(fileName).toLowerCase() === extension;
    await openBytes({
      base64: await blobToBase64(blob),
      fileName: isNamedTruly ? fileName : `${fileName}.${extension}`,
    });
    return;
  }
  if (showable && !isInstalledAppShell() && showInNewTab(showable.blob)) return;
  await saveFile(blob, fileName);
}
