import { signal } from '@preact/signals';
import { createContext } from 'preact';
import { useContext, useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { formsOnScreen } from '#core/unsaved-work.ts';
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

type Forms = Set<() => boolean>;

/** The forms in one part of a dialog, which may go while the rest stays. */
export const FormScope = createContext<Forms | undefined>(undefined);

/** For tabs that take their forms with them: asks first, if something typed would be lost. */
export async function mayLeaveForms(forms = formsOnScreen): Promise<boolean> {
  return ![...forms].some((hasChanges) => hasChanges()) || confirmDiscard();
}

/** Asks before the surrounding dialog is dismissed, or the section left, with unsaved changes. */
export function useUnsavedGuard(hasChanges: () => boolean, message?: string) {
  useCloseGuard(() => !hasChanges() || confirmDiscard(message));
  const scope = useContext(FormScope);
  useLayoutEffect(() => {
    const places = [formsOnScreen, scope];
    for (const forms of places) forms?.add(hasChanges);
    return () => places.forEach((forms) => forms?.delete(hasChanges));
  }, [hasChanges, scope]);
}
