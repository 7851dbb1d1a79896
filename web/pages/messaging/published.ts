/*
 * Gathers the functions and values that the page declaration hands over through published, some of
 * them under other names than they have at home.
 */
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export { showSection as switchTab } from '#core/page-navigation.ts';
export { actingUserId as _msgUserId, tenantId as _msgTenantId } from '#core/session/session-store.ts';
export { prefillMsgEmail } from './email/email-form.tsx';
export { addEmailRecipient } from './email/recipients.ts';
export {
  openComposeSmsModal,
  openEmailAutomation,
  openMsgImportContacts,
  openNewCampaignModal,
  openNewTemplateModal,
  openSenderIdConfig,
  openSendNotificationModal,
} from './frame/openers.ts';

/**
 * Resolves to undefined when forDialog yields no module, instead of throwing on the missing
 * export.
 */
export async function openCampaignDetail(campaignId: string) {
  return (await forDialog(import('./campaigns/campaign-detail.tsx')))?.openCampaignDetail(campaignId);
}

/**
 * Leaving out ok counts as failure: _msgToast('Saved') shows an error toast, _msgToast('Saved',
 * true) a success one.
 */
export const _msgToast = (message: string, ok?: boolean) => toast(message, ok ? 'success' : 'error');
