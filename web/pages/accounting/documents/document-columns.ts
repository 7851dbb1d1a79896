/*
 * Builds the table columns that lists of accounting documents share, each reading one field or a
 * status worked out from the document. Headers are default parameters or passed in, so they are
 * worked out at each call. `documentBadge` also serves the detail view, which keeps the status
 * there the same as in the lists.
 */
import { shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { isPattern } from '../recurring/running-schedules.ts';
import { statusBadge } from './document-labels.ts';

type Amount = 'totalAmount' | 'paidAmount' | 'outstandingAmount';

export function referenceColumn(header: string) {
  return textColumn<AccountingDocument>(header, (document) => document.referenceNumber, {
    strong: true,
    nowrap: true,
    sortKey: 'referenceNumber',
  });
}

export function partyColumn(header = WORDS.customer()) {
  return textColumn<AccountingDocument>(header, (document) => document.customerName, {
    phone: 'subtitle',
    sortKey: 'customerName',
  });
}

export function issueDateColumn(header = WORDS.date()) {
  return dateColumn<AccountingDocument>(header, (document) => document.issueDate, { sortKey: 'issueDate' });
}

/**
 * The red tone follows the document's `status` and not today's date: a day long past stays plain
 * unless the status is `overdue`.
 */
export function dueDateColumn(header = lang('Due Date', 'Tarehe ya Mwisho')) {
  return dateColumn<AccountingDocument>(header, (document) => document.dueDate, {
    tone: ({ status }) => status === 'overdue' && 'danger',
    sortKey: 'dueDate',
  });
}

/** In each document's own currency. */
export function moneyColumn(header = WORDS.amount(), amount: Amount = 'totalAmount') {
  // A draft is owed by nobody yet.
  const valueOf = (document: AccountingDocument) =>
    amount === 'outstandingAmount' && document.status === 'draft' ? undefined : document[amount];
  // Of a total of 1,000 with 400 paid, the 600 still owed is a figure of its own. With 0 paid or 0
  // owed, `saidElsewhere` is true for the outstanding column; for the other amounts it is false.
  return amountColumn<AccountingDocument>(header, valueOf, {
    currency: (document) => document.currencyCode,
    sortKey: amount,
    // Only a part-paid document owes another sum than its total, or none.
    saidElsewhere: ({ paidAmount, outstandingAmount }) =>
      amount === 'outstandingAmount' && (!paidAmount || !outstandingAmount),
  });
}

/** The draft that a schedule copies is told apart from one that is still to be issued. */
export function documentBadge(document: AccountingDocument): BadgeLook {
  return statusBadge(isPattern(document) ? 'pattern' : shownStatus(document));
}

export function statusColumn() {
  return badgeColumn<AccountingDocument>(WORDS.status(), documentBadge);
}
