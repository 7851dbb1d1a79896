/*
 * Opens the accounting module's transaction lock to two routes: a GET that reads it, and a PUT,
 * flagged for admins, that merges a validated body into it.
 */
import { transactionLockInput } from '#contract/ledger/transaction-lock.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';

export const transactionLockArea = defineArea({
  modules: ['accounting'],
  routes: [
    serve('GET /accounting/transaction-lock', (context) => transactionLock.read(context)),
    serve('PUT /accounting/transaction-lock', { body: transactionLockInput, admin: true }, (context) =>
      transactionLock.merge(context, context.body),
    ),
  ],
});
