import { lang } from '#core/language.ts';
import { type ChatMessage, members } from '../chat-state.ts';
import { ensureDirectMessage } from '../conversations/conversations.ts';
import type { TaskAssignment } from '../host-page.ts';
import { unnamedTeammate } from '../people/directory.ts';
import { taskCard } from './message-rules.ts';
import { addMessage, deliver } from './messages.ts';

/** Writes to the assignee in the member's name, with a card of the task. Null when there is nobody to write to. */
export function postTaskAssignment({ toUserId, toUserName, text, task }: TaskAssignment): ChatMessage | null {
  const channel = ensureDirectMessage(toUserId);
  if (!channel) return null;
  if (!members.value.some(({ id }) => id === toUserId)) {
    const name = toUserName || unnamedTeammate();
    members.value = [
      ...members.value,
      { id: toUserId, name, role: '', email: '', presence: 'offline', source: 'stub' },
    ];
  }
  const name = task.title || task.id;
  const message = addMessage({
    channel,
    text: text || lang(`New task: ${name}`, `Kazi mpya: ${name}`),
    xrefs: [taskCard(task)],
  });
  // The task itself is saved: that its notice reached nobody is no news to whoever gave it.
  void deliver(message);
  return message;
}
