/*
 * Warns on a sales document of a VAT-registered company when a filled-in line has no tax chosen.
 * `UntaxedLines` narrows the sheet to item rows that are not blank, and `isUndecided` tells a zero
 * rate somebody chose from one that was never set. It only shows a notice and changes no row.
 */
import type { DocumentType } from '#contract/accounting/document.ts';
import { isLaidOut, isOldDebt } from '#contract/accounting/old-debts.ts';
import { lang } from '#core/language.ts';
import { isVatRegistered } from '#features/add-item/item-taxes.ts';
import { knownItem } from '#features/item-catalogue/catalogue.ts';
import { isBlankRow, isItemRow, type ItemRow, type SheetRow } from '#features/line-sheet/sheet-row.ts';
import { Notice } from '#ui/feedback/notice.tsx';

const SALES = new Set<DocumentType>(['invoice', 'estimate', 'sales_order']);

/** A line typed by hand starts without a tax, as does an older item that names none, not even "Exempt". */
function isUndecided({ taxRate, taxId, facts }: ItemRow): boolean {
  // A rate of 0 with a `taxId` is a choice, so it is not reported.
  if (taxRate !== 0 || taxId !== '' || isOldDebt(facts) || isLaidOut(facts)) return false;
  if (!facts.productId) return !facts.packageId;
  const item = knownItem(facts.productId);
  // An item that the catalogue does not know gives no warning. A `taxRate` of 0 on the item is
  // still a number and counts as decided.
  return item !== undefined && !item.taxCode && typeof item.taxRate !== 'number';
}

/** The company would owe the VAT itself. */
export function UntaxedLines({ rows, documentType }: { rows: readonly SheetRow[]; documentType: DocumentType }) {
  if (!SALES.has(documentType) || !isVatRegistered()) return null;
  const undecided = rows.filter(isItemRow).filter((row) => !isBlankRow(row) && isUndecided(row));
  if (undecided.length === 0) return null;
  // Lines typed by hand have no item to correct, so the advice about Inventory appears only if an
  // undecided line has a product.
  const item = undecided.find(({ facts }) => facts.productId)?.name;
  return (
    <Notice tone="warning">
      {lang(
        'Your company is registered for VAT, but a line has no tax. Choose its tax.',
        'Kampuni yako imesajiliwa kwa VAT, lakini kuna mstari usio na kodi. Chagua kodi yake.',
      )}
      {item &&
        lang(
          ` So that “${item}” always has it, choose it on the item in Inventory too.`,
          ` Ili “${item}” iwe nayo daima, ichague pia kwenye bidhaa hiyo katika Stoki.`,
        )}
    </Notice>
  );
}
