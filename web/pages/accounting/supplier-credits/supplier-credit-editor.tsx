/*
 * Opens the document editor for a new supplier credit, either blank or started from a bill. The
 * head picks the supplier and the bill being credited, and the foot takes the reason. The foot
 * also watches the rows: once one of them is a stocked item, it points the user to the inventory
 * return, because the credit by itself does not move goods.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { isItemRow, type ItemRow } from '#features/line-sheet/sheet-row.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { isExpenseMirrorBill } from '../bills/bill-book.ts';
import { CreditedDocumentField, creditValues } from '../documents/credited-document.tsx';
import { openDocumentEditor } from '../documents/document-editor.tsx';
import { type DocumentForm, documentValues } from '../documents/document-values.ts';
import { purchaseSheet, SupplierField, SupplierNumberField } from '../purchases/purchase-fields.tsx';

/**
 * Bills that isExpenseMirrorBill recognises are kept out of the choice. The credited bill's field
 * takes the whole form, while the others get by with the fields they edit.
 */
function CreditHead({ form }: { form: DocumentForm }) {
  const { fields } = form;
  return (
    <>
      <SupplierField id="vc_vendorId" fields={fields} />
      <CreditedDocumentField
        id="vc_billId"
        form={form}
        documentType="bill"
        offers={(bill) => !isExpenseMirrorBill(bill)}
        label={lang('Credited Bill', 'Bili Inayopunguzwa')}
        noMatch={lang('No bills found', 'Hakuna bili iliyopatikana')}
      />
      <DateField id="vc_date" field={fields.issueDate} label={lang('Credit Date', 'Tarehe ya Krediti')} required />
      <SupplierNumberField id="vc_ref" field={fields.referenceNumber} label={lang('Credit #', 'Namba ya Krediti')} />
      <DocumentCurrencyFields prefix="vc" fields={fields} />
    </>
  );
}

/** A bill for an order does not tell the kind of its items, but it books what came into stock to an account of its own. */
const isStocked = ({ accountCode, ...item }: ItemRow['facts']) =>
  holdsStock(item) || accountCode === ACCOUNT.goodsReceivedNotInvoiced;

/** The credit takes back the money alone. Inventory's return does that too, and takes the goods off the shelf. */
function CreditFoot({ form }: { form: DocumentForm }) {
  // The first stocked row is enough, since there is one notice with one link. With a service, then
  // stocked product A, then stocked product B, the link carries A. A row without a product id is
  // passed over, because the link is built from that id.
  const goods = form.fields.rows.value.find((row) => isItemRow(row) && row.facts.productId && isStocked(row.facts));
  // The second isItemRow test is for the type: find returns the general row type, whose facts
  // cannot be read until it is narrowed. Without a match itemId is undefined and no notice is
  // drawn.
  const itemId = goods && isItemRow(goods) ? goods.facts.productId : undefined;
  return (
    <>
      {itemId && (
        <Notice>
          {lang(
            'This credit leaves your stock as it is. When goods go back to the supplier, use ',
            'Krediti hii haibadilishi stoki yako. Bidhaa zikirudi kwa msambazaji, tumia ',
          )}
          <a href={moduleLink('inventory', { return: itemId })}>
            {lang('Return to supplier', 'Rudisha kwa msambazaji')}
          </a>
          {lang(': it records both.', ': inarekodi vyote viwili.')}
        </Notice>
      )}
      <TextAreaField field={form.fields.notes} label={WORDS.reason()} rows={3} />
    </>
  );
}

/**
 * Values from the bill are laid over the blank ones, so a field that creditValues leaves out keeps
 * its default. Without a bill the spread adds nothing and the form starts empty.
 */
export function openNewVendorCreditModal(bill?: AccountingDocument) {
  return openDocumentEditor({
    documentType: 'vendor_credit',
    id: 'newVendorCreditModal',
    prefix: 'vc',
    title: lang('New Supplier Credit', 'Krediti Mpya ya Msambazaji'),
    initial: { ...documentValues(), ...(bill && creditValues(bill)) },
    sheet: purchaseSheet('vcLines'),
    Head: CreditHead,
    Foot: CreditFoot,
    // There is a single way to save, and it names no status, so a credit is not offered as a draft
    // here.
    saveChoices: () => [
      {
        label: lang('Save Supplier Credit', 'Hifadhi Krediti'),
        success: () => lang('Supplier credit recorded.', 'Krediti ya msambazaji imerekodiwa.'),
      },
    ],
    // The credit belongs where the bill was booked.
    fromLinked: ({ branchId, projectId }) => ({ branchId, projectId }),
    failure: lang('Failed to save supplier credit.', 'Imeshindwa kuhifadhi krediti ya msambazaji.'),
  });
}
