/** What the mail page and its service worker agree on. */
import { fieldsOf } from '#contract/fields.ts';
import { INBOX } from './letter.ts';
import type { MailPlace } from './messenger-requests.ts';

/** What an alert opens: nothing without a mailbox, and only the folder when `uid` is 0. */
export interface AlertTarget extends MailPlace {
  uid: number;
}

export const OPEN_MESSAGE = 'vexla-mail-open';

const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

export function normalizeAlertOpen(raw: unknown): AlertTarget {
  const { mailbox, openMailbox, folder, uid }: Record<string, unknown> = fieldsOf(raw);
  const number = Number(uid);
  return {
    mailbox: text(mailbox) || text(openMailbox),
    folder: text(folder) || INBOX,
    uid: Number.isFinite(number) && number > 0 ? number : 0,
  };
}

export function buildOpenSearch(raw: unknown): string {
  const { mailbox, folder, uid } = normalizeAlertOpen(raw);
  if (!mailbox) return '';
  return `openMailbox=${encodeURIComponent(mailbox)}&folder=${encodeURIComponent(folder)}${uid ? `&uid=${uid}` : ''}`;
}

export const parseOpenSearch = (search: string) => normalizeAlertOpen(Object.fromEntries(new URLSearchParams(search)));
