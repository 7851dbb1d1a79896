import { PAID_BY } from '#contract/payments/payment-methods.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/** The forms store the English word, whatever language they were filled in. */
function suggested(...terms: (readonly [english: string, swahili: string])[]) {
  return vocabulary(Object.fromEntries(terms.map((term) => [term[0], term])));
}

export const REGIONS =
  'Arusha,Dodoma,Geita,Iringa,Kagera,Katavi,Kigoma,Kilimanjaro,Lindi,Manyara,Mara,Mbeya,Morogoro,Mtwara,Mwanza,Njombe,Pwani,Rukwa,Ruvuma,Shinyanga,Simiyu,Singida,Songwe,Tabora,Tanga'.split(
    ',',
  );

export const crops = suggested(
  ['Maize', 'Mahindi'],
  ['Rice', 'Mpunga'],
  ['Sunflower', 'Alizeti'],
  ['Beans', 'Maharage'],
  ['Sesame', 'Ufuta'],
  ['Cassava', 'Muhogo'],
  ['Cotton', 'Pamba'],
  ['Coffee', 'Kahawa'],
  ['Cashew', 'Korosho'],
  ['Sorghum', 'Mtama'],
  ['Avocado', 'Parachichi'],
);
export const paymentMethods = suggested(PAID_BY.mobileMoney, PAID_BY.bank, PAID_BY.cash);
export const pricingRules = suggested(
  ['Grade-linked', 'Kulingana na daraja'],
  ['Floor + bonus', 'Bei ya chini + bonasi'],
  ['Flat rate', 'Bei moja'],
);
export const recoveryRules = suggested(
  ['Recoverable inputs', 'Pembejeo hukatwa'],
  ['No recovery', 'Hazikatwi'],
  ['Partial recovery', 'Hukatwa sehemu'],
);
export const recoveryTypes = suggested(
  ['Recoverable', 'Itakatwa kwenye malipo'],
  ['Grant', 'Ruzuku'],
  ['Demonstration', 'Shamba darasa'],
);
export const newStatuses = suggested(
  ['Active', 'Hai'],
  ['Suspended', 'Umesimamishwa'],
  ['Terminated', 'Umesitishwa'],
  ['Completed', 'Umekamilika'],
);
export const cropStages = suggested(
  ['Land preparation', 'Kuandaa shamba'],
  ['Planting', 'Kupanda'],
  ['Vegetative', 'Kukua'],
  ['Flowering', 'Kuchanua'],
  ['Maturity', 'Kukomaa'],
  ['Harvest ready', 'Tayari kuvunwa'],
);
export const issueTypes = suggested(
  ['Pest', 'Wadudu'],
  ['Disease', 'Ugonjwa'],
  ['Drought', 'Ukame'],
  ['Flooding', 'Mafuriko'],
  ['Weeds', 'Magugu'],
  ['None', 'Hakuna'],
);
export const collectionCentres = suggested(
  ['Main warehouse', 'Ghala kuu'],
  ['Village centre', 'Kituo cha kijiji'],
  ['AMCOS store', 'Ghala la AMCOS'],
  ['Farm gate', 'Shambani'],
);
export const grades = suggested(['Premium', 'Bora zaidi'], ['A', 'A'], ['B', 'B'], ['C', 'C']);
export const decisions = suggested(
  ['Approve', 'Idhinisha'],
  ['Send back', 'Rudisha'],
  ['Dispute', 'Pinga'],
  ['Pay', 'Lipa'],
);
export const readiness = suggested(['Ready', 'Tayari'], ['Hold', 'Zuia kwanza']);
export const resolutions = suggested(
  ['Pay in full', 'Lipa yote'],
  ['Pay adjusted', 'Lipa kiasi kilichorekebishwa'],
  ['Void', 'Batilisha'],
  ['Re-send for review', 'Rudisha kwa ukaguzi'],
);

export const kycStates = vocabulary({
  Pending: ['Pending', 'Inasubiri', 'warning'],
  Complete: ['Complete', 'Imekamilika', 'success'],
  Rejected: ['Rejected', 'Imekataliwa', 'danger'],
});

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
  if (/reject|dispute|fail|cancel|terminated/i.test(look.label)) return { ...look, tone: 'danger' };
  return /pending|draft|hold|logged|review/i.test(look.label) ? { ...look, tone: 'warning' } : look;
}
