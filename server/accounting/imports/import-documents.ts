import { importedDocument, type ImportedDocument } from '#contract/accounting/book-import.ts';
import { isQuotation } from '#contract/accounting/document-status.ts';
import { fractionOf } from '#contract/accounting/document-totals.ts';
import { documentInput, type DocumentType, type LineInput } from '#contract/accounting/document.ts';
import { sumBy } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { validate } from '#server/platform/validate.ts';
import { documents } from '../documents/document-store.ts';
import { createDocument } from '../documents/save-document.ts';
import { importEach } from './import-each.ts';
import { openPartyBook } from './import-parties.ts';

/** Documents keep discounts on their lines, so one given for the whole is shared out in proportion. */
function linesOf({ lines, discountAmount }: ImportedDocument): LineInput[] {
  const subtotal = sumBy(lines, (line) => line.quantity * line.unitPrice);
  if (discountAmount > subtotal)
    refuse(400, 'discount_too_large', [
      'The discount is more than the lines add up to.',
      'Punguzo linazidi jumla ya mistari.',
    ]);
  const lineDiscountRate = discountAmount && discountAmount / subtotal;
  return lines.map((line) => ({
    ...line,
    taxRate: fractionOf(line.taxRate),
    ...(lineDiscountRate > 0 && {
      lineDiscountRate,
      listPrice: line.unitPrice,
      unitPrice: line.unitPrice * (1 - lineDiscountRate),
    }),
  }));
}

/** Documents arrive as drafts, and one whose number is already in the books is left as it is. */
export function importDocuments(context: TenantContext, documentType: DocumentType, records: unknown[]) {
  const isPurchase = documentType === 'expense' || documentType === 'bill';
  const book = openPartyBook(context, isPurchase ? 'vendors' : 'customers');

  // Two suppliers may use the same number.
  const findTwin = ({ sourceReference: referenceNumber, partyName }: ImportedDocument) =>
    documents
      .list(context, { referenceNumber })
      .filter(
        (twin) => twin.documentType === documentType || (isQuotation(twin.documentType) && isQuotation(documentType)),
      )
      .find((twin) => !isPurchase || isSameName(twin.customerName, partyName));

  return importEach(context, records, book.finish, (record, tally) => {
    const imported = validate(importedDocument, record);
    const twin = imported.sourceReference && findTwin(imported);
    if (twin) {
      tally.matched.push(twin.invoiceId);
      return;
    }

    const { sourceReference: referenceNumber, partyName, issueDate, dueDate, projectId } = imported;
    const known = book.find(partyName);
    const head = { documentType, referenceNumber, issueDate, dueDate, projectId };
    const party = known ? { customerId: known.id, customerName: known.displayName } : { customerName: partyName };
    const { invoiceId } = createDocument(
      context,
      validate(documentInput, { ...head, ...party, lines: linesOf(imported) }),
    );
    documents.update(context, invoiceId, { isImported: true });
    tally.created.push(invoiceId);
    if (known || !partyName) return;

    // Only now, so that a refused document leaves no party in the book.
    const id = book.add({ displayName: partyName });
    documents.update(context, invoiceId, { customerId: id });
    tally.partiesCreated.push(id);
  });
}
