import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { isLedgerSource } from '#contract/accounting/payment-source.ts';
import { farmTagOf } from '#contract/farming/manage/farm-documents.ts';
import { isExpensePaid } from '#contract/farming/manage/farm-records.ts';
import { activityCost, expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { shareDocuments } from '#server/accounting/documents/shared-documents.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { holds, mayKeepRecords, refuseRole } from '../farming-rights.ts';
import { farmBlobOf } from './farm-copy.ts';

const FARM_FIELDS = new Set([
  'customerName',
  'documentType',
  'notes',
  'issueDate',
  'currencyCode',
  'status',
  'paidAmount',
  'paymentMethod',
  'lines',
]);

const isSale = (tag: string) => tag.startsWith('[FM-REV-');

/** A tagged sale or paid expense of one plain line, which reaches no stock, chosen account or other document. */
function isFarmDocument(input: DocumentInput): boolean {
  const tag = farmTagOf(input.notes);
  const [line, ...others] = input.lines ?? [];
  if (!tag || !line || others.length > 0 || line.productId || line.sku || line.accountCode) return false;
  const [type, status] = isSale(tag) ? ['invoice', 'sent'] : ['expense', 'paid'];
  return (
    input.documentType === type &&
    input.status === status &&
    input.currencyCode === BASE_CURRENCY &&
    !isLedgerSource(input.paymentMethod ?? '') &&
    Object.keys(input).every((field) => FARM_FIELDS.has(field))
  );
}

/**
 * The document of a farm record. Work that is renamed between two sends may come with a casual worker's tag and then with
 * that of an activity, or the other way round: it has been paid once all the same.
 */
function postedDocument(context: MemberContext, tag: string): AccountingDocument | undefined {
  const [, workId] = /^\[FM-(?:ACT|VPAY)-(.+)\]$/u.exec(tag) ?? [];
  const tags = workId ? [`[FM-ACT-${workId}]`, `[FM-VPAY-${workId}]`] : [tag];
  return tags.map((sourceRecordId) => documents.findBy(context, { sourceRecordId })).find(Boolean);
}

/** Whether the farm's records show that this amount was paid. */
function tellsOfPayment(context: MemberContext, tag: string, { lines = [] }: DocumentInput): boolean {
  const id = /^\[FM-[A-Z]+-(.+)\]$/u.exec(tag)?.[1];
  const { activities, expenses } = farmBlobOf(context);
  const activity = activities.find((own) => own.id === id && own.paid);
  const expense = expenses.find((own) => own.id === id && isExpensePaid(own));
  const amount = tag.startsWith('[FM-EXP-') ? expense && expenseAmount(expense) : activity && activityCost(activity);
  return lines.every(({ quantity, unitPrice, taxRate }) => quantity * Number(unitPrice) === amount && !taxRate);
}

/**
 * A farm record has one document, whoever posts it and however often. Whoever may not pay posts only what others have
 * paid, and the farm's sales.
 */
function postFarmDocument(context: MemberContext, input: DocumentInput): AccountingDocument {
  const tag = farmTagOf(input.notes) ?? '';
  const known = postedDocument(context, tag);
  const mayPost =
    holdsModule(context, ['accounting']) ||
    (mayKeepRecords(context) &&
      (Boolean(known) || isSale(tag) || holds(context, 'payment.approve') || tellsOfPayment(context, tag, input)));
  if (!mayPost) refuseRole();
  return known ?? createDocument(context, { ...input, sourceRecordId: tag });
}

shareDocuments({
  books: { modules: ['accounting', 'contract_farming'], fits: isFarmDocument, book: postFarmDocument },
});
