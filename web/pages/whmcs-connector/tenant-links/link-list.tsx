/*
 * Lists the WHMCS clients with the companies linked to each, and lets the user add or end links
 * from a row. The clients come from the roster, while the companies of a row are looked up in the
 * mappings each time it is drawn. Adding a link takes two steps: a dialog picks the company, then
 * linkTenant asks its own question and sends the request. When the server refuses the mappings
 * with a 403, a notice takes the place of the list.
 */
import type { HostingClientState } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { succeed } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { clientSearchText, roster } from '../clients/roster.ts';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import { companies, companiesOfClient, linkTenant, mappings, unlinkTenant } from './links.ts';

/**
 * The rows are built from the roster alone. The other two resources are named because the columns
 * and row actions read them through companiesOfClient.
 */
const linkedClients = joined([roster, mappings, companies], () => roster.data?.clients ?? []);

async function pickCompany(client: HostingClientState) {
  // Read once as the dialog opens, then used to refuse a company that this client already has. A
  // company linked to a different client can still be picked, and linkTenant then tells which link
  // will end.
  const linked = companiesOfClient(client.whmcsClientId);
  const company = await openFormDialog({
    title: lang(`Link ${client.name}`, `Unganisha ${client.name}`),
    size: 'small',
    submitLabel: lang('Link', 'Unganisha'),
    initial: { id: '' },
    // The expression gives false when there is no clash and the message when there is one, so
    // false means that the field is accepted.
    validate: ({ id }) => ({
      id:
        linked.some((known) => known.id === id) &&
        lang('That company is already linked to this WHMCS client.', 'Kampuni hiyo imeshaunganishwa na mteja huyu.'),
    }),
    // Sends nothing to the server. It only turns the chosen id into its Company record, which
    // linkTenant needs for the TIN as well as the id.
    submit: ({ id }) => succeed(companies.data?.find((known) => known.id === id)),
    body: ({ fields }) => (
      <SearchSelectField
        field={fields.id}
        label={lang('Vexla tenant', 'Kampuni ya Vexla')}
        required={lang('Type to search and pick a Vexla tenant first.', 'Tafuta na uchague kampuni kwanza.')}
        options={(companies.data ?? []).map(({ id, label }) => ({ value: id, label, sub: id }))}
        ofPeople
      />
    ),
  });
  // Without a company from the dialog, nothing is asked or linked.
  if (company) await linkTenant(client, company);
}

export function View() {
  useFresh(mappings);
  useFresh(companies);
  const state = mappings.state.value;
  // The state is compared first because only a failed one is asked for its failure. Only a 403
  // counts as a refusal; with other failures the list stays in place and works from linkedClients.
  const isRefused = state.status === 'failed' && state.failure.status === 403;
  return (
    <ConnectedScreen id="tab-tenant-links" title={lang('Vexla Tenant Links', 'Viungo vya Kampuni')}>
      {isRefused ? (
        <Notice>
          {lang(
            'Only the operator of this server can see and link its companies.',
            'Mwendeshaji wa seva hii pekee ndiye anayeweza kuona na kuunganisha kampuni zake.',
          )}
        </Notice>
      ) : (
        <RecordList<HostingClientState>
          id="tenantLinksBody"
          source={linkedClients}
          rowKey={(client) => String(client.whmcsClientId)}
          searchText={clientSearchText}
          empty={lang('No WHMCS clients on this connection yet.', 'Bado hakuna wateja wa WHMCS.')}
          columns={[
            textColumn(lang('Client', 'Mteja'), (client) => client.name, {
              strong: true,
              detail: (client) => dotted(`#${client.whmcsClientId}`, client.companyName),
            }),
            textColumn(WORDS.email(), (client) => client.email, { phone: 'hidden' }),
            textColumn(
              lang('Linked companies', 'Kampuni zilizounganishwa'),
              (client) =>
                companiesOfClient(client.whmcsClientId)
                  .map(({ label }) => label)
                  .join(', '),
              { phone: 'wide' },
            ),
          ]}
          rowActions={(client) => [
            { label: lang('Link', 'Unganisha'), run: () => void pickCompany(client) },
            ...companiesOfClient(client.whmcsClientId).map((company) => ({
              label: `${lang('Unlink', 'Tenganisha')} ${company.label}`,
              danger: true,
              // Each linked company brings its own action, so a client with two companies has
              // three: one to link and two to unlink.
              run: () => unlinkTenant(client, company),
            })),
          ]}
        />
      )}
    </ConnectedScreen>
  );
}
