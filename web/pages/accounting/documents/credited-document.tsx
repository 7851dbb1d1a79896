import { useEffect, useRef } from 'preact/hooks';
import { LISTED_BUT_VOIDED } from '#contract/accounting/document-requests.ts';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { failureText } from '#core/requests/request.ts';
import { currencyValues } from '#features/currency/document-currency-fields.tsx';
import { linesFromRows, rowsFromLines } from '#features/line-sheet/sheet-lines.ts';
import { blankRow, isItemRow, type SheetRow } from '#features/line-sheet/sheet-row.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { leftToCredit } from './document-changes.ts';
import { DocumentPicker } from './document-picker.tsx';
import { documentWithId } from './document-requests.ts';
import type { DocumentForm, DocumentValues } from './document-values.ts';

function partyOf({ invoiceId: linkedDocumentId, customerId, customerName, lines: creditedLines }: AccountingDocument) {
  return { linkedDocumentId, customerId, customerName, creditedLines };
}

/** All that is left of the document at its own rate, to be cut down to what is credited. */
export function creditValues(credited: AccountingDocument) {
  return { ...partyOf(credited), rows: rowsFromLines(credited.lines), ...currencyValues(credited) };
}

/** How much is credited may have been typed into the empty line before the document's own had come. */
function withQuantities(rows: SheetRow[], typed: readonly SheetRow[]): SheetRow[] {
  return rows.map((row, place) => {
    const own = typed[place];
    const isTyped = own && isItemRow(own) && own.quantity !== blankRow().quantity;
    return isTyped && isItemRow(row) ? { ...row, quantity: own.quantity } : row;
  });
}

interface CreditedDocumentFieldProps {
  form: DocumentForm;
  documentType: 'invoice' | 'bill';
  /** Leaves out what is no document of its own. */
  offers?: (document: AccountingDocument) => boolean;
  id: string;
  label: string;
  noMatch: string;
}

/** The invoice that a credit note comes off, or the bill that a supplier credit does. */
export function CreditedDocumentField({ form, offers, ...picker }: CreditedDocumentFieldProps) {
  const { customerId, linkedDocumentId, rows } = form.fields;
  const lastParty = useRef(customerId.value);
  const copiedRows = useRef<DocumentValues['rows']>(undefined);

  function dropCopiedRows() {
    if (rows.value === copiedRows.current) rows.value = rowsFromLines();
  }

  // One party's credit must not come off another's document.
  useEffect(() => {
    if (customerId.value === '' || customerId.value === lastParty.current) return;
    lastParty.current = customerId.value;
    const linked = linkedDocumentId.value ? documentWithId(linkedDocumentId.value).data : undefined;
    if (linked?.customerId === customerId.value) return;
    linkedDocumentId.value = '';
    dropCopiedRows();
  }, [customerId.value]);

  async function credit(document: AccountingDocument) {
    const left = await leftToCredit(document);
    // Another document may have been chosen by now.
    if (linkedDocumentId.value !== document.invoiceId) return;
    if (!left.ok) return toast(failureText(left), 'error');
    const typed = rows.value === copiedRows.current ? [] : rows.value;
    const hasOwnLines = linesFromRows(typed).length > 0;
    // Lines that were typed before are in the document's currency, too.
    if (hasOwnLines) return form.set({ ...partyOf(left.data), ...currencyValues(document) });
    const credited = creditValues(left.data);
    form.set({ ...credited, rows: withQuantities(credited.rows, typed) });
    copiedRows.current = rows.value;
  }

  return (
    <DocumentPicker
      dependsOn={customerId.value}
      {...picker}
      class="is-double"
      field={linkedDocumentId}
      only={{ customerId: customerId.value || undefined, status: LISTED_BUT_VOIDED }}
      offers={(document) =>
        isInForce(document) &&
        (!customerId.value || document.customerId === customerId.value) &&
        (offers?.(document) ?? true)
      }
      // Until the lines of the next one have come, those of the one before must not be credited to it.
      onChange={(id) => id && dropCopiedRows()}
      onPick={(document) => void credit(document)}
    />
  );
}
