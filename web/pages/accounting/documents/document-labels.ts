/*
 * Turns the status and type codes of accounting documents into English or Swahili words, and gives
 * each status a tone for its badge. Both functions look the code up in a constant table and leave
 * the choice of language to `lang` at each call, so the tables hold word pairs and not finished
 * labels. A code without an entry still gets a label.
 */
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { Tone } from '#ui/theme/tone.ts';

/**
 * Keys must be lower case, because `statusBadge` lowers a code before looking it up.
 */
const STATUSES: Record<string, [english: string, swahili: string, tone: Tone]> = {
  draft: ['Draft', 'Rasimu', 'neutral'],
  pattern: ['Pattern', 'Kiolezo', 'highlight'],
  sent: ['Sent', 'Imetumwa', 'info'],
  issued: ['Issued', 'Imetolewa', 'info'],
  paid: ['Paid', 'Imelipwa', 'success'],
  credited: ['Credited', 'Imepunguzwa', 'neutral'],
  settled: ['Settled', 'Imemalizika', 'neutral'],
  partially_paid: ['Part paid', 'Imelipwa sehemu', 'warning'],
  overdue: ['Overdue', 'Imechelewa', 'danger'],
  expired: ['Expired', 'Muda umeisha', 'info'],
  voided: ['Voided', 'Imebatilishwa', 'neutral'],
  accepted: ['Accepted', 'Imekubaliwa', 'success'],
  declined: ['Declined', 'Imekataliwa', 'danger'],
  invoiced: ['Invoiced', 'Ina ankara', 'highlight'],
  confirmed: ['Confirmed', 'Imethibitishwa', 'info'],
  fulfilled: ['Fulfilled', 'Imetimizwa', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'neutral'],
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  received: ['Received', 'Imepokelewa', 'info'],
};

/**
 * Keys are matched exactly, with no lowering of case as for statuses.
 */
const TYPES: Record<string, [english: string, swahili: string]> = {
  invoice: ['Invoice', 'Ankara'],
  estimate: ['Quotation', 'Nukuu'],
  quotation: ['Quotation', 'Nukuu'],
  sales_order: ['Sales Order', 'Oda ya Mauzo'],
  customer_advance: ['Advance', 'Malipo ya Awali'],
  credit_note: ['Credit Note', 'Hati ya Krediti'],
  delivery_note: ['Delivery Note', 'Hati ya Uwasilishaji'],
  packing_slip: ['Packing Slip', 'Hati ya Ufungashaji'],
  grn: ['Goods Received Note', 'Hati ya Kupokea Bidhaa'],
  expense: ['Expense', 'Matumizi'],
  bill: ['Bill', 'Bili'],
  vendor_credit: ['Supplier Credit', 'Krediti ya Msambazaji'],
  purchase_order: ['Purchase Order', 'Oda ya Manunuzi'],
  receipt: ['Receipt', 'Risiti'],
};

/** A status that is not known here is shown as it came. */
export function statusBadge(status: string): BadgeLook {
  // Only the lookup ignores case: 'PAID' finds `paid`, while an unlisted 'On_Hold' keeps its
  // capitals in both languages and gets the neutral tone.
  const [english, swahili, tone] = STATUSES[status.toLowerCase()] ?? [status, status, 'neutral'];
  return { label: lang(english, swahili), tone };
}

export function documentTypeLabel(type: string): string {
  // An unlisted type gets the general word, so its raw code does not reach the reader.
  const [english, swahili] = TYPES[type] ?? ['Document', 'Hati'];
  return lang(english, swahili);
}
