import { useEffect, useRef } from 'preact/hooks';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Resource } from '#core/requests/resource.ts';
import { currencyValues } from '#features/currency/document-currency-fields.tsx';
import { linesFromRows, rowsFromLines } from '#features/line-sheet/sheet-lines.ts';
import { DocumentPicker } from './document-picker.tsx';
import type { DocumentForm, DocumentValues } from './document-values.ts';

function partyOf({ invoiceId: linkedDocumentId, customerId, customerName }: AccountingDocument) {
  return { linkedDocumentId, customerId, customerName };
}

/** The whole document at its own rate, to be cut down to what is credited. */
export function creditValues(credited: AccountingDocument) {
  return { ...partyOf(credited), rows: rowsFromLines(credited.lines), ...currencyValues(credited) };
}

interface CreditedDocumentFieldProps {
  form: DocumentForm;
  documents: Resource<AccountingDocument[]>;
  id: string;
  label: string;
  noMatch: string;
}

/** The invoice that a credit note comes off, or the bill that a supplier credit does. */
export function CreditedDocumentField({ form, ...picker }: CreditedDocumentFieldProps) {
  const { customerId, linkedDocumentId, rows } = form.fields;
  const lastParty = useRef(customerId.value);
  const copiedRows = useRef<DocumentValues['rows']>(undefined);

  // One party's credit must not come off another's document.
  useEffect(() => {
    if (customerId.value === '' || customerId.value === lastParty.current) return;
    lastParty.current = customerId.value;
    const linked = picker.documents.data?.find(({ invoiceId }) => invoiceId === linkedDocumentId.value);
    if (linked?.customerId === customerId.value) return;
    linkedDocumentId.value = '';
    if (rows.value === copiedRows.current) rows.value = rowsFromLines();
  }, [customerId.value]);

  function credit(document: AccountingDocument) {
    const hasOwnLines = rows.value !== copiedRows.current && linesFromRows(rows.value).length > 0;
    form.set(hasOwnLines ? partyOf(document) : creditValues(document));
    if (!hasOwnLines) copiedRows.current = rows.value;
  }

  return (
    <DocumentPicker
      {...picker}
      class="is-double"
      field={linkedDocumentId}
      offers={(document) => isInForce(document) && (!customerId.value || document.customerId === customerId.value)}
      offersKey={customerId.value}
      onPick={credit}
    />
  );
}
