/*
 * Draws an agency screen with three panes: clients, campaigns waiting for approval, and packages.
 * The open pane lives in a module-level signal, seeded from storage and written back when a tab is
 * chosen, so it outlasts the screen itself. View refreshes the shared resources, and both the tab
 * counts and the mounted pane read from those same resources. Editing and deleting are handed to
 * the imported agency actions, while approving or rejecting a campaign is posted from the row
 * itself.
 */
import { signal } from '@preact/signals';
import { Pen, Plus, Trash2 } from 'lucide-preact';
import type { Campaign } from '#contract/ads-manager/campaign.ts';
import type { AgencyClient, AgencyPackage } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { clientStatuses, packagePrice } from '#features/agency/agency-words.ts';
import { BillBadge } from '#features/agency/bill-badge.tsx';
import { Button } from '#ui/actions/button.tsx';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { dataOf, partOf } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { adsData, campaigns, clients } from '../ads-data.ts';
import { accountOf, budgetsOf, currencyIn, nameColumn, openCampaign } from '../campaigns/campaign-columns.tsx';
import { campaignTree } from '../campaigns/campaign-tree.ts';
import { budgetText } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { runAds } from '../frame/failures.ts';
import {
  assignedCount,
  deletePackage,
  editClient,
  editPackage,
  feeText,
  openClient,
  openClientDrawer,
  openPackageDrawer,
  packages,
  packageText,
} from './agency-actions.tsx';

const PANE_KEY = 'adsm.agencyMode';
/**
 * Storage may hold nothing or a name that is no longer a pane, so the value is matched against
 * known names instead of being used as read. A stored 'packages' is kept; null, 'clients' or
 * 'reports' all end as 'clients'.
 */
const openPane = signal(['approvals', 'packages'].find((pane) => pane === readStored(PANE_KEY)) ?? 'clients');

/**
 * Both the approvals list and its tab count go through this filter, so the number on the tab
 * agrees with the rows. Only the exact status 'pending' counts; a campaign without a status is
 * left out.
 */
const waitingCampaigns = () =>
  partOf(campaigns(), (rows) => rows.filter(({ approvalStatus }) => approvalStatus === 'pending'));
/**
 * A function, so that the word is looked up at each render and not fixed once when the module
 * loads.
 */
const clientWord = () => lang('Client', 'Mteja');

/**
 * A component of its own because it calls a hook: inside a column's cell function the number of
 * hook calls would change with the number of rows. Each row thus reads the bills of its own
 * client.
 */
function LatestBill({ id }: { id: string }) {
  return <BillBadge bills={adsData.useList('GET /ads-manager/clients/:id/bills', 'bills?', { params: { id } }).data} />;
}

function Clients() {
  return (
    <RecordList<AgencyClient>
      source={clients}
      rowKey={({ clientId }) => clientId}
      columns={[
        textColumn(clientWord(), ({ name }) => name, {
          strong: true,
          // An empty contact name falls through to the email as well, which `??` would not do.
          detail: ({ contactPerson, email }) => contactPerson || email,
        }),
        textColumn(lang('Fee', 'Ada'), feeText),
        textColumn(lang('Package', 'Kifurushi'), packageText, { phone: 'double' }),
        { header: lang('Latest bill', 'Ankara ya karibuni'), cell: ({ clientId }) => <LatestBill id={clientId} /> },
        badgeColumn(WORDS.status(), ({ status }) => clientStatuses.look(status || 'active')),
      ]}
      rowActions={(client) => [
        { label: lang('Open client', 'Fungua mteja'), run: () => openClient(client) },
        { label: WORDS.edit(), icon: Pen, run: () => editClient(client) },
      ]}
      onRowClick={openClientDrawer}
      empty={lang(
        'No clients yet. Add the businesses that you run ads for.',
        'Bado hakuna wateja. Ongeza biashara unazozitangazia.',
      )}
    />
  );
}

/**
 * Both buttons share one run, so approving and rejecting the same campaign are not two independent
 * actions. The action becomes the last part of the path: 'reject' posts to
 * /ads-manager/campaigns/:id/reject. The second argument is the message for a successful outcome.
 */
function Decision({ campaign: { campaignId: id } }: { campaign: Campaign }) {
  const { run } = useSingleRun();
  const decide = (action: 'approve' | 'reject', done: string) =>
    run(() => runAds(() => adsData.call(`POST /ads-manager/campaigns/:id/${action}`, { params: { id } }), done));
  return (
    <Row justify="end" wrap={false}>
      <Button size="small" onClick={() => decide('reject', lang('Rejected', 'Imekataliwa'))}>
        {WORDS.reject()}
      </Button>
      <Button
        size="small"
        variant="primary"
        onClick={() => decide('approve', lang('Approved — ready to launch', 'Imeidhinishwa — tayari kuzinduliwa'))}
      >
        {WORDS.approve()}
      </Button>
    </Row>
  );
}

