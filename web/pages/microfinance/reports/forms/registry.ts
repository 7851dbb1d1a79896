/*
 * Joins the client, loan and bank forms into one list and finds a form in it by id or by alias.
 */
import { bankForms } from './bank-forms.ts';
import { clientForms } from './client-forms.tsx';
import type { FormDescriptor } from './form-parts.tsx';
import { loanForms } from './loan-forms.ts';

export const FORM_REGISTRY = [...clientForms, ...loanForms, ...bankForms];

/** Other names under which a form is asked for. */
const ALIASES = new Map([
  ['kyc', 'customer_kyc'],
  ['profile', 'customer_profile_summary'],
  ['application', 'loan_application'],
  ['approval', 'credit_committee_decision'],
  ['loan_approval', 'credit_committee_decision'],
  ['loan_assessment', 'loan_appraisal'],
]);

/**
 * An alias is swapped for its id first, so 'kyc' finds 'customer_kyc'. Unknown names give
 * undefined, and if two forms shared an id the earlier would win.
 */
export function findForm(name: string): FormDescriptor | undefined {
  const wanted = ALIASES.get(name) ?? name;
  return FORM_REGISTRY.find(({ id }) => id === wanted);
}
