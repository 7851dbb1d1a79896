import { calendarDay, today } from '#contract/calendar-day.ts';
import { nameKey } from '#contract/name-key.ts';
import type { Claim } from '#contract/solvane/event.ts';
import { balanceOf, type Guest, pledgeOf } from '#contract/solvane/guest.ts';
import type { Payment, PaymentInput } from '#contract/solvane/payment.ts';

export type PaymentMode = 'full' | 'partial' | '';

export const paidDay = (payment: Payment) => calendarDay(payment.paidAt || payment.createdAt);

export const nearestThousand = (amount: number) => Math.round(amount / 1000) * 1000;

/** A quarter, a half and three quarters in round thousands, and then the whole. */
export function amountChips(whole: number, wholeLabel: string): { label: string; amount: number }[] {
  const shares = [0.25, 0.5, 0.75].map((share) => ({
    label: `${share * 100}%`,
    amount: nearestThousand(whole * share) || Math.floor(whole * share),
  }));
  return [...shares, { label: wholeLabel, amount: whole }].filter(({ amount }) => amount > 0);
}

/** Only the organiser knows whether a gift without a pledge finishes anything, so that stays undecided. */
export function modeOf(guest: Guest | undefined, amount: number | null): PaymentMode {
  if (!guest || !amount || amount <= 0 || pledgeOf(guest) <= 0) return '';
  return amount < balanceOf(guest) ? 'partial' : 'full';
}

export function findSameDayDuplicate(
  payments: readonly Payment[],
  { guestId, amountTzs, paidAt }: Pick<PaymentInput, 'guestId' | 'amountTzs' | 'paidAt'>,
): Payment | undefined {
  const day = calendarDay(paidAt) || today();
  return payments.find(
    (payment) =>
      payment.guestId === guestId &&
      Math.round(payment.amountTzs) === Math.round(amountTzs) &&
      paidDay(payment) === day,
  );
}

/** An imported list tells a total and no day, so money from before the import may be part of it. */
const isListedTotalOf = (payment: Payment, amountTzs: number) =>
  payment.method === 'other' &&
  !payment.notes &&
  paidDay(payment) === calendarDay(payment.createdAt) &&
  Math.round(amountTzs) <= Math.round(payment.amountTzs);

export function findListedTotal(
  payments: readonly Payment[],
  { guestId, amountTzs, paidAt }: Pick<PaymentInput, 'guestId' | 'amountTzs' | 'paidAt'>,
): Payment | undefined {
  const day = calendarDay(paidAt) || today();
  return payments.find(
    (payment) => payment.guestId === guestId && day < paidDay(payment) && isListedTotalOf(payment, amountTzs),
  );
}

const inCode = (text = '') => text.toUpperCase().replaceAll(/[^A-Z0-9]+/g, ' ');

function isNotedIn(notes: string | undefined, reference: string | undefined): boolean {
  const code = inCode(reference).trim();
  return code.length > 3 && ` ${inCode(notes)} `.includes(` ${code} `);
}

/** A payment that may be the one that a guest reports: of the same sum, or with its transaction number in the notes. */
export function findReportedPayment(
  payments: readonly Payment[],
  claimants: readonly Guest[],
  { claimedAmountTzs, reference }: Claim,
): Payment | undefined {
  const isSameSum = (payment: Payment) =>
    Math.round(payment.amountTzs) === Math.round(claimedAmountTzs) &&
    claimants.some(({ id }) => id === payment.guestId);
  return payments.find(({ notes }) => isNotedIn(notes, reference)) ?? payments.find(isSameSum);
}

/** The treasurer's list may count what the guest had reported by then. */
export function findListedReport(
  payments: readonly Payment[],
  claimants: readonly Guest[],
  { claimedAmountTzs, createdAt }: Claim,
): Payment | undefined {
  return payments.find(
    (payment) =>
      claimants.some(({ id }) => id === payment.guestId) &&
      createdAt < (payment.createdAt ?? '') &&
      isListedTotalOf(payment, claimedAmountTzs),
  );
}

/** The same money may have come in by the guest's report already. That counts on the day of the report. */
export function findApprovedReport(
  payments: readonly Payment[],
  claims: readonly Claim[],
  guest: Guest | undefined,
  { amountTzs, notes }: Pick<PaymentInput, 'amountTzs' | 'notes'>,
): Payment | undefined {
  const isOwn = ({ claimantName, phone }: Claim) =>
    guest && (guest.phone === phone || nameKey(guest.fullName) === nameKey(claimantName));
  const reports = claims.filter(
    (claim) =>
      claim.kind === 'payment' &&
      claim.status === 'approved' &&
      (isNotedIn(notes, claim.reference) ||
        (isOwn(claim) && Math.round(claim.claimedAmountTzs) === Math.round(amountTzs))),
  );
  for (const report of reports) {
    const payment = findReportedPayment(payments, guest ? [guest] : [], report);
    if (payment) return payment;
  }
  return undefined;
}
