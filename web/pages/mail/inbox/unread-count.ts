import { computed } from '@preact/signals';
import { activeFolder, folders, listTotal, messages } from './inbox-state.ts';
import { count, isInboxRow } from './unread-rules.ts';

export const inboxUnreadCount = computed(() => {
  const unseenComplete = messages.value.length >= (listTotal.value ?? Infinity);
  return count(folders.value, messages.value, activeFolder.value, { unseenComplete });
});

/** Writes what the loaded inbox shows into its folder row, which the badge falls back on in other folders. */
export function reconcileInboxUnseen(): void {
  const unseen = inboxUnreadCount.value;
  folders.value = folders.value.map((row) => (isInboxRow(row) ? { ...row, unseen } : row));
}

export const unreadBadgeText = (unread: number) => (unread > 99 ? '99+' : String(unread));
