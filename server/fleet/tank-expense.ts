/*
 * Decides which expense documents the fleet side may add to Accounting and which account they go
 * to. Both answers start from the prefix of the document's signature; the rest of it is the id of
 * the tank transaction that the expense must match.
 */
import type { DocumentInput } from '#contract/accounting/document.ts';
import { isCounted, TANK_SIGNATURE_START } from '#contract/fleet/fleet-rules.ts';
import { shareDocuments } from '#server/accounting/documents/shared-documents.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { TRANSPORT_AND_FUEL } from './fleet-books.ts';
import { recordsOf } from './fleet-store.ts';

/** Someone without Accounting may post one thing there: the expense of a recorded tank purchase, at its amount. */
function isTankExpense(context: MemberContext, input: DocumentInput): boolean {
  const { origin_signature: signature = '', documentType, lines: [line, ...others] = [] } = input;
  const purchase =
    signature.startsWith(TANK_SIGNATURE_START) &&
    recordsOf('fuel_tank_txn').find(context, signature.slice(TANK_SIGNATURE_START.length));
  const isPlain =
    line &&
    others.length === 0 &&
    !line.productId &&
    !line.accountCode &&
    !input.accountCode &&
    !input.linkedDocumentId &&
    !input.convertedFromQuoteId;
  // A missing currency counts as shillings, but any exchange rate, even 1, fails the check.
  const isInShillings = (input.currencyCode ?? 'TZS') === 'TZS' && input.exchangeRate === undefined;
  const isItsAmount =
    purchase &&
    isCounted(purchase) &&
    line?.quantity === 1 &&
    line.taxRate === 0 &&
    line.unitPrice === purchase.amountTzs;
  // Boolean is needed because isPlain and isItsAmount may hold undefined or an empty value instead
  // of false.
  return Boolean(documentType === 'expense' && isPlain && isInShillings && isItsAmount);
}

shareDocuments({
  adds: isTankExpense,
  accountOf: ({ origin_signature: signature }) =>
    signature?.startsWith(TANK_SIGNATURE_START) ? TRANSPORT_AND_FUEL : undefined,
});
