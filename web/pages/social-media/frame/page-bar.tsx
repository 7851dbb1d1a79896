import { signal } from '@preact/signals';
import { Briefcase } from 'lucide-preact';
import { providerLabel } from '#contract/social-media/connection.ts';
import type { HealthResult } from '#contract/social-media/social-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Avatar } from '#ui/display/avatar.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { activeClient, clients, perClient, smSetActiveClient, socialData } from '../social-data.ts';
import { smOpenConnectProfileModal, smOpenManageClients } from './openers.ts';

const health = perClient((query) => socialData.list('GET /social-media/connections/check', 'results?', { query }));
const isHealthDismissed = signal(false);

function troubleOf({ provider, displayName, accountHandle, error }: HealthResult): string {
  const causes = new Map([
    ['token_expired', lang('Token expired', 'Idhini imeisha muda')],
    ['no_credentials', lang('Missing credentials', 'Vitambulisho havipo')],
  ]);
  const cause = causes.get(error ?? '') ?? lang('Connection error', 'Hitilafu ya muunganisho');
  return `${dotted(providerLabel(provider), displayName || accountHandle)} (${cause})`;
}

function HealthBanner() {
  const troubled = (health().data ?? []).filter(({ healthy }) => !healthy);
  const count = troubled.length;
  if (count === 0 || isHealthDismissed.value) return null;
  return (
    <Notice
      id="sm-connection-health-banner"
      tone="warning"
      title={lang(
        count === 1 ? '1 connection needs attention' : `${count} connections need attention`,
        `Akaunti ${count} zinahitaji kushughulikiwa`,
      )}
      onDismiss={() => (isHealthDismissed.value = true)}
      actions={
        <Button size="small" onClick={smOpenConnectProfileModal}>
          {lang('Reconnect', 'Unganisha upya')}
        </Button>
      }
    >
      {troubled.map(troubleOf).join(', ')}
    </Notice>
  );
}

function ClientSwitcher() {
  const allClients = lang('All Clients', 'Wateja Wote');
  const chosen = activeClient.value;
  return (
    <Menu
      id="smClientSwitch"
      size="small"
      icon={Briefcase}
      label={chosen?.name ?? allClients}
      actions={[
        {
          heading: lang('Switch client brand', 'Badilisha mteja'),
          label: allClients,
          checked: !chosen,
          run: () => smSetActiveClient(),
        },
        ...(clients.data ?? []).map(({ clientId, name }) => ({
          label: name,
          checked: clientId === chosen?.clientId,
          run: () => smSetActiveClient(clientId),
        })),
        { startsGroup: true, label: lang('Manage client brands', 'Simamia chapa za wateja'), run: smOpenManageClients },
      ]}
    />
  );
}

/** Above every section: whose channels are shown, and which of them need attention. */
export function PageBar() {
  const client = activeClient.value;
  return (
    <>
      {(client || !!clients.data?.length) && (
        <Row>
          {client && <Avatar size="small" name={client.name} src={client.logoUrl} />}
          <ClientSwitcher />
          {client && (
            <Row id="smScopeBanner">
              <span class="muted">
                {lang('Scoped to', 'Unaona')} <strong>{client.name}</strong>
                {lang(
                  ' — channels, posts & analytics are filtered to this client.',
                  ' — akaunti, machapisho na takwimu za mteja huyu pekee.',
                )}
              </span>
              <Button id="smScopeReset" variant="link" onClick={() => smSetActiveClient()}>
                {lang('View all clients', 'Ona wateja wote')}
              </Button>
            </Row>
          )}
        </Row>
      )}
      <HealthBanner />
    </>
  );
}
