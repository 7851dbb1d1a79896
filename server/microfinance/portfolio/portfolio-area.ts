/*
 * Gathers the lending records a member may see and turns them into the dashboard and portfolio
 * responses. For the dashboard, loans, payments and applications are loaded once into a single
 * set, which is then split by branch in memory. The same calculations run on the whole set or on
 * one branch's share, so a branch's row and its detailed view agree. The portfolio route skips
 * that set and values the loans as of a chosen day.
 */
import { rolesOf } from '#contract/auth/role-access.ts';
import { parseDayFirst, today } from '#contract/calendar-day.ts';
import type { ApplicationStatus, LoanApplication } from '#contract/microfinance/applications/application.ts';
import { type BranchRow, type Dashboard, lensOf } from '#contract/microfinance/reports/portfolio.ts';
import { defineArea } from '#server/platform/area.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { presentApplications } from '../applications/application-file.ts';
import { presentLoans } from '../loans/loan-position.ts';
import { loans, payments, type StoredLoan } from '../loans/loan-records.ts';
import { applications, clients } from '../records.ts';
import { type Business, figuresOf, portfolioOf, type Repaid, trendOf } from './figures.ts';

const UNDECIDED: ApplicationStatus[] = ['submitted', 'under_appraisal', 'appraised', 'under_review'];

/** A new schedule turns interest that was paid ahead into principal. */
const transfersOf = ({ loanId, branchId, transfers = {} }: StoredLoan): Repaid[] =>
  Object.entries(transfers).map(([paymentDate, { principal: principalApplied }]) => ({
    loanId,
    branchId,
    paymentDate,
    totalAmount: 0,
    principalApplied,
  }));

/** All that is in view; for an officer, only what they manage. */
function businessOf(context: MemberContext): Business {
  // Left undefined for a member who does not have the officer's view, which makes the application
  // check below let everything through.
  const officerId = lensOf(rolesOf(context.member)) === 'officer' ? context.userId : undefined;
  const managed = listInView(context, loans, { loanOfficerUserId: officerId });
  // Payments are matched to the loans by id, so the figures do not count money received on a loan
  // that was left out.
  const loanIds = new Set(managed.map(({ loanId }) => loanId));
  const received = listInView(context, payments, { status: 'confirmed' }).filter(({ loanId }) => loanIds.has(loanId));

  // An application belongs to an officer who entered it or who is assigned to its client. One
  // entered by a colleague for the officer's own client is therefore included.
  const isManaged = ({ clientId, createdByUserId }: LoanApplication) =>
    !officerId || createdByUserId === officerId || clients.find(context, clientId)?.loanOfficerUserId === officerId;
  const waiting = (statuses: ApplicationStatus[]) =>
    presentApplications(context, listInView(context, applications, { status: { in: statuses } }).filter(isManaged));

  // Transfers are read from the stored loans, and they join the confirmed payments with a total of
  // 0, so they lower principal without raising collections.
  return {
    loans: presentLoans(context, managed),
    payments: [...received, ...managed.flatMap(transfersOf)],
    approved: waiting(['approved']),
    pending: waiting(UNDECIDED),
  };
}

/**
 * The four lists are narrowed together, since the figures rely on payments and loans covering the
 * same business.
 */
function ofBranch(business: Business, branchId: string): Business {
  const only = <Row extends { branchId?: string }>(rows: Row[]) => rows.filter((row) => row.branchId === branchId);
  return {
    loans: only(business.loans),
    payments: only(business.payments),
    approved: only(business.approved),
    pending: only(business.pending),
  };
}

/**
 * Clients are listed too, so a branch that has clients but has not lent yet still gets a row, with
 * zeros. The set keeps one row for each branch however many records name it.
 */
function branchRows(context: MemberContext, business: Business): BranchRow[] {
  const records = [...listInView(context, clients), ...business.loans, ...business.approved, ...business.pending];
  return [...new Set(records.map(({ branchId }) => branchId))].map((branchId) => {
    const share = ofBranch(business, branchId);
    const { disbursedMonthAmount, collectedMonthAmount } = figuresOf(share, today());
    return { branchId, ...portfolioOf(share.loans), disbursedMonthAmount, collectedMonthAmount };
  });
}

/** A branch that is not among the rows narrows nothing: the page then forgets it. */
function dashboard(context: MemberContext, branchId: string | undefined): Dashboard {
  const whole = businessOf(context);
  const branches = branchRows(context, whole);
  // The requested branch is looked up among the rows just built, so an id from outside the
  // member's view selects nothing.
  const chosen = branches.find((row) => row.branchId === branchId);
  const shown = chosen ? ofBranch(whole, chosen.branchId) : whole;
  return {
    branches,
    figures: figuresOf(shown, today()),
    portfolio: portfolioOf(shown.loans),
    trend: trendOf(shown, today()),
    approved: shown.approved,
    pending: shown.pending,
  };
}

export const portfolioArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/dashboard', (context) => dashboard(context, context.query.branchId)),
    serve('GET /mf/portfolio', (context) => {
      // A date that is absent or cannot be read falls back to today.
      const day = parseDayFirst(context.query.asOfDate ?? '') || today();
      return portfolioOf(presentLoans(context, listInView(context, loans), day));
    }),
  ],
});
