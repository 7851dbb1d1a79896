import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { taxKeptOn } from '#contract/accounting/held-money.ts';
import { inOrder } from '#contract/in-order.ts';
import { inShillings, roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, type Result, succeed } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { linesFromRows, rowsFromLines } from '#features/line-sheet/sheet-lines.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { accountingInQuery } from '../accounting-api.ts';
import { createDocument, editCurrent, leftToCredit } from './document-changes.ts';
import { fetchDocument, withLines } from './document-requests.ts';

/** A till's sale may wait for an administrator, who decides on its money too. */
export const isTillSale = ({ sourceModule = '', referenceNumber }: AccountingDocument) =>
  /^pos\b/i.test(sourceModule) || /^pos-/i.test(referenceNumber);

/** Tax that an invoice states itself is nobody's money. */
const paidOn = (document: AccountingDocument) => roundMoney(document.paidAmount - taxKeptOn(document));

const isPaid = (document: AccountingDocument) =>
  document.status !== 'voided' &&
  paidOn(document) > 0 &&
  ['invoice', 'bill', 'expense'].includes(document.documentType);

/** An expense takes its own payment along. Money on an invoice or a bill was somebody's, and must be accounted for. */
export const holdsMoney = (document: AccountingDocument) =>
  isPaid(document) && document.documentType !== 'expense' && !isTillSale(document);

/** What was paid on these documents: in their currency, or in shillings when they have several. */
function paidSum(documents: readonly AccountingDocument[]): string {
  const paid = documents.filter(isPaid);
  const [first] = paid;
  const isOneCurrency = paid.every(({ currencyCode }) => currencyCode === first?.currencyCode);
  return isOneCurrency
    ? formatMoney(sumBy(paid, paidOn), first?.currencyCode)
    : formatMoney(sumBy(paid, (document) => inShillings(paidOn(document), document)));
}

/** Follows the question before documents are voided or deleted. Empty when nothing was paid on them. */
export function paidNote(documents: readonly AccountingDocument[]): string {
  if (!documents.some(isPaid)) return '';
  const sum = paidSum(documents);
  return lang(` ${sum} was paid, and leaves the books with it.`, ` ${sum} zililipwa, na zitatoka vitabuni pamoja.`);
}

/** `received`: the money is really there, or with the supplier. `never`: the payment was recorded by mistake. */
export type PaidAnswer = 'received' | 'never';

interface PaidQuestion {
  title: string;
  /** Said first, as what the tax authority knows. */
  warning?: string;
  documents: readonly AccountingDocument[];
}

export function askAboutMoney({ title, warning, documents }: PaidQuestion): Promise<PaidAnswer | undefined> {
  const sum = paidSum(documents.filter(holdsMoney));
  const isSale = documents.every(({ documentType }) => documentType === 'invoice');
  const maybeSlip = isSale && documents.length === 1 && !warning;
  return openFormDialog<{ answer: PaidAnswer | '' }, PaidAnswer>({
    id: 'paidQuestionModal',
    size: 'small',
    title,
    description: [
      warning,
      lang(`${sum} was paid. What became of it?`, `${sum} zililipwa. Zilikwenda wapi?`),
      maybeSlip && lang('Correct a wrong sum by “Edit”.', 'Kiasi kikiwa na kosa, kirekebishe kwa “Hariri”.'),
    ]
      .filter(Boolean)
      .join(' '),
    submitLabel: lang('Continue', 'Endelea'),
    initial: { answer: '' },
    // Only a choice: what follows from it sends the requests.
    submit: ({ answer }) => (answer ? succeed(answer) : undefined),
    body: ({ fields }) => (
      <RadioField
        field={fields.answer}
        aria-label={lang('What became of the money', 'Pesa zilikwenda wapi')}
        required={lang('Choose what became of the money.', 'Chagua pesa zilikwenda wapi.')}
        layout="cards"
        options={[
          {
            value: 'received',
            label: isSale ? lang('We received it', 'Tulizipokea') : lang('The supplier has it', 'Msambazaji anazo'),
            sub: isSale
              ? lang(
                  'A credit note takes the sale back. The money stays held for the customer.',
                  'Hati ya krediti inafuta mauzo. Pesa zinabaki kwa ajili ya mteja.',
                )
              : lang(
                  'A supplier credit takes the purchase back. The money stays yours to use.',
                  'Krediti ya msambazaji inafuta manunuzi. Pesa zinabaki zako.',
                ),
          },
          {
            value: 'never',
            label: lang('It was never paid', 'Hazikuwahi kulipwa'),
            sub: lang('The payment is deleted first.', 'Malipo yanafutwa kwanza.'),
          },
        ]}
      />
    ),
  });
}

