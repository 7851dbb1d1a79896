import { lang } from '#core/language.ts';
import { toast } from '#ui/toast.tsx';

/** Where the clipboard is refused, the link is shown to be copied by hand. */
export async function copyLink(link: string, success: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(link);
    toast(success);
  } catch {
    toast(lang(`Copy this link: ${link}`, `Nakili kiungo hiki: ${link}`), 'info', { duration: 15_000 });
  }
}
