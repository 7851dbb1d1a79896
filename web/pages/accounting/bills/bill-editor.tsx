/*
 * Describes a bill to the shared document editor and opens that editor for a new or a stored bill.
 * The description carries the first values, the fields above and below the lines, the save choices
 * and the check that runs before saving. Editing first turns away bills that are paid or voided,
 * then fetches the accounts of the lines, and only then opens the editor. The due date follows the
 * bill date until it is set by hand.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays } from '#contract/calendar-day.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { lang } from '#core/language.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { linesFromRows } from '#features/line-sheet/sheet-lines.ts';
import { isItemRow } from '#features/line-sheet/sheet-row.ts';
import { ProjectField } from '#features/projects/project-field.tsx';
import { createBillCheck } from '#features/suppliers/earlier-bill.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { type EditorDescription, openDocumentEditor, type SaveChoice } from '../documents/document-editor.tsx';
import { statusBadge } from '../documents/document-labels.ts';
import { type DocumentForm, type DocumentValues, documentValues } from '../documents/document-values.ts';
import { fetchWithLineAccounts, withLineAccounts } from '../purchases/posted-account.ts';
import { purchaseSheet, SupplierField, SupplierNumberField } from '../purchases/purchase-fields.tsx';

const USUAL_DAYS_TO_PAY = 30;

/**
 * An empty bill date comes back as it is and never reaches addDays. A bill of 1 March is due on 31
 * March.
 */
const usualDueDate = (billDate: string) => billDate && addDays(billDate, USUAL_DAYS_TO_PAY);

function BillHead({ form: { fields } }: { form: DocumentForm }) {
  // Worked out while rendering, so it still belongs to the previous bill date when a new one is
  // picked. The comparison below relies on that.
  const usual = usualDueDate(fields.issueDate.value);
  /** A bill that comes late is due by its own day, unless another one was typed. */
  function moveDueDate(billDate: string) {
    // With a bill of 1 March due on 31 March, moving the bill to 11 March moves the due date to 10
    // April. Had 15 March been typed as the due date, it would stay. Clearing the bill date
    // changes nothing.
    if (billDate && fields.dueDate.value === usual) fields.dueDate.value = usualDueDate(billDate);
  }
  return (
    <>
      <SupplierField id="bill_vendorId" fields={fields} />
      <DateField
        id="bill_date"
        field={fields.issueDate}
        label={lang('Bill Date', 'Tarehe ya Bili')}
        required
        onChange={moveDueDate}
      />
      <DateField id="bill_dueDate" field={fields.dueDate} label={lang('Due Date', 'Tarehe ya Mwisho')} />
      <SupplierNumberField id="bill_ref" field={fields.referenceNumber} label={lang('Bill #', 'Namba ya Bili')} />
      <DocumentCurrencyFields prefix="bill" fields={fields} />
      <ProjectField id="bill_projectId" field={fields.projectId} />
    </>
  );
}

/**
 * Stands alone as the foot of a stored bill, and below the stock notice in that of a new one.
 */
function BillNotes({ form }: { form: DocumentForm }) {
  return <TextAreaField id="bill_notes" field={form.fields.notes} label={WORDS.notes()} rows={3} />;
}

/** A bill books a debt and a cost. Goods come in by their receipt, which a new company may not know. */
function NewBillFoot({ form }: { form: DocumentForm }) {
  // A row counts only when a product was picked for it and that product is of a kind that holds
  // stock. Free text and services do not bring up the notice.
  const namesStock = form.fields.rows.value.some(
    (row) => isItemRow(row) && row.facts.productId && holdsStock(row.facts),
  );
  return (
    <>
      {namesStock && (
        <Notice>
          {lang(
            'A bill does not add to your stock. If there is a purchase order, record the invoice there instead. If not, add the goods in Inventory.',
            'Bili haiongezi stoki yako. Kama kuna oda ya manunuzi, andika ankara huko, si hapa. Kama hakuna, ongeza bidhaa kwenye Stoki.',
          )}
        </Notice>
      )}
      <BillNotes form={form} />
    </>
  );
}

/**
 * The return type demands at least one choice, so the editor cannot be left without a way to save.
 */
