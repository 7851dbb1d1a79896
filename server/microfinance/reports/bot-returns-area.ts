/*
 * Generates, lists, exports and submits the monthly bot returns. Generating works out the tables
 * from the period book and stores them with the headline figures as a draft; reading and exporting
 * then use that stored copy and calculate nothing again. Submitting changes the status through the
 * change log and is refused the second time. Reading needs one right, generating and submitting
 * another.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { amount, month, requiredName, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { periodAround } from '#contract/ledger/report-period.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { BotReturn, ReturnParticulars } from '#contract/microfinance/reports/bot-return.ts';
import type { Presentation } from '#contract/microfinance/reports/generated-report.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { changeRecord } from '../change-log.ts';
import { portfolioOf } from '../portfolio/figures.ts';
import { returnTables } from './bot-return.ts';
import { periodBook } from './period-book.ts';
import { workbookReply } from './report-files.ts';

/**
 * What is stored beyond the listed fields: the finished tables, and the marks that stay empty
 * until the return is submitted.
 */
interface StoredReturn extends BotReturn {
  institutionName: string;
  presentation: Presentation;
  submittedAt?: string;
  submittedByUserId?: string | undefined;
}

const returns = defineCollection<StoredReturn, 'returnId'>({
  name: 'mf-bot-returns',
  module: 'microfinance',
  noun: 'bot return',
  idField: 'returnId',
  idPrefix: 'r',
});

const permission = lending.right('open:bot-returns');
/**
 * Spread into the generating route and used whole by the submitting one, so both ask for the same
 * right.
 */
const keeping = { permission: lending.right('keep:bot-returns') };
/**
 * Has a message of its own because the remedy lies in Settings and not in the form being sent.
 */
const headOffice = requiredName(
  inBoth(['Set the head-office location in Settings first.', 'Weka kwanza mahali pa makao makuu kwenye Mipangilio.']),
);

/**
 * What the loan book cannot tell: staff, branches, costs and the head office. Counts are whole
 * numbers from 0 up, and `period` is a month such as 2024-03.
 */
const particulars = v.object({
  period: month,
  institutionName: requiredName(),
  licenseNumber: shortText,
  physicalAddress: shortText,
  branchCount: wholeNumber(0),
  totalStaffCount: wholeNumber(0),
  loanOfficerCount: wholeNumber(0),
  openingGrossLoanPortfolio: amount,
  personnelCosts: amount,
  otherOperatingExpenses: amount,
  loanLossProvisionExpense: amount,
  hqRegion: headOffice,
  hqDistrict: headOffice,
});

/** A return speaks for the whole institution, whichever branch is in view. */
function generate(context: TenantContext, given: ReturnParticulars): BotReturn {
  // The first day is added to the month so that a period can be found around it: 2024-03 becomes
  // 2024-03-01 and covers March. No branch ids are passed, which makes the book cover the whole
  // company. For a month still running, the book ends today.
  const book = periodBook(context, periodAround('month', `${given.period}-01`));
  // Reads all loans of the book as they stood at the period's end, so these headline figures match
  // the closing portfolio in the tables.
  const { grossLoanPortfolio, activeLoans, activeBorrowers, par30Ratio } = portfolioOf(book.loans);
  // The tables are stored as finished values, so later repayments or changed provision settings do
  // not alter a return already generated. To take them in, another return has to be generated.
  return returns.insert(context, {
    reportingPeriod: given.period,
    institutionName: given.institutionName,
    status: 'draft',
    closingGrossLoanPortfolio: grossLoanPortfolio,
    activeLoansCount: activeLoans,
    activeBorrowers,
    par30Ratio,
    generatedAt: now().toISOString(),
    presentation: { tables: returnTables(book, given, readSettings(context)) },
  });
}

/** Only marks it: the return itself goes to the bank as a file. */
function submit(context: TenantContext, returnId: string): BotReturn {
  // Checked before anything is written, since a second submission would replace the time and the
  // user of the first.
  if (returns.get(context, returnId).status === 'submitted') {
    refuse(409, 'already_submitted', ['This return has already been submitted.', 'Ripoti hii imeshawasilishwa.']);
  }
  const marks = { status: 'submitted', submittedAt: now().toISOString(), submittedByUserId: context.userId };
  // Goes through `changeRecord` and not straight to the collection, so the step is given to the
  // change log as 'submitted'.
  return changeRecord(context, returns, returnId, marks, { action: 'submitted' });
}

/**
 * Writes the stored tables under a short heading. The status is not consulted, so a draft can be
 * downloaded just like a submitted return.
 */
function workbook({ presentation, reportingPeriod, institutionName, ...figures }: StoredReturn): Response {
  const heading = [
    institutionName,
    `Reporting period: ${reportingPeriod}`,
    `Active loans: ${figures.activeLoansCount}`,
    `Active borrowers: ${figures.activeBorrowers}`,
    `PAR30: ${figures.par30Ratio}%`,
  ];
  // A return for 2024-03 gets the file name BOT-MSP-2024-03.
  return workbookReply(
    { ...presentation, title: 'BOT MSP Return', heading, fileName: `BOT-MSP-${reportingPeriod}` },
    'xls',
  );
}

/**
 * The list leaves out each `presentation`, which holds whole tables and is sent only when a single
 * return is opened.
 */
export const botReturnsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/bot-returns', { permission }, (context) => ({
      returns: returns
        .list(context, {}, { descending: true })
        .map(({ presentation: _presentation, ...listed }) => listed),
    })),
    serve('POST /mf/bot-returns/generate', { ...keeping, body: particulars }, (context) =>
      generate(context, context.body),
    ),
    serve('GET /mf/bot-returns/:returnId', { permission }, (context) => returns.get(context, context.params.returnId)),
    serve('GET /mf/bot-returns/:returnId/excel', { permission }, (context) =>
      workbook(returns.get(context, context.params.returnId)),
    ),
    serve('POST /mf/bot-returns/:returnId/submit', keeping, (context) => submit(context, context.params.returnId)),
  ],
});
