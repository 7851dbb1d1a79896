import type { Channel } from '../documents/sending.ts';

export interface TrackedMessage {
  /** `queued` or `sending` at first; then `sent`, `delivered`, `failed` or `skipped`. */
  status: string;
  failureMessage?: string | undefined;
  failureCode?: string | undefined;
}

/** A channel appears once its message has been attempted. */
export type ChannelReport = Partial<Record<Channel, TrackedMessage>>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /notifications/track': { query: { prefix: string }; reply: { channels?: ChannelReport } };
  }
}
