/*
 * Holds the English and Swahili wording for the kinds of owner and of document; the forms take
 * their options from it and the list its labels.
 */
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The forms and the list compare these keys literally, so a renamed or added owner needs changes
 * there too.
 */
export const ownerKinds = vocabulary({
  client: ['Client', 'Mteja'],
  application: ['Application', 'Ombi'],
  guarantor: ['Guarantor', 'Mdhamini'],
  collateral: ['Collateral', 'Dhamana'],
});

/**
 * The keys are what is stored as a document's type. Renaming one leaves documents filed under the
 * old key without wording here.
 */
export const documentKinds = vocabulary({
  national_id: ['National ID', 'Kitambulisho cha taifa'],
  business_license: ['Business licence', 'Leseni ya biashara'],
  employment_contract: ['Employment contract', 'Mkataba wa ajira'],
  salary_slip: ['Salary slip', 'Hati ya mshahara'],
  bank_statement: ['Bank statement', 'Taarifa ya benki'],
  introduction_letter: ['Letter of introduction', 'Barua ya utambulisho'],
  title_deed: ['Title deed', 'Hati miliki'],
  signed_loan_application: ['Signed loan application', 'Ombi la mkopo lililosainiwa'],
  guarantor_agreement: ['Guarantor agreement', 'Makubaliano ya mdhamini'],
  collateral_photo: ['Collateral photo', 'Picha ya dhamana'],
  other: ['Other', 'Nyingine'],
});
