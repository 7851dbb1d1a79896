/*
 * Fills an invoice's order reference, either with free text or by linking one of the customer's
 * open quotations. Choosing a quotation loads it along with the catalogue items, then merges its
 * values into the form unless something newer has happened meanwhile. Typing clears
 * convertedFromQuoteId, so free text and a link never stand together. The form holds the link
 * itself, while a ref in the hook remembers the latest request and the customer it was made for.
 */
import { useEffect, useRef } from 'preact/hooks';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { currencyValues } from '#features/currency/document-currency-fields.tsx';
import { fetchInventoryItems, fetchItemsOf } from '#features/item-catalogue/catalogue.ts';
import { withKnownItems } from '#features/line-sheet/catalogue-pricing.ts';
import { rowsFromLines } from '#features/line-sheet/sheet-lines.ts';
import { isItemRow, type SheetRow } from '#features/line-sheet/sheet-row.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import { Combobox } from '#ui/form/options/combobox.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { useOptionSource } from '#ui/form/options/use-option-source.ts';
import { useControl } from '#ui/form/use-control.ts';
import { statusBadge } from '../documents/document-labels.ts';
import { fetchDocument, fetchDocuments } from '../documents/document-requests.ts';
import type { DocumentForm, DocumentValues } from '../documents/document-values.ts';

/**
 * Put in front of the reference in orderNumber, and cut off by its length for display: 'QT:Q-7' is
 * shown as 'Q-7'.
 */
const QUOTATION_MARK = 'QT:';

/** What an invoice takes from the quotation that it fulfils. The prices mean nothing without their currency and rate. */
export function valuesFromQuotation(quotation: AccountingDocument): Partial<DocumentValues> {
  // Without lines the result has no rows key and no currency values, so the rows, currency and
  // rate already in the form survive the merge. Empty terms are likewise left out, whereas subject
  // falls back to the notes and then to an empty string.
  const { invoiceId, referenceNumber, subject, notes, termsAndConditions, lines } = quotation;
  return {
    convertedFromQuoteId: invoiceId,
    orderNumber: QUOTATION_MARK + (referenceNumber || invoiceId),
    subject: subject || notes || '',
    ...(termsAndConditions && { termsAndConditions }),
    ...(lines.length > 0 && { rows: withKnownItems(rowsFromLines(lines)), ...currencyValues(quotation) }),
  };
}

/** Each kind is asked for alone, so that other documents, however many, never push an open quotation off the list. */
async function openQuotations(customerId: string) {
  // Without a customer the list is empty and no request is sent.
  if (!customerId) return succeed<Option[]>([]);
  const only = { customerId, includeLines: 0 } as const;
  const [own, others] = await Promise.all([fetchDocuments('estimate', only), fetchDocuments('quotation', only)]);
  if (!own.ok) return own;
  // Invoiced and voided quotations can no longer be linked. The customer is compared here as well
  // as in the request.
  const isOpen = (quotation: AccountingDocument) =>
    quotation.customerId === customerId && !['invoiced', 'voided'].includes(quotation.status);
  return mapResult(others, (quotations) =>
    [...own.data, ...quotations].filter(isOpen).map((quotation) => ({
      value: quotation.invoiceId,
      label: quotation.referenceNumber || quotation.invoiceId,
      sub: dotted(statusBadge(quotation.status).label, quotation.subject),
      aside: formatMoney(quotation.totalAmount, quotation.currencyCode),
      group: lang('Linked Quotations', 'Nukuu za Mteja'),
    })),
  );
}

/** The lines that were begun since, whatever stood in the others. */
function begunSince(before: readonly SheetRow[], rows: readonly SheetRow[]): SheetRow[] {
  // Rows are matched by key and compared by name. If row a was 'Pen' and is now 'Ink', it counts
  // as begun since, as does a new row b named 'Cup'. A row a that is still 'Pen' does not, even if
  // its quantity changed, and nameless rows are dropped.
  const names = new Map(before.filter(isItemRow).map(({ key, name }) => [key, name]));
  return rows.filter((row) => isItemRow(row) && row.name.trim() && row.name !== names.get(row.key));
}

