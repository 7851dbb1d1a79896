/*
 * Turns a currency exchange or a transfer into a balanced posting. The accounts are looked up and
 * checked first, then `shillingsOf` values what left and what arrived, and those two values become
 * the credit, the debit and a line for their difference. Nothing is saved here: the posting goes
 * back to the caller.
 */
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { ExchangeInput } from '#contract/ledger/ledger-input.ts';
import { BASE_CURRENCY, toMinorUnits } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { accounts } from './accounts.ts';
import { shillingsPerUnit } from './exchange-rate.ts';
import { credit, debit, type Posting } from './posting.ts';

type Side = ExchangeInput['from'];

const describe = ({ currencyCode, amount }: Side) => `${currencyCode} ${amount.toLocaleString('en-US')}`;

/** What each side is worth in shillings. Foreign money is worth the shillings that were given or got for it. */
function shillingsOf(context: TenantContext, { from, to, bookRate }: ExchangeInput): [left: number, arrived: number] {
  // Within one currency both sides use the same rate, so a difference in amount stays a difference
  // in shillings: 10 USD to 10 USD at a `bookRate` of 2500 gives 25,000 on both sides. For
  // shillings the rate is 1 and `bookRate` is ignored.
  if (from.currencyCode === to.currencyCode) {
    const rate = from.currencyCode === BASE_CURRENCY ? 1 : (bookRate ?? shillingsPerUnit(context, from.currencyCode));
    return [from.amount * rate, to.amount * rate];
  }
  // The currencies differ here, so at most one side can be in shillings.
  const shillings = [from, to].find((side) => side.currencyCode === BASE_CURRENCY);
  if (!shillings)
    refuse(400, 'shilling_side_required', ['One side has to be shillings.', 'Upande mmoja lazima uwe shilingi.']);
  return [shillings.amount, shillings.amount];
}

/** Money changed or moved between two of the company's own accounts. What went missing on the way is a loss. */
export function exchangePosting(context: TenantContext, input: ExchangeInput): Posting {
  const { from, to, party, note } = input;
  const [source, target] = [accounts.get(context, from.accountId), accounts.get(context, to.accountId)];
  if (source.accountId === target.accountId)
    refuse(400, 'same_account', ['Choose two different accounts.', 'Chagua akaunti mbili tofauti.']);
  if (source.category !== 'asset' || target.category !== 'asset') {
    refuse(400, 'asset_account_required', [
      'Money can only move between asset accounts.',
      'Fedha huhamishwa kati ya akaunti za mali pekee.',
    ]);
  }

  // `map` turns the pair into a plain array, so the defaults are there for the type: two values
  // always come.
  const [left = 0, arrived = 0] = shillingsOf(context, input).map(toMinorUnits);
  const deal =
    from.currencyCode === to.currencyCode
      ? `${inBoth(['Transfer', 'Uhamisho'])}: ${source.name} → ${target.name}`
      : `${inBoth(['Exchange', 'Ubadilishaji fedha'])}: ${describe(from)} → ${describe(to)}`;
  // The third line makes the sum zero: 20,000 out and 19,500 in give 19,500 - 20,000 + 500. When
  // more arrives than left, its amount is negative and so credits the gain account.
  return {
    date: input.date,
    narration: [deal, party, note].filter(Boolean).join(' · '),
    lines: [
      debit(target.accountCode, arrived, describe(to)),
      credit(source.accountCode, left, describe(from)),
      debit(left > arrived ? ACCOUNT.exchangeLoss : ACCOUNT.exchangeGain, left - arrived),
    ],
  };
}
