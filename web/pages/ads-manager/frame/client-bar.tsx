/*
 * Lets an agency switch the client whose ads are shown. The bar reads `clients` and
 * `activeClient`, and a choice is written to `chosenClient` by `setActiveClient`.
 */
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { ClientScope } from '#features/agency/client-scope.tsx';
import { Avatar } from '#ui/display/avatar.tsx';
import { activeClient, chosenClient, clients } from '../ads-data.ts';
import { ADS_WORDS } from './ads-words.ts';

export function setActiveClient(clientId?: string): void {
  // Stores the whole client record, looked up by id. No id, or one that is not in the loaded list,
  // clears the choice.
  chosenClient.value = clients.data?.find((client) => client.clientId === clientId);
}

/** Above every section of an agency: whose ads are shown. */
export function ClientBar() {
  const known = clients.data ?? [];
  // With no clients there is nothing to switch, but an active client keeps the bar up even while
  // the list is empty or not loaded.
  if (known.length === 0 && !activeClient.value) return null;
  return (
    <ClientScope
      ids={{ menu: 'adsmClientSwitch', banner: 'adsmScopeBar', reset: 'adsmScopeReset' }}
      clients={known}
      chosen={activeClient.value}
      onChoose={setActiveClient}
      agencyMark={<Avatar size="small" name={companyName()} src={settingText(tenantSettings.data, 'logoUrl')} />}
      words={{
        all: ADS_WORDS.allClients(),
        heading: lang('Switch client account', 'Badilisha mteja'),
        before: lang('Working for', 'Unamfanyia kazi'),
        after: lang(
          " — only this client's ad accounts, campaigns, pictures, audiences, leads and results are here.",
          ' — hapa kuna akaunti, kampeni, picha, hadhira, wateja watarajiwa na matokeo ya mteja huyu pekee.',
        ),
      }}
    />
  );
}
