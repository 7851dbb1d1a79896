/*
 * Records repayments, settlements and reversals, and keeps the payment, the loan's events, the
 * ledger and the money held for the client in step. A loan's position comes from playing its
 * events over its terms, so a change adds, edits or drops an event and has the loan rebuilt. Money
 * from payment links gets special care: what the debt doesn't need is held as an advance, link
 * repayments give way to earlier money that is entered late, and a reversal can draw on what is
 * held. Each checkout session remembers its current repayment and its held document.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import { ledgerSource } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { Payment } from '#contract/microfinance/loans/loan.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { refundHeld } from '#server/accounting/documents/payments.ts';
import { reverseEntries } from '#server/ledger/posting.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import { checkoutSessions, claimCheckouts } from '#server/payments/checkout-sessions.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, logChange } from '../change-log.ts';
import { notifyClient, shillings } from '../client-messages.ts';
import { resolveCasesOnceCurrent } from '../collections/cases.ts';
import { unpaid } from './book-lines.ts';
import { eventsUntil, playBook, settlementQuote, withEvent } from './loan-book.ts';
import { addEvent, rebuildLoan, requireLive } from './loan-history.ts';
import { MONEY_ACCOUNTS, repaymentSource } from './loan-postings.ts';
import { loans, payments, type StoredLoan } from './loan-records.ts';

/**
 * Payment links pay by this method, so it picks the money account for their refunds and helps to
 * recognise their repayments.
 */
const method = 'mobile_money';

type Receipt = Pick<
  Payment,
  'method' | 'paymentDate' | 'receivedByUserId' | 'reference' | 'notes' | 'insuranceApplied'
> & {
  amount: number;
};

/**
 * Stores the payment first, because the event needs its paymentId. The applied parts start at 0,
 * and the payment is read again after addEvent, so that the log and the caller get its state from
 * after the event. Callers have already checked the amount and the day.
 */
function book(context: TenantContext, before: StoredLoan, kind: 'payment' | 'settlement', receipt: Receipt) {
  const { amount, ...paperwork } = receipt;
  const { loanId, loanNumber, clientId, branchId } = before;
  const { paymentId, paymentNumber } = payments.insert(context, {
    ...paperwork,
    paymentNumber: nextNumber(context, 'RP-', 5),
    loanId,
    loanNumber,
    clientId,
    branchId,
    status: 'confirmed',
    totalAmount: amount,
    principalApplied: 0,
    interestApplied: 0,
    penaltyApplied: 0,
  });
  const loan = addEvent(context, before, { kind, paymentId, amount, day: receipt.paymentDate }, { action: kind });
  const payment = payments.get(context, paymentId);
  logChange(context, payments, { action: 'created', after: payment });
  resolveCasesOnceCurrent(context, loan);

  const received = `Tumepokea ${shillings(amount)} (${paymentNumber}) kwa mkopo ${loanNumber}.`;
  // A settlement whose quote is 0 is still booked, but there is no money to thank the client for.
  // The message about completion doesn't depend on the amount.
  if (amount > 0)
    notifyClient(context, 'payment_received', clientId, `${received} Salio: ${shillings(unpaid(loan.lines))}.`);
  if (loan.status === 'completed') {
    notifyClient(context, 'loan_completed', clientId, `Hongera! Umemaliza kulipa mkopo ${loanNumber}.`);
  }
  return { payment, loan };
}

/** How much of a repayment is more than the loan owes, had it been entered on its day. */
function excessOf({ terms, events }: StoredLoan, { amount, paymentDate: day }: Receipt): number {
  // A trial event that is played but never stored.
  const payment = { kind: 'payment', paymentId: '', amount, day } as const;
  const { surplus, rounding } = playBook(terms, withEvent(terms, events, payment));
  // The stated instalment may come to a little more than the schedule.
  const accepted = Math.max(-rounding, playBook(terms, events).surplus);
  // Only surplus beyond what is accepted counts. With a surplus of 500, a rounding of -20 and no
  // surplus before, 20 is accepted and the excess is 480. Had the loan already carried a surplus
  // of 50, that would be accepted instead, leaving 450, so that older surplus isn't blamed on this
  // payment.
  return roundMoney(Math.max(0, surplus - accepted));
}

