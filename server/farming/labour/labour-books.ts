/*
 * Carries farm wages, advances and purchases into the accounting books and keeps both sides in
 * step. Advances become ledger entries, settlements become paid expenses and expense groups become
 * bills, each tied to its farm record by a source id. The same ids let a cancellation find what to
 * reverse. Two followers, registered when the module loads, watch changes to those documents: one
 * guards a settlement's expense, the other copies a bill's state back to its expense group.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import { ledgerSource, methodNamed } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { Advance, AdvanceRecovery, ExpenseGroup, WeeklySettlement } from '#contract/farming/labour/pay.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { NEGLIGIBLE_AMOUNT, toMinorUnits } from '#contract/money.ts';
import { cashAccountFor } from '#server/accounting/documents/document-postings.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { credit, debit, heldByBranch, moveBetweenBranches, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { expenseGroups, weeklySettlements } from './labour-collections.ts';

const WAGES = 'farm_labour';
const PURCHASES = 'farm_expenses';

export function bookAdvance(context: TenantContext, advance: Advance, recipient: string): void {
  // The ledger takes minor units, while the document lines further down take amounts in shillings.
  const amount = toMinorUnits(advance.amountTzs);
  postEntry(context, {
    date: advance.advanceDate,
    narration: inBoth([`Farm advance to ${recipient}`, `Mkopo wa awali wa shamba kwa ${recipient}`]),
    source: { type: 'farming_advance', id: advance.advanceId },
    branchId: context.homeBranchId,
    lines: [debit(ACCOUNT.staffAdvances, amount), credit(cashAccountFor(methodNamed(advance.paymentMethod)), amount)],
  });
}

/** The gross is the cost. The advances have met part of it, so only the net leaves cash. Answers the document's id. */
export function bookSettlement(
  context: MemberContext,
  settlement: WeeklySettlement & { recoveries?: AdvanceRecovery[] },
  payDate?: string,
): string {
  const { grossEarningsTzs = 0, advancesRecoveredTzs = 0, netPayableTzs = 0, recoveries = [] } = settlement;
  const [first, last] = [formatDayFirst(settlement.periodStartDate), formatDayFirst(settlement.periodEndDate)];
  const description = inBoth([
    `Farm labour ${settlement.settlementNumber}, ${first} to ${last}`,
    `Vibarua wa shamba ${settlement.settlementNumber}, ${first} hadi ${last}`,
  ]);
  // Without recoveries the expense is paid straight from cash and needs no second entry. With them
  // it is paid from salaries payable, which the entry below clears.
  const hasRecoveries = advancesRecoveredTzs > 0;
  const { invoiceId } = createDocument(context, {
    documentType: 'expense',
    status: 'paid',
    customerName: settlement.subjectName,
    issueDate: payDate,
    paymentMethod: hasRecoveries ? ledgerSource(ACCOUNT.salariesPayable) : 'cash',
    sourceModule: WAGES,
    sourceRecordId: settlement.settlementId,
    lines: [{ description, quantity: 1, unitPrice: grossEarningsTzs, taxRate: 0, accountCode: ACCOUNT.salaries }],
  });
  // For a gross of 100,000 with 30,000 recovered, the expense leaves 100,000 in salaries payable.
  // This entry debits that 100,000 and credits 30,000 to advances and 70,000 to cash, so the
  // payable returns to zero. Gross must equal recovered plus net for the entry to balance.
  if (hasRecoveries) {
    const posting = {
      date: payDate,
      narration: inBoth([
        `${description}: net pay and advances recovered`,
        `${description}: malipo halisi na mikopo ya awali iliyokatwa`,
      ]),
      source: { type: 'farming_weekly_settlement', id: settlement.settlementId },
    };
    const to = context.homeBranchId;
    postEntry(context, {
      ...posting,
      branchId: to,
      lines: [
        debit(ACCOUNT.salariesPayable, toMinorUnits(grossEarningsTzs)),
        credit(ACCOUNT.staffAdvances, toMinorUnits(advancesRecoveredTzs)),
        credit(ACCOUNT.cash, toMinorUnits(netPayableTzs)),
      ],
    });
    // The entry above credits the whole recovery in the paying branch, though another branch may
    // have given the advance. Each recovered amount is therefore moved from the branch that holds
    // it, or from the paying branch itself when no holder is found.
    for (const { advanceId, amount } of recoveries) {
      const [given] = heldByBranch(context, [advanceId], ACCOUNT.staffAdvances);
      const moved = { accountCode: ACCOUNT.staffAdvances, minorUnits: toMinorUnits(amount) };
      moveBetweenBranches(context, posting, { ...moved, from: given?.branchId ?? to, to });
    }
  }
  return invoiceId;
}

