import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { isLedgerSource } from '#contract/accounting/payment-source.ts';
import { farmTagOf } from '#contract/farming/manage/farm-documents.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { shareDocuments } from '#server/accounting/documents/shared-documents.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { mayKeepRecords } from '../farming-rights.ts';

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

/** A tagged sale or paid expense of one plain line, which reaches no stock, chosen account or other document. */
function isFarmDocument(input: DocumentInput): boolean {
  const tag = farmTagOf(input.notes);
  const [line, ...others] = input.lines ?? [];
  if (!tag || !line || others.length > 0 || line.productId || line.sku || line.accountCode) return false;
  const [type, status] = tag.startsWith('[FM-REV-') ? ['invoice', 'sent'] : ['expense', 'paid'];
  return (
    input.documentType === type &&
    input.status === status &&
    input.currencyCode === BASE_CURRENCY &&
    !isLedgerSource(input.paymentMethod ?? '') &&
    Object.keys(input).every((field) => FARM_FIELDS.has(field))
  );
}

/** A farm record has one document, whoever posts it and however often. */
function postFarmDocument(context: MemberContext, input: DocumentInput): AccountingDocument {
  if (!holdsModule(context, ['accounting']) && !mayKeepRecords(context)) {
    refuse(403, 'role_required', [
      'Your farming role does not allow this.',
      'Jukumu lako la kilimo halikuruhusu kufanya hivi.',
    ]);
  }
  const source = { sourceRecordId: farmTagOf(input.notes) };
  return documents.findBy(context, source) ?? createDocument(context, { ...input, ...source });
}

shareDocuments({
  books: { modules: ['accounting', 'contract_farming'], fits: isFarmDocument, book: postFarmDocument },
});
