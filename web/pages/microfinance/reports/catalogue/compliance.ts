/*
 * Defines the compliance reports: the state of client checks, corrected payments, expired
 * licences, loans without collateral, approvals and complaints. Longer reports have a function of
 * their own above the list, and short ones are built inside it. Each one selects its records first
 * and then derives both the total and the table from that selection. The rules for expired
 * documents and missing KYC come from the client reports, so the same client is judged alike in
 * both places.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { complaintCategories, complaintStatuses } from '#features/microfinance/office-terms.ts';
import { asWords } from '#features/microfinance/terms.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import type { ReportClient } from '../report-records.ts';
import {
  daysFrom,
  figure,
  groupSize,
  groupsOf,
  meanText,
  type ReportDescriptor,
  running,
  type Scope,
  share,
  table,
  totalFigure,
} from './builders.ts';
import { hasExpired, lacksKyc } from './clients.ts';
import { CLIENT, LOAN, loanTable, PAYMENT, statusWord } from './columns.ts';

/**
 * The keys are matched against a payment's `adjustmentType`. `manual` must stay, because payments
 * that were marked as corrected without a type are shown under it.
 */
const correctionKinds = vocabulary({
  manual: ['Manual', 'Kwa mkono'],
  paperwork: ['Paperwork', 'Maelezo ya malipo'],
  reversal: ['Reversal', 'Ubatilishaji'],
});

/**
 * Compared with a strict "more than", so a client becomes due only after a full 365 days have
 * passed.
 */
const REVIEW_EVERY_DAYS = 365;
/**
 * Counted in characters. The complaints register cuts longer descriptions off at this length,
 * without a mark to show it.
 */
const LONGEST_DESCRIPTION = 80;

/**
 * Completion is what remains after the missing ones: with 10 clients of whom 2 lack KYC, the rate
 * is the share of 8 in 10. The table goes by the stored status instead, so it can show several
 * rows for the clients that count as missing.
 */
function kycCompletion({ data, clients }: Scope) {
  const missing = clients.filter(lacksKyc).length;
  // A client without a KYC status is put under `pending`, in line with `lacksKyc`, which counts
  // such a client as missing.
  const statuses = groupsOf(clients, ({ kycStatus }) => kycStatus || 'pending');
  return {
    summary: [
      figure('Total clients', 'Wateja', clients.length),
      figure('KYC missing', 'KYC haijakamilika', missing),
      figure('Completion rate', 'Kiwango', share(clients.length - missing, clients.length)),
    ],
    ...table(data, statuses, [
      ['KYC status', 'Hali ya KYC', ({ key }) => statusWord(key)],
      ['Clients', 'Wateja', groupSize],
      ['% of total', '%', ({ rows }) => share(rows.length, clients.length)],
    ]),
    signatures: ['Compliance Officer'],
  };
}

function adjustments({ data }: Scope) {
  // Any one of the three marks is enough, because a corrected payment need not carry all of them.
  // A payment with only a time or a flag has no type and is shown as manual, and whoever created
  // it is named when nobody is recorded as having adjusted it.
  const adjusted = data.payments.filter((one) => one.adjustmentType || one.manualAdjustmentAt || one.isAdjustment);
  return {
    summary: [figure('Adjustments', 'Marekebisho', adjusted.length)],
    ...table(data, adjusted, [
      PAYMENT.date,
      PAYMENT.loan,
      ['Type', 'Aina', (payment) => asWords(correctionKinds.label(payment.adjustmentType || 'manual'))],
      PAYMENT.amount,
      ['By', 'Na', (payment) => data.userName(payment.adjustedBy || payment.createdBy)],
      ['Reason', 'Sababu', (payment) => payment.adjustmentReason],
    ]),
    signatures: ['Accountant', 'Branch Manager'],
  };
}

function reviewsDue({ data, clients }: Scope) {
  // Gives days with a fraction. Without a review date the result is NaN, so callers have to check
  // the date first.
  const daysSince = ({ kycReviewedAt }: ReportClient) => (now().getTime() - Date.parse(kycReviewedAt ?? '')) / DAY_MS;
  // Clients who were never reviewed need the first test: NaN > 365 is false, so the second alone
  // would leave them out. A review 365.5 days ago is due, and its row shows 365 because the column
  // rounds down. One from exactly 365 days ago is not due yet.
  const due = clients.filter((client) => !client.kycReviewedAt || daysSince(client) > REVIEW_EVERY_DAYS);
  return {
    summary: [figure('Due', 'Wanaohitaji', due.length)],
    ...table(data, due, [
      CLIENT.number,
      CLIENT.name,
      CLIENT.risk,
      ['Last review', 'Ukaguzi', (client) => calendarDay(client.kycReviewedAt)],
      ['Days since', 'Siku', (client) => (client.kycReviewedAt ? Math.floor(daysSince(client)) : '—')],
    ]),
    signatures: ['Compliance Officer'],
  };
}

function approvalsAudit({ data, loans }: Scope) {
  // Either a date or a name is enough, so an approval that was only half recorded still appears,
  // with the other cell left without its value. An approver whose name comes back empty is shown
  // as stored, and a missing limit is shown as 0.
  const approved = loans.filter(({ approvedAt, approvedBy }) => approvedAt || approvedBy);
  return {
    ...table(data, approved, [
      LOAN.number,
      LOAN.client,
      LOAN.principal,
      ['Approved by', 'Idhini', ({ approvedBy }) => data.userName(approvedBy) || approvedBy],
      ['Approved at', 'Tarehe', (loan) => formatDateTime(loan.approvedAt)],
      ['Approval limit', 'Ukomo', (loan) => loan.approvalLimit ?? 0],
    ]),
    signatures: ['Internal Auditor'],
  };
}