async function linkQuoteToInvoice(form: DocumentForm, quotationId: string, isWanted: () => boolean) {
  // Taken before the first await, as the base for telling what the user typed while the quotation
  // was loading.
  const before = form.values;
  const [quotation] = await Promise.all([fetchDocument(quotationId), fetchInventoryItems()]);
  // The items on the lines are awaited too, because valuesFromQuotation runs withKnownItems over
  // the rows.
  if (quotation.ok) await fetchItemsOf(quotation.data.lines);
  // This has to come after the last await. From here to form.set nothing yields, so the answer
  // cannot go stale, and an outdated request ends without even an error message.
  if (!isWanted()) return;
  if (!quotation.ok) return toast(lang('Could not load quotation.', 'Imeshindwa kupakia nukuu.'), 'error');
  // Only a subject or terms edited during loading appear here, and they win over the quotation's
  // because they are spread last.
  const { subject, termsAndConditions } = changedFields(before, form.values);
  const { rows, ...values } = valuesFromQuotation(quotation.data);
  // Quotation rows replace those that stood in the form before the request. Only rows begun during
  // loading are kept, after them.
  form.set({
    ...values,
    ...(rows && { rows: [...rows, ...begunSince(before.rows, form.values.rows)] }),
    ...(subject !== undefined && { subject }),
    ...(termsAndConditions !== undefined && { termsAndConditions }),
  });
  toast(lang('Quotation items loaded into invoice.', 'Bidhaa za nukuu zimewekwa kwenye ankara.'));
}

/** Links a quotation, unless another one, another customer or an order number was entered before it arrived. */
function useQuotationLink(form: DocumentForm) {
  const { orderNumber, convertedFromQuoteId, customerId } = form.fields;
  // Replaced as a whole and never mutated, since its identity tells whether a request is still the
  // latest.
  const asked = useRef({ quotationId: '', customerId: customerId.value });

  useEffect(() => {
    const before = asked.current;
    // An emptied customer changes nothing, so the comparison is with the last customer chosen: A,
    // empty, A keeps the link, while A, empty, B goes on to drop it.
    if (!customerId.value || customerId.value === before.customerId) return;
    // A new object also makes any request still under way for the former customer unwanted.
    asked.current = { quotationId: '', customerId: customerId.value };
    // One customer's quotation must not count as invoiced to another.
    const isLinked = before.quotationId !== '' && before.quotationId === convertedFromQuoteId.value;
    if (isLinked) form.set({ orderNumber: '', convertedFromQuoteId: '' });
  }, [customerId.value]);

  return async (quotationId: string) => {
    // A fresh object for each choice, so that even choosing the same quotation twice leaves only
    // the later request wanted.
    const request = { quotationId, customerId: customerId.value };
    const orderBefore = orderNumber.value;
    asked.current = request;
    await linkQuoteToInvoice(form, quotationId, () => asked.current === request && orderNumber.value === orderBefore);
  };
}

/** The customer's own order number, or one of their open quotations. */
export function OrderReferenceField({ form }: { form: DocumentForm }) {
  const { orderNumber, convertedFromQuoteId, customerId } = form.fields;
  const link = useQuotationLink(form);
  const source = useOptionSource({ options: useResource(() => openQuotations(customerId.value), [customerId.value]) });
  const count = source.all.length;
  // Used only while a quotation is linked. For a typed order number the slice would cut off real
  // characters.
  const reference = orderNumber.value.slice(QUOTATION_MARK.length);
  const look = {
    label: lang('Order Reference', 'Kumbukumbu ya Oda'),
    placeholder: lang('Order number or quotation', 'Namba ya oda au nukuu'),
    noMatch: customerId.value
      ? lang('No open quotations for this customer', 'Mteja huyu hana nukuu iliyo wazi')
      : lang('Select a customer first to see linked quotations', 'Chagua mteja kwanza kuona nukuu zake'),
    hint: count > 0 && !orderNumber.value && (
      <Text tone="accent">
        {lang(
          `📋 ${counted(count, 'quotation')} available — click to link`,
          `📋 Nukuu zilizopo: ${count} — bofya kuunganisha`,
        )}
      </Text>
    ),
  };
  const control = useControl({ ...look, id: 'inv_orderNumber', field: orderNumber });

  return (
    <FieldFrame of={look} control={control}>
      <Combobox
        of={look}
        attributes={control.attributes}
        source={source}
        text={
          convertedFromQuoteId.value ? lang(`📋 Linked: ${reference}`, `📋 Imeunganishwa: ${reference}`) : control.value
        }
        freeText
        onType={(text) => form.set({ orderNumber: text, convertedFromQuoteId: '' })}
        onChoose={({ value }) => void link(value)}
      />
    </FieldFrame>
  );
}
