/*
 * Shows one platform's connections, ad accounts and leads, with the platform taken from the active
 * section. connections() supplies both the rows that pick a connection and the resource that
 * Loaded waits for. The picked connection then decides between the lists and the empty state, and
 * whether the extra X action is offered.
 */
import { KeyRound, Link2 } from 'lucide-preact';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { activeSection } from '#core/page-navigation.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { AccountList, connectLabel, ConnectionList, useHealthCheck } from '../accounts/account-lists.tsx';
import { authoriseXAds, connectPlatform } from '../accounts/connect.tsx';
import { connections } from '../ads-data.ts';
import { LeadList } from './lead-list.tsx';
import { MetaFeatures, MetaIdentity } from './meta-panels.tsx';

export function View() {
  useHealthCheck();
  // The section for X is called xads while connections and labels use x; other section names serve
  // as the platform key unchanged.
  const platform = activeSection.value === 'xads' ? 'x' : activeSection.value;
  const name = platformLabel(platform);
  // Without loaded data this is an empty list, so no connection is found yet; Loaded keeps that
  // moment from being drawn as the empty state.
  const own = connections().data?.filter((connection) => connection.platform === platform) ?? [];
  // A connected row wins over an earlier one in another state. When none is connected the first
  // row still counts, so a lapsed connection shows its lists instead of the empty state.
  const connection = own.find(({ status }) => status === 'connected') ?? own[0];
  return (
    <Screen
      title={name}
      mainAction={{ label: connectLabel(platform), icon: Link2, run: () => connectPlatform(platform) }}
      moreActions={[
        platform === 'x' &&
          connection && {
            label: lang('Authorise X Ads', 'Idhinisha X Ads'),
            icon: KeyRound,
            run: () => authoriseXAds(openExternal),
          },
      ]}
    >
      <Loaded key={platform} resource={connections()}>
        {() =>
          connection ? (
            <>
              <Card>
                <ConnectionList rows={own} />
              </Card>
              <AccountList platform={platform} />
              <LeadList connection={connection} />
              {platform === 'meta' && <MetaIdentity connectionId={connection.connectionId} />}
              {platform === 'meta' && (
                <MetaFeatures key={connection.connectionId} connectionId={connection.connectionId} />
              )}
            </>
          ) : (
            <EmptyState icon={Link2} title={lang(`${name} is not connected`, `${name} haijaunganishwa`)}>
              {lang(
                'Connect it to see its ad accounts and leads here.',
                'Iunganishe uone akaunti zake za matangazo na wateja watarajiwa hapa.',
              )}
            </EmptyState>
          )
        }
      </Loaded>
    </Screen>
  );
}
