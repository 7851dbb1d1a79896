import { signal } from '@preact/signals';
import { createContext } from 'preact';
import { useContext, useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { formsOnScreen } from '#core/unsaved-work.ts';
import { useCloseGuard } from './open-dialog.tsx';
import type { QuestionOptions } from './question-box.tsx';
import { vxConfirm } from './questions.tsx';

/** How the question is put. A page with words of its own replaces it. */
export const discardWording = signal(() => ({
  title: lang('Discard changes?', 'Tupa mabadiliko?'),
  message: lang('What you entered has not been saved.', 'Ulichoandika hakijahifadhiwa.'),
  cancelText: lang('Keep editing', 'Endelea kuhariri'),
}));

/** In place of the general question: its text, or also its title and buttons where more than typed text is at stake. */
export type DiscardQuestion = string | ({ message: string } & QuestionOptions);

export function confirmDiscard(own?: DiscardQuestion): Promise<boolean> {
  const general = { ...discardWording.peek()(), okText: lang('Discard', 'Tupa'), danger: true };
  const { message, ...wording } = { ...general, ...(typeof own === 'string' ? { message: own } : own) };
  return vxConfirm(message, wording);
}

type Forms = Set<() => boolean>;

/** The forms in one part of a dialog, which may go while the rest stays. */
export const FormScope = createContext<Forms | undefined>(undefined);

/** For tabs that take their forms with them: asks first, if something typed would be lost. */
export async function mayLeaveForms(forms = formsOnScreen): Promise<boolean> {
  return ![...forms].some((hasChanges) => hasChanges()) || confirmDiscard();
}

/** Asks before the surrounding dialog is dismissed, or the section left, with unsaved changes. */
export function useUnsavedGuard(hasChanges: () => boolean, own?: DiscardQuestion) {
  useCloseGuard(() => !hasChanges() || confirmDiscard(own));
  const scope = useContext(FormScope);
  useLayoutEffect(() => {
    const places = [formsOnScreen, scope];
    for (const forms of places) forms?.add(hasChanges);
    return () => places.forEach((forms) => forms?.delete(hasChanges));
  }, [hasChanges, scope]);
}
