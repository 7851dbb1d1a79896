/*
 * Computes the instalment dashboard afresh on each call. The contracts in the member's view get
 * today's position, and those that isOpen accepts supply the counts, the sums and both lists.
 * Collected money comes from the receipts instead, so it also includes receipts of contracts that
 * are no longer open.
 */
import { isOpen } from '#contract/accounting/instalment-rules.ts';
import type { CollectionRow, InstalmentDashboard } from '#contract/accounting/instalment-sale.ts';
import { addDays, startOfMonth, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { contracts, instalmentSettings, receipts } from './instalment-records.ts';
import { type CurrentContract, withPosition } from './position.ts';
import { remindersOn } from './reminders.ts';

function collectionRow(contract: CurrentContract): CollectionRow {
  const { contractId, contractNumber, title, currency, position } = contract;
  const { customerName, customerPhone, guarantorName, guarantorPhone } = contract;
  const people = { customerName, customerPhone, guarantorName, guarantorPhone };
  // The position is spread flat into the row, which is where the sort by daysPastDue finds its
  // figure.
  return { contractId, contractNumber, title, currency, ...people, ...position };
}

export function readDashboard(context: MemberContext): InstalmentDashboard {
  const day = today();
  const open = listInView(context, contracts)
    .map((contract) => withPosition(context, contract))
    .filter(isOpen);
  // Money with method 'held' was already with the company, so counting it would show the same cash
  // twice.
  const thisMonth = listInView(context, receipts, { status: 'posted' }).filter(
    ({ paidAt, method }) => paidAt >= startOfMonth(day) && method !== 'held',
  );
  // Seven days with today included: on the 10th, lines due from the 10th to the 16th. Lines
  // already paid stay in but add zero to the sum.
  const thisWeek = open
    .flatMap(({ schedule }) => schedule)
    .filter(({ dueDate }) => dueDate >= day && dueDate < addDays(day, 7));

  return {
    openCount: open.length,
    outstanding: sumBy(open, ({ position }) => position.balance),
    arrears: sumBy(open, ({ position }) => position.arrearsAmount),
    collectedThisMonth: sumBy(thisMonth, ({ amount }) => amount),
    dueThisWeek: sumBy(thisWeek, ({ amount, paidAmount = 0 }) => amount - paidAmount),
    remindersOn: remindersOn(instalmentSettings.read(context)),
    overdue: open
      .filter(({ position }) => position.arrearsAmount > 0)
      .map(collectionRow)
      .toSorted((first, second) => second.daysPastDue - first.daysPastDue),
    dueToday: open.filter(({ position }) => position.nextDueDate === day).map(collectionRow),
  };
}
