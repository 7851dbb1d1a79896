/*
 * Gathers the CRM's actions under one set of exported names. Many are passed on unchanged from
 * other modules, and some functions go out under a second name, such as sendSmsToLead for
 * openCrmSmsCompose. The rest are thin wrappers that fix an argument or reload a shared resource.
 */
import type { ListedLead } from '#contract/crm/people-requests.ts';
import { showSection } from '#core/page-navigation.ts';
import { connectGoogleToCrm } from '#features/google-contacts/connection.ts';
import { openBulkImportModal, openCrmEmailCompose, openCrmSmsCampaign } from './openers.ts';
import { activities, contacts, deals, groups, kindFilter, leads } from './records.ts';

export { disconnectGoogle as gcDisconnect } from '#features/google-contacts/connection.ts';
export { deleteActivity, toggleActivityComplete } from './activities/activity-actions.ts';
export {
  convertLeadToOpportunity,
  crmDeleteOne,
  crmOpenInAddressBook,
  deleteLead,
  openCrm360,
  sendCrmPersonMessage,
} from './contacts/people-actions.ts';
export {
  crmOpenSenderConfig,
  openBulkImportModal,
  openCrmEmailCompose,
  openCrmSmsCampaign,
  openCrmSmsCompose,
  openCrmSmsCompose as sendSmsToLead,
  openCrmWhatsAppCompose,
  openEditActivityModal,
  openNewActivityModal,
  openNewLeadModal,
  openNewOpportunityModal,
  openOpportunityDetail,
  openSmartGroupBuilder,
  viewLead,
} from './openers.ts';

export const switchTab = showSection;
/**
 * People are held in two resources, so both are read again, side by side.
 */
export const loadLeads = () => Promise.all([leads.reload(), contacts.reload()]);
export const loadOpportunities = () => deals.reload();
export const loadActivities = () => activities.reload();
export const grpLoadGroups = () => groups.reload();
export const openImportContactsModal = () => openBulkImportModal('contact');
export const openImportLeadsModal = () => openBulkImportModal('lead');
/**
 * The campaign dialog takes a list of groups, so the single id is wrapped in one.
 */
export const grpSendBulkSms = (groupId: string) => openCrmSmsCampaign([groupId]);
/**
 * The name comes from the groups in memory; if they aren't loaded or the id is unknown, only the
 * id is passed with a value.
 */
export const grpSendEmail = (groupId: string) =>
  openCrmEmailCompose({ groupId, groupName: groups.data?.find((group) => group.groupId === groupId)?.groupName });
export const gcConnectGoogle = () => connectGoogleToCrm('/crm/#google-contacts');

/**
 * The filter marks "no restriction" with an empty string, so 'all' is translated to that.
 */
export function setContactTypeFilter(kind: string): void {
  kindFilter.value = kind === 'all' ? '' : kind;
}

/**
 * Without a lead nothing happens, and the printing code isn't even loaded.
 */
export async function printLeadReport(lead?: ListedLead): Promise<void> {
  if (lead) await (await import('./contacts/lead-profile.ts')).printLead(lead);
}
