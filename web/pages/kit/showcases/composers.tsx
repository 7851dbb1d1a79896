/*
 * Opens the SMS and WhatsApp composers from buttons and shows the SMS credits below them. The
 * session is installed while the module loads, so the showcase cannot be drawn before that has
 * finished.
 */
import { installSession } from '#core/session/install-session.ts';
import { openSmsCampaignDialog } from '#features/sms-compose/campaign-dialog.tsx';
import { openSmsComposer } from '#features/sms-compose/sms-composer.tsx';
import { SmsCreditsView } from '#features/sms-credits/credits-view.tsx';
import { openWhatsAppComposer } from '#features/whatsapp/composer/whatsapp-composer.tsx';
import { ConnectNotice } from '#features/whatsapp/connect-notice.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Row } from '#ui/screen/layout.tsx';

// Importers wait for this too, and a failure here makes the import itself fail.
await installSession();

/**
 * Texts the campaign dialog takes from its caller; `segmentWithoutGroups` below returns the name
 * unchanged.
 */
const words = {
  noGroups: 'No groups.',
  chooseGroups: 'Tick a group',
  emptyMessage: 'Write a message first',
  sent: 'Sent!',
  draftSaved: 'Saved',
};

export function Showcase() {
  return (
    <>
      <Row>
        <Button onClick={() => openSmsComposer({ search: true })}>SMS</Button>
        <Button onClick={() => openSmsCampaignDialog({ words, segmentWithoutGroups: (name) => name })}>
          SMS campaign
        </Button>
        <Button onClick={() => openWhatsAppComposer({ Connect: ConnectNotice })}>WhatsApp</Button>
      </Row>
      <SmsCreditsView returnTo="composers" />
    </>
  );
}
