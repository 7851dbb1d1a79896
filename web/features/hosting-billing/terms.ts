/*
 * Holds the English and Swahili words for the statuses and billing cycles of hosting records, some
 * statuses with a tone. `statusLook` matches a status without regard to case before looking it up.
 */
import { vocabulary } from '#ui/vocabulary.ts';

const statuses = vocabulary({
  active: ['Active', 'Hai', 'success'],
  pending: ['Pending', 'Inasubiri', 'warning'],
  suspended: ['Suspended', 'Imesimamishwa', 'danger'],
  terminated: ['Terminated', 'Imesitishwa'],
  cancelled: ['Cancelled', 'Imeghairiwa'],
  expired: ['Expired', 'Imeisha muda', 'danger'],
  paid: ['Paid', 'Imelipwa', 'success'],
  unpaid: ['Unpaid', 'Haijalipwa', 'warning'],
  overdue: ['Overdue', 'Imechelewa', 'warning'],
  draft: ['Draft', 'Rasimu'],
  unknown: ['unknown', 'haijulikani'],
});

/** For a client, a service, a domain, an order or an invoice, in whichever case the billing system wrote it. */
export function statusLook(status?: string) {
  // A missing or empty status counts as `unknown`. `ACTIVE` finds `active`, while a status that is
  // not listed is passed on exactly as it was written.
  const key = status?.toLowerCase() || 'unknown';
  return statuses.look(statuses.values.find((known) => known === key) ?? status);
}

export const cycles = vocabulary({
  monthly: ['Monthly', 'Kila mwezi'],
  quarterly: ['Quarterly', 'Kila robo mwaka'],
  semiannually: ['Semi-Annually', 'Kila nusu mwaka'],
  annually: ['Annually', 'Kila mwaka'],
  biennially: ['Biennially', 'Kila miaka miwili'],
  triennially: ['Triennially', 'Kila miaka mitatu'],
});
