/*
 * Opens the shared document editor set up for credit notes, either for a new note, which may start
 * from an invoice, or for a stored one. Both entry points prepare the values and hand them to
 * `openCreditNoteEditor`, which adds the head, the foot and the save choice. The lines shown in
 * the editor pass through `creditedGoods` when the note is saved, so the tick for returned goods
 * takes effect there.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { offerRefund } from '#features/held-money/held-actions.tsx';
import { fetchInventoryItems } from '#features/item-catalogue/catalogue.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { CustomerField } from '../customers/customer-field.tsx';
import { CreditedDocumentField, creditValues } from '../documents/credited-document.tsx';
import { openDocumentEditor, type SaveChoice } from '../documents/document-editor.tsx';
import { type DocumentForm, type DocumentValues, documentValues } from '../documents/document-values.ts';
import { creditedGoods, hasGoods, putsGoodsBack } from './returned-goods.ts';

function CreditNoteHead({ form }: { form: DocumentForm }) {
  const { fields } = form;
  return (
    <>
      <CustomerField fields={fields} />
      <CreditedDocumentField
        id="cn_refInvoiceId"
        form={form}
        documentType="invoice"
        label={lang('Credited Invoice', 'Ankara Inayopunguzwa')}
        noMatch={lang('No invoices found', 'Hakuna ankara iliyopatikana')}
      />
      <DateField id="cn_date" field={fields.issueDate} label={lang('Credit Date', 'Tarehe ya Krediti')} required />
      <DocumentCurrencyFields prefix="cn" fields={fields} />
    </>
  );
}

function CreditReason({ form }: { form: DocumentForm }) {
  // The tick appears only when the lines hold goods. It shows what `putsGoodsBack` works out from
  // the values, not the raw `restocks`, which a click then sets outright.
  return (
    <>
      {hasGoods(form.values) && (
        <CheckboxField
          label={lang('Put the goods back into stock', 'Rudisha bidhaa kwenye stoki')}
          value={putsGoodsBack(form.values)}
          onChange={(restocks) => form.set({ restocks })}
        />
      )}
      <TextAreaField
        id="cn_reason"
        field={form.fields.notes}
        label={WORDS.reason()}
        rows={3}
        placeholder={lang('Goods returned, price corrected…', 'Bidhaa zimerudishwa, bei imesahihishwa…')}
      />
    </>
  );
}

/**
 * `stored` decides between editing and creating: it changes the title and the button, and is
 * passed on to the document editor. `initial` is given separately in both cases.
 */
function openCreditNoteEditor(
  initial: DocumentValues,
  stored?: AccountingDocument,
  afterwards?: SaveChoice['afterwards'],
) {
  return openDocumentEditor({
    documentType: 'credit_note',
    id: 'newCreditNoteModal',
    prefix: 'cn',
    title: stored
      ? lang('Edit Credit Note', 'Hariri Hati ya Krediti')
      : lang('New Credit Note', 'Hati Mpya ya Krediti'),
    stored,
    initial,
    sheet: { id: 'cnLines' },
    Head: CreditNoteHead,
    Foot: CreditReason,
    saveChoices: () => [
      {
        label: stored
          ? lang('Update Credit Note', 'Sasisha Hati ya Krediti')
          : lang('Save Credit Note', 'Hifadhi Hati ya Krediti'),
        success: ({ referenceNumber }) =>
          lang(`Credit note ${referenceNumber} saved.`, `Hati ya krediti ${referenceNumber} imehifadhiwa.`),
        afterwards,
      },
    ],
    // The lines are worked out from the values at the moment of saving, so a late change to the
    // tick or to a line is still counted.
    record: (values) => ({ lines: creditedGoods(values) }),
    // The credit, and any goods returned with it, belong where the sale was made, and to whoever made it.
    fromLinked: ({ branchId, warehouseId, projectId, salesPersonName }) => ({
      branchId,
      warehouseId,
      projectId,
      salesPersonName,
    }),
    failure: lang('Failed to save credit note.', 'Imeshindwa kuhifadhi hati ya krediti.'),
  });
}

/** `afterwards` answers with what it does once the note is saved, if it does anything. */
export function openNewCreditNoteModal(invoice?: AccountingDocument, afterwards?: () => Promise<unknown> | undefined) {
  // The invoice's values are laid over the defaults, so a field that `creditValues` leaves out
  // keeps its default. Without an invoice nothing is laid over them.
  const initial = { ...documentValues(), ...(invoice && creditValues(invoice)) };
  // A promise from `afterwards` takes the place of the refund offer. If it returns undefined, or
  // wasn't given, the refund is offered, unless the save came with a warning.
  return openCreditNoteEditor(
    initial,
    undefined,
    (saved, warning) => afterwards?.() ?? (warning ? undefined : offerRefund(saved)),
  );
}

/**
 * Refuses a voided note here as well as in the list, because the caller passes the current note,
 * which may have been voided since the list was loaded.
 */
export async function editCreditNote(note: AccountingDocument): Promise<void> {
  if (note.status === 'voided') {
    const refusal = lang(
      'A voided credit note cannot be edited.',
      'Hati ya krediti iliyobatilishwa haiwezi kuhaririwa.',
    );
    return toast(refusal, 'error');
  }
  // Goods that stayed away may come back after all. Their lines name them by their codes alone.
  const items = documentValues(note).restocks === false && (await forDialog(fetchInventoryItems()));
  // False means that no catalogue was needed, and editing goes on; undefined means that the wait
  // gave no result, and it ends quietly. A plain test for a falsy value would mix up the two.
  if (items === undefined) return;
  if (items && !items.ok) return toast(failureText(items), 'error');
  // The fetched items aren't passed on: the wait makes sure that the catalogue has been fetched
  // before the editor opens.
  void openCreditNoteEditor(documentValues(note), note);
}