function complaintsSummary({ complaints }: Scope) {
  // Resolved means that a resolution date exists; the status is not looked at. Open is the
  // remainder, so 10 complaints with 7 resolved leave 3 open, and the two figures add up to the
  // total.
  const resolved = complaints.filter(({ resolvedAt }) => resolvedAt);
  // Only resolved complaints enter the mean, since an open one has no end date to count to. The
  // list is empty when nothing has been resolved yet, and the text that `meanText` returns for it
  // goes into both languages.
  const meanDays = meanText(resolved.map(({ createdAt, resolvedAt }) => daysFrom(createdAt, resolvedAt)));
  return {
    summary: [
      figure('Total complaints', 'Jumla', complaints.length),
      figure('Resolved', 'Imetatuliwa', resolved.length),
      figure('Open', 'Inaendelea', complaints.length - resolved.length),
      figure('Avg time to resolve', 'Wastani', lang(`${meanDays} days`, `siku ${meanDays}`)),
    ],
    signatures: ['Compliance Officer'],
  };
}

/**
 * Reports marked `requires: 'complaints'` read the scope's `complaints`; the others do not touch
 * that list. The ids identify the reports, so a title may change freely while its id should stay.
 */
export const complianceReports: ReportDescriptor[] = [
  {
    id: 'comp.kyc_completion',
    title: ['KYC Completion', 'Ukamilifu wa KYC'],
    description: ['How many clients have been verified.', 'Wateja wangapi wamethibitishwa.'],
    build: kycCompletion,
  },
  {
    id: 'comp.adjustments',
    title: ['Manual Adjustments', 'Marekebisho ya Mkono'],
    description: ['Payments that were corrected by hand.', 'Malipo yaliyorekebishwa kwa mkono.'],
    build: adjustments,
  },
  {
    id: 'comp.expired_licenses',
    title: ['Expired Business Licences', 'Leseni za Biashara Zilizoisha'],
    description: ['Clients whose licence has run out.', 'Wateja ambao muda wa leseni zao umeisha.'],
    build({ data, clients }) {
      // A client without an expiry date is not listed, and a licence that runs out today does not
      // count as expired yet.
      const expired = clients.filter((client) => hasExpired(client.businessLicenseExpiry));
      return {
        summary: [totalFigure(expired)],
        ...table(data, expired, [
          CLIENT.number,
          CLIENT.name,
          ['Business', 'Biashara', (client) => client.businessName],
          ['License #', 'Leseni', (client) => client.businessLicenseNumber],
          ['Expired', 'Tarehe', (client) => calendarDay(client.businessLicenseExpiry)],
        ]),
      };
    },
  },
  {
    id: 'comp.uncollateralised',
    title: ['Active Loans without Collateral', 'Mikopo Hai Isiyo na Dhamana'],
    description: ['Loans for which nothing is pledged.', 'Mikopo ambayo haijawekewa dhamana.'],
    build({ data, loans }) {
      // Collateral can be recorded as a value or as a list of items, and either one takes the loan
      // off this report. A value of 0 counts the same as none, and so does an empty list. Loans
      // that are no longer running are dropped first, whatever was pledged for them.
      const bare = running(loans).filter((loan) => !loan.collateralValue && !loan.collaterals?.length);
      return { summary: [totalFigure(bare)], ...loanTable(data, bare) };
    },
  },
  {
    id: 'comp.kyc_review_due',
    title: ['KYC Review Due', 'KYC Inayohitaji Ukaguzi'],
    description: ['Clients not reviewed in the last year.', 'Wateja wasiokaguliwa kwa mwaka mzima.'],
    build: reviewsDue,
  },
  {
    id: 'comp.approvals_audit',
    title: ['Loan Approvals Audit', 'Ukaguzi wa Idhini za Mikopo'],
    description: ['Who approved which loan, and when.', 'Nani aliidhinisha mkopo upi, na lini.'],
    build: approvalsAudit,
  },
  {
    id: 'comp.complaints',
    title: ['Complaints Register', 'Daftari la Malalamiko'],
    description: ['Every complaint that was recorded.', 'Kila lalamiko lililorekodiwa.'],
    requires: 'complaints',
    // A complaint without a status is shown as open, and one without a category gets no label. The
    // total counts all complaints in the scope, so it matches the number of rows given to the
    // table.
    build: ({ data, complaints }) => ({
      summary: [figure('Total complaints', 'Jumla', complaints.length)],
      ...table(data, complaints, [
        ['Date', 'Tarehe', (complaint) => calendarDay(complaint.createdAt)],
        ['Client', 'Mteja', (complaint) => data.clientName(complaint.clientId)],
        ['Category', 'Aina', ({ category }) => category && complaintCategories.label(category)],
        ['Description', 'Maelezo', (complaint) => complaint.description?.slice(0, LONGEST_DESCRIPTION)],
        ['Status', 'Hali', (complaint) => complaintStatuses.label(complaint.status || 'open')],
      ]),
    }),
  },
  {
    id: 'comp.complaints_summary',
    title: ['Complaints Summary', 'Muhtasari wa Malalamiko'],
    description: ['How many were resolved, and how fast.', 'Mangapi yametatuliwa, na kwa muda gani.'],
    requires: 'complaints',
    build: complaintsSummary,
  },
];
