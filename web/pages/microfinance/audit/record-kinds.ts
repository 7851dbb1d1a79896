import type { AuditEntry } from '#contract/microfinance/office-records.ts';
import { dotted } from '#core/dotted.ts';
import { asWords } from '#features/microfinance/terms.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/** The kinds of record that are logged, or can lie in the trash. */
export const recordKinds = vocabulary({
  client: ['Client', 'Mteja'],
  group: ['Group', 'Kikundi'],
  product: ['Loan product', 'Bidhaa ya mkopo'],
  application: ['Application', 'Ombi'],
  guarantor: ['Guarantor', 'Mdhamini'],
  collateral: ['Collateral', 'Dhamana'],
  loan: ['Loan', 'Mkopo'],
  payment: ['Payment', 'Malipo'],
  collection_case: ['Collection case', 'Kesi ya ukusanyaji'],
  savings_account: ['Savings account', 'Akaunti ya akiba'],
  savings_transaction: ['Savings transaction', 'Muamala wa akiba'],
  credit_report: ['Credit report', 'Ripoti ya mkopo'],
  document: ['Document', 'Hati'],
  complaint: ['Complaint', 'Lalamiko'],
  bot_return: ['BOT return', 'Ripoti ya BOT'],
  eod_run: ['End of day', 'Mwisho wa siku'],
});

export function describeRecord({ entityType, entityLabel }: AuditEntry): string {
  return dotted(asWords(recordKinds.label(entityType)), entityLabel);
}
