import * as v from 'valibot';
import { documentDay } from '../field-shapes.ts';

export const transactionLockInput = v.object({
  /** The first day that stays open; empty means no lock. */
  date: documentDay,
  reason: v.optional(v.string(), ''),
});

export type TransactionLock = v.InferOutput<typeof transactionLockInput>;
