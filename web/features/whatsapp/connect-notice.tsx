/*
 * Tells the user that a WhatsApp number has yet to be connected and offers the way on that fits
 * their role. An administrator gets a button that opens the connect dialog; everyone else is shown
 * that an administrator sets this up.
 */
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';

/** Stands where a WhatsApp number is needed and none is connected. */
export function ConnectNotice({ onConnected }: { onConnected: () => void }) {
  async function connect() {
    // Imported on the click, so the dialog's code is not loaded just to show the notice.
    const { openWhatsAppConnectDialog } = await import('./connect-dialog.tsx');
    // A cancelled dialog resolves with `false`, and the caller then hears nothing.
    if (await openWhatsAppConnectDialog()) onConnected();
  }
  if (!isAdministrator(actor.value)) {
    return (
      <Notice title={lang('No WhatsApp number connected', 'Hakuna namba ya WhatsApp iliyounganishwa')}>
        <AdministratorSetsUp />
      </Notice>
    );
  }
  return (
    <Notice
      actions={
        <Button size="small" onClick={() => void connect()}>
          {lang('Connect', 'Unganisha')}
        </Button>
      }
    >
      {lang(
        'Connect your WhatsApp Business number to send and receive messages.',
        'Unganisha namba yako ya WhatsApp Business ili kutuma na kupokea jumbe.',
      )}
    </Notice>
  );
}
