/** The first item of a conversation has no `parentId`; every other names that first one. */
export interface InboxMessage {
  messageId: string;
  parentId?: string | undefined;
  connectionId: string;
  provider: string;
  /** `comment`, `dm` or `mention`. */
  type: string;
  fromName: string;
  fromId: string;
  body: string;
  mediaUrl?: string | undefined;
  timestamp: string;
  isRead?: boolean;
  isHidden?: boolean;
  isOwnReply?: boolean;
  waStatus?: string | undefined;
  reaction?: string | undefined;
  quotedMessageId?: string | undefined;
  reposted?: boolean;
  liked?: boolean;
}

const CHAT_PREFIX = 'wa_conv_';

export const chatId = (phone: string) => CHAT_PREFIX + phone;

/** The customer's number, when the id is that of a WhatsApp chat. */
export function chatPhone(messageId: string): string | undefined {
  return messageId.startsWith(CHAT_PREFIX) ? messageId.slice(CHAT_PREFIX.length) : undefined;
}
