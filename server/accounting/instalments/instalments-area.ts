import * as v from 'valibot';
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
import { collectionRoutes } from '#server/platform/collection-routes.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply, route } from '#server/platform/route.ts';
import { syncReceipts } from './contract-books.ts';
import { callOffContract, createContract, quoteFor } from './contract-lifecycle.ts';
import { readDashboard } from './dashboard.ts';
import {
  contracts,
  decline,
  DEFAULT_SETTINGS,
  instalmentSettings,
  plans,
  receipts,
  type StoredContract,
} from './instalment-records.ts';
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

function checkedPlan(plan: PlanInput): PlanInput {
  if (!plan.name) decline('plan_name_required');
  requireTerms(plan);
  return { ...CLEARED, ...plan };
}

function named(context: MemberContext & { params: { id: string } }): StoredContract {
  return getInScope(context, contracts, context.params.id);
}

function detail(context: MemberContext, contract: StoredContract): ContractDetail {
  const { contractId } = contract;
  return { contract: withPosition(context, contract), payments: receipts.list(context, { contractId }) };
}

export const instalmentsArea = defineArea({
  prefix: '/api/accounting/contract-sales',
  modules: ['accounting'],
  dueWork: [sendDueReminders],
  routes: [
    route('GET /dashboard', readDashboard),
    route('POST /quote', { body: contractInput }, (context) => ({ quote: quoteFor(context, context.body) })),
    route('GET /contracts', (context) => ({
      contracts: listInView(context, contracts)
        .map((contract) => withPosition(context, contract))
        .toReversed(),
    })),
    route('POST /contracts', { body: contractInput }, (context) =>
      reply(201, detail(context, createContract(context, context.body))),
    ),
    route('GET /contracts/:id', (context) => detail(context, named(context))),
    route('POST /contracts/:id/payments', { body: receiptInput }, (context) =>
      reply(201, { payment: receivePayment(context, named(context), context.body) }),
    ),
    route('POST /contracts/:id/remind', (context) => {
      sendReminder(context, withPosition(context, named(context)));
      return { ok: true };
    }),
    route('POST /contracts/:id/sync', (context) => {
      const contract = named(context);
      syncReceipts(context, contract);
      return detail(context, contract);
    }),
    route('POST /contracts/:id/cancel', { body: reasonInput }, (context) =>
      detail(context, callOffContract(context, named(context), 'cancelled', context.body)),
    ),
    route('POST /contracts/:id/return', { body: reasonInput }, (context) =>
      detail(context, callOffContract(context, named(context), 'returned', context.body)),
    ),
    route('GET /payments', (context) => {
      const { from, to } = context.query;
      const paidAt = { from: from || undefined, to: to || undefined };
      return { payments: listInView(context, receipts, { paidAt }, { orderBy: 'paidAt', descending: true }) };
    }),
    route('POST /payments/:id/reverse', { body: reasonInput }, (context) => ({
      payment: reverseReceipt(context, getInScope(context, receipts, context.params.id), context.body.reason),
    })),
    collectionRoutes(plans, {
      path: '/plans',
      listKey: 'plans',
      recordKey: 'plan',
      omit: ['read', 'update'],
      sort: (first, second) => first.name.localeCompare(second.name),
      body: planInput,
      prepare: (_context, plan) => checkedPlan(plan),
    }),
    route('PUT /plans/:id', { body: planInput }, (context) => ({
      plan: plans.update(context, context.params.id, checkedPlan(context.body)),
    })),
    route('GET /settings', (context) => ({ settings: instalmentSettings.read(context), defaults: DEFAULT_SETTINGS })),
    route('PUT /settings', { body: v.object({ settings: v.partial(settingsInput) }) }, (context) => ({
      settings: instalmentSettings.merge(context, context.body.settings),
    })),
  ],
});
