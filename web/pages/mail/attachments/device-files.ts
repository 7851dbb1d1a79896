/*
 * Saves and opens files through whichever surface the page runs in: the phone shell is tried
 * first, then the desktop shell, and saving falls back to the browser. Opening has no such
 * fallback and throws, so callers check `handsFilesToDevice` first. The answer to a save then goes
 * through `describeSaveLocation`, which decides what the card can say about it.
 */
import { fileExtension, safeFileName } from '#contract/files/file-name.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { saveFile } from '#core/files/save-file.ts';
import { isPhoneShell } from '#core/surface/surface.ts';
import { desktopShell, filesPlugin, type SaveAnswer } from '../shell/mail-shell.ts';

export const UNKNOWN_TYPE = 'application/octet-stream';

const TYPES = new Map(
  Object.entries({
    pdf: 'application/pdf',
    png: 'image/png',
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    gif: 'image/gif',
    webp: 'image/webp',
    txt: 'text/plain',
    zip: 'application/zip',
  }),
);

export const handsFilesToDevice = () => isPhoneShell() || !!desktopShell().openBytes;

/**
 * A specific type that was given wins over the name. `scan.PDF` with an empty or unknown type
 * becomes `application/pdf`, and an extension outside the table stays unknown.
 */
function mimeFor(name: string, given: string): string {
  const type = given.trim();
  return type && type !== UNKNOWN_TYPE ? type : (TYPES.get(fileExtension(name).toLowerCase()) ?? UNKNOWN_TYPE);
}

const safeName = (name: string) => safeFileName(name, 'attachment');

async function forShell(blob: Blob, name: string, type = blob.type) {
  return { base64: await blobToBase64(blob), fileName: safeName(name), mimeType: mimeFor(name, type) };
}

export async function saveBlob(blob: Blob, name: string): Promise<SaveAnswer | undefined> {
  if (isPhoneShell()) {
    const files = filesPlugin();
    if (!files.save) throw new Error('filesystem_unavailable');
    return files.save(await forShell(blob, name));
  }
  const desktop = desktopShell();
  if (desktop.saveBytes) return desktop.saveBytes({ base64: await blobToBase64(blob), fileName: safeName(name) });
  // The answer of `saveFile` is spread last, so its fields replace these defaults.
  return { savePath: safeName(name), browser: true, ...(await saveFile(blob, safeName(name))) };
}

export async function openAttachment(blob: Blob, name: string, type?: string): Promise<unknown> {
  if (isPhoneShell()) {
    const files = filesPlugin();
    if (!files.open) throw new Error('file_open_unavailable');
    return files.open(await forShell(blob, name, type));
  }
  const desktop = desktopShell();
  if (!desktop.openBytes) throw new Error('use_web_open');
  return desktop.openBytes(await forShell(blob, name, type));
}

export function describeSaveLocation(answer: SaveAnswer | undefined, fileName: string) {
  const name = safeName(fileName);
  // `none` makes the job end without a card, as nothing was saved.
  if (!answer || answer.canceled) return { mode: 'none', name, label: '' };
  // Backslashes become slashes so that the pattern below also fits Windows paths.
  const path = (answer.savePath || answer.uri || '').trim().replaceAll('\\', '/');
  // A path that is only the file's name tells no location, so it counts as kept by the browser.
  if (answer.browser || !path || path === name) return { mode: 'browser', name, label: '' };
  // Only a file directly inside that folder gets the short label; one in a deeper folder keeps its
  // full path.
  const ending = /Documents\/VexlaMail\/[^/]+$/i.exec(path)?.[0];
  return { mode: ending ? 'folder' : 'path', name, label: ending ?? path };
}
