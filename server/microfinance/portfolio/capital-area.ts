/*
 * Reports whether a lender has lent money that its books do not show it had, and records the
 * capital that fills the gap. The status is worked out afresh from the ledger totals and the
 * earliest loan. Recording capital debits the chosen cash accounts and credits the capital account
 * in one entry, which the next status request then reads back.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { day, positiveAmount, shortText } from '#contract/field-shapes.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { CAPITAL_ACCOUNTS, type CapitalStatus } from '#contract/microfinance/reports/portfolio.ts';
import { fromMinorUnits, sumBy, toMinorUnits } from '#contract/money.ts';
import { accountTotals } from '#server/ledger/balances.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { can } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { newId } from '#server/platform/store/ids.ts';
import { loans } from '../loans/loan-records.ts';

const capitalInput = v.object({
  lines: v.pipe(
    v.array(v.object({ accountCode: v.picklist(CAPITAL_ACCOUNTS), amount: positiveAmount })),
    v.nonEmpty(inBoth(['Enter the capital amount.', 'Weka kiasi cha mtaji.'])),
  ),
  date: day,
  reference: shortText,
});

/** Capital is missing when money has been lent and a cash account stands below zero. */
function capitalStatus(context: MemberContext): CapitalStatus {
  // The earliest loan alone answers both questions asked below: whether anything has been lent,
  // and from which day capital was needed.
  const [firstLoan] = loans.list(context, {}, { orderBy: 'disbursedAt', limit: 1 });
  const totals = accountTotals(context);
  // An account without a row in the totals counts as zero.
  const balanceOf = (code: string) => fromMinorUnits(totals.find((row) => row.account.accountCode === code)?.net ?? 0);
  const accounts = CAPITAL_ACCOUNTS.map((accountCode) => {
    const balance = balanceOf(accountCode);
    // Each account is judged by itself: balances of -250 and 400 give shortfalls of 250 and 0, so
    // a surplus in one does not hide a gap in another.
    return { accountCode, balance, shortfall: Math.max(0, -balance) };
  });
  const totalShortfall = sumBy(accounts, ({ shortfall }) => shortfall);
  // Capital is posted as a credit, which makes its net negative, so the sign is turned round
  // before it is shown.
  return {
    needsCapital: firstLoan !== undefined && totalShortfall > 0,
    capitalRecorded: Math.max(0, -balanceOf(ACCOUNT.capital)),
    totalShortfall,
    // What the company has in the bank is for those who may add to it.
    ...(can(context, lending.right('record_capital')) && { accounts }),
    suggestedDate: calendarDay(firstLoan?.disbursedAt) || today(),
  };
}

/**
 * Today is accepted as a date and a later day is refused, before anything is posted.
 */
function recordCapital(context: MemberContext, { lines, date, reference }: v.InferOutput<typeof capitalInput>) {
  if (date > today())
    refuse(400, 'future_date', ['Capital cannot be dated in the future.', 'Mtaji hauwezi kuwa na tarehe ya baadaye.']);
  const debits = lines.map(({ accountCode, amount }) => debit(accountCode, toMinorUnits(amount)));
  // The total is added up from the converted minor units, so the single credit equals the debits
  // exactly: 1,000 and 500 give a credit of 1,500.
  const total = sumBy(debits, ({ minorUnits }) => minorUnits);
  // The id is made first because the ledger entry and the audit record both carry it, which ties
  // the two together.
  const source = { type: 'mf_capital', id: newId('capital') };
  const narration = reference
    ? inBoth([`Working capital: ${reference}`, `Mtaji wa kazi: ${reference}`])
    : inBoth(['Working capital', 'Mtaji wa kazi']);
  postEntry(context, { date, narration, source, lines: [...debits, credit(ACCOUNT.capital, total)] });
  recordAudit(context, { entityType: 'working_capital', entityId: source.id, action: 'created', summary: reference });
  return { total: fromMinorUnits(total) };
}

export const capitalArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/accounting/capital-status', capitalStatus),
    serve(
      'POST /mf/accounting/working-capital',
      { permission: lending.right('record_capital'), body: capitalInput },
      (context) => recordCapital(context, context.body),
    ),
  ],
});
