/*
 * Checks what is typed for an account, a journal entry or a currency exchange, with messages in
 * both languages. The types at the end come from the same schemas, so a changed field changes
 * both.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, documentDay, requiredText, trimmedText } from '../field-shapes.ts';

const day = v.pipe(documentDay, v.nonEmpty(inBoth(['A date is required.', 'Tarehe inahitajika.'])));

/**
 * A code has at most 20 characters: `1000-01` passes, `A100` and `10 00` do not.
 */
export const accountInput = v.object({
  accountCode: v.pipe(
    trimmedText,
    v.regex(
      /^\d[\w.-]{0,19}$/u,
      inBoth([
        'An account code begins with a digit and has no spaces.',
        'Namba ya akaunti huanza na tarakimu na hauna nafasi.',
      ]),
    ),
  ),
  name: requiredText(inBoth(['An account needs a name.', 'Akaunti inahitaji jina.'])),
  category: v.picklist(['asset', 'liability', 'equity', 'revenue', 'expense']),
  accountType: v.optional(trimmedText),
  normalBalance: v.optional(v.picklist(['debit', 'credit'])),
  description: v.nullish(trimmedText),
});

/**
 * An omitted side becomes 0 before the check runs, so a line that gives only a debit of 500
 * passes, and one with 500 on both sides fails.
 */
const journalLine = v.pipe(
  v.object({
    accountId: v.string(),
    description: v.optional(trimmedText, ''),
    debitAmount: v.optional(amount, 0),
    creditAmount: v.optional(amount, 0),
  }),
  v.check(
    (line) => line.debitAmount === 0 || line.creditAmount === 0,
    inBoth(['A line is a debit or a credit, not both.', 'Mstari ni wa debiti au krediti, si zote mbili.']),
  ),
);

export const journalInput = v.object({
  postedAt: day,
  narration: requiredText(inBoth(['An entry needs a description.', 'Ingizo linahitaji maelezo.'])),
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

/**
 * What a sender writes, before the defaults: `status` may be left out.
 */
export type JournalInput = v.InferInput<typeof journalInput>;
/**
 * What parsing gives, after the defaults: `party` and `note` are then always text.
 */
export type ExchangeInput = v.InferOutput<typeof exchangeInput>;
