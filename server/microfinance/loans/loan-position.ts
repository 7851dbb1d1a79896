/*
 * Works out the figures of a loan in two steps. balancesOf derives from a played book what holds
 * whatever the day, such as what is repaid and what is left, while positionOf derives from the
 * same lines what changes with the day: arrears, risk bucket, provision and what is due now.
 * presentLoan and presentLoans join both with the borrower, the promise and the schedule. Nothing
 * is stored here, so a figure that depends on the day is worked out again at each reading.
 */
import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import { clientDisplayName, type Client } from '#contract/microfinance/clients/client.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import type { Loan, LoanBalances, LoanPosition, ParBucket, ScheduleLine } from '#contract/microfinance/loans/loan.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { clients } from '../records.ts';
import { type BookLine, daysOverdue, isOpen, owedLines, totalOf, unpaid } from './book-lines.ts';
import { type Book, recoveredIn } from './loan-book.ts';
import type { StoredLoan } from './loan-records.ts';

/**
 * Upper bounds are inclusive and must rise, as the first match wins: 30 days is par1_30 and 31 is
 * par31_90. Beyond 360 there is no match, and positionOf falls back on parOver360.
 */
const BUCKETS: [mostDays: number, bucket: ParBucket][] = [
  [0, 'current'],
  [30, 'par1_30'],
  [90, 'par31_90'],
  [180, 'par91_180'],
  [360, 'par181_360'],
];

const LOSS = { name: 'Loss', mostDays: Infinity, provisionKey: 'mfProvisionLoss' } as const;

/** The central bank's classes for microfinance lenders. */
export const LOAN_CLASSES = [
  { name: 'Current', mostDays: 5, provisionKey: 'mfProvisionCurrent' },
  { name: 'Especially mentioned', mostDays: 30, provisionKey: 'mfProvisionEsm' },
  { name: 'Substandard', mostDays: 60, provisionKey: 'mfProvisionSubstandard' },
  { name: 'Doubtful', mostDays: 90, provisionKey: 'mfProvisionDoubtful' },
  LOSS,
] as const;

/**
 * Takes the first class whose bound is not exceeded: 5 days is still Current, 6 is Especially
 * mentioned, 91 is Loss.
 */
export const loanClassOf = (daysInArrears: number) =>
  LOAN_CLASSES.find(({ mostDays }) => daysInArrears <= mostDays) ?? LOSS;

const byDays = <Value>(table: [number, Value][], days: number) => table.find(([most]) => days <= most)?.[1];

export function balancesOf(book: Book): LoanBalances {
  const { lines, splits, installmentAmount, rescheduledAt, writeOff } = book;
  const running = rescheduledAt ? 'rescheduled' : 'active';
  const owing = writeOff ? 'written_off' : running;
  // An open line decides first: once none is left the loan is completed, even if it was
  // rescheduled or written off. With an open line, a write-off outranks a rescheduling.
  return {
    status: lines.some(isOpen) ? owing : 'completed',
    totalInstallments: lines.length,
    paidInstallments: lines.length - owedLines(lines).length,
    installmentAmount,
    maturityDate: lines.at(-1)?.dueDate ?? '',
    totalRepaid: roundMoney(sumBy(splits, ({ parts }) => totalOf(parts))),
    outstandingPrincipal: unpaid(lines, 'principal'),
    outstandingInterest: unpaid(lines, 'interest'),
    accruedPenalty: unpaid(lines, 'penalty'),
    rescheduledAt,
    writtenOffAt: writeOff?.day,
    writtenOffAmount: writeOff?.principal,
    recoveredAmount: recoveredIn(book),
  };
}

function positionOf(lines: readonly BookLine[], settings: TenantSettings, day = today()): LoanPosition {
  const open = owedLines(lines);
  // An instalment due today is already due now but not yet late, so it counts in dueNowAmount and
  // stays out of the arrears figures.
  const dueNow = open.filter(({ dueDate }) => dueDate <= day);
  const late = dueNow.filter(({ dueDate }) => dueDate < day);
  // The next instalment is named only while nothing is due, and is the first open line, so the
  // lines must be in order of due date.
  const next = dueNow.length === 0 ? open[0] : undefined;
  const daysInArrears = daysOverdue(lines, day);
  const provision = policyNumber(settings, loanClassOf(daysInArrears).provisionKey);
  return {
    daysInArrears,
    arrearsPrincipal: unpaid(late, 'principal'),
    arrearsInterest: unpaid(late, 'interest'),
    parBucket: byDays(BUCKETS, daysInArrears) ?? 'parOver360',
    provisionRate: open.length > 0 ? provision / 100 : 0,
    dueNowCount: dueNow.length,
    dueNowAmount: unpaid(dueNow),
    dueNowSince: dueNow[0]?.dueDate,
    nextDueDate: next?.dueDate,
    nextDueAmount: next && unpaid([next]),
  };
}

