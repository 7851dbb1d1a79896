import type { SaveOutcome } from '#contract/app/desktop-bridge.ts';
import { cleanFileName } from '#contract/files/file-name.ts';
import { desktopBridge, isPhoneShell, phonePlugins } from '#core/surface/surface.ts';
import { blobToBase64 } from './base64.ts';

/** A name of more than 255 bytes cannot be stored. The ending stays. */
const shortened = (name: string) => name.replace(/^(.{80}).*?(\.\w{1,8})?$/su, '$1$2');

const LINK_LIFETIME_MS = 60_000;

function downloadThroughLink(blob: Blob, fileName: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(blob);
  link.download = fileName;
  link.hidden = true;
  link.setAttribute('data-vxdv-skip', '1');
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(link.href), LINK_LIFETIME_MS);
}

/**
 * Saves a file in the way of the surface: the desktop's save dialog, the phone's downloads folder
 * or the browser's download. A shell says where it went (`savePath`) or that the user `canceled`.
 * Rejects with `filesystem_unavailable` in a phone app too old to save files.
 */
export async function saveFile(blob: Blob, proposedName: string): Promise<SaveOutcome> {
  const fileName = shortened(cleanFileName(proposedName)) || 'download';

  const { savePdfBytes } = desktopBridge();
  if (savePdfBytes) return savePdfBytes({ base64: await blobToBase64(blob), fileName });

  if (isPhoneShell()) {
    const downloads = phonePlugins().Downloads;
    if (!downloads) throw new Error('filesystem_unavailable');
    const { path } = await downloads.save({ fileName, base64: await blobToBase64(blob) });
    return path ? { savePath: path } : {};
  }

  downloadThroughLink(blob, fileName);
  return {};
}
