import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';

/** Stands where a WhatsApp number is needed and none is connected. */
export function ConnectNotice({ onConnected }: { onConnected: () => void }) {
  async function connect() {
    const { openWhatsAppConnectDialog } = await import('./connect-dialog.tsx');
    if (await openWhatsAppConnectDialog()) onConnected();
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
