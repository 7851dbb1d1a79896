/*
 * Gives audit entries their wording: the kind of record, what was done to it and which record it
 * was. The kinds also supply the options of the audit filter. Logged values arrive as JSON text,
 * and valuesIn turns them into fields both for the record's name here and for the table of
 * changes. Whatever the vocabularies don't know still gets a text, through the status words or the
 * raw name.
 */
import { type Fields, fieldsOf } from '#contract/fields.ts';
import type { AuditEntry } from '#contract/microfinance/office/office-records.ts';
import { recordName } from '#contract/microfinance/office/record-name.ts';
import { dotted } from '#core/dotted.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { asWords, statusLook } from '#features/microfinance/terms.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/** The kinds of record that are logged, or can lie in the trash. */
export const recordKinds = vocabulary({
  client: ['Client', 'Mteja'],
  profile_entry: ["Client's profile", 'Wasifu wa mteja'],
  group: ['Group', 'Kikundi'],
  product: ['Loan product', 'Bidhaa ya mkopo'],
  application: ['Application', 'Ombi'],
  guarantor: ['Guarantor', 'Mdhamini'],
  collateral: ['Collateral', 'Dhamana'],
  revaluation: ['Revaluation', 'Marekebisho ya dhamana'],
  inspection: ['Inspection', 'Ukaguzi wa dhamana'],
  loan: ['Loan', 'Mkopo'],
  loan_document: ['Loan document', 'Hati ya mkopo'],
  payment: ['Payment', 'Malipo'],
  collection_case: ['Collection case', 'Kesi ya ukusanyaji'],
  collection_action: ['Collection action', 'Hatua ya ukusanyaji'],
  savings_account: ['Savings account', 'Akaunti ya akiba'],
  savings_transaction: ['Savings transaction', 'Muamala wa akiba'],
  credit_report: ['Credit report', 'Ripoti ya mkopo'],
  document: ['Document', 'Hati'],
  complaint: ['Complaint', 'Lalamiko'],
  bot_return: ['BOT return', 'Ripoti ya BOT'],
  eod_run: ['End of day', 'Mwisho wa siku'],
});

/**
 * Holds only actions that are not statuses. A status added here would hide the label that
 * statusLook gives it.
 */
const actions = vocabulary({
  created: ['Created', 'Imeundwa'],
  updated: ['Updated', 'Imehaririwa'],
  deleted: ['Deleted', 'Imefutwa'],
  restored: ['Restored', 'Imerejeshwa'],
  purged: ['Purged', 'Imefutwa kabisa'],
  activated: ['Activated', 'Imewashwa'],
  deactivated: ['Deactivated', 'Imezimwa'],
  unblacklisted: ['Taken off the blacklist', 'Ametolewa orodha nyeusi'],
  consented: ['Consented', 'Ameridhia'],
  revalued: ['Revalued', 'Imethaminiwa upya'],
  joined_group: ['Joined group', 'Amejiunga na kikundi'],
  left_group: ['Left group', 'Ameondoka kikundini'],
  kyc_approved: ['KYC approved', 'KYC imeidhinishwa'],
  kyc_updated: ['KYC updated', 'KYC imesasishwa'],
  payment: ['Payment', 'Malipo'],
  settlement: ['Settlement', 'Malipo ya kufunga'],
  payment_reversed: ['Payment reversed', 'Malipo yamebatilishwa'],
  penalty_charged: ['Penalty charged', 'Faini imetozwa'],
  penalty_waived: ['Penalty waived', 'Faini imesamehewa'],
  portal_opened_as_client: ['Portal opened as client', 'Portal imefunguliwa kama mteja'],
  portal_password_set: ['Portal password set', 'Nenosiri la portal limewekwa'],
});

/** The other actions are named for the status that they lead to. */
export function describeAction({ action }: AuditEntry): string {
  // An unknown action comes back from label unchanged, and that equality is the test. "payment"
  // finds its own word here, while "approved" is not listed and goes on to statusLook.
  const label = actions.label(action);
  return label === action ? statusLook(action).label : label;
}

/**
 * Has no end anchor, so a name that is a full timestamp counts as a day as well.
 */
const DAY = /^\d{4}-\d\d-\d\d/;

/**
 * The default covers a side that was not logged: undefined becomes an empty object and so gives no
 * fields.
 */
export function valuesIn(json = '{}'): Fields {
  try {
    return fieldsOf(JSON.parse(json));
  } catch {
    // Text that can't be parsed counts as no values, so one damaged entry does not break the whole
    // list.
    return {};
  }
}

/** Production names the record only among the values that it logs. */
export function describeRecord({ entityType, entityLabel, previousValues, newValues }: AuditEntry): string {
  // The label stored with the entry comes first. Otherwise the name is sought in the merged
  // values, where the new ones win: a client renamed from A to B is called B.
  const name = entityLabel || recordName(entityType, { ...valuesIn(previousValues), ...valuesIn(newValues) });
  // Some records are named by their date, and only such a name is formatted; others are shown as
  // they stand.
  return dotted(asWords(recordKinds.label(entityType)), name && DAY.test(name) ? formatCalendarDate(name) : name);
}
