/*
 * Runs for its effects on import: it puts the messaging openers and a few helpers on the global
 * object, where code that does not import them can call them by name.
 */
import { showSection } from '#core/page-navigation.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { installLeadView } from '#features/lead-view/lead-view.ts';
import { toast } from '#ui/toast.tsx';
import { addEmailRecipient, prefillMsgEmail } from '../email/recipients.ts';
import {
  openComposeSmsModal,
  openEmailAutomation,
  openMsgImportContacts,
  openNewCampaignModal,
  openNewTemplateModal,
  openSenderIdConfig,
  openSendNotificationModal,
} from './openers.ts';

installLeadView(({ email = '', name = '' }) => prefillMsgEmail(email, name));

// The shorthand keys are the global names themselves, so renaming an imported function here also
// renames what outside callers must use.
Object.assign(globalThis, {
  switchTab: showSection,
  openComposeSmsModal,
  openEmailAutomation,
  openMsgImportContacts,
  openNewCampaignModal,
  openNewTemplateModal,
  openSenderIdConfig,
  openSendNotificationModal,
  openCampaignDetail: async (campaignId: string) =>
    (await import('../campaigns/campaign-detail.tsx')).openCampaignDetail(campaignId),
  addEmailRecipient,
  prefillMsgEmail,
  // Leaving out the second argument gives an error toast.
  _msgToast: (message: string, ok?: boolean) => toast(message, ok ? 'success' : 'error'),
  _msgTenantId: tenantId,
  _msgUserId: actingUserId,
});
