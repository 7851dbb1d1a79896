/*
 * Shows whether a WhatsApp Business number is connected and gives administrators the controls for
 * it. The whatsAppConnection resource feeds both the status and the body of the card, so a reload
 * after connecting or disconnecting redraws them together. The buttons only start work that the
 * connect dialog, the templates dialog and the connection module carry out.
 */
import { MessageCircle } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { ConnectionCard, connectionLook } from '#features/connection-card.tsx';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { openWhatsAppConnectDialog } from './connect-dialog.tsx';
import { openWhatsAppTemplateModal } from './templates-dialog.tsx';
import { disconnectWhatsApp, whatsAppConnection } from './whatsapp-connection.ts';

/**
 * The templates follow only when the connect dialog answers with something truthy; otherwise the
 * sequence ends there.
 */
async function configure(): Promise<void> {
  if (await openWhatsAppConnectDialog()) await openWhatsAppTemplateModal();
}

/** Connects and disconnects the company's WhatsApp Business number. */
export function WhatsAppCard() {
  // A null connection has three effects: the status gets false instead of a label, the first
  // button reads "Configure", and "Disconnect" is left out.
  return (
    <ConnectionCard
      icon={MessageCircle}
      title="WhatsApp Business"
      description={lang(
        'Send documents and reminders from your own WhatsApp number.',
        'Tuma hati na vikumbusho kutoka namba yako ya WhatsApp.',
      )}
      resource={whatsAppConnection}
      status={(connection) => connectionLook(connection !== null && lang('Connected', 'Imeunganishwa'))}
    >
      {(connection) => {
        // The role is tested before any button is built, so a user who is not an administrator
        // gets the same message whether or not a number is connected.
        if (!isAdministrator(actor.value)) return <AdministratorSetsUp />;
        return (
          <Row>
            <Button id="whatsapp-config-btn" onClick={() => void configure()}>
              {connection ? lang('Manage', 'Dhibiti') : lang('Configure', 'Sanidi')}
            </Button>
            <Button onClick={() => void openWhatsAppTemplateModal()}>
              {lang('Message templates', 'Violezo vya jumbe')}
            </Button>
            {connection && (
              <Button variant="ghost" onClick={disconnectWhatsApp}>
                {lang('Disconnect', 'Tenganisha')}
              </Button>
            )}
          </Row>
        );
      }}
    </ConnectionCard>
  );
}