/** Its ad sets may hold it. */
function budgetOf(campaign: Campaign): string {
  // While the tree is still loading, or when it lacks this campaign, the campaign's own budget is
  // shown, so the cell does not depend on the second resource having arrived.
  const node = campaignTree().data?.find((known) => known.campaign.campaignId === campaign.campaignId);
  return node ? budgetsOf(node) : budgetText(campaign, currencyIn(campaign));
}

/**
 * The client's name is reached in two steps, from campaign to ad account and from account to
 * client. If either link is missing, or the clients are not loaded yet, the lookup gives undefined
 * and the row still draws.
 */
function Approvals() {
  return (
    <RecordList<Campaign>
      source={waitingCampaigns()}
      rowKey={({ campaignId }) => campaignId}
      search={false}
      emptyAction={false}
      columns={[
        nameColumn((campaign) => campaign, { besideClient: true }),
        textColumn(
          clientWord(),
          (campaign) => clients.data?.find(({ clientId }) => clientId === accountOf(campaign)?.clientId)?.name,
        ),
        textColumn(lang('Budget', 'Bajeti'), budgetOf, { phone: 'double' }),
        {
          header: lang('Decision', 'Uamuzi'),
          align: 'end',
          phone: 'wide',
          cell: (campaign) => <Decision campaign={campaign} />,
        },
      ]}
      onRowClick={({ campaignId }) => openCampaign(campaignId)}
      empty={lang('No campaign is waiting for approval.', 'Hakuna kampeni inayosubiri idhini.')}
    />
  );
}

/**
 * A row click opens the details, while editing and deleting stay in the row's actions; the same
 * plan object is handed to each of them.
 */
function Packages() {
  return (
    <RecordList<AgencyPackage>
      heading={lang('Client packages', 'Vifurushi vya wateja')}
      source={packages}
      rowKey={({ packageId }) => packageId}
      search={false}
      columns={[
        textColumn(WORDS.name(), ({ name }) => name, { strong: true }),
        textColumn(WORDS.price(), packagePrice, { phone: 'double' }),
        numberColumn(lang('Assigned clients', 'Wateja walionacho'), assignedCount),
      ]}
      rowActions={(plan) => [
        { label: WORDS.edit(), icon: Pen, run: () => editPackage(plan) },
        { label: WORDS.delete(), icon: Trash2, danger: true, run: () => deletePackage(plan) },
      ]}
      onRowClick={openPackageDrawer}
      empty={lang(
        'No packages yet. Add one to bill clients on a recurring plan.',
        'Bado hakuna vifurushi. Ongeza kimoja ili kuwatoza wateja kila kipindi.',
      )}
    />
  );
}

/**
 * The signal changes the screen; storage only matters the next time this module is loaded. Both
 * must be written, or the choice would be lost on a reload.
 */
function choosePane(pane: string): void {
  openPane.value = pane;
  writeStored(PANE_KEY, pane);
}

export function View() {
  // All three are refreshed whichever pane is open, because the tabs show a count for each. As
  // hooks they must also run unconditionally and in the same order.
  useFresh(clients);
  useFresh(packages);
  useFresh(campaigns());
  // Reading the signal during render subscribes the screen, so choosePane needs no other way to
  // redraw it.
  const pane = openPane.value;
  const title = lang('Agency', 'Wakala');
  // Approvals has no add action of its own and shares the one for clients. The arrows call the
  // editors without an argument, which is what separates adding from editing an existing record.
  const add =
    pane === 'packages'
      ? { label: lang('Add package', 'Ongeza kifurushi'), run: () => editPackage() }
      : { label: lang('Add client', 'Ongeza mteja'), run: () => editClient() };
  return (
    <Screen title={title} mainAction={{ ...add, icon: Plus }}>
      <Tabs
        id="agModes"
        label={title}
        value={pane}
        onChange={choosePane}
        options={[
          { value: 'clients', label: lang('Clients', 'Wateja'), count: clients.data?.length },
          { value: 'approvals', label: ADS_WORDS.approvals(), count: dataOf(waitingCampaigns())?.length },
          { value: 'packages', label: lang('Packages', 'Vifurushi'), count: packages.data?.length },
        ]}
      />
      {pane === 'clients' && <Clients />}
      {pane === 'approvals' && <Approvals />}
      {pane === 'packages' && <Packages />}
    </Screen>
  );
}
