/*
 * Holds the lists of choices that describe a client and the appraisal of a loan. Each entry maps a
 * code to its English and Swahili wording, and some add a third item, the tone it is shown in.
 * Forms take their options from these lists, and other code compares records with the same codes,
 * so a code cannot be renamed here alone.
 */
import { PROPERTY_WORDS } from '#contract/microfinance/applications/property-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const genders = vocabulary({ female: ['Female', 'Mwanamke'], male: ['Male', 'Mwanaume'] });

/**
 * The code 'married' is also tested by name: it opens the spouse box in PersonFields and keeps the
 * spouse's name in kycInput.
 */
export const maritalStatuses = vocabulary({
  single: ['Single', 'Hajaoa/Hajaolewa'],
  married: ['Married', 'Ameoa/Ameolewa'],
  divorced: ['Divorced', 'Ameachika'],
  widowed: ['Widowed', 'Mjane/Mgane'],
});

/**
 * A new status also needs a place in WORK_SECTIONS if it has work details; without one, kycInput
 * empties the work answers, as it does for 'unemployed'.
 */
export const employmentStatuses = vocabulary({
  business_owner: ['Business owner', 'Mmiliki wa biashara'],
  self_employed: ['Self-employed', 'Amejiajiri'],
  government_employee: ['Government employee', 'Mtumishi wa serikali'],
  private_employee: ['Private-sector employee', 'Mfanyakazi wa sekta binafsi'],
  employed: ['Employed', 'Ameajiriwa'],
  farmer: ['Farmer', 'Mkulima'],
  unemployed: ['Unemployed', 'Hana ajira'],
});

export const relationships = vocabulary({
  spouse: ['Spouse', 'Mwenza'],
  parent: ['Parent', 'Mzazi'],
  child: ['Child', 'Mtoto'],
  sibling: ['Sibling', 'Kaka/Dada'],
  relative: ['Relative', 'Ndugu'],
  friend: ['Friend', 'Rafiki'],
  colleague: ['Colleague', 'Mfanyakazi mwenzake'],
  business_partner: ['Business partner', 'Mbia wa biashara'],
  local_leader: ['Local leader', 'Kiongozi wa mtaa'],
  other: ['Other', 'Mwingine'],
});

/** Of what a client owns, and of what is pledged. */
export const propertyKinds = vocabulary(PROPERTY_WORDS);

export const riskGrades = vocabulary({
  low: ['Low', 'Ndogo', 'success'],
  medium: ['Medium', 'Wastani', 'warning'],
  high: ['High', 'Kubwa', 'danger'],
});

/** What the officer who appraised an application proposes. */
export const recommendations = vocabulary({
  approve: ['Approve', 'Idhinisha', 'success'],
  reduce: ['Approve a smaller amount', 'Idhinisha kiasi kidogo', 'warning'],
  decline: ['Decline', 'Kataa', 'danger'],
});
