import { computed } from '@preact/signals';
import { isInboxFolderName } from '#contract/mail/letter.ts';
import { folders } from './inbox-state.ts';

export const inboxUnreadCount = computed(() => folders.value.find(({ name }) => isInboxFolderName(name))?.unseen ?? 0);

export const unreadBadgeText = (count: number) => (count > 99 ? '99+' : String(count));
