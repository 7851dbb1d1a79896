/*
 * Turns a picture file or a typed address into something an editor can insert. A picture is
 * checked for size and type before it is read, and then travels inside the markup as a data URL.
 * Its refusal goes back as text for the caller to show, whereas a forbidden link is reported here
 * and comes back as null.
 */
import { formatFileSize } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { typedLink } from '#core/outside-text/safe-url.ts';
import { vxAlert, vxPrompt } from '#ui/overlay/questions.tsx';
import { friendlyError } from '../session/error-texts.ts';

export const PICTURE_TYPES = 'image/png,image/jpeg,image/gif,image/webp';
/**
 * The limit applies to the file. Base64 makes it a third longer, so 2 MB become about 2.7 MB of
 * markup.
 */
export const LETTER_PICTURE = { maxBytes: 2 * 1024 * 1024, style: 'max-width:100%' };
export const SIGNATURE_PICTURE = { maxBytes: 300 * 1024, style: 'max-width:280px;height:auto' };

export const fileReadFailed = ({ name }: File) => lang(`${name} could not be read.`, `Imeshindwa kusoma ${name}.`);

/** A chosen picture as markup, or why it is refused. */
export async function pickImage(
  file: File,
  { maxBytes, style }: typeof LETTER_PICTURE,
): Promise<{ html: string } | { problem: string }> {
  const max = formatFileSize(maxBytes);
  if (file.size > maxBytes)
    return { problem: lang(`Use a picture of at most ${max}.`, `Tumia picha isiyozidi ${max}.`) };
  // The whole type must match an entry, so a file whose type the browser does not know, and leaves
  // empty, is refused.
  if (!PICTURE_TYPES.split(',').includes(file.type.toLowerCase()))
    return { problem: friendlyError('invalid_signature_image') };
  const source = await readDataUrl(file);
  return source
    ? { html: `<img src="${source}" alt="${escapeHtml(file.name)}" style="${style}">` }
    : { problem: fileReadFailed(file) };
}

export const linkLabel = () => lang('Link', 'Kiungo');

/** The address, complete with its scheme; null when cancelled or refused. */
export async function askForLink(): Promise<string | null> {
  const address = typedLink(await vxPrompt(lang('Link address', 'Anwani ya kiungo'), 'https://'));
  if (!address) return null;
  // A web view reads past blanks and control characters in a scheme.
  if (!/^(javascript|vbscript|data):/i.test(address.replaceAll(/[\s\p{Cc}]/gu, '')))
    return /^[a-z][a-z\d+.-]*:/i.test(address) ? address : `https://${address}`;
  await vxAlert(lang('This kind of link is not allowed.', 'Kiungo cha aina hii hakiruhusiwi.'));
  return null;
}