/** Takes the expense of a cancelled settlement out of the books. */
export function unbookSettlement(context: TenantContext, settlement: WeeklySettlement): void {
  const expense = documents.find(context, settlement.accountingInvoiceId);
  // A missing or already voided expense is passed over, and the ledger entries are still reversed.
  if (expense && isInForce(expense)) updateDocument(context, expense, { status: 'voided' });
  reverseEntries(context, { type: 'farming_weekly_settlement', id: settlement.settlementId });
}

export function unbookAdvance(context: TenantContext, { advanceId }: Advance): void {
  reverseEntries(context, { type: 'farming_advance', id: advanceId });
}

export function billExpenseGroup(context: TenantContext, group: ExpenseGroup): string {
  const description = `${group.subject} (${group.expenseGroupNumber})`;
  // The whole group becomes one line at its total, and the returned id is what ties the bill to
  // the group. An empty vendor name also gets the general supplier name.
  return createDocument(context, {
    documentType: 'bill',
    status: 'received',
    customerName: group.vendorName || inBoth(['Farm supplier', 'Msambazaji wa shamba']),
    issueDate: group.expenseDate,
    projectId: group.projectId,
    sourceModule: PURCHASES,
    sourceRecordId: group.expenseGroupId,
    lines: [{ description, quantity: 1, unitPrice: group.totalAmountTzs ?? 0, taxRate: 0 }],
  }).invoiceId;
}

followDocumentsOf(WAGES, (context, before, after) => {
  // Once the settlement is stored as cancelled, its expense may change freely, which is what
  // allows it to be voided. Until then voiding is refused, as is a change to any field listed
  // below; other fields, such as the customer name, stay editable.
  if (weeklySettlements.find(context, before.sourceRecordId)?.status === 'cancelled') return;
  const fixed = ['sourceModule', 'issueDate', 'currencyCode', 'totalAmount', 'paidAmount', 'paymentMethod'] as const;
  if (!isInForce(after) || fixed.some((field) => after[field] !== before[field])) {
    refuse(409, 'expense_follows_settlement', [
      'This expense belongs to a weekly settlement paid in Farming.',
      'Matumizi haya ni ya malipo ya wiki yaliyolipwa kwenye Kilimo.',
    ]);
  }
});

// A group is paid when its bill is, and a draft again when its bill is voided.
followDocumentsOf(PURCHASES, (context, before, after) => {
  const group = expenseGroups.find(context, before.sourceRecordId);
  if (!group) return;
  // A group with no bill recorded yet accepts the one at hand. Otherwise only the recorded bill
  // counts, so voiding a different one leaves the group untouched.
  const isItsBill = (group.accountingInvoiceId ?? after.invoiceId) === after.invoiceId;
  if (!isInForce(after)) {
    if (isItsBill)
      expenseGroups.update(context, group.expenseGroupId, { status: 'draft', accountingInvoiceId: undefined });
    return;
  }
  if (!isItsBill || after.totalAmount !== group.totalAmountTzs || after.currencyCode !== before.currencyCode) {
    refuse(409, 'bill_follows_expense_group', [
      'This bill must match its itemised expense in Farming.',
      'Bili hii lazima ilingane na mchanganuo wake wa matumizi kwenye Kilimo.',
    ]);
  }
  // A remainder smaller than NEGLIGIBLE_AMOUNT counts as paid, so rounding cannot hold a group at
  // posted. Lowering the paid amount again brings the group back to posted.
  const status = after.paidAmount > after.totalAmount - NEGLIGIBLE_AMOUNT ? 'paid' : 'posted';
  expenseGroups.update(context, group.expenseGroupId, { status, accountingInvoiceId: after.invoiceId });
});
