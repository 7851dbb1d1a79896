/*
 * Shows the firm's clients in a searchable table, with a count beside the title. One query signal
 * ties the parts together: the search box, the table and the count badge all receive or read it.
 * Rows come from the shared clients resource. Opening or editing a client imports the dialog code
 * at that moment, so the list itself loads without it.
 */
import { signal } from '@preact/signals';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../access.ts';
import { clients } from '../firm-data.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { clientName } from '../labels/record-names.ts';
import { entityKinds, kycStatuses } from '../labels/terms.ts';
import { clientSearch } from '../search/record-search.ts';
import { ServerSearch } from '../search/server-search.tsx';
import { messageAction } from './client-message.ts';

/**
 * A function and not a bare import, so nothing is fetched until someone edits a client.
 */
const dialog = () => import('./client-dialog.tsx');
/**
 * The optional call means nothing happens when forDialog yields no module.
 */
const editClient = async (client: FirmClient) => void (await forDialog(dialog()))?.openClientDialog(client);
const openClient = async ({ clientId }: FirmClient) =>
  void (await forDialog(import('./client-360.tsx')))?.openClient360(clientId);

/**
 * Kept outside the component, so the search text outlives a visit to another screen.
 */
const query = signal('');

/**
 * Reads the count from clientSearch and not from the table, so the KYC filter does not change it.
 */
function CountBadge() {
  const rows = clients.data;
  // Hidden while there is no data. An empty list is data, so it gets past this test.
  if (!rows) return null;
  // Spaces alone don't count as a search: the badge then keeps its neutral tone and speaks of
  // clients, not results.
  const wanted = query.value.trim();
  const count = clientSearch.find(wanted).length;
  const title = wanted
    ? lang(counted(count, 'search result'), `Matokeo ${count} ya utafutaji`)
    : lang(counted(count, 'client'), `Wateja ${count}`);
  return (
    <Badge tone={wanted ? 'info' : 'neutral'} title={title}>
      {formatNumber(count)}
    </Badge>
  );
}

export function View() {
  useFresh(clients);
  return (
    <FirmScreen section="clients" title={lang('Clients', 'Wateja')} badge={<CountBadge />}>
      <ServerSearch query={query} among={[clientSearch]} />
      <RecordList<FirmClient>
        source={clients}
        rowKey={(client) => client.clientId}
        query={query}
        search={lang('Search name, phone, email or TIN…', 'Tafuta jina, simu, barua pepe au TIN…')}
        searchText={clientSearch.textOf}
        filters={[
          {
            label: 'KYC',
            all: lang('All KYC', 'KYC zote'),
            options: kycStatuses.options(),
            // Uses the same fallback as the KYC column below. A client without a status is
            // therefore found under 'unknown', the status its badge shows.
            value: (client) => client.kycStatus || 'unknown',
          },
        ]}
        empty={lang('No clients yet. Add your first client.', 'Bado hakuna wateja. Ongeza mteja wako wa kwanza.')}
        columns={[
          textColumn(lang('Client', 'Mteja'), (client) => clientName(client), {
            strong: true,
            // Shown under the name whatever the client's kind, whereas the overview in the client
            // drawer keeps it to organisations.
            detail: (client) => client.contactPersonName,
          }),
          textColumn(lang('Kind', 'Aina'), (client) => entityKinds.label(client.clientKind)),
          phoneColumn((client) => client.phone, { phone: 'double' }),
          textColumn(WORDS.email(), (client) => client.email, { phone: 'hidden' }),
          badgeColumn('KYC', (client) => kycStatuses.look(client.kycStatus || 'unknown')),
        ]}
        onRowClick={openClient}
        rowActions={(client) => [
          { label: WORDS.open(), run: () => openClient(client) },
          may('clients.write') && { label: WORDS.edit(), run: () => editClient(client) },
          messageAction(client),
        ]}
      />
    </FirmScreen>
  );
}
