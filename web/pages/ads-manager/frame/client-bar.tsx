import { Briefcase } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Avatar } from '#ui/display/avatar.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { activeClient, activeClientId, clients } from '../ads-data.ts';
import { ADS_WORDS } from './ads-words.ts';

export function setActiveClient(clientId?: string): void {
  activeClientId.value = clients.data?.find((client) => client.clientId === clientId)?.clientId;
}

/** Above every section of an agency: whose ads are shown. */
export function ClientBar() {
  const chosen = activeClient.value;
  if (!clients.data?.length) return null;
  return (
    <Row>
      <Avatar
        size="small"
        name={chosen?.name ?? companyName()}
        src={chosen ? chosen.logoUrl : settingText(tenantSettings.data, 'logoUrl')}
      />
      <Menu
        id="adsmClientSwitch"
        size="small"
        icon={Briefcase}
        label={chosen?.name ?? ADS_WORDS.allClients()}
        actions={[
          {
            heading: lang('Switch client account', 'Badilisha mteja'),
            label: ADS_WORDS.allClients(),
            checked: !chosen,
            run: () => setActiveClient(),
          },
          ...clients.data.map(({ clientId, name }) => ({
            label: name,
            checked: clientId === chosen?.clientId,
            run: () => setActiveClient(clientId),
          })),
        ]}
      />
      {chosen && (
        <Row id="adsmScopeBar">
          <span class="muted">
            {lang('Working for', 'Unamfanyia kazi')} <strong>{chosen.name}</strong>
            {lang(
              " — only this client's ad accounts, campaigns, pictures, audiences, leads and results are here.",
              ' — hapa kuna akaunti, kampeni, picha, hadhira, wateja watarajiwa na matokeo ya mteja huyu pekee.',
            )}
          </span>
          <Button id="adsmScopeReset" variant="link" onClick={() => setActiveClient()}>
            {lang('View all clients', 'Ona wateja wote')}
          </Button>
        </Row>
      )}
    </Row>
  );
}
