/*
 * Holds the words of the SMS pages in English and Swahili, and the small functions that turn a
 * contact, a count or a birthday into text. The entries are functions or vocabularies, so the
 * language is chosen when a text is shown. `bulkErrors` names the server's refusal codes, and
 * `refusals` turns it into the form that requests expect.
 */
import { formatPhone } from '#contract/phone-number.ts';
import type { BulkContact } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { monthName } from '#core/time/dates.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Call these while rendering; a result kept in a constant would not follow a change of language.
 */
export const BULK_WORDS = {
  compose: () => lang('Send SMS', 'Tuma SMS'),
  campaigns: () => lang('Campaigns', 'Kampeni'),
  contacts: () => lang('Contacts', 'Anwani'),
  allContacts: () => lang('All contacts', 'Anwani zote'),
  groups: () => lang('Groups', 'Makundi'),
  newGroup: () => lang('New group', 'Kundi jipya'),
  noGroups: () => lang('No groups yet.', 'Bado hakuna makundi.'),
  addToGroups: () => lang('Add to groups', 'Weka kwenye makundi'),
  templates: () => lang('Templates', 'Violezo'),
  message: () => lang('Message', 'Ujumbe'),
  birthday: () => lang('Birthday', 'Siku ya kuzaliwa'),
  birthdays: () => lang('Birthday greetings', 'Salamu za kuzaliwa'),
  optedOut: () => lang('Opted out', 'Amejitoa'),
  sendNow: () => lang('Send now', 'Tuma sasa'),
  saved: () => lang('Saved', 'Imehifadhiwa'),
  deleted: () => lang('Moved to Trash', 'Imehamishiwa Tupioni'),
  confirmDelete: () => lang('Move this to Trash?', 'Hamishia hii Tupioni?'),
};

export const contactsCount = (count = 0) =>
  lang(`${formatNumber(count)} ${count === 1 ? 'contact' : 'contacts'}`, `anwani ${formatNumber(count)}`);

/**
 * `||` lets an empty name fall through to the phone, and an empty phone to the dash.
 */
export const contactName = ({ name, phone }: Pick<BulkContact, 'name' | 'phone'>) => name || formatPhone(phone) || '—';

/** "DM" for Duka la Mama, "DU" for Duka, and the last two digits of a number that has no name. */
export function contactInitials({ name = '', phone = '' }: Pick<BulkContact, 'name' | 'phone'>): string {
  // A word counts only if it has a digit or a Latin letter, accented ones included, so a lone "-"
  // or "..." is dropped.
  const words = name.split(/\s+/).filter((word) => /[\dA-Za-z\u00C0-\u024F]/.test(word));
  const [first = '', ...others] = words;
  // Words between the first and the last are skipped, which is how "la" disappears from "Duka la
  // Mama".
  const letters = others.length > 0 ? first.charAt(0) + (others.at(-1) ?? '').charAt(0) : first.slice(0, 2);
  // "+255 754 111 027" is reduced to its digits and gives "27". With no digits either, "#"
  // remains.
  return letters.toUpperCase() || phone.replaceAll(/\D/g, '').slice(-2) || '#';
}

/** "3 Aug 1990", or "14 Jul" when the year is not known. */
export function birthdayText(birthday = ''): string {
  // Reversed, "1990-08-03" gives day, month, year. "07-14" leaves the year undefined, and the
  // filter drops it. `Number` removes the leading zero, and an empty birthday returns as it is.
  const [day, month, year] = birthday.split('-').toReversed();
  return birthday && [Number(day), monthName(Number(month), 'short'), year].filter(Boolean).join(' ');
}

export const repeats = vocabulary({
  none: ['Once', 'Mara moja'],
  daily: ['Daily', 'Kila siku'],
  weekly: ['Weekly', 'Kila wiki'],
  monthly: ['Monthly', 'Kila mwezi'],
});

/**
 * The keys must equal the server's codes. `refusals` copies every entry, so a code added here is
 * covered there too; status 402 shares the text about missing credits.
 */
export const bulkErrors = vocabulary({
  message_body_required: ['Write a message first.', 'Andika ujumbe kwanza.'],
  audience_required: ['Choose who receives it.', 'Chagua wapokeaji kwanza.'],
  scheduled_for_invalid: ['Choose the day and time to send.', 'Chagua siku na saa ya kutuma.'],
  insufficient_sms_credits: ['There are not enough SMS credits.', 'Salio la SMS halitoshi.'],
  no_recipients: ['Nobody chosen can be texted.', 'Hakuna aliyechaguliwa anayeweza kutumiwa.'],
  sms_not_connected: ['Not sent: no SMS provider connected', 'Haikutoka: mtoa huduma wa SMS hajaunganishwa'],
  too_late: ['It was more than 12 hours late.', 'Ilichelewa kwa zaidi ya saa 12.'],
  invalid_phone: ['The phone number is not valid.', 'Namba ya simu si sahihi.'],
  duplicate_phone: ['Another contact has this number.', 'Anwani nyingine ina namba hii.'],
  duplicate_group: ['Another group has this name.', 'Kundi jingine lina jina hili.'],
  already_resent: ['The failed messages were already sent again.', 'Zilizoshindwa zimeshatumwa tena.'],
  invalid_status: ['This campaign is no longer waiting.', 'Kampeni hii haisubiri tena.'],
});

/** The `failure` of this page's writes. */
export const refusals = () => ({
  codes: {
    ...Object.fromEntries(bulkErrors.values.map((code) => [code, bulkErrors.label(code)])),
    402: bulkErrors.label('insufficient_sms_credits'),
  },
});