/** A save of its own: when they have come back, the next attempt must delete them again. */
export function deletePaymentsOf({ invoiceId }: AccountingDocument): Promise<Result> {
  const params = { invoiceId };
  return askOnce(() =>
    accountingInQuery.call('POST /accounting/invoices/:invoiceId/delete-payments', { params, body: {}, updates: true }),
  );
}

export async function bringPaymentsBack({ invoiceId, referenceNumber }: AccountingDocument): Promise<void> {
  // The reply may have been lost, and not the request.
  const current = await fetchDocument(invoiceId);
  if (current.ok ? !isInForce(current.data) : current.status === 404) return;
  const trash = await accountingInQuery.rows('GET /accounting/payment-trash', 'payments?');
  const [latest] = (trash.ok ? trash.data : [])
    .filter((entry) => entry.invoiceId === invoiceId)
    .toSorted((one, other) => inOrder(other.deletedAt, one.deletedAt));
  const params = { trashId: latest?.trashId ?? '' };
  const restored =
    latest &&
    (await askOnce(() =>
      accountingInQuery.call('POST /accounting/payment-trash/:trashId/restore', { params, body: {} }),
    ));
  if (restored?.ok) return;
  toast(
    lang(
      `The payments of ${referenceNumber} are in the Trash. Restore them from there.`,
      `Malipo ya ${referenceNumber} yako Tupioni. Yarejeshe kutoka hapo.`,
    ),
    'warning',
  );
}

/**
 * The payments go first, so that it does not matter what a server does with those of a voided document. When the rest
 * is then refused, they come back.
 */
export async function withoutPayments<Data>(
  document: AccountingDocument,
  request: (invoiceId: string) => Promise<Result<Data>>,
): Promise<Result<Data>> {
  const deleted = holdsMoney(document) ? await deletePaymentsOf(document) : undefined;
  if (deleted && !deleted.ok) return deleted;
  const done = await request(document.invoiceId);
  if (deleted && !done.ok) await bringPaymentsBack(document);
  return done;
}

/** For one document: writes its credit, to be looked over before it is saved. `afterwards` runs once it was. */
export function openCreditOf(
  listed: AccountingDocument,
  afterwards: () => Promise<unknown> | undefined,
): Promise<void> {
  return editCurrent(listed, async (document) => {
    const left = await forDialog(leftToCredit(document));
    if (!left) return undefined;
    if (!left.ok) return toast(failureText(left), 'error');
    if (document.documentType === 'invoice') {
      const { openNewCreditNoteModal } = await import('../credit-notes/credit-note-editor.tsx');
      void openNewCreditNoteModal(left.data, afterwards);
    } else {
      const { openNewVendorCreditModal } = await import('../supplier-credits/supplier-credit-editor.tsx');
      void openNewVendorCreditModal(left.data).then((saved) => saved && afterwards());
    }
  });
}

/** A credit for all that is left of the document, where it was issued. */
export async function creditInFull(listed: AccountingDocument): Promise<Result<AccountingDocument>> {
  const whole = await withLines(listed);
  const left = whole.ok ? await leftToCredit(whole.data) : whole;
  if (!left.ok) return left;
  const document = left.data;
  const { invoiceId, documentType, customerId, customerName, currencyCode, exchangeRate } = document;
  const { branchId, warehouseId, salesPersonName } = document;
  return createDocument({
    documentType: documentType === 'invoice' ? 'credit_note' : 'vendor_credit',
    linkedDocumentId: invoiceId,
    customerId,
    customerName,
    currencyCode,
    exchangeRate,
    branchId,
    warehouseId,
    salesPersonName,
    lines: linesFromRows(rowsFromLines(document.lines)),
  });
}
