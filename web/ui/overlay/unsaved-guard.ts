import { signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { useCloseGuard } from './open-dialog.tsx';
import { vxConfirm } from './questions.tsx';

/** How the question is put. A page with words of its own replaces it. */
export const discardWording = signal(() => ({
  title: lang('Discard changes?', 'Tupa mabadiliko?'),
  message: lang('What you entered has not been saved.', 'Ulichoandika hakijahifadhiwa.'),
  cancelText: lang('Keep editing', 'Endelea kuhariri'),
}));

export function confirmDiscard(ownMessage?: string): Promise<boolean> {
  const { message, ...wording } = discardWording.peek()();
  return vxConfirm(ownMessage ?? message, { ...wording, okText: lang('Discard', 'Tupa'), danger: true });
}

const formsOnScreen = new Set<() => boolean>();

/** For whatever is about to take the screen away, such as a choice in the sidebar. */
export function hasUnsavedChanges(): boolean {
  return [...formsOnScreen].some((hasChanges) => hasChanges());
}

/** Asks before the surrounding dialog is dismissed, or the section left, with unsaved changes. */
export function useUnsavedGuard(hasChanges: () => boolean, message?: string) {
  useCloseGuard(() => !hasChanges() || confirmDiscard(message));
  useLayoutEffect(() => {
    formsOnScreen.add(hasChanges);
    return () => void formsOnScreen.delete(hasChanges);
  }, [hasChanges]);
}
