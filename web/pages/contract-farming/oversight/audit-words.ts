/*
 * Turns the English texts stored in audit events into the language of the reader. Actions and
 * fixed notes are looked up by their whole text, while notes that carry a status or a role are
 * taken apart by pattern first. What no table or pattern knows passes through unchanged, so an
 * event with a new text can still be read. The stored event itself is not touched, as translation
 * happens at each display.
 */
import { lang } from '#core/language.ts';
import { type Term, vocabulary } from '#ui/vocabulary.ts';
import { activityStatuses } from '../manage/terms.ts';
import { farmingRoles } from './role-words.ts';

/** An event keeps its texts in English; these are for the reader of a page in Swahili. */
const ACTIONS = {
  'Activity marked paid': 'Shughuli imelipwa',
  'Activity moved to trash': 'Shughuli imehamishiwa Tupio',
  'Activity status changed': 'Hali ya shughuli imebadilishwa',
  'Expense marked paid': 'Matumizi yamelipwa',
  'Farming role assigned': 'Jukumu la kilimo limetolewa',
  'Kibarua moved to Trash': 'Kibarua amehamishiwa Tupio',
  'Paid activity edited': 'Shughuli iliyolipwa imehaririwa',
  'Paid edit submitted for approval': 'Badiliko la iliyolipwa linasubiri idhini',
  'Paid edit approval recorded': 'Idhini ya badiliko imerekodiwa',
  'Paid edit approved and applied': 'Badiliko limeidhinishwa na kutumika',
  'Payment requested': 'Malipo yameombwa',
  'Payment request approved and posted': 'Ombi la malipo limeidhinishwa na kuingizwa',
  'Payment request approved': 'Ombi la malipo limeidhinishwa',
  'Payment request auto-approved': 'Ombi la malipo limejiidhinisha',
  'Security setting changed': 'Sera ya usalama imebadilishwa',
  'Work log created': 'Kazi imerekodiwa',
  'Work log linked': 'Kazi imeunganishwa',
  'Work log updated': 'Rekodi ya kazi imesasishwa',
  'Work log approved': 'Kazi imeidhinishwa',
  'Work log disputed': 'Kazi imepingwa',
  'Work log deleted': 'Rekodi ya kazi imefutwa',
};

/**
 * The whole note is the key, down to the final full stop. That is why `Resolved on direct Mark
 * Paid.` and the same words followed by `(Pending Payments list)` need an entry each. A note with
 * a changing part can't be listed here and needs a pattern in `auditNote`.
 */
const NOTES = {
  'Activity cost posted to Accounting.': 'Gharama ya shughuli imeingizwa kwenye Uhasibu.',
  'Activity cost posted to Accounting from pending payments.':
    'Gharama ya shughuli imeingizwa kwenye Uhasibu kutoka malipo yanayosubiri.',
  'Activity payment posted to Accounting.': 'Malipo ya shughuli yameingizwa kwenye Uhasibu.',
  'Activity payment request submitted.': 'Ombi la malipo ya shughuli limewasilishwa.',
  'Activity soft-deleted.': 'Shughuli imehamishiwa Tupio.',
  'Auto-approved because the entity was marked paid directly by an authorised user.':
    'Limejiidhinisha kwa kuwa mwenye ruhusa amelipa moja kwa moja.',
  'Bulk approval from Work Log tab.': 'Zimeidhinishwa kwa pamoja kwenye Kumbukumbu za Kazi.',
  'Bulk paid from pending payments.': 'Yamelipwa kwa pamoja kutoka malipo yanayosubiri.',
  'Deleted from worker profile.': 'Amefutwa kwenye wasifu wake.',
  'Dual approval completed.': 'Idhini zote mbili zimetolewa.',
  'Dual approval is off.': 'Idhini mbili hazihitajiki kwa sasa.',
  'Farming module role assignment changed.': 'Jukumu la kilimo limebadilishwa.',
  'Labor cost linked from Work Log.': 'Gharama ya kazi imeunganishwa kutoka Kumbukumbu za Kazi.',
  'Labor entry approved for settlement.': 'Kazi imeidhinishwa kwa malipo.',
  'Labor entry marked disputed.': 'Kazi imewekwa kuwa inapingwa.',
  'Logged labor against a Farm Manage activity.': 'Kazi imerekodiwa kwa shughuli ya shamba.',
  'Manual expense bulk paid from pending payments.': 'Matumizi yamelipwa kwa pamoja kutoka malipo yanayosubiri.',
  'Manual expense marked paid from expense detail.': 'Matumizi yamelipwa kwenye maelezo yake.',
  'Manual expense marked paid from pending payments.': 'Matumizi yamelipwa kutoka malipo yanayosubiri.',
  'Manual expense payment request approved and posted to Accounting.':
    'Ombi la kulipa matumizi limeidhinishwa na kuingizwa kwenye Uhasibu.',
  'Manual expense payment request submitted.': 'Ombi la kulipa matumizi limewasilishwa.',
  'Manual expense posted to Accounting.': 'Matumizi yameingizwa kwenye Uhasibu.',
  'Paid activity dual approval policy changed.': 'Sera ya idhini mbili kwa shughuli zilizolipwa imebadilishwa.',
  'Paid, but not posted to Accounting.': 'Imelipwa, lakini haijaingizwa kwenye Uhasibu.',
  'Requires accountant and owner/admin approval.': 'Inahitaji idhini ya mhasibu na ya mmiliki/msimamizi.',
  'Resolved in bulk Mark Paid.': 'Limefungwa kwa malipo ya pamoja.',
  'Resolved on direct Mark Paid.': 'Limefungwa kwa malipo ya moja kwa moja.',
  'Resolved on direct Mark Paid (Pending Payments list).': 'Limefungwa kwa malipo kutoka malipo yanayosubiri.',
  'Resolved on direct expense payment.': 'Limefungwa kwa malipo ya moja kwa moja ya matumizi.',
  'Standalone labor entry created.': 'Kazi isiyo na shughuli imerekodiwa.',
  'Work log deleted before settlement.': 'Rekodi ya kazi imefutwa kabla ya malipo.',
  'Work log details or Farm Manage scope updated.': 'Maelezo au mahali pa kazi yamesasishwa.',
};

