/*
 * Turns the two steps for a trash entry into menu actions that restore it or delete it forever,
 * both run through runRequest with the same reload list.
 */
import { lang } from '#core/language.ts';
import type { Failure, Result } from '#core/request.ts';
import type { Action } from '#ui/menu.tsx';
import { runRequest } from '#ui/run-request.ts';

interface TrashEntrySteps {
  restore: { request: () => Promise<Result>; success: string; failure: string | ((failure: Failure) => string) };
  forget: { request: () => Promise<Result>; question: string; failure: string };
  reload: { invalidate(): void }[];
}

/**
 * Only the second action asks first: its question becomes the confirm message, marked as
 * dangerous.
 */
export function trashActions({ restore, forget, reload }: TrashEntrySteps): Action[] {
  const confirm = { message: forget.question, danger: true };
  return [
    { label: lang('Restore', 'Rejesha'), run: () => runRequest({ ...restore, reload }) },
    {
      label: lang('Delete forever', 'Futa kabisa'),
      danger: true,
      run: () => runRequest({ ...forget, confirm, success: lang('Deleted forever.', 'Imefutwa kabisa.'), reload }),
    },
  ];
}
