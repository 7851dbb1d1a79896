/*
 * Shows the lending business as it stood over a past period, though loans are stored in their
 * present state. `periodBook` checks and trims the period, reads the loans once and rewinds them
 * to the closing day; `live` and `paidOut` are cut from that one result. `loansOn` repeats the
 * rewinding for any other day on the same stored loans.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { isLive, type Loan, type Payment } from '#contract/microfinance/loans/loan.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { eventsUntil, playBook, type Split } from '../loans/loan-book.ts';
import { balancesOf, presentLoans } from '../loans/loan-position.ts';
import { loans, payments, type StoredLoan } from '../loans/loan-records.ts';
import { clients } from '../records.ts';

/** The lending business over a period. */
export interface PeriodBook {
  /** It ends today at the latest. */
  period: Period;
  /** Every loan paid out by the period's end, as it stood that evening. */
  loans: Loan[];
  /**
   * A subset of `loans`, judged by the state at the period's end and not by today's.
   */
  live: Loan[];
  /**
   * Those paid out within the period, though with their balances at its end.
   */
  paidOut: Loan[];
  /** The confirmed repayments of the period. */
  payments: Payment[];
  /** How the loans' own books split the money of the period. It works every loan out afresh. */
  splits: () => Split[];
  /**
   * Undefined when the client list has no record for the loan.
   */
  borrowerOf: (loan: Loan) => Client | undefined;
  loansOn: (day: string) => Loan[];
}

/**
 * Brings a loan back to a given day by replaying its terms with only the events up to then. The
 * result is a copy, because the stored loan is used again for other days.
 */
function rewound(loan: StoredLoan, day: string): StoredLoan {
  const events = eventsUntil(loan.terms, loan.events, day);
  // Nothing has happened since that day, so the stored balances still hold and the replay can be
  // spared.
  if (events.length === loan.events.length) return loan;
  const book = playBook(loan.terms, events);
  return { ...loan, ...balancesOf(book), events, lines: book.lines };
}

/** Without `branchIds` it covers the whole company. */
export function periodBook(context: TenantContext, asked: Period, branchIds?: string[]): PeriodBook {
  if (asked.start > asked.end)
    refuse(400, 'invalid_period', ['The period ends before it begins.', 'Kipindi kinaisha kabla hakijaanza.']);
  // Has to come before the end is trimmed, or a period starting tomorrow would end before it
  // begins.
  if (asked.start > today())
    refuse(400, 'future_period', ['This period has not begun yet.', 'Kipindi hiki bado hakijaanza.']);
  // Days to come have no figures yet: March asked for on the 20th ends on the 20th.
  const period = { start: asked.start, end: asked.end < today() ? asked.end : today() };

  const stored = loans.list(context, {}, { branchIds });
  function loansOn(day: string): Loan[] {
    // Loans paid out later did not exist on that day and are left out before any rewinding.
    const held = stored.filter(({ disbursedAt }) => calendarDay(disbursedAt) <= day);
    return presentLoans(
      context,
      held.map((loan) => rewound(loan, day)),
      day,
    );
  }

  // A function and not a ready list, so reports that never ask for splits do not pay for the
  // replay. Events up to the end are all replayed, since earlier ones decide how later money is
  // split; only then are the splits outside the period dropped.
  const splits = () =>
    stored
      .flatMap(({ terms, events }) => playBook(terms, eventsUntil(terms, events, period.end)).splits)
      .filter(({ day }) => inPeriod(day, period));

  const closing = loansOn(period.end);
  const received = payments.list(context, { status: 'confirmed' }, { branchIds });
  // Indexed once, so finding the borrower of each loan does not search the whole client list.
  const clientsById = new Map(clients.list(context).map((client) => [client.clientId, client]));
  return {
    period,
    loansOn,
    splits,
    loans: closing,
    live: closing.filter(isLive),
    paidOut: closing.filter(({ disbursedAt }) => inPeriod(disbursedAt, period)),
    payments: received.filter(({ paymentDate }) => inPeriod(paymentDate, period)),
    borrowerOf: ({ clientId }) => clientsById.get(clientId),
  };
}
