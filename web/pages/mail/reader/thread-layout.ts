import type { MailMessage } from '#contract/mail/letter.ts';

type ThreadItem = { kind: 'open' } | { kind: 'collapsed'; peer: MailMessage } | { kind: 'group'; count: number };

/** The first and last letters and those beside the open one stay in view; a run of two or more others folds away. */
export function layoutThread(conversation: MailMessage[], openUid: number, isGroupOpen: boolean): ThreadItem[] {
  const openAt = conversation.findIndex(({ uid }) => uid === openUid);
  const mayFold = (at: number) => !isGroupOpen && at > 0 && at < conversation.length - 1 && Math.abs(at - openAt) > 1;
  const items: ThreadItem[] = [];
  for (const [at, peer] of conversation.entries()) {
    const last = items.at(-1);
    if (at === openAt) items.push({ kind: 'open' });
    else if (mayFold(at) && last?.kind === 'group') last.count += 1;
    else if (mayFold(at) && mayFold(at + 1)) items.push({ kind: 'group', count: 1 });
    else items.push({ kind: 'collapsed', peer });
  }
  return items;
}
