/*
 * Declares the HTTP routes for instalment sales, and the reminder run as due work. A handler for
 * one contract or receipt first fetches the record through getInScope, hands it to the module that
 * does the work, and usually answers with the contract beside its receipts. Positions are not
 * stored, so handlers that show a contract pass it through withPosition after any change. Plans
 * and settings belong to the company and skip the branch lookup.
 */
import * as v from 'valibot';
import { DEFAULT_SETTINGS } from '#contract/accounting/instalment-rules.ts';
import {
  type ContractDetail,
  contractInput,
  planInput,
  type PlanInput,
  reasonInput,
  receiptInput,
  settingsInput,
} from '#contract/accounting/instalment-sale.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply } from '#server/platform/route.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { syncReceipts } from './contract-books.ts';
import { callOffContract, createContract, quoteFor } from './contract-lifecycle.ts';
import { readDashboard } from './dashboard.ts';
import { contracts, decline, instalmentSettings, plans, receipts, type StoredContract } from './instalment-records.ts';
import { withPosition } from './position.ts';
import { requireTerms } from './quote.ts';
import { receivePayment, reverseReceipt } from './receipts.ts';
import { sendDueReminders, sendReminder } from './reminders.ts';

/** A plan is saved whole: a number that was cleared in the form is left out of the body, and must not come back. */
const CLEARED = {
  intervalDays: undefined,
  markupPercent: undefined,
  installmentAmount: undefined,
  minimumDepositPercent: undefined,
  graceDays: undefined,
};

/**
 * Creating and replacing a plan both go through here, so the two routes accept the same plans.
 */
function checkedPlan(plan: PlanInput): PlanInput {
  if (!plan.name) decline('plan_name_required');
  requireTerms(plan);
  // The order of the spreads matters: CLEARED goes first, so a number present in the plan wins,
  // and one left out stays as an explicit undefined. A stored minimumDepositPercent of 25 is thus
  // overwritten when the new body omits it.
  return { ...CLEARED, ...plan };
}

/**
 * Takes the contract from the path within the member's branch scope, so that handlers don't read
 * the collection by id past that check.
 */
function named(context: MemberContext & { params: { contractId: string } }): StoredContract {
  return getInScope(context, contracts, context.params.contractId);
}

/**
 * Lists the receipts without a status filter, so reversed ones are shown too, while the position
 * beside them counts posted ones only.
 */
function detail(context: MemberContext, contract: StoredContract): ContractDetail {
  const { contractId } = contract;
  return { contract: withPosition(context, contract), payments: receipts.list(context, { contractId }) };
}

export const instalmentsArea = defineArea({
  modules: ['accounting'],
  closedToCashiers: true,
  dueWork: [sendDueReminders],
  routes: [
    serve('GET /accounting/contract-sales/dashboard', readDashboard),
    serve('POST /accounting/contract-sales/quote', { body: contractInput }, (context) => ({
      quote: quoteFor(context, context.body),
    })),
    serve('GET /accounting/contract-sales/contracts', (context) => ({
      contracts: listInView(context, contracts)
        .map((contract) => withPosition(context, contract))
        .toReversed(),
    })),
    serve('POST /accounting/contract-sales/contracts', { body: contractInput }, (context) =>
      reply(201, detail(context, createContract(context, context.body))),
    ),
    serve('GET /accounting/contract-sales/contracts/:contractId', (context) => detail(context, named(context))),
    serve('POST /accounting/contract-sales/contracts/:contractId/payments', { body: receiptInput }, (context) =>
      reply(201, { payment: receivePayment(context, named(context), context.body) }),
    ),
    serve('POST /accounting/contract-sales/contracts/:contractId/remind', (context) => {
      // The reminder gets the contract with its position worked out, since the stored record holds
      // neither arrears nor the phone number from the customer book.
      sendReminder(context, withPosition(context, named(context)));
      return { ok: true };
    }),
    serve('POST /accounting/contract-sales/contracts/:contractId/sync', (context) => {
      const contract = named(context);
      syncReceipts(context, contract);
      // Built after the sync, because detail lists the receipts again and so returns them as the
      // sync left them.
      return detail(context, contract);
    }),
    serve('POST /accounting/contract-sales/contracts/:contractId/cancel', { body: reasonInput }, (context) =>
      detail(context, callOffContract(context, named(context), 'cancelled', context.body)),
    ),
    serve('POST /accounting/contract-sales/contracts/:contractId/return', { body: reasonInput }, (context) =>
      detail(context, callOffContract(context, named(context), 'returned', context.body)),
    ),
    serve('GET /accounting/contract-sales/payments', (context) => {
      const { from, to } = context.query;
      // A date field left blank in the query becomes undefined, so it isn't passed on as a bound
      // to compare with.
      const paidAt = { from: from || undefined, to: to || undefined };
      return { payments: listInView(context, receipts, { paidAt }, { orderBy: 'paidAt', descending: true }) };
    }),
    serve('POST /accounting/contract-sales/payments/:paymentId/reverse', { body: reasonInput }, (context) => ({
      payment: reverseReceipt(context, getInScope(context, receipts, context.params.paymentId), context.body.reason),
    })),
    serveCollection(plans, {
      path: '/accounting/contract-sales/plans',
      listKey: 'plans',
      recordKey: 'plan',
      omit: ['read', 'update'],
      sort: (first, second) => first.name.localeCompare(second.name),
      body: planInput,
      // The generic update is omitted above because the PUT route below replaces it; both paths
      // run checkedPlan.
      prepare: (_context, plan) => checkedPlan(plan),
    }),
    serve('PUT /accounting/contract-sales/plans/:planId', { body: planInput }, (context) => ({
      plan: plans.update(context, context.params.planId, checkedPlan(context.body)),
    })),
    serve('GET /accounting/contract-sales/settings', (context) => ({
      settings: instalmentSettings.read(context),
      defaults: DEFAULT_SETTINGS,
    })),
    serve(
      'PUT /accounting/contract-sales/settings',
      { body: v.object({ settings: v.partial(settingsInput) }) },
      (context) => ({
        settings: instalmentSettings.merge(context, context.body.settings),
      }),
    ),
  ],
});
