import type { EmailSender, SmsSender } from '#contract/notifications/senders.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

interface Sealed<Sender> {
  sender: Sender;
  /** The user name and password, encrypted. */
  sealed: string;
}

interface OwnSenders {
  sms?: Sealed<SmsSender> | undefined;
  /** Twilio, beside a Tanzanian gateway. */
  international?: Sealed<SmsSender> | undefined;
  email?: Sealed<EmailSender> | undefined;
}

export const ownSenders = defineCompanyValue<OwnSenders>('own-senders', {}, { inBackups: false });

/** The company's own account for a number inside or outside Tanzania, if it has one. */
export function ownSmsSender(context: TenantContext, { abroad }: { abroad: boolean }): SmsSender | undefined {
  const { sms, international } = ownSenders.read(context);
  return abroad && sms?.sender.provider !== 'twilio' ? international?.sender : sms?.sender;
}

export const maskedUsername = (username: string) => `${username.slice(0, Math.min(2, username.length - 1))}****`;
