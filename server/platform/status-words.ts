/*
 * Gives a stored status its English and Swahili words, for messages and reports. English is made
 * from the status itself, while Swahili comes from a fixed table and falls back to the English
 * words. `statusWords` yields the pair for use within a sentence, and `statusLabel` joins both
 * languages for a status that stands alone.
 */
import { inBoth } from '#contract/both-languages.ts';
import { inWords, type Words } from '#contract/wording.ts';

/** By the status as stored. The form suits any record: _hali ya ombi ni "imeidhinishwa"_. */
const SWAHILI: Partial<Record<string, string>> = {
  accepted: 'imekubaliwa',
  accrued: 'inasubiri malipo',
  active: 'hai',
  applied: 'imetumika',
  appraised: 'imetathminiwa',
  approved: 'imeidhinishwa',
  archived: 'imehifadhiwa',
  awaiting_payment: 'inasubiri malipo',
  booked: 'imewekwa',
  cancelled: 'imeghairiwa',
  checked_in: 'mgeni ameingia',
  checked_out: 'mgeni ameondoka',
  closed: 'imefungwa',
  completed: 'imekamilika',
  confirmed: 'imethibitishwa',
  declined: 'imekataliwa',
  delivered: 'imefikishwa',
  disbursed: 'fedha zimetolewa',
  disputed: 'inabishaniwa',
  dormant: 'imelala',
  draft: 'rasimu',
  expired: 'imeisha muda',
  failed: 'imeshindwa',
  filed: 'imewasilishwa',
  frozen: 'imezuiwa',
  in_progress: 'inaendelea',
  in_review: 'inakaguliwa',
  inactive: 'si hai',
  invoiced: 'ina ankara',
  locked: 'imefungwa',
  no_show: 'mgeni hakufika',
  open: 'iko wazi',
  ordered: 'imeagizwa',
  overdue: 'imechelewa',
  paid: 'imelipwa',
  part_paid: 'imelipwa sehemu',
  partially_paid: 'imelipwa sehemu',
  partially_received: 'imepokelewa sehemu',
  paused: 'imesimamishwa',
  pending: 'inasubiri',
  pending_review: 'inasubiri ukaguzi',
  posted: 'imeingizwa kwenye vitabu',
  processed: 'imechakatwa',
  received: 'imepokelewa',
  rejected: 'imekataliwa',
  reserved: 'imewekwa',
  resolved: 'imetatuliwa',
  returned: 'imerudishwa',
  reversed: 'imetenguliwa',
  scheduled: 'imepangwa',
  sealed: 'imefungwa',
  sent: 'imetumwa',
  settled: 'imelipwa',
  signed_off: 'imesainiwa',
  submitted: 'imewasilishwa',
  suspended: 'imesimamishwa',
  terminated: 'imesitishwa',
  transferred: 'imehamishwa',
  under_appraisal: 'inatathminiwa',
  under_review: 'inakaguliwa',
  unpaid: 'haijalipwa',
  verified: 'imethibitishwa',
  voided: 'imebatilishwa',
  withdrawn: 'imeondolewa',
  written_off: 'imefutwa kwenye vitabu',
};

/** What a stored status is called within a sentence. */
export function statusWords(status: string): Words {
  // Capitals are lowered but not taken as word breaks: `Checked-In` gives "checked in", whereas
  // `checkedIn` gives "checkedin", which the table does not know.
  const english = status.replaceAll(/[_-]/g, ' ').toLowerCase();
  // The lookup puts underscores back, so keys of the table must be lower case with underscores,
  // however the status is stored. A status without an entry, such as `on_hold`, gives "on hold"
  // twice rather than failing.
  return [english, SWAHILI[english.replaceAll(' ', '_')] ?? english];
}

export const statusInSwahili = (status: string): string => statusWords(status)[1];

/** The status by itself, as a cell of a report shows it. */
export const statusLabel = (status: string): string => inBoth([inWords(status), inWords(statusInSwahili(status))]);