/** One advance holds all that a link brought beyond the debt. */
function holdFor(
  context: TenantContext,
  sessionId: string,
  { amount, day, repaymentId }: { amount: number; day: string; repaymentId: string | undefined },
): void {
  const session = checkoutSessions.get(context, sessionId);
  const { branchId, gatewayReference: reference, customerId, payerName, payerPhone } = session;
  const before = documents.find(context, session.heldId);
  // A document that is no longer in force holds nothing, so its amount must not be carried into
  // the new advance.
  const rest = before && isInForce(before) ? before.outstandingAmount : 0;
  // The old advance is refunded and its rest goes into a new one, which keeps a single document
  // per session. With 3000 still held and 2000 more to hold, 3000 is refunded and an advance of
  // 5000 is made.
  if (amount > 0 && before && rest > 0)
    refundHeld(context, before, { source: ledgerSource(MONEY_ACCOUNTS[method]), day });
  const payer = { customerId, customerName: payerName, customerPhone: payerPhone };
  const advance = {
    amount: roundMoney(amount + rest),
    paymentMethod: method,
    reference,
    branchId,
    sessionId,
    payer,
    day,
  };
  // With nothing new to hold, the earlier document stays in place and just the repaymentId is
  // brought up to date.
  const heldId = amount > 0 ? holdAsAdvance(context, advance).invoiceId : session.heldId;
  checkoutSessions.update(context, sessionId, { repaymentId, heldId });
}

/** What links have repaid from this day on, newest first. It gives way to money that was received before it. */
function linkRepaymentsFrom(context: TenantContext, { loanId }: StoredLoan, day: string) {
  const links = checkoutSessions.list(context, { loanId, status: 'completed' });
  return payments
    .list(context, { loanId, status: 'confirmed' }, { descending: true })
    .filter(({ paymentDate }) => paymentDate >= day)
    .flatMap((payment) => {
      // A session remembers one repaymentId, and repayFromHeld may replace it with a later one.
      // The gateway reference still finds the link's first repayment then.
      const link = links.find(
        ({ gatewayReference, repaymentId }) =>
          repaymentId === payment.paymentId || (payment.method === method && payment.reference === gatewayReference),
      );
      return link ? [{ payment, link }] : [];
    });
}

/** Holds for the client what these links have repaid too much, as if the earlier money had been entered before them. */
function giveWay(
  context: TenantContext,
  loan: StoredLoan,
  repayments: ReturnType<typeof linkRepaymentsFrom>,
  excess: number,
): StoredLoan {
  const why = {
    action: 'updated',
    reason: inBoth(['Earlier money was entered late', 'Malipo ya awali yameingizwa kwa kuchelewa']),
  };
  let left = excess;
  let { events } = loan;
  // Takes the excess from the newest repayment first. With an excess of 700 and repayments of 500
  // and 1000, the first is reversed whole and the second keeps 800. The caller makes sure that the
  // repayments together cover the excess.
  for (const [index, { payment, link }] of repayments.entries()) {
    const { paymentId, totalAmount, paymentDate: day } = payment;
    const amount = Math.min(left, totalAmount);
    if (amount <= 0) break;
    left = roundMoney(left - amount);
    const kept = roundMoney(totalAmount - amount);
    // A repayment that keeps a part stays confirmed with the smaller amount, and its event must be
    // lowered to match, or the rebuilt loan would still count the old sum.
    if (kept > 0) {
      changeRecord(context, payments, paymentId, { totalAmount: kept }, why);
      events = events.map((event) =>
        'paymentId' in event && event.paymentId === paymentId ? { ...event, amount: kept } : event,
      );
    } else {
      // With nothing kept, the payment, its ledger entries and its event must all go together.
      changeRecord(context, payments, paymentId, { status: 'reversed', reversalReason: why.reason }, why);
      reverseEntries(context, repaymentSource(payment));
      events = events.filter((event) => !('paymentId' in event && event.paymentId === paymentId));
    }
    const isOfLink = ({ link: other }: (typeof repayments)[number]) => other.sessionId === link.sessionId;
    // Looks for a repayment of the same link that still stands, starting with this one if part of
    // it was kept and otherwise with the older ones. The session then never points to the
    // repayment just reversed.
    const standing = repayments.slice(kept > 0 ? index : index + 1).find(isOfLink);
    holdFor(context, link.sessionId, { amount, day, repaymentId: standing?.payment.paymentId });
  }
  // Rebuilt once, after all events have been adjusted. The result must be used from here on,
  // because the loan passed in still has the old events.
  return rebuildLoan(context, loan, events, why);
}

