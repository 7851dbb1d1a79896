import type { Conversation } from './chat-records.ts';

const DIRECT_PREFIX = 'd-dm-';

/** Every company's chat starts with it. */
export const DEFAULT_CHANNEL: Conversation = {
  id: 'c-general',
  kind: 'channel',
  name: 'general',
  topic: '',
  privacy: 'public',
  members: [],
};

/** The directory writes `u-` before an id, and sign-in does not. */
export function normalizeUserId(id = ''): string {
  return id.replace(/^u-/, '');
}

/** Both participants come to the same id. */
export function directMessageId(one: string, other: string): string {
  return DIRECT_PREFIX + encodeURIComponent([one, other].map(normalizeUserId).toSorted().join('|'));
}

export function parseDmChannelId(id: string): string[] | null {
  if (!id.startsWith(DIRECT_PREFIX)) return null;
  try {
    const pair = decodeURIComponent(id.slice(DIRECT_PREFIX.length)).split('|').filter(Boolean);
    return pair.length === 2 ? pair : null;
  } catch {
    return null;
  }
}

/** The name of a channel or a tag: " Sales  Team! " is `sales-team`. */
export function chatSlug(typed: string): string {
  return typed
    .trim()
    .toLowerCase()
    .replaceAll(/\s+/g, '-')
    .replaceAll(/[^a-z0-9-]/g, '');
}
