import { lang } from '#core/language.ts';
import { toast } from '../feedback/toast.tsx';

/** For a web view that lacks the clipboard's interface, or refuses it. */
function copyByCommand(text: string): boolean {
  const area = Object.assign(document.createElement('textarea'), { value: text, readOnly: true, ariaHidden: 'true' });
  area.style.cssText = 'position:fixed;top:0;left:-9999px';
  const focused = document.activeElement;
  document.body.append(area);
  area.select();
  const isCopied = document.execCommand('copy');
  area.remove();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  return isCopied;
}

export async function writeClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copyByCommand(text);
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