/** All that a late client is asked for, with fees and penalties: the figure that the register shows. */
export const arrearsOf = ({ daysInArrears, dueNowAmount }: LoanPosition) => (daysInArrears > 0 ? dueNowAmount : 0);

function lineStatus(line: BookLine, isOwed: boolean, day: string): ScheduleLine['status'] {
  if (!isOwed) return 'paid';
  // Lateness goes before part payment: a line half paid and past its day is overdue, not partial.
  if (line.dueDate < day) return 'overdue';
  return totalOf(line.paid) > 0 ? 'partial' : 'pending';
}

export function scheduleOf(lines: readonly BookLine[], day = today()): ScheduleLine[] {
  // The set matches by identity, so owedLines has to hand back the very objects of `lines`, not
  // copies.
  const owed = new Set(owedLines(lines));
  return lines.map((line, index) => {
    const status = lineStatus(line, owed.has(line), day);
    return {
      installmentNumber: index + 1,
      dueDate: line.dueDate,
      ...line.due,
      total: totalOf(line.due),
      totalPaid: totalOf(line.paid),
      status,
      daysOverdue: status === 'overdue' ? daysBetween(line.dueDate, day) : undefined,
    };
  });
}

/** By the days on which money came, whenever it was entered. */
export const repaidSince = ({ events }: StoredLoan, day = '') =>
  roundMoney(sumBy(events, (event) => ('paymentId' in event && event.day >= day ? event.amount : 0)));

function promiseStatus(loan: StoredLoan, day: string): Loan['ptpStatus'] {
  const { promiseToPayAt, promisedOn, ptpAmount = 0, repaidWhenPromised = 0 } = loan;
  if (!promiseToPayAt) return undefined;
  // What came earlier on the day of the promise may have been reversed since.
  const repaidLater = promisedOn ? repaidSince(loan, addDays(promisedOn, 1)) : 0;
  // The first figure takes off what had come in before the promise on the same day. If that 10,000
  // is reversed and 50,000 comes the day after, it gives only 40,000; the second, counting from
  // the day after, gives 50,000, and the larger one holds.
  const repaid = Math.max(repaidSince(loan, promisedOn) - repaidWhenPromised, repaidLater);
  if (repaid >= ptpAmount || loan.status === 'completed') return 'kept';
  // The promised day itself still belongs to the client; the promise is broken from the day after.
  return promiseToPayAt < day ? 'broken' : 'pending';
}

function present(stored: StoredLoan, client: Client | undefined, settings: TenantSettings, day: string): Loan {
  // Taken out by name so that the rest can be spread: the terms, events and transfers stay on the
  // server, and the raw lines go out as the schedule.
  const { terms: _terms, events: _events, transfers: _transfers, lines, ...loan } = stored;
  return {
    ...loan,
    ...positionOf(lines, settings, day),
    ptpStatus: promiseStatus(stored, day),
    clientName: clientDisplayName(client),
    clientPhone: client?.phoneNumber,
    clientPhoneNumber: client?.phoneNumber,
    schedule: scheduleOf(lines, day),
  };
}

/** A loan as pages get it: with its borrower, and where it stands today. */
export function presentLoan(context: TenantContext, loan: StoredLoan): Loan {
  return present(loan, clients.find(context, loan.clientId), readSettings(context), today());
}

export function presentLoans(context: TenantContext, stored: readonly StoredLoan[], day = today()): Loan[] {
  const settings = readSettings(context);
  // Settings and clients are read once for the whole list, not once for each loan. A loan whose
  // client is not found is still presented, with an undefined client.
  const clientsById = new Map(clients.list(context).map((client) => [client.clientId, client]));
  return stored.map((loan) => present(loan, clientsById.get(loan.clientId), settings, day));
}
