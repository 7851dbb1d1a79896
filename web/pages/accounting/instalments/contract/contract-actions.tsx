/*
 * Runs the actions on a contract or receipt that need no form of their own or only a reason.
 * Reminding and reposting go straight through runRequest, while reversing a receipt, cancelling
 * and taking goods back first open a small dialog built on REASON_FORM. The requests themselves
 * are in instalment-requests; what is decided here is the wording, the starting values and what
 * counts as success.
 */
import type { ServedContract, ServedReceipt } from '#contract/accounting/instalment-requests.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { fail } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { callOff, postReversal, postToBooks, remind } from '../instalment-requests.ts';
import { isOutOfBooks } from '../receipt-columns.tsx';

/**
 * Spread first in each dialog, so a dialog can override a setting by naming it afterwards. `as
 * const` keeps "small" as a literal type instead of widening it to string.
 */
const REASON_FORM = { size: 'small', danger: true, messageId: 'csErr2' } as const;

/**
 * A function, so that the word is looked up when the form is drawn and not once at load.
 */
const reasonLabel = () => WORDS.reason();

/**
 * Takes the bare id, so both a collection row and a full contract can use it.
 */
export function remindBuyer(contractId: string) {
  return runRequest({
    request: () => remind(contractId),
    success: lang('Reminder sent.', 'Kikumbusho kimetumwa.'),
  });
}

/**
 * A request that went through does not yet mean that the books agree, so the payments in the
 * answer are checked before success is reported.
 */
export function retryPosting({ contractId }: ServedContract) {
  return runRequest({
    async request() {
      const result = await postToBooks(contractId);
      // When the request itself failed, `stuck` is false and the failed result is returned
      // unchanged, keeping its own error. Otherwise `find` stops at the first payment still out of
      // the books.
      const stuck = result.ok && result.data.payments.find(isOutOfBooks);
      // Turning a stuck payment into a failure keeps the success message from appearing; only that
      // first payment's error is reported, even if several are stuck.
      return stuck ? fail(stuck.accountingSync?.error ?? '') : result;
    },
    success: lang('The books are up to date.', 'Hesabu ziko sawa.'),
  });
}

/**
 * Has no fixed success text, unlike the other two dialogs, because a saved reversal can end in two
 * ways and onSaved must pick the message.
 */
export function reverseReceipt(receipt: ServedReceipt) {
  return openFormDialog({
    ...REASON_FORM,
    title: lang('Reverse receipt ', 'Futa risiti ') + receipt.receiptNumber,
    description: lang(
      'Use this for a bounced payment or a mistake. The money is taken back out of the books (Dr Receivables / Cr Cash) and the contract is recalculated.',
      'Tumia kwa malipo yaliyorudi au kosa. Pesa inaondolewa kwenye hesabu na mkataba unakokotolewa upya.',
    ),
    submitLabel: lang('Reverse', 'Futa'),
    initial: { reason: '' },
    submit: ({ reason }) => postReversal(receipt, reason),
    onSaved({ payment: { accountingSync } }) {
      // Every status but "reversal_required" counts as finished, and so does a receipt with no
      // accounting state at all. In the remaining case the receipt is reversed here but the books
      // still need correcting by hand, so the message is shown as an error.
      if (accountingSync?.status !== 'reversal_required') return toast(lang('Receipt reversed.', 'Risiti imefutwa.'));
      const lead = lang('Reversed here — correct it in the books: ', 'Imefutwa hapa — rekebisha kwenye hesabu: ');
      toast(lead + (accountingSync.error ?? ''), 'error');
    },
    body: ({ fields }) => <TextAreaField label={reasonLabel()} field={fields.reason} rows={2} />,
  });
}

/**
 * The description depends on whether money was received, since the consequences differ: with
 * nothing paid it speaks of a voided invoice, with 50000 paid it names that sum as held for the
 * buyer.
 */
export function cancelContract({ contractId, contractNumber, position }: ServedContract) {
  // A contract without a position is treated as unpaid and gets the voided invoice wording.
  const paid = position?.totalPaid ?? 0;
  const money = formatMoney(paid);
  return openFormDialog({
    ...REASON_FORM,
    title: lang(`Cancel ${contractNumber}`, `Ghairi ${contractNumber}`),
    description: paid
      ? lang(
          `For a sale that did not go ahead. The goods go back into stock, and the ${money} that was paid is held for the buyer, to be used or refunded.`,
          `Kwa mauzo ambayo hayakufanyika. Bidhaa zinarudi kwenye stoki, na ${money} zilizolipwa zinashikiliwa kwa ajili ya mnunuzi, zitumike au zirudishwe.`,
        )
      : lang(
          'For a sale that did not go ahead. Its invoice is voided and the goods go back into stock.',
          'Kwa mauzo ambayo hayakufanyika. Ankara yake inabatilishwa na bidhaa zinarudi kwenye stoki.',
        ),
    submitLabel: lang('Cancel contract', 'Ghairi mkataba'),
    initial: { reason: '' },
    // The form values are passed on whole, here just the reason; the second argument is what tells
    // this apart from a return of goods.
    submit: (values) => callOff(contractId, 'cancel', values),
    success: lang('Contract cancelled.', 'Mkataba umeghairiwa.'),
    body: ({ fields }) => <TextAreaField label={reasonLabel()} field={fields.reason} rows={2} />,
  });
}

/**
 * Restocking starts ticked if at least one item has a product id. With two items of which one has
 * an id, a single tick box covers the whole contract; with none, `restock` is sent as false.
 */
export function takeGoodsBack({ contractId, contractNumber, items }: ServedContract) {
  return openFormDialog({
    ...REASON_FORM,
    title: lang(`Take back the goods of ${contractNumber}`, `Rudisha bidhaa za ${contractNumber}`),
    description: lang(
      'This closes the contract. What was paid stays paid, and a credit note clears the balance.',
      'Hii inafunga mkataba. Kilicholipwa kinabaki, na hati ya krediti inafuta salio.',
    ),
    submitLabel: lang('Take goods back', 'Rudisha bidhaa'),
    initial: { reason: '', restock: items.some((item) => item.productId) },
    submit: (values) => callOff(contractId, 'return', values),
    success: lang('Goods returned; the contract is closed.', 'Bidhaa zimerudishwa; mkataba umefungwa.'),
    // The box is shown on the same test that sets the starting value of `restock`. The two must
    // stay alike, or a value the user cannot see could be sent as true.
    body: ({ fields }) => (
      <>
        <TextAreaField label={reasonLabel()} field={fields.reason} rows={2} />
        {items.some((item) => item.productId) && (
          <CheckboxField
            label={lang('Put the goods back into stock', 'Rudisha bidhaa kwenye stoki')}
            field={fields.restock}
          />
        )}
      </>
    ),
  });
}
