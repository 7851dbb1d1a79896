/*
 * Types the requests that read and change letters, and the events that a folder's stream sends.
 * Most requests name their letters by mailbox, folder and uid together, since a uid is unique only
 * within one folder. As in any module augmentation, the keys merge into the shared `Requests`
 * interface and leave no code behind.
 */
import type { FlagEvent, FlagPatch, FolderRow, MailMessage } from './letter.ts';

export interface MailPlace {
  mailbox: string;
  folder: string;
}

type Letters = MailPlace & { uids: number[] };

/** The highest letter that one of the person's devices has accounted for. */
export interface AlertCursor extends MailPlace {
  lastUid: number;
}

/**
 * Each part is optional, so an empty object is a valid reply and a reader must check for what it
 * needs.
 */
export interface PushConfig {
  projectId?: string;
  applicationId?: string;
  apiKey?: string;
  gcmSenderId?: string;
}

/** What the stream of one folder sends, by the event's name. The stream ends after `refused`. */
export interface FolderEvents {
  ready: { exists: number };
  /** Letters have arrived or left. */
  mail: { exists: number };
  /**
   * Either `uid` or `uids` may name the letters, and `remove` decides whether to patch the flags
   * or replace them.
   */
  flags: FlagEvent;
  refused: { error: string };
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mail/messenger/folders': {
      query: { mailbox: string };
      reply: { folders: FolderRow[]; customFolders?: FolderRow[] };
    };
    'POST /mail/messenger/folders': { body: { mailbox: string; name: string } };

    'GET /mail/messenger/messages': {
      query: MailPlace & { offset?: number; limit?: number };
      reply: { messages: MailMessage[]; total?: number };
    };
    'GET /mail/messenger/messages/:uid': {
      /**
       * `peek` is either 1 or left out; false or 0 does not fit the type. The reply may come
       * without a `message`.
       */
      query: MailPlace & { peek?: 1; size?: number };
      reply: { message?: MailMessage };
    };
    'POST /mail/messenger/messages/:uid/flags': { body: MailPlace & FlagPatch; reply: { flags?: string[] } };
    'POST /mail/messenger/messages/flags': { body: Letters & FlagPatch };
    'POST /mail/messenger/messages/archive': { body: Letters };
    'POST /mail/messenger/messages/unarchive': { body: Letters };
    'POST /mail/messenger/messages/spam': { body: Letters };
    'POST /mail/messenger/messages/trash': { body: Letters; reply: { purged?: boolean } };
    'POST /mail/messenger/messages/move': {
      /**
       * A move names two folders, so `Letters`, with its single `folder`, does not fit.
       */
      body: { mailbox: string; fromFolder: string; toFolder: string; uids: number[] };
    };

    'GET /mail/messenger/latest': { query: MailPlace & { limit: number }; reply: { messages?: MailMessage[] } };
    'GET /mail/messenger/snapshot': { query: MailPlace; reply: { exists?: number } };
    'GET /mail/messenger/stream': { query: MailPlace; reply: Blob; own: true };
    'GET /mail/messenger/alert-cursors': { reply: { cursors?: AlertCursor[] } };
    'POST /mail/messenger/alert-cursors': { body: AlertCursor };
    'GET /mail/messenger/push-config': { reply: PushConfig };
  }
}