/**
 * Both ends are allowed: a repayment may be dated today or on the very day of the payout.
 */
function requireDayOfLoan(loan: StoredLoan, day: string): void {
  if (day > today())
    refuse(400, 'future_date', [
      'A repayment cannot be dated in the future.',
      'Rejesho haliwezi kuwa na tarehe ya baadaye.',
    ]);
  if (day < calendarDay(loan.disbursedAt)) {
    refuse(400, 'before_payout', [
      'A repayment cannot be dated before the loan was paid out.',
      'Rejesho haliwezi kuwa na tarehe ya kabla ya mkopo kutolewa.',
    ]);
  }
}

export function receiveRepayment(context: TenantContext, loan: StoredLoan, receipt: Receipt) {
  // Rounded before the check, so that an amount which rounds to 0 is refused as well.
  const amount = roundMoney(receipt.amount);
  if (amount <= 0) refuse(400, 'invalid_amount', ['Enter the amount received.', 'Weka kiasi kilichopokelewa.']);
  const byLink = linkRepaymentsFrom(context, loan, receipt.paymentDate);
  // The most that link repayments dated on or after this day can give up. Because of it, even a
  // fully repaid loan can still take money that was received earlier.
  const room = sumBy(byLink, ({ payment }) => payment.totalAmount);
  if (unpaid(loan.lines) === 0 && room === 0)
    refuse(409, 'loan_completed', [
      `Loan ${loan.loanNumber} is already repaid in full.`,
      `Mkopo ${loan.loanNumber} umeshalipwa wote.`,
    ]);
  requireDayOfLoan(loan, receipt.paymentDate);
  const excess = excessOf(loan, { ...receipt, amount });
  // The amount named in the refusal is what would have fitted. For 1000 received with an excess of
  // 700 and room for 200, that is 1000 - 700 + 200 = 500.
  if (excess > room) {
    const left = shillings(roundMoney(amount - excess + room));
    refuse(409, 'overpayment', [
      `Only ${left} is left to pay on ${loan.loanNumber}.`,
      `Zimebaki ${left} tu kulipa kwenye ${loan.loanNumber}.`,
    ]);
  }
  // Link repayments must give way before the new one is booked, and the booking has to build on
  // the loan that giveWay returns, or their old amounts would come back.
  const before = excess > 0 ? giveWay(context, loan, byLink, excess) : loan;
  return book(context, before, 'payment', { ...receipt, amount });
}

/** What ends the loan on a day, also an earlier one. Late fees of the days since then fall away. */
export function settlementOn(loan: StoredLoan, day: string) {
  requireLive(loan);
  requireDayOfLoan(loan, day);
  const { terms, events, lines } = loan;
  // The stored lines already show today's position. An earlier day needs the book played again.
  if (day === today()) return settlementQuote(lines, day);
  const known = eventsUntil(terms, events, day);
  // Late fees after the chosen day may be dropped, but any other later event blocks the
  // settlement, as the quote would ignore it. The test compares the event objects themselves, so
  // eventsUntil has to hand back the same ones.
  if (events.some((event) => event.kind !== 'penalty' && !known.includes(event))) {
    refuse(409, 'changed_since', [
      `Loan ${loan.loanNumber} has been paid or changed after that date.`,
      `Mkopo ${loan.loanNumber} umelipwa au kubadilishwa baada ya tarehe hiyo.`,
    ]);
  }
  return settlementQuote(playBook(terms, known).lines, day);
}

/** Ends a loan for exactly its quote, and answers the interest that was waived. */
export function settleLoan(context: TenantContext, loan: StoredLoan, receipt: Receipt): number {
  // The quote also checks that the loan is live and that the day is allowed, so this must come
  // before the booking.
  const { totalSettlementAmount, interestSaved } = settlementOn(loan, receipt.paymentDate);
  if (roundMoney(receipt.amount) !== totalSettlementAmount) {
    refuse(409, 'settlement_mismatch', [
      `It takes exactly ${shillings(totalSettlementAmount)} to settle this loan.`,
      `Inahitaji ${shillings(totalSettlementAmount)} kamili kumaliza mkopo huu.`,
    ]);
  }
  book(context, loan, 'settlement', { ...receipt, amount: totalSettlementAmount });
  return interestSaved;
}