function saveChoices(stored: AccountingDocument | undefined): [...SaveChoice[], SaveChoice] {
  // Carries no status, unlike the two below, so this choice by itself asks for no change of
  // status.
  const update: SaveChoice = {
    label: lang('Update Bill', 'Sasisha Bili'),
    success: () => lang('Bill updated.', 'Bili imesasishwa.'),
  };
  const draft: SaveChoice = {
    label: lang('Save as Draft', 'Hifadhi kama Rasimu'),
    status: 'draft',
    success: () => lang('Bill saved as a draft.', 'Bili imehifadhiwa kama rasimu.'),
  };
  const record: SaveChoice = {
    label: stored ? lang('Save as Received', 'Hifadhi kama Imepokelewa') : lang('Save Bill', 'Hifadhi Bili'),
    status: 'received',
    success: () => lang('Bill recorded.', 'Bili imerekodiwa.'),
  };
  // A new bill can be kept as a draft or recorded. A stored draft can be recorded or just updated,
  // and a bill past that stage can only be updated, which keeps it from being turned back into a
  // draft here.
  if (!stored) return [draft, record];
  return stored.status === 'draft' ? [record, update] : [update];
}

function blankBill(): DocumentValues {
  // The due date is derived from the issue date that the blank values already hold, so both start
  // out in step.
  const values = documentValues();
  return { ...values, dueDate: usualDueDate(values.issueDate) };
}

/** The bill as a kind of document. The editor of a recurring bill builds on it, and may give it an expense. */
export function billEditor(stored?: AccountingDocument): EditorDescription {
  // Made once for each editor description, so repeated attempts to save go through the same check.
  const mayRecordBill = createBillCheck();
  return {
    documentType: stored?.documentType ?? 'bill',
    id: 'newBillModal',
    prefix: 'bill',
    title: stored ? lang('Edit Bill', 'Hariri Bili') : lang('New Bill', 'Bili Mpya'),
    stored,
    initial: stored ? documentValues(stored) : blankBill(),
    read: fetchWithLineAccounts,
    sheet: purchaseSheet('billLines'),
    Head: BillHead,
    Foot: stored ? BillNotes : NewBillFoot,
    saveChoices: () => saveChoices(stored),
    // The document as a whole takes the account of its first line. Without lines the code is
    // undefined.
    record: ({ rows }) => ({ accountCode: linesFromRows(rows)[0]?.accountCode }),
    maySave: async ({ status, referenceNumber, customerId = '', customerName = '' }) => {
      // A recorded bill that keeps its number was checked before, and asking again would only
      // repeat the question. A stored draft does not count as known, because saving a draft skips
      // the check: its number is first looked at when it is recorded.
      const isKnown = stored && stored.status !== 'draft' && stored.referenceNumber === referenceNumber;
      if (isKnown || status === 'draft') return true;
      // The id of the stored bill goes along so that the check can tell this bill from the others.
      return mayRecordBill({
        invoiceId: stored?.invoiceId,
        referenceNumber: referenceNumber ?? '',
        customerId,
        customerName,
      });
    },
    failure: lang('Failed to save bill.', 'Imeshindwa kuhifadhi bili.'),
  };
}

/** Once its payments are gone, a bill that was typed wrong can be put right and paid again. */
function refuseToEdit({ status, invoiceId }: AccountingDocument): void {
  // The module is loaded only on a click. If it does not arrive, the optional call does nothing.
  const run = async () => (await forDialog(import('../payments/delete-payments.ts')))?.deletePaymentOf(invoiceId);
  // Only a paid bill gets the button. For a voided one this is false, which becomes undefined in
  // the call below.
  const wayOn = status === 'paid' && { action: { label: lang('Delete payments', 'Futa malipo'), run } };
  const swahili = `Bili hii ${statusBadge(status).label.toLowerCase()}, haiwezi kuhaririwa.`;
  toast(lang(`A ${status} bill cannot be edited.`, swahili), 'error', wayOn || undefined);
}

export function openNewBillModal() {
  return openDocumentEditor(billEditor());
}

export async function editBill(bill: AccountingDocument): Promise<void> {
  // Comes before the fetch, so a bill that cannot be edited costs no request.
  if (bill.status === 'paid' || bill.status === 'voided') return refuseToEdit(bill);
  // The editor needs the account of each line. When nothing comes back, no editor opens, rather
  // than one with incomplete lines.
  const whole = await forDialog(withLineAccounts(bill));
  if (whole) void openDocumentEditor(billEditor(whole));
}
