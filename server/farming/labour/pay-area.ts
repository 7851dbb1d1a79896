/*
 * Serves the routes that pay farm labour: advances, weekly settlements and grouped expenses. A
 * settlement goes from draft to approved to paid, and an expense group from draft to posted;
 * toPost checks the right and the present status before each of these steps. The arithmetic of a
 * run and its undoing live in planRun, settleRun and cancelSettlement, while the book, unbook and
 * bill functions deal with the accounts. Paying and posting book first, because the invoice id
 * they get back is stored together with the new status.
 */
import * as v from 'valibot';
import { advanceInput, expenseGroupInput, lineTotal, runInput } from '#contract/farming/labour/pay.ts';
import { optionalDay } from '#contract/field-shapes.ts';
import { MAX_AMOUNT, roundMoney, sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { keptRecords, requireRight } from '../farming-rights.ts';
import { billExpenseGroup, bookAdvance, bookSettlement, unbookAdvance, unbookSettlement } from './labour-books.ts';
import {
  advances,
  expenseGroups,
  farmProjects,
  listing,
  subjectOf,
  weeklySettlements,
  workLog,
} from './labour-collections.ts';
import { cancelSettlement, planRun, settleRun } from './weekly-run.ts';

const payment = v.object({ payDate: optionalDay });

/**
 * Gate for the steps that approve, pay or post. The caller looks the record up as an argument, so
 * the lookup comes before the check of the right. A wrong status is refused, which also stops a
 * second payment: the first has left the settlement 'paid', not 'approved'.
 */
function toPost<Row extends { status?: string }>(context: MemberContext, record: Row, needed: string): Row {
  requireRight(context, 'settlement.post');
  return record.status === needed
    ? record
    : refuse(409, 'invalid_status', [
        `It is ${statusInEnglish(record.status ?? '')}, not ${statusInEnglish(needed)}.`,
        `Hali yake ni "${statusInSwahili(record.status ?? '')}", kwa hiyo hatua hii haiwezekani.`,
      ]);
}

export const labourPayArea = defineArea({
  modules: ['contract_farming'],
  routes: keptRecords([
    serve('GET /contract-farming/advances', (context) => {
      const { workerId, groupId, status } = context.query;
      return { advances: advances.list(context, { workerId, groupId, status }, listing(context.query)) };
    }),
    serve('POST /contract-farming/advances', { body: advanceInput }, (context) => {
      requireRight(context, 'payment.approve');
      const { workerName, groupName } = subjectOf(context, context.body);
      // The fixed fields follow the spread, so the body cannot set them. Runs later raise
      // recoveredAmountTzs from this zero and derive the status from it.
      const advance = advances.insert(context, { ...context.body, recoveredAmountTzs: 0, status: 'outstanding' });
      bookAdvance(context, advance, workerName ?? groupName ?? '');
      return { advance };
    }),

    serve('POST /contract-farming/advances/:advanceId/cancel', (context) => {
      requireRight(context, 'payment.approve');
      const advance = advances.get(context, context.params.advanceId);
      // A deduction moves the status on to 'partially_recovered' or 'recovered', and a settlement
      // then counts on this advance. Cancelling that settlement can bring the sum back to 0 and
      // the status back to 'outstanding'.
      if (advance.status !== 'outstanding') {
        refuse(409, 'invalid_status', [
          'Only an advance of which nothing has been deducted can be cancelled.',
          'Mkopo wa awali unaoweza kughairiwa ni ule ambao bado haujakatwa chochote.',
        ]);
      }
      unbookAdvance(context, advance);
      return { advance: advances.update(context, advance.advanceId, { status: 'cancelled' }) };
    }),

    serve('GET /contract-farming/weekly-settlements', (context) => {
      const { workerId, groupId, status } = context.query;
      return { settlements: weeklySettlements.list(context, { workerId, groupId, status }, listing(context.query)) };
    }),
    serve('GET /contract-farming/weekly-settlements/:settlementId', (context) => ({
      settlement: weeklySettlements.get(context, context.params.settlementId),
      logs: workLog.list(context, context.params),
    })),
    serve('POST /contract-farming/weekly-settlements/preview', { body: runInput }, (context) => ({
      drafts: planRun(context, context.body).map(({ draft }) => draft),
    })),
    serve('POST /contract-farming/weekly-settlements', { body: runInput }, (context) => {
      requireRight(context, 'worklog.approve');
      return { created: settleRun(context, context.body) };
    }),
    serve('POST /contract-farming/weekly-settlements/:settlementId/approve', (context) => {
      const { settlementId } = toPost(context, weeklySettlements.get(context, context.params.settlementId), 'draft');
      return { settlement: weeklySettlements.update(context, settlementId, { status: 'approved' }) };
    }),
    serve('POST /contract-farming/weekly-settlements/:settlementId/pay', { body: payment }, (context) => {
      const settlement = toPost(context, weeklySettlements.get(context, context.params.settlementId), 'approved');
      // The booking runs while this object is built, so the status and the invoice id are stored
      // in one update.
      const paid = { status: 'paid', accountingInvoiceId: bookSettlement(context, settlement, context.body.payDate) };
      return { settlement: weeklySettlements.update(context, settlement.settlementId, paid) };
    }),

    serve('POST /contract-farming/weekly-settlements/:settlementId/cancel', (context) => {
      const settlement = weeklySettlements.get(context, context.params.settlementId);
      // A draft can be undone with the right that creates it. Once it is approved or paid, the
      // right needed for those steps is asked for.
      requireRight(context, settlement.status === 'draft' ? 'worklog.approve' : 'settlement.post');
      if (settlement.status === 'cancelled') {
        refuse(409, 'invalid_status', ['This settlement is already cancelled.', 'Malipo haya yameshaghairiwa.']);
      }
      // Entries and advances are released first, then the booking is undone on the updated record.
      // Drafts take this path too, although nothing is booked for a settlement before it is paid.
      const cancelled = cancelSettlement(context, settlement);
      unbookSettlement(context, cancelled);
      return { settlement: cancelled };
    }),

    serve('GET /contract-farming/expense-groups', (context) => {
      const { status, projectId } = context.query;
      return {
        groups: expenseGroups.list(context, { status, projectId }, listing(context.query, 'subject', 'vendorName')),
      };
    }),
    serve('POST /contract-farming/expense-groups', { body: expenseGroupInput }, (context) => {
      const { body } = context;
      // Worked out here from the items, and stored after the body's own fields, so the total
      // follows from the lines.
      const totalAmountTzs = roundMoney(sumBy(body.items, lineTotal));
      // A total of exactly MAX_AMOUNT still passes; zero does not.
      if (totalAmountTzs <= 0 || totalAmountTzs > MAX_AMOUNT)
        refuse(400, 'invalid_total', ['Check the quantities and prices.', 'Kagua idadi na bei.']);
      if (body.projectId) farmProjects.get(context, body.projectId);
      // Drawn after the checks, so a refused request uses up no number.
      const expenseGroupNumber = nextNumber(context, 'EXG-');
      return { group: expenseGroups.insert(context, { ...body, expenseGroupNumber, totalAmountTzs, status: 'draft' }) };
    }),
    serve('POST /contract-farming/expense-groups/:expenseGroupId/post', (context) => {
      // A group that is already 'posted' stops here, so it is not billed twice.
      const group = toPost(context, expenseGroups.get(context, context.params.expenseGroupId), 'draft');
      const posted = { status: 'posted', accountingInvoiceId: billExpenseGroup(context, group) };
      return { group: expenseGroups.update(context, group.expenseGroupId, posted) };
    }),
  ]),
});
