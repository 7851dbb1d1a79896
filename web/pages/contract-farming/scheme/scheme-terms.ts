/*
 * Holds the words of the scheme's forms and statuses in both languages, with the tones of their
 * badges. Choices that a form stores as words go through suggested, which accepts what a record
 * holds and looks it up by its English word. Statuses that are stored as keys use vocabulary
 * directly. Wording that has no tone yet can get one from toned.
 */
import * as words from '#contract/farming/scheme-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/** The forms store the English word, whatever language they were filled in. Records may still hold the other. */
function suggested(listed: readonly words.ListedWord[], tones: Partial<Record<string, Tone>> = {}) {
  // Each pair becomes an entry keyed by its English word; a word that tones does not name gets no
  // tone.
  const terms = vocabulary(
    Object.fromEntries(listed.map(([english, swahili]) => [english, [english, swahili, tones[english]]])),
  );
  const stored = (typed?: string) => words.listedWord(listed, typed);
  // The spread comes first so that the look and label below replace the vocabulary's own. Those
  // two pass the value through stored before the lookup, because the entries are keyed by the
  // English word only.
  return {
    ...terms,
    stored,
    look: (value?: string) => terms.look(stored(value)),
    label: (value?: string) => terms.label(stored(value)),
  };
}

export type Suggested = ReturnType<typeof suggested>;

export const REGIONS =
  'Arusha,Dodoma,Geita,Iringa,Kagera,Katavi,Kigoma,Kilimanjaro,Lindi,Manyara,Mara,Mbeya,Morogoro,Mtwara,Mwanza,Njombe,Pwani,Rukwa,Ruvuma,Shinyanga,Simiyu,Singida,Songwe,Tabora,Tanga'.split(
    ',',
  );

/**
 * The choices come from CROPS, while look and label go by KNOWN_CROPS.
 */
export const crops = { ...suggested(words.KNOWN_CROPS), values: words.CROPS.map(([english]) => english) };
export const paymentMethods = suggested(words.PAYMENT_METHODS);
export const pricingRules = suggested(words.PRICING_RULES);
export const recoveryRules = suggested(words.RECOVERY_RULES);
export const recoveryTypes = suggested(words.RECOVERY_TYPES);
export const newStatuses = suggested(words.NEW_STATUSES);
export const cropStages = suggested(words.CROP_STAGES);
export const issueTypes = suggested(words.ISSUE_TYPES);
export const collectionCentres = suggested(words.COLLECTION_CENTRES);
export const grades = suggested(words.GRADES);
export const decisions = suggested(words.DECISIONS);
export const readiness = suggested(words.READINESS);
export const resolutions = suggested(words.RESOLUTIONS);

export const kycStates = suggested(words.KYC_STATES, { Pending: 'warning', Complete: 'success', Rejected: 'danger' });

export const contractStatuses = vocabulary({
  active: ['Active', 'Hai', 'success'],
  draft: ['Draft', 'Rasimu', 'warning'],
  suspended: ['Suspended', 'Umesimamishwa', 'warning'],
  terminated: ['Terminated', 'Umesitishwa', 'danger'],
  completed: ['Completed', 'Umekamilika', 'neutral'],
});

export const intakeStatuses = vocabulary({
  received: ['To grade', 'Yanasubiri daraja', 'warning'],
  graded: ['Graded', 'Yamepangwa daraja', 'success'],
  void: ['Void', 'Yamebatilishwa', 'neutral'],
});

export const settlementStatuses = vocabulary({
  pending_review: ['Pending review', 'Inasubiri ukaguzi', 'warning'],
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  paid: ['Paid', 'Imelipwa', 'success'],
  dispute: ['Disputed', 'Ina mgogoro', 'danger'],
  void: ['Void', 'Imebatilishwa', 'neutral'],
});

/** A status of the server's own wording gets its colour from the words in it. */
export function toned(look: BadgeLook): BadgeLook {
  if (look.tone) return look;
  // Danger is tested before warning, so a label such as "Dispute under review" turns red although
  // it also holds "review". The words match anywhere in the label, in either case; a label with
  // none of them comes back unchanged.
  if (/reject|dispute|fail|cancel|terminated/i.test(look.label)) return { ...look, tone: 'danger' };
  return /pending|draft|hold|logged|review/i.test(look.label) ? { ...look, tone: 'warning' } : look;
}
