/*
 * Opens the compose sheet from elsewhere in the mail pages, fetching its code only when it is
 * needed. Each way in goes through start, which closes the fan, waits for the module and then runs
 * one function of it. When the wait yields nothing, no sheet opens.
 */
import { lang } from '#core/language.ts';
import { onDemand } from '#shell/on-demand.ts';
// The ways into the compose sheet, which loads on first use.
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { currentMailbox } from '../accounts/mailboxes.ts';
import { fanOpen } from '../frame/view-state.ts';
import { currentPlace } from '../inbox/inbox-state.ts';
import { blankDraft, type ComposeDraft } from './compose-draft.ts';

export type Answer = 'reply' | 'replyAll' | 'forward' | 'auto';

const loadCompose = () => import('./start-letter.ts');

export const replyLabel = () => lang('Reply', 'Jibu');

async function start(open: (compose: Awaited<ReturnType<typeof loadCompose>>) => Promise<void>): Promise<void> {
  fanOpen.value = false;
  const compose = await forDialog(onDemand(loadCompose()));
  if (compose) await open(compose);
}

/**
 * The default is worked out at each call, so a blank draft belongs to the mailbox that is current
 * at that moment.
 */
export const openCompose = (draft: ComposeDraft = blankDraft(currentMailbox())) =>
  start(({ startLetter }) => startLetter(draft));

export function composeFromMessage(uid: number, answer: Answer): Promise<void> {
  // Taken before the module loads, because the user may move to another folder in the meantime.
  const address = { ...currentPlace(), uid };
  return start(({ startAnswer }) => startAnswer(address, answer));
}

export function openDraftForEdit(uid: number): Promise<void> {
  const address = { ...currentPlace(), uid };
  return start(({ reopenDraft }) => reopenDraft(address));
}
