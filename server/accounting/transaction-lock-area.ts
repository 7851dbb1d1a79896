import * as v from 'valibot';
import { documentDay } from '#contract/field-shapes.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';

const lock = v.object({ date: documentDay, reason: v.optional(v.string(), '') });

export const transactionLockArea = defineArea({
  prefix: '/api/accounting/transaction-lock',
  modules: ['accounting'],
  routes: [
    route('GET /', (context) => transactionLock.read(context)),
    route('PUT /', { body: lock, admin: true }, (context) => transactionLock.merge(context, context.body)),
  ],
});
