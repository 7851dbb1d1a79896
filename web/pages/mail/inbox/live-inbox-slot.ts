import type { MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';

interface LiveInbox {
  /** The list on screen has been loaded. `live` marks a load that the live inbox asked for itself. */
  listLoaded?: (place: MailPlace, rows: MailMessage[], options: { live: boolean }) => void;
  /** Checks of a mailbox pause after the mail server has refused its saved password. */
  isPaused?: (mailbox: string) => boolean;
  pauseForLogin?: (mailbox: string) => void;
  liftPause?: (mailbox: string) => void;
}

/** What the list tells and asks the live inbox, which builds on the list and so cannot be imported by it. */
export const liveInbox: LiveInbox = {};
