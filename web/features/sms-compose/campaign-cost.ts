import { type AudiencePerson, fillShortcodes, phoneOf } from '#contract/messaging/audience.ts';
import { isValidTzPhone, normalizePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { lang } from '#core/language.ts';

/** The SMS credits that a text takes when each number gets it once. Numbers abroad go by Twilio, which takes none. */
export function campaignCredits(people: readonly AudiencePerson[], text: string): number {
  const seen = new Set<string>();
  let credits = 0;
  for (const person of people) {
    const number = normalizePhone(phoneOf(person));
    if (seen.has(number) || !isValidTzPhone(number)) continue;
    seen.add(number);
    credits += smsMeter(fillShortcodes(text, person)).parts;
  }
  return credits;
}

/** What each number reads: its person's own name where the text has `{first_name}`. */
export function ownTextOf(people: readonly AudiencePerson[], text: string): (phone: string) => string {
  const byPhone = new Map(people.toReversed().map((person) => [normalizePhone(phoneOf(person)), person]));
  return (phone) => fillShortcodes(text, byPhone.get(phone) ?? {});
}

/** Empty when nothing is taken, as with the company's own gateway. */
export function creditsText(people: readonly AudiencePerson[], text: string, ownGateway: boolean): string {
  const credits = ownGateway || !text.trim() ? 0 : campaignCredits(people, text.trim());
  return credits ? lang(`SMS credits needed: ${credits}.`, `Salio la SMS linalohitajika: ${credits}.`) : '';
}
