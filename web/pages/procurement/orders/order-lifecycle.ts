import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import type { Failure } from '#core/request.ts';
import { actor, companyName, tenantId } from '#core/session/session-store.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { readStored } from '#core/storage.ts';
import { orderPath, savePurchaseOrder } from '#features/purchase-orders/order-requests.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { runRequest } from '#ui/run-request.ts';
import { toast } from '#ui/toast.tsx';
import { failedText, procErrText } from '../frame/failure-text.ts';
import { reloadPurchases, supplierOf } from '../frame/procurement-data.ts';
import { clonedOrder, supplierLetter } from './order-copies.ts';

const reload = { invalidate: reloadPurchases };

const post = ({ purchaseOrderId }: PurchaseOrder, step: string, body: object) =>
  tenantApi.post(`${orderPath(purchaseOrderId)}/${step}`, body);

/** Words a refusal for lack of rights with the verb of what was tried. */
function ownersOnly(verb: string, swahiliVerb: string) {
  return (failure: Failure) =>
    failure.status === 403
      ? lang(
          `Only owners, admins and directors can ${verb} a PO`,
          `Wamiliki, wasimamizi na wakurugenzi pekee wanaweza ${swahiliVerb} oda`,
        )
      : failedText(failure);
}

function deleteFailure(failure: Failure): string {
  if (failure.status === 409) return lang('Cannot delete: ', 'Haiwezi kufutwa: ') + procErrText(failure);
  return ownersOnly('delete', 'kufuta')(failure);
}

export function approvePO(order: PurchaseOrder) {
  return runRequest({
    request: () => post(order, 'approve', { tenantId: tenantId(), approvedByUserId: actor.value?.userId }),
    success: lang('PO approved', 'Oda imeidhinishwa'),
    failure: failedText,
    reload,
  });
}

async function emailOrder(order: PurchaseOrder, to: string): Promise<void> {
  const letter = supplierLetter(order, readStored('vexla_company_name') || companyName() || 'Vexla');
  const result = await tenantApi.post('/messaging/send', { tenantId: tenantId(), channel: 'email', to, ...letter });
  if (result.ok) return toast(lang('PO sent to supplier', 'Oda imetumwa kwa msambazaji'));
  const lead = lang(
    'PO marked as sent, but not e-mailed: ',
    'Oda imewekwa kuwa imetumwa, lakini barua pepe haikwenda: ',
  );
  toast(lead + procErrText(result), 'error');
}

export async function sendPOToSupplier(order: PurchaseOrder): Promise<void> {
  const book = await suppliers.load();
  if (!book.ok)
    return toast(lang('Failed to load suppliers: ', 'Imeshindwa kupakia wasambazaji: ') + procErrText(book), 'error');
  const email = supplierOf(order)?.email;
  if (!email) {
    const message = lang(
      'Supplier has no email address. Add email in supplier settings first.',
      'Msambazaji hana barua pepe. Iongeze kwanza kwenye taarifa zake.',
    );
    return toast(message, 'error');
  }
  const number = order.purchaseOrderNumber;
  const isMarked = await runRequest({
    confirm: { message: lang(`Send PO ${number} to ${email}?`, `Tuma oda ${number} kwa ${email}?`), danger: false },
    request: () => post(order, 'send', { tenantId: tenantId() }),
    failure: failedText,
    reload,
  });
  if (isMarked) await emailOrder(order, email);
}

export function clonePO(order: PurchaseOrder) {
  const message = lang(
    `Clone PO ${order.purchaseOrderNumber}? A new draft PO will be created with the same supplier and line items.`,
    `Nakili oda ${order.purchaseOrderNumber}? Rasimu mpya itaundwa kwa msambazaji na bidhaa zilezile.`,
  );
  return runRequest({
    confirm: { message, danger: false },
    request: () => savePurchaseOrder(clonedOrder(order)),
    success: lang('PO cloned successfully', 'Oda imenakiliwa'),
    failure: failedText,
  });
}

export function cancelPO(order: PurchaseOrder) {
  return runRequest({
    confirm: lang('Cancel this purchase order?', 'Ghairi oda hii ya manunuzi?'),
    request: () => post(order, 'cancel', {}),
    success: lang(
      'PO cancelled — reinstate it any time from the row action or Trash',
      'Oda imeghairiwa — unaweza kuirejesha wakati wowote kutoka kwenye safu yake au Tupioni',
    ),
    failure: ownersOnly('cancel', 'kughairi'),
    reload,
  });
}

export function reinstatePO(order: PurchaseOrder) {
  return runRequest({
    confirm: {
      message: lang('Reinstate this cancelled purchase order?', 'Rejesha oda hii iliyoghairiwa?'),
      danger: false,
    },
    request: () => post(order, 'restore', { reinstate: true }),
    success: lang('PO reinstated', 'Oda imerejeshwa'),
    failure: ownersOnly('reinstate', 'kurejesha'),
    reload,
  });
}

export function deletePO({ purchaseOrderId }: PurchaseOrder) {
  return runRequest({
    confirm: lang(
      'Move this purchase order to Trash? You can restore it from the Trash tab.',
      'Peleka oda hii Tupioni? Unaweza kuirudisha kutoka kichupo cha Tupio.',
    ),
    request: () => tenantApi.delete(orderPath(purchaseOrderId)),
    success: lang('Moved to Trash', 'Imepelekwa Tupioni'),
    failure: deleteFailure,
    reload,
  });
}

export function restorePO(order: PurchaseOrder) {
  return runRequest({
    request: () => post(order, 'restore', { reinstate: true }),
    success: lang('PO restored', 'Oda imerudishwa'),
    failure: ownersOnly('restore', 'kurudisha'),
    reload,
  });
}

export function purgePO({ purchaseOrderId }: PurchaseOrder) {
  return runRequest({
    request: () => tenantApi.delete(orderPath(purchaseOrderId), undefined, { query: { permanent: 1 } }),
    success: lang('PO deleted forever', 'Oda imefutwa kabisa'),
    failure: deleteFailure,
    reload,
  });
}