/** Notes that hold a stored key, which nobody should have to read. */
const NOTES_WITH_KEYS = vocabulary<string>({
  'accountant approval recorded.': ['Accountant approval recorded.', 'Idhini ya mhasibu imerekodiwa.'],
  'owner_admin approval recorded.': ['Owner/Admin approval recorded.', 'Idhini ya mmiliki/msimamizi imerekodiwa.'],
  'Farming policy "allowWorkerActivityCreate" toggled.': [
    'Policy changed: workers may record activities.',
    'Sera imebadilishwa: wafanyakazi wanaweza kurekodi shughuli.',
  ],
  'Farming policy "allowWorkerPaymentRequest" toggled.': [
    'Policy changed: workers may request payment.',
    'Sera imebadilishwa: wafanyakazi wanaweza kuomba malipo.',
  ],
});

/**
 * The English text serves as both key and English wording, so `Work log linked` becomes an entry
 * whose term is `Work log linked` and `Kazi imeunganishwa`. The annotated return type keeps that
 * pair a `Term`, where inference would widen it to a plain array.
 */
const translated = (texts: Record<string, string>) =>
  vocabulary(
    Object.fromEntries(
      Object.entries(texts).map(([english, swahili]): [string, Term] => [english, [english, swahili]]),
    ),
  );

/**
 * Looked up with the action text exactly as it was recorded. Rewording a key leaves the events
 * already stored under the old text without their Swahili.
 */
export const auditActions = translated(ACTIONS);

const notes = translated(NOTES);

/** In the reader's language. A note that is not known here is shown as it comes. */
export function auditNote(note = ''): string {
  // The patterns come before the tables because a table finds only whole texts. `Status changed to
  // done.` yields `done`; the last full stop is left out of the status and does not return in the
  // result.
  const status = /^Status changed to (.+)\.$/.exec(note)?.[1];
  if (status) return lang('Status changed to ', 'Hali imebadilishwa kuwa ') + activityStatuses.label(status);
  // `\w+` takes in a role key with its underscore, so `Deleted by farm_manager.` reads `Deleted by
  // Farm manager` in English. A name with a space does not match and falls through to the tables.
  const role = /^Deleted by (\w+)\.$/.exec(note)?.[1];
  if (role) return lang('Deleted by ', 'Imefutwa na ') + farmingRoles.label(role);
  // The inner lookup replaces notes that hold a key by readable text in the reader's language. The
  // outer one then does not know that text and hands it on, while an ordinary note passes the
  // inner lookup unchanged and is translated by the outer. An empty note skips both and stays
  // empty.
  return note && notes.label(NOTES_WITH_KEYS.label(note));
}

/**
 * The keys have the form of an event's `entityType`, as in the `expense` that the expense drawer
 * passes for its history. The title of the audit drawer does not use these words; it is made from
 * the raw type.
 */
export const auditedKinds = vocabulary({
  activity: ['Activity', 'Shughuli'],
  expense: ['Expense', 'Matumizi'],
  kibarua: ['Kibarua', 'Kibarua'],
  settings: ['Settings', 'Mipangilio'],
  work_log: ['Work log', 'Rekodi ya kazi'],
});
