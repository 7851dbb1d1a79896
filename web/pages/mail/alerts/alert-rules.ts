import { mailboxKey } from '#contract/mail/account.ts';
import { partyLabel } from '#contract/mail/addresses.ts';
import type { AlertTarget } from '#contract/mail/alert-target.ts';
import type { MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';

export const USED_CAP = 32;

const HIGHEST_NOTICE_ID = 2_147_483_646;

export interface IncomingAlert extends AlertTarget, Pick<MailMessage, 'from' | 'subject'> {}

export const incomingNotificationCopy = ({ from, subject }: IncomingAlert) => ({
  title: partyLabel(from) || lang('New email', 'Barua pepe mpya'),
  body: subject || lang('(no subject)', '(bila kichwa)'),
});

/** The same for every notice of one letter, so that a second replaces the first. */
export const noticeTag = ({ mailbox, uid }: AlertTarget, kind: string) =>
  `vexla-mail-${mailbox || 'inbox'}-${uid || kind}`;

export function noticeId(tag: string): number {
  const hash = new TextEncoder().encode(tag).reduce((sum, byte) => Math.imul(sum, 31) + byte, 0);
  return Math.abs(hash) % HIGHEST_NOTICE_ID || 1;
}

export const messagesAboveUid = (letters: MailMessage[], cursor: number) =>
  letters.filter(({ uid }) => uid > cursor).toSorted((one, other) => one.uid - other.uid);

interface Attention {
  muted: boolean;
  isFacing: boolean;
  /** Undefined where the surface cannot tell. */
  appActive?: boolean;
  pushOwnsShade: boolean;
  viewingMailbox: boolean;
}

export function deliveryPlan({ muted, isFacing, appActive, pushOwnsShade, viewingMailbox }: Attention) {
  if (muted || (pushOwnsShade && !isFacing && !appActive)) return { notify: false, sound: false };
  // A phone often mutes the notices of the app in front, so the page sounds the cue itself.
  return { notify: !isFacing || !viewingMailbox, sound: isFacing };
}

/** The first spelling of each address, in the order given, up to the cap. */
export function distinctMailboxes(addresses: string[]): string[] {
  const spellings = Map.groupBy(addresses.map((address) => address.trim()).filter(Boolean), mailboxKey);
  return [...spellings.values()].flatMap((same) => same.slice(0, 1)).slice(0, USED_CAP);
}
