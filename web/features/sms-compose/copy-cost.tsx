import { isInternationalPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { htmlToText } from '#core/outside-text/sanitise.ts';
import { useFresh } from '#core/requests/resource.ts';
import type { MissedCopy } from '#documents/mail/person-messages.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { smsBalance } from '#features/sms-credits/sms-balance.ts';
import { campaignCredits, creditsText } from './campaign-cost.ts';
import { RouteNote } from './route-note.tsx';

const LONGEST_TEXT_COPY = 1000;

/** The text copy of a mail: its words, as far as a copy carries them. */
export const copyOf = (bodyHtml: string) => htmlToText(bodyHtml).slice(0, LONGEST_TEXT_COPY);

/** Refuses copies that the balance cannot pay, as far as it is known who pays them. */
export async function copiesProblem(
  people: readonly { phone?: string | undefined }[],
  text: string,
): Promise<string | false> {
  const [account, settings] = await Promise.all([smsBalance.reload({ quietly: true }), notificationSettings.load()]);
  if (!account.ok || account.data.isWaived || !settings.ok || settings.data.sms?.provider) return false;
  const { balance = Infinity } = account.data;
  return (
    campaignCredits(people, text) > balance && lang('There are not enough SMS credits.', 'Salio la SMS halitoshi.')
  );
}

/** As "3 sent, 0 failed, 1 not confirmed". */
export function copiesText(sent: number, missed: readonly MissedCopy[]): string {
  const unconfirmed = missed.filter(({ isUnconfirmed }) => isUnconfirmed).length;
  const failed = missed.length - unconfirmed;
  return (
    lang(`${sent} sent, ${failed} failed`, `${sent} zimetumwa, ${failed} zimeshindwa`) +
    (unconfirmed > 0 ? lang(`, ${unconfirmed} not confirmed`, `, ${unconfirmed} hazijathibitishwa`) : '')
  );
}

interface CopyCostProps {
  people: readonly { phone?: string | undefined }[];
  bodyHtml: string;
}

/** What a mail's SMS copies take, and how those to numbers abroad will go. */
export function CopyCost({ people, bodyHtml }: CopyCostProps) {
  useFresh(notificationSettings);
  const goesAbroad = people.some(({ phone }) => isInternationalPhone(phone));
  return (
    <>
      {creditsText(people, copyOf(bodyHtml), Boolean(notificationSettings.data?.sms?.provider))}{' '}
      {goesAbroad && <RouteNote />}
    </>
  );
}
