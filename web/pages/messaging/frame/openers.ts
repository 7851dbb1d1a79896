/*
 * Opens the dialogs of the messaging pages, loading the code of each only when it is asked for.
 * Some imports go through a dialog helper that may yield nothing, in which case the call is
 * skipped; the others are awaited directly, so a failed load rejects the promise the caller holds.
 */
import type { EmailAutomation } from '#contract/messaging/email-requests.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

/**
 * Empty both before the settings have loaded and when no name is set; a caller that must tell
 * these apart has to look at the state of the settings.
 */
export const tenantSenderName = () => notificationSettings.data?.sms?.senderName ?? '';

export async function openNewCampaignModal(): Promise<void> {
  void (await import('../campaigns/campaign-editor.tsx')).openCampaignEditor();
}

/**
 * The sender is passed as a function, so the composer reads the name when it needs it and not as
 * it stood on opening.
 */
export async function openComposeSmsModal(): Promise<void> {
  void (await forDialog(import('#features/sms-compose/sms-composer.tsx')))?.openSmsComposer({
    defaultSender: tenantSenderName,
  });
}

export async function openSendNotificationModal(): Promise<void> {
  void (await import('../templates/send-notification.tsx')).openSendNotification();
}

export async function openNewTemplateModal(): Promise<void> {
  void (await import('../templates/template-dialog.tsx')).openTemplateDetail();
}

export async function openEmailAutomation(sequence?: EmailAutomation): Promise<void> {
  void (await forDialog(import('../automations/sequence-editor.tsx')))?.openSequenceEditor(sequence);
}

export async function openSenderIdConfig(part?: 'international'): Promise<void> {
  void (await forDialog(import('#features/sms-sender/sender-dialog.tsx')))?.openSenderIdConfig(part);
}

export async function openMsgImportContacts(): Promise<void> {
  const { openContactImport } = await import('#widgets/contact-import/contact-import.tsx');
  void openContactImport({
    title: lang('Import Contacts for SMS', 'Leta Mawasiliano kwa ajili ya SMS'),
    subtitle: lang(
      'Upload Excel/CSV or a Google Contacts export. A foreign country code is kept. A local 07 number stays Tanzanian.',
      'Pakia Excel/CSV au faili la Google Contacts. Msimbo wa nchi ya nje unabaki. Namba ya 07 inabaki ya Tanzania.',
    ),
    source: 'csv_import',
    // Announces a change under the contacts' path once the import reports that it is done.
    onDone: () => announceChanges('/crm'),
  });
}
