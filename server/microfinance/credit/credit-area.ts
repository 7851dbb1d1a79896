/*
 * Makes credit reports on clients, hands them out as PDF or sends them, and exports the loans in
 * view as a spreadsheet for a credit bureau. Clients and reports are fetched within the caller's
 * scope before they are used. A report is stored when it is generated, and the PDF and the message
 * are both drawn from that stored report, while the export is worked out afresh from the loans at
 * each call.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { requiredText } from '#contract/field-shapes.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { CHANNELS } from '#contract/microfinance/lending-policy.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import type { CreditReport } from '#contract/microfinance/reports/credit-report.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { institutionName, LENDING_MESSAGES, sendText } from '../client-messages.ts';
import { presentLoans } from '../loans/loan-position.ts';
import { loans } from '../loans/loan-records.ts';
import { clients } from '../records.ts';
import { creditReportPdf, creditReports, makeCreditReport } from './credit-reports.ts';

const permission = lending.right('credit_report');
const generation = v.object({ clientId: requiredText(inBoth(['Please select a client', 'Tafadhali chagua mteja'])) });
/**
 * Email is allowed here on top of the usual channels. The only language that can be named is
 * Swahili, and leaving it out gives English.
 */
const delivery = v.object({ channel: v.picklist([...CHANNELS, 'email']), lang: v.optional(v.literal('sw')) });

/**
 * Each heading is kept beside the function that fills its cells, and the order of the entries is
 * the order of the columns, so a column is added or moved in one place. Past due leaves out
 * anything but principal and interest: arrears of 4,000 and 600 give 4,600.
 */
const BUREAU_COLUMNS: Record<string, (loan: Loan, client: Client) => string | number | null | undefined> = {
  'Client number': (_, client) => client.clientNumber,
  'Full name': (loan) => loan.clientName,
  'ID type': (_, client) => client.nationalIdType,
  'ID number': (_, client) => client.nationalId,
  'Date of birth': (_, client) => client.dateOfBirth,
  Gender: (_, client) => client.gender,
  Phone: (_, client) => client.phoneNumber,
  Region: (_, client) => client.region,
  'Consent given': (_, client) => (client.crbConsentGiven ? 'Yes' : 'No'),
  'Loan number': (loan) => loan.loanNumber,
  // Only the day is exported, taken from the stored moment of disbursement.
  Disbursed: (loan) => calendarDay(loan.disbursedAt),
  Maturity: (loan) => loan.maturityDate,
  Principal: (loan) => loan.principalAmount,
  Instalment: (loan) => loan.installmentAmount,
  'Outstanding principal': (loan) => loan.outstandingPrincipal,
  'Past due': (loan) => loan.arrearsPrincipal + loan.arrearsInterest,
  'Days in arrears': (loan) => loan.daysInArrears,
  Status: (loan) => loan.status,
};

/**
 * Builds one row for each loan in view, so a client with two loans stands on two rows. The
 * lender's name is the one given in the query, or the institution's own if that is absent or
 * empty.
 */
function bureauSubmission(context: MemberContext, lender: string) {
  const rows = presentLoans(context, listInView(context, loans)).map((loan) => {
    const client = clients.get(context, loan.clientId);
    // The two leading cells come from outside BUREAU_COLUMNS and must stay in step with the two
    // leading headings below, or the values shift against their titles.
    return [lender, today(), ...Object.values(BUREAU_COLUMNS).map((cellOf) => cellOf(loan, client))];
  });
  const headers = ['Institution', 'Reporting date', ...Object.keys(BUREAU_COLUMNS)];
  return reportFile({ title: 'Credit facilities', headers, rows }, 'xlsx', `crb-submission-${today()}`);
}

/**
 * Sends the short text alone on the messaging channels, and the same text with the PDF named as an
 * attachment by email.
 */
function send(context: MemberContext, report: CreditReport, { channel, lang }: v.InferOutput<typeof delivery>): void {
  // The address and phone number are those of the client today, whereas the name and the score are
  // the ones held in the report.
  const { email, phoneNumber } = clients.get(context, report.clientId);
  const { clientName, reportNumber, creditScore, riskGrade } = report;
  const text =
    lang === 'sw'
      ? `Ndugu ${clientName}, ripoti yako ya mkopo ${reportNumber}: alama ${creditScore} kati ya 1000, daraja ${riskGrade}.`
      : `Dear ${clientName}, your credit report ${reportNumber}: score ${creditScore} of 1000, grade ${riskGrade}.`;
  // Leaves before the email steps, so no PDF is made for a text message. The void drops the result
  // of sendText, as this function answers nothing.
  if (channel !== 'email') return void sendText(context, channel, phoneNumber, text);
  // Refused before the PDF is made, since there would be nowhere to send it.
  if (!email) refuse(409, 'client_without_email', ['This client has no email address.', 'Mteja huyu hana barua pepe.']);
  // The message is given the name of the file and not its contents.
  const attachments = [creditReportPdf(context, report, lang).name];
  const subject = `${institutionName(context)}: ${reportNumber}`;
  dispatchMessage(context, { channel, to: email, subject, text, attachments }, { messageGroup: LENDING_MESSAGES });
}

export const creditArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/credit-reports', (context) => ({
      reports: listInView(context, creditReports, {}, { descending: true }),
    })),

    serve('POST /mf/credit-reports/generate', { permission, body: generation }, (context) =>
      reply(201, makeCreditReport(context, getInScope(context, clients, context.body.clientId))),
    ),

    serve('GET /mf/credit-reports/:reportId/pdf', { permission }, (context) =>
      downloadReply(
        creditReportPdf(context, getInScope(context, creditReports, context.params.reportId), context.query.lang),
      ),
    ),

    serve('POST /mf/credit-reports/:reportId/send', { permission, body: delivery }, (context) => {
      send(context, getInScope(context, creditReports, context.params.reportId), context.body);
      // As send returns nothing, a failure shows itself only by throwing, and this answer is
      // reached only when it did not.
      return { ok: true };
    }),

    serve('GET /mf/crb-export', { permission }, (context) =>
      downloadReply(bureauSubmission(context, context.query.institutionName || institutionName(context))),
    ),
  ],
});
