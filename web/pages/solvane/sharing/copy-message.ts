import { lang } from '#core/language.ts';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { toast } from '#ui/feedback/toast.tsx';

/** When the clipboard refuses, the message on screen is selected, to be copied by hand. */
export async function copyMessage(text: string, preview: HTMLElement | null): Promise<void> {
  if (!text) {
    toast(lang('No message yet', 'Hakuna ujumbe bado'), 'error');
  } else if (await writeClipboard(text)) {
    toast(lang('Message copied — paste into WhatsApp/SMS', 'Ujumbe umenakiliwa — bandika kwenye WhatsApp/SMS'));
  } else {
    if (preview) getSelection()?.selectAllChildren(preview);
    toast(
      lang(
        'Copy manually: select the text above, then Copy',
        'Nakili kwa mkono: teua maandishi hapo juu, kisha Nakili',
      ),
      'error',
    );
  }
}
