/*
 * Gathers the borrower portal's routes into one area and answers those of a signed-in borrower.
 * Loans, payments, applications and reports are reached through the client of the session, by
 * clientId or by context.own, so an id in a request cannot open another client's record. Loans
 * pass through presentLoan before own-loans.ts works out their figures. The answers are JSON,
 * printable pages or files.
 */
import * as v from 'valibot';
import { requiredLongText } from '#contract/field-shapes.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { isLive, type Loan } from '#contract/microfinance/loans/loan.ts';
import type { BorrowerDashboard, ReportsOverview } from '#contract/microfinance/portal/borrower-portal.ts';
import { sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import { fileReply } from '#server/platform/files.ts';
import type { PortalContext } from '#server/platform/portal.ts';
import { refuse } from '#server/platform/refuse.ts';
import { downloadReply } from '#server/platform/reports/table-report.ts';
import { reply } from '#server/platform/route.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { applicationInput, fileApplication } from '../applications/application-file.ts';
import { institutionName } from '../client-messages.ts';
import { paymentAddress } from '../collections/payment-links.ts';
import { creditReportPdf, latestCreditReport } from '../credit/credit-reports.ts';
import { onTimeRate } from '../credit/credit-score.ts';
import { mediaFiles } from '../files/stored-files.ts';
import { presentLoan } from '../loans/loan-position.ts';
import { loans, payments } from '../loans/loan-records.ts';
import { applications, products } from '../records.ts';
import { asAuthor, asBorrower, borrowers } from './borrowers.ts';
import { schedulePage, statementPage } from './loan-pages.ts';
import { arrearsOf, asBorrowerPayment, installmentsOf, summaryOf, totalsOf } from './own-loans.ts';
import { passwordResetRoutes } from './password-reset.ts';
import { signInRoutes } from './sign-in.ts';
import { signUpRoutes } from './sign-up.ts';

type Visit = PortalContext<Client>;

const { portalRoute } = borrowers;

/**
 * The borrower chooses just these four fields. Valibot's object drops unknown keys, so a clientId
 * or groupId sent along does not reach the application.
 */
const loanRequest = v.object({
  ...v.pick(applicationInput, ['productId', 'requestedAmount']).entries,
  duration: applicationInput.entries.requestedDuration,
  purpose: requiredLongText,
});

/**
 * These are the loans as stored, without presentLoan. Figures shown to the borrower start from
 * ownLoans, while onTimeRate takes the stored ones.
 */
const storedLoans = (context: Visit) =>
  loans.list(context, { clientId: context.subject.clientId }, { descending: true });
const ownLoans = (context: Visit) => storedLoans(context).map((loan) => presentLoan(context, loan));
/**
 * The last argument names the field that must hold the borrower's id. A loan of another client is
 * answered with a 404, as if it did not exist.
 */
const ownLoan = (context: Visit, loanId: string): Loan => presentLoan(context, context.own(loans, loanId, 'clientId'));
const ownCreditReport = (context: Visit) => latestCreditReport(context, context.subject.clientId);

/**
 * Without a loanId it gives the client's payments on all loans. Those not confirmed are left out,
 * so a borrower does not see them as received. The statement uses the order as it comes, and the
 * payments route reverses it.
 */
function ownPayments(context: Visit, loanId?: string) {
  return payments.list(
    context,
    { clientId: context.subject.clientId, loanId, status: 'confirmed' },
    { orderBy: 'paymentDate' },
  );
}

function dashboard(context: Visit): BorrowerDashboard {
  const summaries = ownLoans(context).map(summaryOf);
  const running = summaries.filter(isLive);
  // Days are compared as text, which works as long as the year comes first. toSorted leaves the
  // running list untouched, and with no running loan next is undefined, so both next payment
  // fields stay empty.
  const [next] = running.toSorted((first, second) => (first.nextDueDate ?? '').localeCompare(second.nextDueDate ?? ''));
  // The totals cover loans of any status, while activeLoans counts the running ones. The next
  // payment is that of one loan, not a sum over loans due on the same day. A missing credit score
  // is sent as null, because JSON would drop an undefined field.
  return {
    ...totalsOf(summaries),
    activeLoans: running.length,
    completedLoans: summaries.filter(({ status }) => status === 'completed').length,
    onTimeRate: onTimeRate(storedLoans(context)),
    nextPaymentAmount: next?.nextDueAmount,
    nextPaymentDate: next?.nextDueDate,
    creditScore: ownCreditReport(context)?.creditScore ?? null,
  };
}

function overview(context: Visit): ReportsOverview {
  const { clientId, firstName, lastName, clientNumber } = context.subject;
  // The loans are kept beside their summaries because arrearsOf needs the schedule, which a
  // summary lacks. Arrears of 50 on one loan and 30 on another give 80.
  const held = ownLoans(context);
  const summaries = held.map(summaryOf);
  return {
    client: { firstName, lastName, clientNumber },
    summary: { ...totalsOf(summaries), arrearsBalance: sumBy(held, arrearsOf) },
    loans: summaries,
    applications: applications
      .list(context, { clientId }, { descending: true })
      .map(({ applicationNumber, requestedAmount, purpose, status, submittedAt, createdAt }) => ({
        applicationNumber,
        requestedAmount,
        purpose,
        status,
        submittedAt,
        createdAt,
      })),
  };
}

/**
 * The client's status is tested before anything is read or filed, so a refused borrower leaves no
 * application behind. Any status other than these two may apply.
 */
function apply(context: Visit, { duration, ...asked }: v.InferOutput<typeof loanRequest>) {
  const { clientId, groupId, status } = context.subject;
  if (status === 'pending_kyc')
    refuse(409, 'kyc_pending', [
      'You can apply once your MFI has approved your KYC details.',
      'Unaweza kuomba baada ya taasisi yako kuidhinisha taarifa zako za KYC.',
    ]);
  if (status === 'blacklisted')
    refuse(409, 'cannot_apply', [
      'You cannot apply at the moment. Please contact your MFI.',
      'Huwezi kuomba kwa sasa. Tafadhali wasiliana na taasisi yako.',
    ]);
  // The borrower sends a bare number, and the product gives its unit: a duration of 6 means six of
  // whatever the product counts in.
  const { durationUnit } = products.get(context, asked.productId);
  // The client and group are written after the borrower's own fields, so they come from the
  // session in every case.
  const terms = { ...asked, clientId, groupId, requestedDuration: duration, requestedDurationUnit: durationUnit };
  const filed = fileApplication(asAuthor(context), terms);
  return { applicationNumber: filed.applicationNumber, status: filed.status };
}

/**
 * In the payment link route the loan is looked up first, so a loan of someone else gives a 404
 * before the 409 for a missing gateway can arise. Products go out without the two approval limits,
 * which concern staff. With no credit report, the JSON route answers with a null score, but the
 * PDF route refuses, having nothing to print.
 */
export const borrowerPortalArea = defineArea({
  modules: ['microfinance'],
  routes: [
    signInRoutes,
    signUpRoutes,
    passwordResetRoutes,

    portalRoute('GET /mf/client-portal/me', (context) => asBorrower(context, context.subject)),

    portalRoute('GET /mf/client-portal/photo/:fileName', (context) => {
      const { fileName } = context.own(mediaFiles, context.params.fileName, 'entityId');
      // Belonging to the client is not enough: the file must also be the present photo. A photoUrl
      // ending in /another.jpg matches another.jpg, and the client's other files are reported as
      // missing, as is any file when no photo is set.
      return context.subject.photoUrl?.endsWith(fileName)
        ? fileReply(context, fileName)
        : refuseAsMissing(mediaFiles.noun);
    }),

    portalRoute('GET /mf/client-portal/dashboard', dashboard),
    portalRoute('GET /mf/client-portal/loans', (context) => ({ loans: ownLoans(context).map(summaryOf) })),
    portalRoute('GET /mf/client-portal/loans/:loanId/schedule', (context) => ({
      schedule: installmentsOf(ownLoan(context, context.params.loanId)),
    })),
    portalRoute('GET /mf/client-portal/payments', (context) => ({
      payments: ownPayments(context).toReversed().map(asBorrowerPayment),
    })),

    portalRoute('POST /mf/client-portal/payment-link', { body: v.object({ loanId: v.string() }) }, (context) => ({
      paymentLink:
        paymentAddress(context, ownLoan(context, context.body.loanId)) ??
        refuse(409, 'gateway_not_configured', [
          'Your MFI does not take online payments yet. Please pay at the branch.',
          'Taasisi yako bado haipokei malipo mtandaoni. Tafadhali lipa kwenye tawi.',
        ]),
    })),

    portalRoute('GET /mf/client-portal/products', (context) => ({
      products: products
        .list(context)
        .filter(({ isActive }) => isActive)
        .map(({ loanOfficerLimit: _officer, branchManagerLimit: _manager, ...offer }) => offer),
    })),
    portalRoute('POST /mf/client-portal/apply', { body: loanRequest }, (context) =>
      reply(201, apply(context, context.body)),
    ),

    portalRoute('GET /mf/client-portal/credit-report', (context) => ownCreditReport(context) ?? { creditScore: null }),
    portalRoute('GET /mf/client-portal/credit-report/pdf', (context) =>
      downloadReply(
        creditReportPdf(context, ownCreditReport(context) ?? refuseAsMissing('credit report'), context.query.lang),
      ),
    ),

    portalRoute('GET /mf/client-portal/reports/overview', overview),
    portalRoute('GET /mf/client-portal/reports/loans/:loanId', (context) => {
      const loan = ownLoan(context, context.params.loanId);
      return { loan: summaryOf(loan), schedule: installmentsOf(loan) };
    }),
    portalRoute('GET /mf/client-portal/reports/loans/:loanId/statement', (context) => {
      const loan = ownLoan(context, context.params.loanId);
      // The payments are narrowed to this loan and still filtered by client, as statementPage does
      // not check them itself.
      return statementPage(institutionName(context), loan, ownPayments(context, loan.loanId));
    }),
    portalRoute('GET /mf/client-portal/reports/loans/:loanId/schedule-print', (context) =>
      schedulePage(institutionName(context), ownLoan(context, context.params.loanId)),
    ),
  ],
});
