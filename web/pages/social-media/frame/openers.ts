/*
 * Opens the section's dialogs and sheets through dynamic imports, so a dialog's module is
 * requested when its opener is called, not when this one loads. Openers that go through forDialog
 * do nothing when it yields no module, hence the `?.`.
 */
import { forDialog } from '#ui/overlay/open-dialog.tsx';
export const smOpenPublishModal = async (day?: string) =>
  (await forDialog(import('../publishing/publish-sheet.tsx')))?.openPublishSheet(day);

export const smOpenConnectProfileModal = async () => (await import('../connections/connect.tsx')).openConnectDialog();

export const smOpenManageConnectionsModal = async () =>
  (await import('../connections/manage-connections.tsx')).openManageConnections();

export const smOpenWhatsAppCompose = async () => (await import('../whatsapp/send-message.tsx')).openWhatsAppCompose();

export const smOpenManageClients = async () => (await import('../agency/client-list.tsx')).openManageClients();

export const smViewPost = async (postId: string) =>
  (await forDialog(import('../posts/post-view.tsx')))?.openPost(postId);
