import { appendFileSync } from 'node:fs';
import { readableIn } from '#server/platform/language.ts';
import type { Database } from '#server/platform/store/database.ts';

export interface OutboxMessage {
  channel: 'email' | 'sms' | 'whatsapp';
  to: string;
  from?: string;
  cc?: string[] | undefined;
  bcc?: string[] | undefined;
  subject?: string;
  text: string;
  /** File names only. */
  attachments?: string[];
}

/** A push goes to a device, and is no part of a company's message history. */
export type Outgoing = OutboxMessage | (Omit<OutboxMessage, 'channel'> & { channel: 'push' });

/** Where SMS, e-mail and WhatsApp messages go instead of leaving this machine. */
export interface Outbox {
  /** The message leaves only if the request's write is committed. */
  send(message: Outgoing): void;
  /** What has been sent since the server started, oldest first. */
  messages(): Outgoing[];
  /** What `work` sends can be read while it runs, but is neither shown nor kept. */
  quietly(work: () => Promise<void>): Promise<void>;
}

export interface OutboxOptions {
  file?: string | undefined;
  onMessage?: ((message: Outgoing) => void) | undefined;
}

export function createOutbox(db: Database, { file, onMessage }: OutboxOptions): Outbox {
  const sent: Outgoing[] = [];
  let isQuiet = false;

  function deliver(message: Outgoing): void {
    const line = { subject: '', ...readableIn(message), sentAt: new Date().toISOString() };
    sent.push(line);
    if (isQuiet) return;
    if (file) appendFileSync(file, `${JSON.stringify(line)}\n`, { mode: 0o600 });
    onMessage?.(line);
  }

  async function quietly(work: () => Promise<void>): Promise<void> {
    const sentBefore = sent.length;
    isQuiet = true;
    try {
      await work();
    } finally {
      isQuiet = false;
      sent.length = sentBefore;
    }
  }

  return { send: (message) => db.afterCommit(() => deliver(message)), messages: () => [...sent], quietly };
}
