/*
 * Lists the connected profiles in a wide dialog, where each can be assigned to a client,
 * reconnected or disconnected. Assigning and disconnecting go through runRequest(), which is given
 * the request and the wording for either outcome, while reconnecting reuses the route for new
 * connections. The channel and client columns are exported so that other tables can show them in
 * the same way.
 */
import { connectionName, providerLabel, type SocialConnection } from '#contract/social-media/connection.ts';
import { PENDING_STATUSES, type Post } from '#contract/social-media/post.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { present } from '#ui/present.ts';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { clients, connections, failedAs, posts, scope, socialData } from '../social-data.ts';
import { connectPlatform, mayConnect } from './connect.tsx';
import { connectionStatuses } from './providers.tsx';

/**
 * The select uses an empty string for "no client", which is sent as null. The same test picks the
 * wording, so clearing the client is reported as unassigned.
 */
function assignClient({ connectionId }: SocialConnection, clientId: string) {
  return runRequest({
    request: () =>
      socialData.call('POST /social-media/connections/assign-client', {
        body: { connectionId, clientId: clientId || null },
      }),
    success: clientId
      ? lang('Channel assigned to client', 'Akaunti imepewa mteja')
      : lang('Channel unassigned', 'Akaunti imeondolewa kwa mteja'),
    // The same text is used whatever the reason, since the function ignores what it is given.
    failure: () => lang('Could not reassign channel', 'Imeshindwa kubadilisha mteja wa akaunti'),
  });
}

/** The posts that are still to go out there. */
async function waitingNote({ connectionId }: SocialConnection): Promise<string> {
  // Waits for the posts to load instead of reading what happens to be there, so the count does not
  // depend on which tabs were opened before. If loading fails the count is 0: the warning is
  // dropped, but the user can still disconnect.
  const listed = await posts().load();
  const isWaiting = (post: Post) => post.connectionId === connectionId && PENDING_STATUSES.includes(post.status);
  const count = listed.ok ? listed.data.filter(isWaiting).length : 0;
  if (count === 0) return '';
  return lang(
    `Until then, ${counted(count, 'scheduled post')} cannot go out there.`,
    `Hadi hapo, machapisho ${count} yaliyopangwa hayawezi kuchapishwa huko.`,
  );
}

/**
 * Asks first, and adds a warning when posts are still waiting for this channel. The posts are
 * loaded before runRequest() is called, so the question appears only once the count is known.
 */
async function disconnect(connection: SocialConnection) {
  const { connectionId, provider } = connection;
  const label = providerLabel(provider);
  const question = lang(
    `Disconnect ${label}? You can reconnect it later.`,
    `Tenganisha ${label}? Unaweza kuiunganisha tena baadaye.`,
  );
  return runRequest({
    confirm: `${question} ${await waitingNote(connection)}`.trim(),
    // The scope is read when the request is sent, after the user has answered the question.
    request: () =>
      socialData.call('POST /social-media/connections/:connectionId/disconnect', {
        params: { connectionId },
        body: scope(),
      }),
    success: lang(`${label} disconnected`, `${label} imetenganishwa`),
    failure: failedAs(
      lang('Failed to disconnect: ', 'Imeshindwa kutenganisha: '),
      lang('Unknown error', 'Hitilafu isiyojulikana'),
    ),
  });
}

/**
 * Built by a call, as its heading depends on the language in use.
 */
export const channelColumn = () =>
  textColumn<SocialConnection>(lang('Channel', 'Akaunti'), connectionName, {
    strong: true,
    detail: ({ provider }) => providerLabel(provider),
  });

/**
 * The caller supplies the select's label and the wording for "no client", as these may differ from
 * table to table. The options come from the clients loaded at the time of the call.
 */
export function clientColumn(label: string, unassigned: string): Column<SocialConnection> {
  // A client without a name is listed under the general word, so its option is never blank.
  const known = (clients.data ?? []).map(({ clientId, name }) => ({
    value: clientId,
    label: name || lang('Client', 'Mteja'),
  }));
  return {
    header: lang('Client', 'Mteja'),
    phone: 'wide',
    // The value is looked up among the known clients first. A connection whose client is not in
    // the list therefore shows the unassigned option instead of a value that the select does not
    // have. The change handler does not wait for the request, and runRequest() gets the wording
    // for success and failure.
    cell: (connection) => (
      <FilterSelect<string>
        label={label}
        options={[{ value: '', label: unassigned }, ...known]}
        value={known.find(({ value }) => value === connection.clientId)?.value ?? ''}
        onChange={(clientId) => void assignClient(connection, clientId)}
      />
    ),
  };
}

/**
 * The client column appears only when there is at least one client, as there would be nothing to
 * assign otherwise. Conditions that fail leave false in the lists of columns and row actions.
 * Reconnecting is offered under the same rule as connecting, and the sandbox action only for a
 * connection with a sandbox address.
 */
function ManageConnections() {
  return (
    <Dialog id="sm-manage-conn-overlay" size="wide" title={lang('Manage connections', 'Simamia akaunti')}>
      <RecordList
        source={connections()}
        rowKey={({ connectionId }) => connectionId}
        columns={present([
          channelColumn(),
          !!clients.data?.length &&
            clientColumn(
              lang('Assign this channel to a client brand', 'Mpe mteja akaunti hii'),
              lang('— Unassigned —', '— Haina mteja —'),
            ),
          badgeColumn<SocialConnection>(WORDS.status(), ({ status }) => connectionStatuses.look(status)),
        ])}
        rowActions={(connection) => [
          mayConnect(connection.provider) && {
            label: lang('Reconnect', 'Unganisha upya'),
            hint: lang('Reconnect to refresh permissions', 'Unganisha upya ili kuhuisha ruhusa'),
            // Takes the same path as a first connection, so WhatsApp opens its own dialog and the
            // other networks lead to their consent page. Only the provider is passed on, not the
            // connection.
            run: () => connectPlatform(connection.provider),
          },
          !!connection.sandboxUrl && {
            label: lang('Open the sandbox page', 'Fungua ukurasa wa majaribio'),
            run: () => openExternal(connection.sandboxUrl),
          },
          { label: lang('Disconnect', 'Tenganisha'), danger: true, run: () => disconnect(connection) },
        ]}
        empty={lang('No connected profiles yet.', 'Bado hakuna akaunti iliyounganishwa.')}
        emptyAction={false}
      />
    </Dialog>
  );
}

export const openManageConnections = () => openDialog(() => <ManageConnections />);
