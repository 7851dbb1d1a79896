/*
 * Shows how texts to numbers abroad will go, and lets an administrator open the Twilio set-up. The
 * note only reads the settings, so whoever shows it keeps them fresh, as `CopyCost` does.
 */
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { twilioConnected } from '#core/sms-routes.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export async function openTwilioSetUp(): Promise<void> {
  // Does nothing when `forDialog` yields no module.
  await (await forDialog(import('#features/sms-sender/sender-dialog.tsx')))?.openSenderIdConfig('international');
}

/** How an SMS will reach a number outside Tanzania. */
export function RouteNote() {
  // Comes before the role check, so administrators too see plain text once Twilio is connected.
  if (twilioConnected(notificationSettings.data)) return <span>{lang('Via Twilio', 'Kupitia Twilio')}</span>;
  if (!isAdministrator(actor.value)) return <span>{lang('Twilio is not connected', 'Twilio haijaunganishwa')}</span>;
  return (
    <Button variant="link" onClick={() => void openTwilioSetUp()}>
      {lang('Connect Twilio', 'Unganisha Twilio')}
    </Button>
  );
}
