/*
 * Declares the chat's section and its page action, and starts the chat in the background. The chat
 * module is imported on demand through `loadChat`, by the action or by the delayed start.
 */
import { MessageSquarePlus, MessagesSquare } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { unreadTotal } from '#features/chat/host-page.ts';
import type { PageAction, Section } from '#shell/page-declaration.ts';

const loadChat = async () => (await import('#features/chat/vx-chat.ts')).VxChat;

export const chatSection: Section = {
  id: 'chat',
  label: () => lang('Chat', 'Gumzo'),
  icon: MessagesSquare,
  view: () => import('./chat-section.tsx'),
  // 12 unread messages show as '9+' and 9 as 9; 0 becomes undefined, so no zero is shown.
  badge: () => (unreadTotal.value > 9 ? '9+' : unreadTotal.value || undefined),
  createAction: 'openNewChat',
};

export const chatActions: Record<string, PageAction> = {
  openNewChat: {
    label: () => lang('New chat', 'Gumzo jipya'),
    icon: MessageSquarePlus,
    linkable: true,
    async run() {
      showSection('chat');
      await (await loadChat()).openDmPicker();
    },
  },
};

/** The chat listens while another section is shown, so that its badge keeps count. */
export async function startChatSoon(): Promise<void> {
  // Lets the page's first reads finish before the chat is loaded and started.
  await afterFirstReads();
  (await loadChat()).start();
}
