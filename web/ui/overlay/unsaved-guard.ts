import { lang } from '#core/language.ts';
import { useCloseGuard } from './open-dialog.tsx';
import { vxConfirm } from './questions.tsx';

export function confirmDiscard(): Promise<boolean> {
  return vxConfirm(lang('What you entered has not been saved.', 'Ulichoandika hakijahifadhiwa.'), {
    title: lang('Discard changes?', 'Tupa mabadiliko?'),
    okText: lang('Discard', 'Tupa'),
    cancelText: lang('Keep editing', 'Endelea kuhariri'),
    danger: true,
  });
}

/** Asks before the surrounding dialog is dismissed with unsaved changes. */
export function useUnsavedGuard(hasChanges: () => boolean) {
  useCloseGuard(() => !hasChanges() || confirmDiscard());
}
