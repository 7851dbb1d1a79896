/*
 * Holds the fixed word lists of the attorneys pages, from service categories to countries, and the
 * variant of a vocabulary that copes with unknown keys. An entry gives the English words, the
 * Swahili words and, where a badge needs it, a tone. Lists built with firmVocabulary turn an
 * unlisted key into readable words, while those built with vocabulary leave such a key to that
 * function. The keys are the stored values, so renaming one cuts existing records off from their
 * words.
 */
import { CASE_DOCUMENT_CATEGORIES } from '#features/case-document-categories.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { titleCaseEnum } from './human-label.ts';

/** A vocabulary that shows a key which it does not know in readable words. */
export const firmVocabulary: typeof vocabulary = (terms) => {
  // The known vocabulary still supplies everything except look and label.
  const known = vocabulary(terms);
  // An unlisted in_review is shown as "In Review", without a tone. Object.hasOwn keeps inherited
  // names such as constructor from passing as listed, and an empty value goes to the known look.
  const look = (value = '') =>
    value && !Object.hasOwn(terms, value) ? { label: titleCaseEnum(value) } : known.look(value);
  // Label is replaced along with look, so that both give the same words for an unlisted key.
  return { ...known, look, label: (value) => look(value).label };
};

/**
 * Kept as a constant of its own, with literal types, so that the keys and words can be used
 * without the vocabulary built from them.
 */
export const SERVICE_CATEGORIES = {
  litigation: ['Litigation', 'Madai'],
  compliance: ['Compliance', 'Uzingatiaji'],
  advisory: ['Advisory', 'Ushauri'],
  corporate: ['Corporate', 'Kampuni'],
  conveyancing: ['Conveyancing', 'Uhamisho wa mali'],
  other: ['Other', 'Nyingine'],
} as const;
export const serviceCategories = firmVocabulary(SERVICE_CATEGORIES);

export const kycStatuses = vocabulary({
  unknown: ['Unknown', 'Haijulikani'],
  pending: ['Pending', 'Inasubiri', 'warning'],
  verified: ['Verified', 'Imethibitishwa', 'success'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
});

/**
 * The party form offers these as its options and starts with person, so that key must stay.
 */
export const entityKinds = vocabulary({ person: ['Person', 'Mtu'], org: ['Organisation', 'Shirika'] });

/**
 * The partner portal draws its status badges from this list too, so a changed word is also seen by
 * partner firms.
 */
export const referralStatuses = firmVocabulary({
  draft: ['Draft', 'Rasimu'],
  sent: ['Sent', 'Imetumwa', 'info'],
  accepted: ['Accepted', 'Imekubaliwa', 'success'],
  declined: ['Declined', 'Imekataliwa', 'danger'],
  in_progress: ['In progress', 'Inaendelea', 'warning'],
  completed: ['Completed', 'Imekamilika', 'success'],
});

export const referralFeeStatuses = firmVocabulary({
  accrued: ['Accrued', 'Imelimbikizwa', 'warning'],
  invoiced: ['Invoiced', 'Imetolewa ankara', 'info'],
  paid: ['Paid', 'Imelipwa', 'success'],
  written_off: ['Written off', 'Imefutwa'],
  cancelled: ['Cancelled', 'Imeghairiwa'],
});

/** The ways in which a client is written to. */
export const channels = firmVocabulary({
  sms: ['SMS', 'SMS'],
  whatsapp: ['WhatsApp', 'WhatsApp'],
  email: ['Email', 'Barua pepe'],
});

/**
 * The words come from the feature's own list, so a category is added there and not here.
 */
export const documentCategories = firmVocabulary(CASE_DOCUMENT_CATEGORIES);

export const activityKinds = firmVocabulary({
  call: ['Call', 'Simu'],
  email: ['Email / letter', 'Barua pepe / barua'],
  meeting: ['Meeting', 'Mkutano'],
  follow_up: ['Follow-up', 'Ufuatiliaji'],
  field_visit: ['Field visit', 'Ziara ya nje ya ofisi'],
  court: ['Court', 'Mahakama'],
  institution: ['Institution / registry', 'Taasisi / masjala'],
  interview: ['Interview', 'Mahojiano'],
  research: ['Research', 'Utafiti'],
  drafting: ['Drafting', 'Uandishi'],
  filing_errand: ['Filing / errand', 'Kuwasilisha / kutumwa'],
  office: ['Office work', 'Kazi ya ofisi'],
  other: ['Other', 'Nyingine'],
});

/**
 * The Swahili words agree with the thing described: Scheduled is Kimepangwa here but Imepangwa for
 * an appointment. Entries can't be shared between the two lists without changing what is shown.
 */
export const hearingStatuses = firmVocabulary({
  scheduled: ['Scheduled', 'Kimepangwa', 'info'],
  held: ['Held', 'Kimefanyika', 'success'],
  adjourned: ['Adjourned', 'Kimeahirishwa', 'warning'],
  vacated: ['Vacated', 'Kimefutwa'],
});

export const appointmentTypes = firmVocabulary({
  consultation: ['Consultation', 'Ushauri'],
  client_meeting: ['Client meeting', 'Kikao na mteja'],
  signing: ['Signing', 'Utiaji saini'],
  site_visit: ['Site visit', 'Ziara ya eneo'],
  internal: ['Internal meeting', 'Kikao cha ndani'],
});

export const appointmentStatuses = vocabulary({
  scheduled: ['Scheduled', 'Imepangwa'],
  completed: ['Completed', 'Imekamilika'],
  cancelled: ['Cancelled', 'Imefutwa'],
  no_show: ['No show', 'Hakufika'],
});

/**
 * T-0d and now are separate choices: the first is worded as the morning of the day, the second as
 * at once.
 */
export const reminderOffsets = vocabulary({
  'T-7d': ['7 days before', 'Siku 7 kabla'],
  'T-3d': ['3 days before', 'Siku 3 kabla'],
  'T-1d': ['1 day before', 'Siku 1 kabla'],
  'T-2h': ['2 hours before', 'Saa 2 kabla'],
  'T-0d': ['Morning of the day', 'Asubuhi ya siku yenyewe'],
  now: ['Now', 'Sasa'],
});

/**
 * The partner portal hands label straight to an array's map, so it has to work without its object
 * and ignore the index that map passes along.
 */
export const countries = vocabulary({ TZ: ['Tanzania', 'Tanzania'], KE: ['Kenya', 'Kenya'], RW: ['Rwanda', 'Rwanda'] });
