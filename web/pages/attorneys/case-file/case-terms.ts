/*
 * Holds the bilingual word lists of the case file: for each code an English word, a Swahili word
 * and, in some lists, a tone. Each list passes once through `firmVocabulary` or `vocabulary` when
 * the module loads, and the pages look codes up in the result. TimelineTab, for one, takes both
 * the label and the tone of an entry from `timelineKinds`.
 */
import { FEE_MODEL_WORDS, STAFF_ROLE_WORDS } from '#contract/attorneys/matter.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { firmVocabulary } from '../labels/terms.ts';

/**
 * Copies the contract's words and rebuilds only the `lead` entry with a tone at its end, so the
 * shared constant itself stays unchanged.
 */
export const staffRoles = firmVocabulary({ ...STAFF_ROLE_WORDS, lead: [...STAFF_ROLE_WORDS.lead, 'accent'] });

export const feeModels = firmVocabulary(FEE_MODEL_WORDS);

/**
 * The order inside an entry matters: English, Swahili, then the tone. A draft names no tone, while
 * signed and active share one.
 */
export const engagementStatuses = firmVocabulary({
  draft: ['Draft', 'Rasimu'],
  sent: ['Sent', 'Umetumwa', 'info'],
  signed: ['Signed', 'Umesainiwa', 'success'],
  active: ['Active', 'Unatumika', 'success'],
  terminated: ['Terminated', 'Umesitishwa', 'danger'],
});

export const filingTypes = firmVocabulary({
  pleading: ['Pleading', 'Hati ya madai'],
  affidavit: ['Affidavit', 'Hati ya kiapo'],
  notice: ['Notice', 'Notisi'],
  application: ['Application', 'Maombi'],
  other: ['Other', 'Nyingine'],
});

export const renewalFrequencies = vocabulary({
  once: ['Once', 'Mara moja'],
  monthly: ['Monthly', 'Kila mwezi'],
  quarterly: ['Quarterly', 'Kila robo mwaka'],
  biannual: ['Biannual', 'Mara mbili kwa mwaka'],
  annual: ['Annual', 'Kila mwaka'],
});

/** The court levels and divisions of every country's pack. */
export const courtTerms = vocabulary({
  primary_court: ['Primary Court', 'Mahakama ya Mwanzo'],
  district_court: ['District Court', 'Mahakama ya Wilaya'],
  resident_magistrate: ['Resident Magistrate’s Court', 'Mahakama ya Hakimu Mkazi'],
  magistrates_court: ['Magistrates’ Court', 'Mahakama ya Hakimu'],
  intermediate_court: ['Intermediate Court', 'Mahakama ya Kati'],
  commercial_court: ['Commercial Court', 'Mahakama ya Biashara'],
  high_court: ['High Court', 'Mahakama Kuu'],
  court_of_appeal: ['Court of Appeal', 'Mahakama ya Rufani'],
  supreme_court: ['Supreme Court', 'Mahakama ya Juu'],
  tribunal: ['Tribunal', 'Baraza'],
  civil: ['Civil', 'Madai'],
  criminal: ['Criminal', 'Jinai'],
  commercial: ['Commercial', 'Biashara'],
  land: ['Land', 'Ardhi'],
  labour: ['Labour', 'Kazi'],
  economic_crimes: ['Corruption and economic crimes', 'Rushwa na uhujumu uchumi'],
  family: ['Family and probate', 'Familia na mirathi'],
  constitutional: ['Constitutional', 'Katiba'],
  administrative: ['Administrative', 'Utawala'],
});

/**
 * The keys must match the `kind` of the timeline items, since TimelineTab looks up both label and
 * tone by it. Document, note and update name no tone.
 */
export const timelineKinds = firmVocabulary({
  hearing: ['Proceeding', 'Kikao', 'info'],
  hearing_report: ['Proceeding report', 'Ripoti ya kikao', 'info'],
  activity: ['Activity', 'Shughuli', 'accent'],
  filing: ['Filing', 'Wasilisho', 'warning'],
  document: ['Document', 'Waraka'],
  invoice: ['Invoice', 'Ankara', 'success'],
  note: ['Note', 'Dokezo'],
  update: ['Update', 'Mabadiliko'],
});
