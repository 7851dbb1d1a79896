/*
 * Carries out the steps a purchase order can go through from the screens: approving, sending,
 * cloning, cancelling, reinstating, and moving to, out of or through Trash. Most functions hand
 * runRequest a request with its success and failure words, and a question where one is asked
 * first. Sending takes a longer path: it reads the supplier book and the order, asks, marks the
 * order as sent, and only then e-mails it. The failure helpers at the top turn a refused request
 * into words that fit the action tried.
 */
import { isInTheBooks } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import type { Failure } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { companyName } from '#core/session/session-store.ts';
import { readStored } from '#core/storage/storage.ts';
import { failedText, orderUnread, procErrText } from '#features/purchase-orders/failure-text.ts';
import {
  approvePurchaseOrder,
  createPurchaseOrder,
  readPurchaseOrder,
} from '#features/purchase-orders/order-requests.ts';
import { supplierOf } from '#features/purchase-orders/order-supplier.ts';
import { sendingNotes } from '#features/purchase-orders/sending-notes.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { clonedOrder, supplierLetter } from './order-copies.ts';

/**
 * Shared by reinstatePO and restorePO, so a cancelled order and one in Trash go through the same
 * call with the same body. A change here affects both.
 */
const reinstate = (order: PurchaseOrder) =>
  companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/restore', {
    params: order,
    body: { reinstate: true },
    bare: true,
  });

/**
 * The query alone separates the two kinds of removal: deletePO passes an empty one to move the
 * order to Trash, purgePO passes permanent: 1 to delete it for good.
 */
const remove = (order: PurchaseOrder, query: { permanent?: 1 }) =>
  companyData.call('DELETE /procurement/purchase-orders/:purchaseOrderId', { params: order, query, bare: true });

/** Words a refusal for lack of rights with the verb of what was tried. */
function ownersOnly(verb: string, swahiliVerb: string) {
  // Returns a function, because the verb is known when the action is set up and the failure only
  // later. With "cancel" and status 403 the text is "Only owners, admins and directors can cancel
  // a PO"; other failures keep their usual words.
  return (failure: Failure) =>
    failure.status === 403
      ? lang(
          `Only owners, admins and directors can ${verb} a PO`,
          `Wamiliki, wasimamizi na wakurugenzi pekee wanaweza ${swahiliVerb} oda`,
        )
      : failedText(failure);
}

/**
 * Used for both moving to Trash and deleting forever.
 */
function deleteFailure(failure: Failure): string {
  // A 409 means the order's present state stands in the way, so the reason from the failure is
  // shown after the lead. It must be caught here, as ownersOnly gives special words to 403 alone.
  if (failure.status === 409) return lang('Cannot delete: ', 'Haiwezi kufutwa: ') + procErrText(failure);
  return ownersOnly('delete', 'kufuta')(failure);
}

/**
 * Asks nothing first; the request starts straight from the click.
 */
export function approvePO(order: PurchaseOrder) {
  return runRequest({
    request: () => approvePurchaseOrder(order),
    success: lang('PO approved', 'Oda imeidhinishwa'),
    failure: failedText,
  });
}

/**
 * Runs only after the order has been marked as sent. It reports its own outcome in a toast and
 * returns nothing, so the caller cannot tell whether the e-mail went out.
 */
async function emailOrder(order: PurchaseOrder, to: string): Promise<void> {
  // The signature is the stored company name if there is one, then the session's, then a fixed
  // name, so the letter is never unsigned.
  const letter = supplierLetter(order, readStored('vexla_company_name') || companyName() || 'Vexla');
  const body = { channel: 'email', to, ...letter } as const;
  const result = await saveOnce(() => companyData.call('POST /messaging/send', { body, sends: true }));
  if (result.ok) return toast(lang('PO sent to supplier', 'Oda imetumwa kwa msambazaji'));
  const lead = lang(
    'PO marked as sent, but not e-mailed: ',
    'Oda imewekwa kuwa imetumwa, lakini barua pepe haikwenda: ',
  );
  // The mark is already set and is not taken back here. The text says so first, so that the user
  // knows the e-mail is the part that is missing.
  toast(lead + procErrText(result), 'error');
}

