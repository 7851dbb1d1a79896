import { useLayoutEffect } from 'preact/hooks';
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

const formsOnScreen = new Set<() => boolean>();

/** For whatever is about to take the screen away, such as a choice in the sidebar. */
export function hasUnsavedChanges(): boolean {
  return [...formsOnScreen].some((hasChanges) => hasChanges());
}

/** Asks before the surrounding dialog is dismissed, or the section left, with unsaved changes. */
export function useUnsavedGuard(hasChanges: () => boolean) {
  useCloseGuard(() => !hasChanges() || confirmDiscard());
  useLayoutEffect(() => {
    formsOnScreen.add(hasChanges);
    return () => void formsOnScreen.delete(hasChanges);
  }, [hasChanges]);
}
