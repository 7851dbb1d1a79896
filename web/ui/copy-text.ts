import { lang } from '#core/language.ts';
import { toast } from './toast.tsx';

/** Puts a text on the clipboard, and says whether that worked. */
export async function copyText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    toast(lang('Copied to clipboard', 'Imenakiliwa'));
  } catch {
    toast(lang('Could not copy to the clipboard.', 'Imeshindwa kunakili.'), 'error');
  }
}