/** The supplier gets the order as it stands, which a colleague may have corrected since the list was read. */
export async function sendPOToSupplier({ purchaseOrderId }: PurchaseOrder): Promise<void> {
  // Both reads start together, and both are needed: the book for the e-mail address, the order for
  // the letter. When forDialog gives nothing back, sending ends without a message.
  const loaded = await forDialog(Promise.all([suppliers.load(), readPurchaseOrder(purchaseOrderId)]));
  if (!loaded) return;
  const [book, read] = loaded;
  // If both reads failed, only this message appears, because the function returns before it looks
  // at the order.
  if (!book.ok)
    return toast(lang('Failed to load suppliers: ', 'Imeshindwa kupakia wasambazaji: ') + procErrText(book), 'error');
  if (!read.ok) return toast(orderUnread(read), 'error');
  // From here on only the order just read counts; the listed one served for its id alone.
  const order = read.data;
  const email = supplierOf(order)?.email;
  // Checked before the question is asked, so an order is not marked as sent when there is no
  // address to send it to.
  if (!email) {
    const message = lang(
      'Supplier has no email address. Add email in supplier settings first.',
      'Msambazaji hana barua pepe. Iongeze kwanza kwenye taarifa zake.',
    );
    return toast(message, 'error');
  }
  const number = order.purchaseOrderNumber;
  const question = lang(`Send PO ${number} to ${email}?`, `Tuma oda ${number} kwa ${email}?`);
  // Marks the order as sent but does not e-mail it. The notes go before the question, and trim
  // removes the space left over when there are none.
  const isMarked = await runRequest({
    confirm: { message: `${sendingNotes(order)} ${question}`.trim(), danger: false },
    request: () => companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/send', { params: order }),
    failure: failedText,
  });
  // The e-mail depends on the mark having succeeded. Turning the order round could send a supplier
  // an order that the books do not show as sent.
  if (isMarked) await emailOrder(order, email);
}

export function clonePO(order: PurchaseOrder) {
  const message = lang(
    `Clone PO ${order.purchaseOrderNumber}? A new draft PO will be created with the same supplier and line items.`,
    `Nakili oda ${order.purchaseOrderNumber}? Rasimu mpya itaundwa kwa msambazaji na bidhaa zilezile.`,
  );
  return runRequest({
    confirm: { message, danger: false },
    // Copies the order as it is read now, not as it was listed. A failed read is returned as the
    // outcome of the whole request, so it reaches failedText in the same way as a failed create.
    request: async () => {
      const read = await readPurchaseOrder(order.purchaseOrderId);
      return read.ok ? createPurchaseOrder(clonedOrder(read.data)) : read;
    },
    success: lang('PO cloned successfully', 'Oda imenakiliwa'),
    failure: failedText,
  });
}

export function cancelPO(order: PurchaseOrder) {
  // Chooses the wording only; the request is the same in both cases. An order already in the books
  // is told that what has come remains and can still be invoiced and paid.
  const question = isInTheBooks(order)
    ? lang(
        'Cancel the rest of this purchase order? What has come stays, and can still be invoiced and paid.',
        'Ghairi sehemu iliyobaki ya oda hii ya manunuzi? Zilizokwisha kuja zinabaki, na bado zinaweza kuandikiwa ankara na kulipwa.',
      )
    : lang('Cancel this purchase order?', 'Ghairi oda hii ya manunuzi?');
  return runRequest({
    confirm: question,
    request: () =>
      companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/cancel', {
        params: order,
        body: {},
        bare: true,
      }),
    success: lang(
      'PO cancelled — reinstate it any time from the row action or Trash',
      'Oda imeghairiwa — unaweza kuirejesha wakati wowote kutoka kwenye mstari wake au Tupioni',
    ),
    failure: ownersOnly('cancel', 'kughairi'),
  });
}

/**
 * Asks first, unlike restorePO, which makes the same call from Trash.
 */
export function reinstatePO(order: PurchaseOrder) {
  return runRequest({
    confirm: {
      message: lang('Reinstate this cancelled purchase order?', 'Rejesha oda hii iliyoghairiwa?'),
      danger: false,
    },
    request: () => reinstate(order),
    success: lang('PO reinstated', 'Oda imerejeshwa'),
    failure: ownersOnly('reinstate', 'kurejesha'),
  });
}

/**
 * The order can be brought back from Trash, and the question says so. The empty query is what
 * keeps this from being a permanent deletion.
 */
export function deletePO(order: PurchaseOrder) {
  return runRequest({
    confirm: lang(
      'Move this purchase order to Trash? You can restore it from the Trash tab.',
      'Hamishia oda hii Tupioni? Unaweza kuirejesha kutoka kichupo cha Tupio.',
    ),
    request: () => remove(order, {}),
    success: lang('Moved to Trash', 'Imehamishiwa Tupioni'),
    failure: deleteFailure,
  });
}

/**
 * Differs from reinstatePO in its words and in asking no question.
 */
export function restorePO(order: PurchaseOrder) {
  return runRequest({
    request: () => reinstate(order),
    success: lang('PO restored', 'Oda imerejeshwa'),
    failure: ownersOnly('restore', 'kurejesha'),
  });
}

/**
 * Has no confirmation of its own although the deletion is final. The Trash screen supplies the
 * question to its list, so another caller would have to ask before calling this.
 */
export function purgePO(order: PurchaseOrder) {
  return runRequest({
    request: () => remove(order, { permanent: 1 }),
    success: lang('PO deleted forever', 'Oda imefutwa kabisa'),
    failure: deleteFailure,
  });
}
