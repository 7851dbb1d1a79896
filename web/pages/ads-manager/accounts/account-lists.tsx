/*
 * Shows ad connections and ad accounts as lists and keeps their health current. useHealthCheck
 * asks the server to check the connections and writes the answer into the same per-client resource
 * that connectLabel reads, so button labels, connection rows and badges change together. The
 * module-level checkedAt is shared by later mounts and limits the check made on mounting. Clicks
 * go outward: to connectPlatform for a sign-in, to syncAccounts for a pull, and to the drawers for
 * details.
 */
import { FlaskConical, RefreshCw } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import {
  accountName,
  type AdAccount,
  type AdsConnection,
  externalIdOf,
  platformLabel,
} from '#contract/ads-manager/account.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { accounts, adsData, clients, connections } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { runAds } from '../frame/failures.ts';
import { accountNote, PlatformMark, StatusBadge } from '../frame/marks.tsx';
import { useChosen } from '../frame/use-chosen.ts';
import { fundingText, openAccountDrawer, openConnectionDrawer } from './account-drawers.tsx';
import { connectPlatform, isSigningIn, syncAccounts } from './connect.tsx';

/**
 * Epoch milliseconds of the last check that got an answer. It starts at 0, so the first mount
 * after a page load runs a check, and it outlives the component, so leaving the page and coming
 * back soon does not.
 */
let checkedAt = 0;

/**
 * Does nothing during a desktop sign-in, because waitForSignIn spots the finished connection by
 * its changed version, and a check could change that version first.
 */
async function checkConnections(): Promise<void> {
  if (isSigningIn.peek()) return;
  // Taken before the request, since connections() answers with the resource of the client chosen
  // at that moment. If another client is picked while the check runs, the rows still go to the
  // list they were asked for.
  const shown = connections();
  const result = await adsData.call('POST /ads-manager/connections/check');
  // A refusal by the server counts as a check and starts the minute again. A network failure
  // leaves the time as it was, so the next mount tries once more.
  if (result.ok || !isNetworkFailure(result)) checkedAt = Date.now();
  // An answer without connections empties the list; a failed check leaves the rows that are shown.
  if (result.ok) shown.update(() => result.data.connections ?? []);
}

/** At most once a minute, and whenever the member comes back from another window, where a sign-in may have ended. */
export function useHealthCheck(): void {
  useFresh(accounts());
  useEffect(() => {
    function onReturn() {
      // The event fires on hiding as well as on showing, and only the return matters.
      if (document.hidden) return;
      // Announced apart from the check, whose own path is set to announce no changes in adsData.
      // This one is for the accounts, which may have changed while the member was away.
      announceChanges('/ads-manager/accounts');
      void checkConnections();
    }
    // With a check 20 seconds ago the difference is 20,000 ms and mounting asks nothing; after 61
    // seconds it asks again. onReturn has no such limit.
    if (Date.now() - checkedAt > MINUTE_MS) void checkConnections();
    document.addEventListener('visibilitychange', onReturn);
    return () => document.removeEventListener('visibilitychange', onReturn);
  }, []);
}

export function connectLabel(platform: string): string {
  // While the connections are still loading there is no data, so the label reads Connect. A
  // connection with a status other than connected does not count either.
  const isConnected = connections().data?.some((one) => one.platform === platform && one.status === 'connected');
  return `${isConnected ? lang('Reconnect', 'Unganisha upya') : lang('Connect', 'Unganisha')} ${platformLabel(platform)}`;
}

export const ConnectButton = ({ platform }: { platform: string }) => (
  <Button onClick={() => connectPlatform(platform)}>
    <PlatformMark platform={platform} /> {connectLabel(platform)}
  </Button>
);

/**
 * A click on the row opens the connection's drawer, while the trailing buttons act on the
 * connection directly. The sandbox button appears just for connections that have a sandbox
 * address.
 */
export function ConnectionList({ rows }: { rows: AdsConnection[] }) {
  return (
    <ItemList>
      {rows.map((connection) => (
        <Item
          key={connection.connectionId}
          leading={<PlatformMark platform={connection.platform} />}
          title={dotted(platformLabel(connection.platform), connection.displayName)}
          detail={<StatusBadge status={connection.status} />}
          trailing={
            <Row justify="end" wrap={false}>
              {connection.sandboxUrl && (
                <IconButton
                  size="small"
                  icon={FlaskConical}
                  label={lang('Sandbox', 'Majaribio')}
                  onClick={() => openExternal(connection.sandboxUrl)}
                />
              )}
              <IconButton
                size="small"
                icon={RefreshCw}
                label={ADS_WORDS.sync()}
                onClick={() => syncAccounts(connection.connectionId)}
              />
            </Row>
          }
          onClick={() => openConnectionDrawer(connection)}
        />
      ))}
    </ItemList>
  );
}

function ClientChoice({ account }: { account: AdAccount }) {
  // An account without a client is bound as the empty string, which matches the "No client" option
  // below; choosing that option sends an empty assignTo.
  const binding = useChosen(account, account.clientId ?? '', (assignTo) =>
    runAds(() =>
      adsData.call('POST /ads-manager/accounts/:adAccountId/client', { params: account, body: { assignTo } }),
    ),
  );
  return (
    <FilterSelect
      label={lang(`Client of ${accountName(account)}`, `Mteja wa ${accountName(account)}`)}
      {...binding}
      options={[
        { value: '', label: lang('No client', 'Hakuna mteja') },
        ...(clients.data ?? []).map(({ clientId, displayName, name }) => ({
          value: clientId,
          label: displayName || name || clientId,
        })),
      ]}
    />
  );
}

export function AccountList({ platform }: { platform?: string }) {
  return (
    <RecordList<AdAccount>
      heading={ADS_WORDS.accounts()}
      source={partOf(accounts(), (rows) => rows.filter((account) => !platform || account.platform === platform))}
      rowKey={({ adAccountId }) => adAccountId}
      search={false}
      emptyAction={false}
      columns={[
        textColumn(WORDS.name(), accountName, {
          strong: true,
          // The account's own note comes first, and the delivery issue is shown when there is no
          // note.
          detail: (account) => accountNote(account) || account.deliveryIssue?.text,
        }),
        !platform && textColumn(ADS_WORDS.platform(), (account) => platformLabel(account.platform)),
        textColumn(lang('Account ID', 'Namba ya akaunti'), externalIdOf, { nowrap: true }),
        textColumn(WORDS.currency(), ({ currency }) => currency || 'TZS'),
        !!clients.data?.length && {
          header: lang('Client', 'Mteja'),
          phone: 'wide',
          // The column is left out until the list of clients has loaded with at least one client,
          // so a company without clients sees no empty choice.
          cell: (account) => <ClientChoice account={account} />,
        },
        badgeColumn(lang('Funding', 'Fedha'), (account) => ({
          label: fundingText(account),
          tone: account.fundingOk ? 'success' : 'warning',
        })),
      ]}
      onRowClick={openAccountDrawer}
      empty={lang(
        'No ad accounts yet. Connect a platform to pull them.',
        'Bado hakuna akaunti za matangazo. Unganisha jukwaa ili kuzipata.',
      )}
    />
  );
}
