/*
 * Turns the fields of a sale into the words and badge looks its lists and search show, in English
 * or Swahili. The helpers keep no state and work from their arguments alone, most with a fallback
 * for a value that is absent. A payment method passes through a small vocabulary, and a reason is
 * sent to the helper for its kind, which for an automatic cancellation also words the waiting
 * time.
 */
import { normalisePaymentSource } from '#contract/accounting/payment-source.ts';
import { WALK_IN } from '#contract/accounting/walk-in.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import type { PosSale } from '#contract/pos/pos-records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

export const customerOf = (sale: PosSale) => sale.customerName || lang(...WALK_IN);
export const receiptOf = (sale: PosSale) => sale.sourceReference || sale.referenceNumber;
/**
 * The creation moment is preferred. If formatting yields nothing, the issue date is shown as
 * stored, and the dash appears only when that is empty too.
 */
export const timeOf = (sale: PosSale) => formatDateTime(sale.createdAt || sale.issueDate) || sale.issueDate || '—';

const methods = vocabulary({
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  card: PAID_BY.card,
  bank_transfer: PAID_BY.bankTransfer,
  credit: PAID_BY.credit,
});

/**
 * Undefined counts as cash. A method that normalises to none of the five keys is shown exactly as
 * it was given.
 */
export function methodLabel(method = 'cash'): string {
  const source = methods.values.find((value) => value === normalisePaymentSource(method));
  return source ? methods.label(source) : method;
}

/**
 * Status is tested before money, so a voided sale with an amount still outstanding reads Voided
 * and not Owing.
 */
export function saleStatusLook({ status, outstandingAmount }: PosSale): BadgeLook {
  if (status === 'voided') return { label: lang('Voided', 'Imebatilishwa'), tone: 'danger' };
  if (status === 'cancelled') return { label: lang('Cancelled', 'Imeghairiwa'), tone: 'neutral' };
  if (status === 'pending') return { label: lang('Pending payment', 'Yanasubiri malipo'), tone: 'info' };
  return outstandingAmount > 0
    ? { label: lang('Owing', 'Anadaiwa'), tone: 'warning' }
    : { label: lang('Completed', 'Imekamilika'), tone: 'success' };
}

/**
 * Only whole hours are told in hours: 120 becomes 2 hours, while 90 stays 90 minutes.
 */
export function autoCancelWindowLabel(minutes: number): string {
  if (minutes % 60 !== 0) return lang(counted(minutes, 'minute'), `dakika ${minutes}`);
  const hours = minutes / 60;
  return lang(counted(hours, 'hour'), `saa ${hours}`);
}

function bypassReasonLabel(reason: string): string {
  const labels: Record<string, string> = {
    offline: lang('Offline · cash desk unreachable', 'Nje ya mtandao · dawati halikupatikana'),
    no_receiver_on_shift: lang('No receiver on shift', 'Hakuna mpokeaji wa fedha zamu'),
    desk_unresponsive: lang('Cash desk not responding', 'Dawati halikuwa linajibu'),
  };
  return labels[reason] ?? (reason || '—');
}

/** A person's reason is shown as typed. In the system's own, only the digits of the window count. */
export function cancelReasonLabel(reason: string): string {
  if (!reason.startsWith('auto_cancel_after_')) return reason || '—';
  // All digits are joined into one number, so the code may hold only one. With no digits the
  // result is 0, and no window is named.
  const minutes = Number(reason.replaceAll(/\D/g, ''));
  if (!minutes) return lang('Cancelled automatically', 'Ilighairiwa kiotomatiki');
  return lang('Cancelled automatically after ', 'Ilighairiwa kiotomatiki baada ya ') + autoCancelWindowLabel(minutes);
}

/**
 * A cancel reason wins over a bypass reason. An empty bypass reason is returned as it is and never
 * becomes a dash.
 */
export function reasonOf({ cancelReason, bypassReason }: PosSale): string | undefined {
  return cancelReason ? cancelReasonLabel(cancelReason) : bypassReason && bypassReasonLabel(bypassReason);
}
