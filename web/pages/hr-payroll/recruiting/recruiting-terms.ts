/*
 * Keeps the wording that several recruiting screens share. The vocabularies map stored values to
 * an English and a Swahili label, some with a tone, and the remaining texts are functions, so the
 * language is asked for at the moment of use.
 */
import type { Candidate, CandidateStage } from '#contract/recruiting/candidate.ts';
import type { RequisitionStatus } from '#contract/recruiting/requisition.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Labels can differ from the stored value: `open` reads as "Active".
 */
export const JOB_STATUSES = vocabulary<RequisitionStatus>({
  open: ['Active', 'Wazi', 'success'],
  'on-hold': ['On hold', 'Imesitishwa', 'warning'],
  filled: ['Filled', 'Imejazwa', 'info'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'neutral'],
});

/** In the order of the board. */
export const STAGES = vocabulary<CandidateStage>({
  applied: ['Applied', 'Ameomba', 'info'],
  screening: ['Screening', 'Uchujaji', 'highlight'],
  interview: ['Interview', 'Usaili', 'warning'],
  offer: ['Offer', 'Ofa', 'accent'],
  hired: ['Hired', 'Ameajiriwa', 'success'],
  rejected: ['Rejected', 'Amekataliwa', 'neutral'],
});

/**
 * Sources have labels but no tone.
 */
export const SOURCES = vocabulary<Candidate['source']>({
  manual: ['Manually', 'Kwa mkono'],
  agency: ['Agency', 'Wakala'],
  career_page: ['Career Page', 'Ukurasa wa Kazi'],
});

/**
 * The empty key gives an unset gender a dash. Null and undefined are outside the type, so callers
 * must deal with them first.
 */
export const GENDERS = vocabulary<NonNullable<Candidate['gender']>>({
  '': ['—', '—'],
  male: ['Male', 'Mwanaume'],
  female: ['Female', 'Mwanamke'],
  other: ['Other', 'Nyingine'],
});

/** For whoever is hired again after HR has ended their employment. */
export const setActiveText = () =>
  lang(
    'To pay them again, set the employee’s status to “Active”',
    'Ili alipwe tena, weka hali ya mfanyakazi “Yupo kazini”',
  );

export const failed = () => lang('Failed', 'Imeshindikana');

/**
 * Returns a new object at each call, worded in the current language.
 */
export const editWording = () => ({
  submitLabel: lang('Save Changes', 'Hifadhi Mabadiliko'),
  busyLabel: WORDS.saving(),
  failure: lang('Could not save.', 'Imeshindwa kuhifadhi.'),
});
