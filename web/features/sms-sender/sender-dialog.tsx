/*
 * Opens the SMS sender dialog, either with the whole sender card or with just the Twilio
 * credentials form, and resolves through `openDialog`.
 */
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { SmsCredentialsForm } from './sms-credentials-form.tsx';
import { SmsSenderCard } from './sms-sender-card.tsx';

/**
 * The form waits for the notification settings, because it needs the saved sender to tell whether
 * Twilio would replace it or stand beside it.
 */
function TwilioForm({ close }: { close: () => void }) {
  function saved() {
    toast(lang('Twilio connected', 'Twilio imeunganishwa'));
    close();
  }
  // Other roles get a notice in place of the form, before the settings are rendered.
  if (!isAdministrator(actor.value)) return <AdministratorSetsUp />;
  return (
    <Loaded resource={notificationSettings}>
      {({ sms }) => <SmsCredentialsForm saved={sms} provider="twilio" onSaved={saved} onCancel={close} />}
    </Loaded>
  );
}

/** The company's SMS sender: as a whole, or at the Twilio account for numbers outside Tanzania. */
export function openSenderIdConfig(part?: 'international'): Promise<void> {
  // `part` has one possible value, so its presence alone picks the Twilio form.
  return openDialog((close) => (
    <Dialog title={lang('SMS sender', 'Mtumaji wa SMS')}>
      {part ? <TwilioForm close={() => close()} /> : <SmsSenderCard />}
    </Dialog>
  ));
}
