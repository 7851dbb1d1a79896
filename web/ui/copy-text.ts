/*
 * Copies text or a link and reports the outcome in a toast. Both copiers branch on the boolean
 * from writeClipboard, which turns a failure into false.
 */
import { lang } from '#core/language.ts';
import { toast } from './toast.tsx';

export async function writeClipboard(text: string): Promise<boolean> {
  // Outside a secure context navigator.clipboard is undefined, and that TypeError ends in false
  // too.
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}

export async function copyText(text: string): Promise<void> {
  if (await writeClipboard(text)) toast(lang('Copied to clipboard', 'Imenakiliwa'));
  else toast(lang('Could not copy to the clipboard.', 'Imeshindwa kunakili.'), 'error');
}

/** Where the clipboard is refused, the link is shown to be copied by hand. */
export async function copyLink(link: string, success: string): Promise<void> {
  if (await writeClipboard(link)) toast(success);
  else toast(lang(`Copy this link: ${link}`, `Nakili kiungo hiki: ${link}`), 'info', { duration: 15_000 });
}
