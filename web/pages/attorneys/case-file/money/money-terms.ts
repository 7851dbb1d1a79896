/*
 * Supplies the English and Swahili wording of money codes, and makes finance notes and invoice
 * references readable. Each table maps a stored code to its two labels and, for some codes, a
 * badge tone. financeNotes takes its cycle words from retainerCycles, and both it and
 * withReference use RAW_ID to keep raw ids off the screen.
 */
import { dotted } from '#core/dotted.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { shownName } from '../../labels/human-label.ts';
import { firmVocabulary } from '../../labels/terms.ts';

export const billingStatuses = firmVocabulary({
  unbilled: ['Unbilled', 'Haijatozwa', 'warning'],
  on_invoice: ['On invoice', 'Iko kwenye ankara', 'success'],
  written_off: ['Written off', 'Imefutwa'],
});

export const trustKinds = firmVocabulary({
  deposit: ['Deposit', 'Kuweka'],
  apply_to_invoice: ['Apply to invoice', 'Kulipia ankara'],
  refund: ['Refund', 'Kurudisha pesa'],
  transfer_fee: ['Transfer fee', 'Ada ya uhamisho'],
});

export const trustStatuses = firmVocabulary({
  pending: ['Pending', 'Inasubiri', 'warning'],
  posted: ['Posted', 'Imeingizwa', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  cancelled: ['Cancelled', 'Imeghairiwa'],
});

export const financeLinkKinds = firmVocabulary({
  trust_deposit: ['Trust deposit', 'Amana iliyowekwa'],
  trust_apply: ['Trust apply', 'Amana iliyotumika'],
  payment_link: ['Payment link', 'Kiungo cha malipo'],
  invoice: ['Invoice', 'Ankara'],
  recurring_retainer: ['Recurring retainer', 'Ada ya kujirudia'],
});

export const linkStatuses = vocabulary({
  pending: ['Not paid yet', 'Bado hakijalipwa', 'warning'],
  completed: ['Paid', 'Kimelipwa', 'success'],
  failed: ['Failed', 'Kimeshindwa', 'danger'],
});

export const retainerCycles = vocabulary({
  weekly: ['Weekly', 'Kila wiki'],
  monthly: ['Monthly', 'Kila mwezi'],
  quarterly: ['Quarterly', 'Kila robo mwaka'],
  yearly: ['Yearly', 'Kila mwaka'],
  custom: ['Custom', 'Maalum'],
});

/**
 * Tests only the start: eight hex digits and a hyphen, as in a UUID. "3f2a90bc-17" matches,
 * "INV-0042" does not.
 */
const RAW_ID = /^[\da-f]{8}-/i;

/** A finance link's notes, with its cycle in words and without its references. */
export function financeNotes(notes = ''): string {
  // "cycle=monthly · recurringId=7 · Rent" splits into three parts; the second is dropped, and
  // "Monthly" and "Rent" are left to join.
  const parts = notes.split(' · ').map((part) => part.trim());
  const shown = parts.filter((part) => !part.startsWith('recurringId=') && !RAW_ID.test(part));
  return dotted(
    ...shown.map((part) => {
      // The whole part must equal a known cycle, so "cycle=daily" finds none and goes through
      // shownName like ordinary text.
      const cycle = retainerCycles.values.find((value) => part === `cycle=${value}`);
      return cycle ? retainerCycles.label(cycle) : shownName(part);
    }),
  );
}

export function withReference(
  text: string,
  invoice: { referenceNumber?: string; reference_number?: string } = {},
): string {
  // An empty referenceNumber also falls through to reference_number, which ?? would not do.
  const reference = invoice.referenceNumber || invoice.reference_number;
  return reference && !RAW_ID.test(reference) ? `${text}: ${reference}` : text;
}
