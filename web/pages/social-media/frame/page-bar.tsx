/*
 * Draws the two strips of the page frame: a warning about unhealthy connections and the switch
 * between client brands. The health check result is filtered, worded by troubleOf and joined into
 * one notice. The client switch reads the shared client signals and hands a choice to
 * smSetActiveClient.
 */
import { signal } from '@preact/signals';
import { providerLabel } from '#contract/social-media/connection.ts';
import type { HealthResult } from '#contract/social-media/social-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { ClientScope } from '#features/agency/client-scope.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { activeClient, clients, perClient, smSetActiveClient, socialData } from '../social-data.ts';
import { smOpenConnectProfileModal, smOpenManageClients } from './openers.ts';

const health = perClient((query) => socialData.list('GET /social-media/connections/check', 'results?', { query }));
/**
 * Kept at module level, so a dismissal outlasts a remount of the banner and also covers problems
 * found later, until the page is reloaded.
 */
const isHealthDismissed = signal(false);

function troubleOf({ provider, displayName, accountHandle, error }: HealthResult): string {
  // Built inside the call so that lang runs at render time. The code 'token_expired' ends the text
  // with "(Token expired)"; a missing or unlisted code ends it with "(Connection error)".
  const causes = new Map([
    ['token_expired', lang('Token expired', 'Muda wa idhini umeisha')],
    ['no_credentials', lang('Missing credentials', 'Taarifa za kuingia hazipo')],
  ]);
  const cause = causes.get(error ?? '') ?? lang('Connection error', 'Hitilafu ya muunganisho');
  return `${dotted(providerLabel(provider), displayName || accountHandle)} (${cause})`;
}

/** The channels that need attention. */
export function HealthBanner() {
  // Until a result has arrived the list counts as empty, so no warning shows while the check is
  // running.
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

/** Above every section: whose channels are shown. */
export function PageBar() {
  const client = activeClient.value;
  const all = clients.data ?? [];
  // A chosen client keeps the bar up even when the list is empty or still loading, so that the
  // scope can still be seen and reset.
  if (!client && all.length === 0) return null;
  return (
    <ClientScope
      ids={{ menu: 'smClientSwitch', banner: 'smScopeBanner', reset: 'smScopeReset' }}
      clients={all}
      chosen={client}
      onChoose={smSetActiveClient}
      words={{
        all: lang('All Clients', 'Wateja Wote'),
        heading: lang('Switch client brand', 'Badilisha mteja'),
        before: lang('Scoped to', 'Unaona'),
        after: lang(
          ' — channels, posts & analytics are filtered to this client.',
          ' — akaunti, machapisho na takwimu za mteja huyu pekee.',
        ),
      }}
      moreActions={[
        {
          startsGroup: true,
          label: lang('Manage client brands', 'Simamia chapa za wateja'),
          run: smOpenManageClients,
        },
      ]}
    />
  );
}
