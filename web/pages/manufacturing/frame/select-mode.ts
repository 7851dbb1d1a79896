import { lang } from '#core/language.ts';
import { chooseMode } from '#shell/sections/section-navigation.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { plantMode } from './plant-mode.ts';

export const isHeldToMode = () => plantMode.value?.holdsMember?.() ?? false;

export async function selectMode(id: string): Promise<void> {
  if (!isHeldToMode()) return chooseMode(id);
  toast(
    lang('Only an admin can switch the module mode.', 'Admin pekee ndiye anaweza kubadili hali ya moduli.'),
    'error',
  );
}
