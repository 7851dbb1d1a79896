import * as v from 'valibot';
import { amount, documentDay, requiredText, trimmedText } from '../field-shapes.ts';

const day = v.pipe(documentDay, v.nonEmpty('A date is required.'));

export const accountInput = v.object({
  accountCode: v.pipe(
    trimmedText,
    v.regex(/^\d[\w.-]{0,19}$/u, 'An account code begins with a digit and has no spaces.'),
  ),
  name: requiredText('An account needs a name.'),
  category: v.picklist(['asset', 'liability', 'equity', 'revenue', 'expense']),
  accountType: v.optional(trimmedText),
  normalBalance: v.optional(v.picklist(['debit', 'credit'])),
  description: v.nullish(trimmedText),
});

const journalLine = v.pipe(
  v.object({
    accountId: v.string(),
    description: v.optional(trimmedText, ''),
    debitAmount: v.optional(amount, 0),
    creditAmount: v.optional(amount, 0),
  }),
  v.check((line) => line.debitAmount === 0 || line.creditAmount === 0, 'A line is a debit or a credit, not both.'),
);

export const journalInput = v.object({
  postedAt: day,
  narration: requiredText('An entry needs a description.'),
  status: v.optional(v.picklist(['posted', 'draft', 'voided']), 'posted'),
  branchId: v.optional(v.string()),
  projectId: v.optional(v.string()),
  lines: v.pipe(v.array(journalLine), v.maxLength(500)),
});

const exchangeSide = v.object({
  accountId: v.string(),
  amount: v.pipe(amount, v.minValue(0.01)),
  currencyCode: v.pipe(v.string(), v.regex(/^[A-Z]{3}$/u)),
});

export const exchangeInput = v.object({
  from: exchangeSide,
  to: exchangeSide,
  /** Shillings for one unit, for a move that has no shilling side. */
  bookRate: v.optional(v.pipe(amount, v.gtValue(0))),
  date: day,
  party: v.optional(trimmedText, ''),
  note: v.optional(trimmedText, ''),
});

export type JournalInput = v.InferInput<typeof journalInput>;
export type ExchangeInput = v.InferOutput<typeof exchangeInput>;
