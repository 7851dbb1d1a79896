import { calendarDay, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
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

function findSameDayDuplicate(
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

const isListed = (payment: Payment) =>
  payment.method === 'other' && !payment.notes && paidDay(payment) === calendarDay(payment.createdAt);

/** Money that was recorded by hand since the last list, so that the next one may not count it yet. */
export function hasOwnSinceList(payments: readonly Payment[], { id }: Guest): boolean {
  const own = payments.filter(({ guestId }) => guestId === id);
  const [latest] = own.toSorted((one, other) => (other.createdAt ?? '').localeCompare(one.createdAt ?? ''));
  return latest !== undefined && !isListed(latest);
}

/**
 * An imported list tells a total and no day, so money from before the import may be part of it. What several lists
 * brought counts together, and is told as one payment.
 */
function findListedSum(payments: readonly Payment[], amountTzs: number): Payment | undefined {
  const listed = payments.filter(isListed);
  const sum = sumBy(listed, (payment) => payment.amountTzs);
  return listed[0] && Math.round(amountTzs) <= Math.round(sum) ? { ...listed[0], amountTzs: sum } : undefined;
}

function findListedTotal(
  payments: readonly Payment[],
  { guestId, amountTzs, paidAt }: Pick<PaymentInput, 'guestId' | 'amountTzs' | 'paidAt'>,
): Payment | undefined {
  const day = calendarDay(paidAt) || today();
  return findListedSum(
    payments.filter((payment) => payment.guestId === guestId && day <= paidDay(payment)),
    amountTzs,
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

/** The treasurer's list may count what a guest reports, who does not say when it was paid. */
export function findListedReport(
  payments: readonly Payment[],
  claimants: readonly Guest[],
  { claimedAmountTzs }: Claim,
): Payment | undefined {
  for (const { id } of claimants) {
    const listed = findListedSum(
      payments.filter(({ guestId }) => guestId === id),
      claimedAmountTzs,
    );
    if (listed) return listed;
  }
  return undefined;
}

/** The same money may have come in by the guest's report already. That counts on the day of the report. */
function findApprovedReport(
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

export interface Duplicate {
  payment: Payment;
  reason: 'sameDay' | 'reported' | 'listed';
  /** What a correction may count twice. */
  doubtfulTzs?: number | undefined;
}

export type Entered = Pick<PaymentInput, 'guestId' | 'amountTzs' | 'paidAt' | 'notes'>;

/** What of a corrected payment may be counted twice: all of it, but for a sum that was only raised. */
function doubtfulIn({ guestId, amountTzs, paidAt }: Entered, before: Payment): number {
  const isEarlier = (calendarDay(paidAt) || paidDay(before)) < paidDay(before);
  const isRaised = guestId === before.guestId && !isEarlier && amountTzs >= before.amountTzs;
  return isRaised ? amountTzs - before.amountTzs : amountTzs;
}

/** Where the money that is entered may be recorded already. A correction is asked about like a payment of its own. */
export function findDuplicate(
  payments: readonly Payment[],
  claims: readonly Claim[],
  guest: Guest | undefined,
  entered: Entered,
  before?: Payment,
): Duplicate | undefined {
  const amountTzs = before ? doubtfulIn(entered, before) : entered.amountTzs;
  if (amountTzs === 0) return undefined;
  const others = payments.filter(({ id }) => id !== before?.id);
  const sameDay = findSameDayDuplicate(others, entered);
  if (sameDay) return { payment: sameDay, reason: 'sameDay' };
  const reported = findApprovedReport(others, claims, guest, entered);
  if (reported) return { payment: reported, reason: 'reported' };
  const listed = findListedTotal(others, { ...entered, amountTzs });
  const isRaised = before && entered.amountTzs > before.amountTzs;
  const wasAsked = before?.guestId === entered.guestId && !isRaised && findListedTotal(others, before);
  return listed && !wasAsked ? { payment: listed, reason: 'listed', doubtfulTzs: before && amountTzs } : undefined;
}
