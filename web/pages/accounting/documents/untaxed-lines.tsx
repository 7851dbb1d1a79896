import type { DocumentType } from '#contract/accounting/document.ts';
import { isOldDebt } from '#contract/accounting/old-debts.ts';
import { lang } from '#core/language.ts';
import { isVatRegistered } from '#features/add-item/item-taxes.ts';
import { isBlankRow, isItemRow, type SheetRow } from '#features/line-sheet/sheet-row.ts';
import { Notice } from '#ui/feedback/notice.tsx';

const SALES = new Set<DocumentType>(['invoice', 'estimate', 'sales_order']);

/** A line typed by hand starts without a tax, and no item says that it needs none. */
const isUndecided = ({ taxRate, taxId, facts }: Extract<SheetRow, { kind: 'item' }>) =>
  taxRate === 0 && taxId === '' && !facts.productId && !facts.packageId && !isOldDebt(facts);

/** The company would owe the VAT itself. */
export function UntaxedLines({ rows, documentType }: { rows: readonly SheetRow[]; documentType: DocumentType }) {
  if (!SALES.has(documentType) || !isVatRegistered()) return null;
  if (!rows.filter(isItemRow).some((row) => !isBlankRow(row) && isUndecided(row))) return null;
  return (
    <Notice tone="warning">
      {lang(
        'Your company is registered for VAT, but a line has no tax. Choose its tax.',
        'Kampuni yako imesajiliwa kwa VAT, lakini kuna mstari usio na kodi. Chagua kodi yake.',
      )}
    </Notice>
  );
}
