import type { Id } from '#contract/hosting/billing.ts';
// The dialogs are fetched when first asked for, so that the lists stay light.
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export const openNewOrderModal = async () => void (await import('../orders/order-dialog.tsx')).openNewOrderModal();
export const openNewClientForm = async () => void (await import('../client/client-forms.tsx')).openNewClientForm();
export const openPurgeDormantModal = async () => (await import('../removal/purge-dialog.tsx')).openPurgeDormantModal();
export const showClient = async (id: Id, focus?: 'invoices') =>
  void (await forDialog(import('../client/client-drawer.tsx')))?.showClient(id, focus);
