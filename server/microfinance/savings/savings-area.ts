import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  day,
  longText,
  optionalLongText,
  positiveAmount,
  requiredText,
  shortText,
} from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { SAVINGS_KINDS, SAVINGS_STATUSES, type SavingsAccount } from '#contract/microfinance/office/savings.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, createRecord, givenReason } from '../change-log.ts';
import { withReason } from '../input-shapes.ts';
import { requireLoanOf } from '../loans/loan-records.ts';
import { clients } from '../records.ts';
import { restateBalances, savingsAccounts, savingsTransactions } from './savings-book.ts';
import { endRate } from './savings-interest.ts';
import { closeAccount, moveSavings, reverseSavings } from './savings-moves.ts';

const permission = lending.right('record_payment');

/** A client's name may have been corrected since the account was opened. */
function presentAccount(context: TenantContext, account: SavingsAccount): SavingsAccount {
  return { ...account, clientName: clients.find(context, account.clientId)?.fullName ?? account.clientName };
}

const terms = {
  accountType: v.picklist(SAVINGS_KINDS),
  minimumBalance: amount,
  interestRatePerAnnum: v.pipe(v.number(), v.minValue(0), v.maxValue(100)),
  compulsoryAmount: v.optional(amount),
};

const opening = v.object({
  ...terms,
  clientId: requiredText(inBoth(['Choose a client.', 'Chagua mteja.'])),
  linkedLoanId: v.optional(shortText),
});
const accountChanges = v.object({ ...terms, ...withReason, status: v.picklist(SAVINGS_STATUSES) });

const movement = v.object({
  savingsAccountId: shortText,
  transactionType: v.picklist(['deposit', 'withdrawal']),
  amount: positiveAmount,
  transactionDate: day,
  method: v.picklist(['cash', 'mobile_money', 'bank_transfer']),
  reference: v.optional(shortText),
  description: optionalLongText,
});

const paperwork = v.object({
  ...withReason,
  reference: shortText,
  mobileMoneyTransactionId: shortText,
  description: longText,
});
const reversing = { permission: lending.right('reverse_payment'), body: v.object({ reason: givenReason }) };

export const savingsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/savings/accounts', (context) => ({
      accounts: listInView(context, savingsAccounts, {}, { descending: true }).map((account) =>
        presentAccount(context, account),
      ),
    })),

    serve('POST /mf/savings/accounts', { permission, body: opening }, (context) => {
      const { clientId, branchId, fullName } = getInScope(context, clients, context.body.clientId);
      requireLoanOf(context, clientId, context.body.linkedLoanId);
      const account = createRecord(context, savingsAccounts, {
        ...context.body,
        branchId,
        clientName: fullName,
        accountNumber: nextNumber(context, 'SA-', 5),
        status: 'active',
        currentBalance: 0,
        availableBalance: 0,
        totalDeposits: 0,
      });
      return reply(201, account);
    }),

    serve('GET /mf/savings/accounts/:savingsAccountId', (context) => {
      const { savingsAccountId } = context.params;
      return {
        account: presentAccount(context, getInScope(context, savingsAccounts, savingsAccountId)),
        transactions: savingsTransactions
          .list(context, { savingsAccountId }, { orderBy: 'transactionDate' })
          .toReversed(),
      };
    }),

    serve('PUT /mf/savings/accounts/:savingsAccountId', { permission, body: accountChanges }, (context) => {
      const { editReason: reason, ...changes } = context.body;
      const account = getInScope(context, savingsAccounts, context.params.savingsAccountId);
      const { savingsAccountId } = account;
      if (changes.status === 'closed' && account.status !== 'closed') closeAccount(context, account);
      else if (changes.interestRatePerAnnum !== account.interestRatePerAnnum) endRate(context, account);
      return restateBalances(context, changeRecord(context, savingsAccounts, savingsAccountId, changes, { reason }));
    }),

    serve('POST /mf/savings/transactions', { permission, body: movement }, (context) => {
      const account = getInScope(context, savingsAccounts, context.body.savingsAccountId);
      return reply(201, moveSavings(context, account, { ...context.body, performedByUserId: context.userId }));
    }),

    serve('PUT /mf/savings/transactions/:transactionId', { permission, body: paperwork }, (context) => {
      const { editReason: reason, ...changes } = context.body;
      const { transactionId } = getInScope(context, savingsTransactions, context.params.transactionId);
      return changeRecord(context, savingsTransactions, transactionId, changes, { reason });
    }),

    serve('POST /mf/savings/transactions/:transactionId/reverse', reversing, (context) => {
      reverseSavings(
        context,
        getInScope(context, savingsTransactions, context.params.transactionId),
        context.body.reason,
      );
      return {};
    }),
  ],
});
