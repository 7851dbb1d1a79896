/*
 * Opens a dialog that sums up one accounting bill or expense: how far it is settled, its currency
 * settlement, a note about proofs and the proof files themselves. The settlement is worked out
 * from the document handed in, and both the notice and its headline are drawn from that one value,
 * so the two agree. Whether the note speaks of a recurring expense, and where the proofs are kept,
 * is decided by the same helpers that the invoice list uses.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { fxSettlement } from '#contract/currencies.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { SettlementRow } from '#features/currency/settlement-row.tsx';
import { ProofList } from '#features/purchase-orders/proof-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { PaidNotice } from '../payments/payment-box.tsx';
import { isRecurringExpense, purchaseInvoiceProofId } from './invoice-rows.ts';
import { documentSettlement, type Settlement } from './settlement.ts';

/**
 * The last return catches both 'unpaid' and 'draft', so a draft without payments reads as unpaid
 * here.
 */
function statusLine({ status }: Settlement): string {
  if (status === 'credited') return lang('Credited in full', 'Imepunguzwa yote');
  if (status === 'paid') return lang('Paid in full', 'Imelipwa yote');
  if (status === 'partially_paid') return lang('Partial — only the cash that left', 'Sehemu — fedha zilizotoka tu');
  return lang('Unpaid — cash has not left', 'Haijalipwa — fedha hazijatoka');
}

/**
 * Both wordings tell the user that attaching a proof moves no money. Only a recurring expense is
 * said to have deducted it on its billing date.
 */
function proofNote(document: AccountingDocument): string {
  return isRecurringExpense(document)
    ? lang(
        'This recurring expense deducted the money when its billing date was reached. A receipt was not required. Attach the proof below when you have it — that does not deduct the money again.',
        'Matumizi haya ya kujirudia yalikata fedha tarehe yake ilipofika. Risiti haikuhitajika. Ambatisha uthibitisho hapa chini ukiupata — hilo halikati fedha tena.',
      )
    : lang(
        'Attaching a payment proof keeps the file. It does not change what was paid and does not deduct the money again.',
        'Kuambatisha uthibitisho wa malipo kunahifadhi faili tu. Hakubadilishi kilicholipwa wala hakukati fedha tena.',
      );
}

/** A bill or an expense of accounting that has no order. */
export function openExpensePurchaseInvoice(document: AccountingDocument): void {
  // Worked out before the dialog opens, so drawing it again reuses the same figures.
  const settlement = documentSettlement(document);
  void openDialog(() => (
    <Dialog
      id="piOverlay"
      title={lang('Purchase invoice', 'Ankara ya manunuzi')}
      description={dotted(document.referenceNumber, document.customerName)}
    >
      <Stack>
        <PaidNotice {...settlement} title={statusLine(settlement)} currencyCode={document.currencyCode} />
        <SettlementRow settlement={fxSettlement(document, 'out')} />
        <Text block tone="neutral">
          {proofNote(document)}
        </Text>
        <ProofList proofId={purchaseInvoiceProofId(document)} />
      </Stack>
    </Dialog>
  ));
}