/** For the report of what was corrected by hand. */
export function markCorrected(
  context: TenantContext,
  paymentId: string,
  adjustmentType: 'paperwork' | 'reversal',
  adjustmentReason: string,
) {
  const mark = { adjustedBy: context.userId, manualAdjustmentAt: now().toISOString() };
  return payments.update(context, paymentId, { ...mark, adjustmentType, adjustmentReason });
}

/**
 * What a link brought beyond the debt is still held. A reversal may show that the loan owed it after all, unless it takes
 * back that link's own money.
 */
function repayFromHeld(context: TenantContext, { loanId, reference: reversed }: Payment): void {
  for (const { sessionId, heldId, gatewayReference } of checkoutSessions.list(context, { loanId })) {
    // The reversed payment's own link is passed over, or its held money would at once repay what
    // was just taken back.
    if (gatewayReference === reversed) continue;
    const held = documents.find(context, heldId);
    // Read afresh for each session, because a repayment made in an earlier round changes what is
    // still owed.
    const loan = loans.get(context, loanId);
    if (!held || !isInForce(held) || held.outstandingAmount <= 0 || unpaid(loan.lines) <= 0) continue;
    // Keeps the day on which the money was first held, unless the ledger is closed for that day.
    // Then today is used for both the refund and the repayment.
    const paymentDate = held.issueDate < firstOpenDay(context, held.issueDate) ? today() : held.issueDate;
    const { outstandingAmount, orderNumber: reference } = held;
    const receipt = { amount: outstandingAmount, reference, paymentDate, receivedByUserId: 'system', method } as const;
    // Only what the loan can use is taken. From 5000 held with an excess of 3200, 1800 is refunded
    // and booked as a repayment, and the rest stays in the held document.
    const amount = roundMoney(outstandingAmount - excessOf(loan, receipt));
    if (amount <= 0) continue;
    refundHeld(context, held, { source: ledgerSource(MONEY_ACCOUNTS[method]), amount, day: paymentDate });
    const { payment } = receiveRepayment(context, loan, { ...receipt, amount });
    checkoutSessions.update(context, sessionId, { repaymentId: payment.paymentId });
  }
}

export function reverseRepayment(context: TenantContext, payment: Payment, reason: string): void {
  const { paymentId, loanId, status } = payment;
  // A second reversal would undo the ledger entries twice, so only a confirmed payment gets
  // through.
  if (status !== 'confirmed')
    refuse(409, 'invalid_status', ['This payment has already been reversed.', 'Malipo haya yameshabatilishwa.']);
  const why = { action: 'reversed', reason };
  changeRecord(context, payments, paymentId, { status: 'reversed', reversalReason: reason }, why);
  markCorrected(context, paymentId, 'reversal', reason);
  reverseEntries(context, repaymentSource(payment));

  const loan = loans.get(context, loanId);
  // Events without a paymentId, such as late fees, are kept. Only those of this payment drop out.
  const remaining = loan.events.filter((event) => !('paymentId' in event) || event.paymentId !== paymentId);
  rebuildLoan(context, loan, remaining, { action: 'payment_reversed', reason });
  // Has to follow the rebuild, since it reads the stored loan to see what is owed now that the
  // payment is gone.
  repayFromHeld(context, payment);
}

/** A payment link repays its loan. What the loan does not need is held for the client. */
claimCheckouts((context, session) => {
  const { loanId, amount, gatewayReference: reference } = session;
  const loan = loans.find(context, loanId);
  // Returning false leaves a session that has no loan here unclaimed.
  if (!loan) return false;
  const day = today();
  const receipt = { amount, reference, paymentDate: day, receivedByUserId: 'system', method } as const;
  // On a loan with nothing unpaid the whole amount is held, as receiveRepayment may refuse it.
  // Otherwise, 10000 paid with an excess of 2500 repays 7500 and holds 2500. The cap at the amount
  // keeps the repaid part from going below 0.
  const excess = unpaid(loan.lines) > 0 ? Math.min(excessOf(loan, receipt), amount) : amount;
  const repaid = roundMoney(amount - excess);
  const repaymentId =
    repaid > 0 ? receiveRepayment(context, loan, { ...receipt, amount: repaid }).payment.paymentId : undefined;
  // Runs even when nothing is left over, because it also writes the repaymentId to the session.
  holdFor(context, session.sessionId, { amount: excess, day, repaymentId });
  return true;
});
