import { isInternationalPhone } from '#contract/phone-number.ts';
import { htmlToText } from '#core/outside-text/sanitise.ts';
import { useFresh } from '#core/requests/resource.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { creditsText } from './campaign-cost.ts';
import { RouteNote } from './route-note.tsx';

const LONGEST_TEXT_COPY = 1000;

/** The text copy of a mail: its words, as far as a copy carries them. */
export const copyOf = (bodyHtml: string) => htmlToText(bodyHtml).slice(0, LONGEST_TEXT_COPY);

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
