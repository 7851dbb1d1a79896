/*
 * Opens the CRM's dialogs and loads their code only when one is asked for. Modules that import
 * this one therefore don't pull in every dialog, and a dialog may itself import from here, as the
 * deal dialogs do. Most openers pass the import through forDialog and call the dialog only if a
 * module comes back. The dialog's own promise is not awaited, so an opener finishes once the
 * dialog has been started, not when it is closed.
 */
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { EmailOptions } from './email/email-composer.tsx';
import type { BuilderStart } from './groups/smart-group-builder.tsx';
import type { PersonKind } from './records.ts';

export async function openNewLeadModal(kind?: PersonKind): Promise<void> {
  void (await forDialog(import('./contacts/new-person-dialog.tsx')))?.openNewPerson(kind);
}

export async function viewLead(leadId: string): Promise<void> {
  void (await forDialog(import('./contacts/lead-detail.tsx')))?.showLead(leadId);
}

export async function openBulkImportModal(kind?: string): Promise<void> {
  // Both modules are fetched side by side; the records are needed later, for the filter set in
  // onDone.
  const [{ openContactImport }, { kindFilter }] = await Promise.all([
    import('#widgets/contact-import/contact-import.tsx'),
    import('./records.ts'),
  ]);
  // Any kind but 'lead', a missing one included, starts the import as contacts.
  void openContactImport({
    title: lang('Bulk Import', 'Leta kwa Wingi'),
    recordType: kind === 'lead' ? 'lead' : 'contact',
    allowTypeSwitch: true,
    source: 'csv_import',
    // Points the people list at the kind just imported, then announces the change for data under
    // '/crm'.
    onDone(_counts, imported) {
      kindFilter.value = imported;
      announceChanges('/crm');
    },
  });
}

export async function openNewOpportunityModal(): Promise<void> {
  // Called without a deal, which gives the blank form of a new one.
  void (await import('./pipeline/deal-dialogs.tsx')).openDealForm();
}

export async function openOpportunityDetail(id: string): Promise<void> {
  void (await forDialog(import('./pipeline/deal-dialogs.tsx')))?.showDeal(id);
}

export async function openNewActivityModal(): Promise<void> {
  void (await import('./activities/activity-dialog.tsx')).openActivityForm();
}

export async function openEditActivityModal(activityId: string): Promise<void> {
  void (await forDialog(import('./activities/activity-dialog.tsx')))?.editActivity(activityId);
}

export async function openSmartGroupBuilder(start?: BuilderStart): Promise<void> {
  void (await forDialog(import('./groups/smart-group-builder.tsx')))?.openBuilder(start);
}

export async function openCrmEmailCompose(options?: EmailOptions): Promise<void> {
  void (await forDialog(import('./email/email-composer.tsx')))?.openEmailComposer(options);
}

export async function openCrmSmsCompose(phone?: string): Promise<void> {
  void (await forDialog(import('./sending/sms.ts')))?.composeSms(phone);
}

export async function openCrmSmsCampaign(groupIds?: string[]): Promise<void> {
  void (await forDialog(import('./sending/sms.ts')))?.composeCampaign(groupIds);
}

export async function openCrmWhatsAppCompose(): Promise<void> {
  void (await import('./sending/whatsapp.tsx')).composeWhatsApp();
}

export async function crmOpenSenderConfig(part?: 'international'): Promise<void> {
  void (await forDialog(import('#features/sms-sender/sender-dialog.tsx')))?.openSenderIdConfig(part);
}
