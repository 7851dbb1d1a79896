/*
 * Opens info drawers for an ads platform connection and for an ad account. Each passes
 * openInfoDrawer a function that takes close and returns the rows and footer buttons, so the
 * buttons decide when to shut the drawer. The account drawer also leads into the Campaigns
 * section, narrowed to that account.
 */
import { RefreshCw } from 'lucide-preact';
import { accountName, type AdAccount, type AdsConnection, platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { clients } from '../ads-data.ts';
import { syncLiveAds } from '../campaigns/campaign-actions.ts';
import { listAccount, listPlatform } from '../campaigns/campaign-tree.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { DrawerSection, openInfoDrawer, stampText } from '../frame/info-drawer.tsx';
import { statuses } from '../frame/marks.tsx';
import { syncAccounts } from './connect.tsx';

/**
 * Anything but a truthy fundingOk, a missing value included, reads as Needs funding.
 */
export const fundingText = ({ fundingOk }: AdAccount) =>
  fundingOk ? lang('Funded', 'Ina fedha') : lang('Needs funding', 'Inahitaji fedha');

/**
 * The button closes the drawer only if syncAccounts gives a truthy result, so otherwise it stays
 * open for another try. The time shown is updatedAt, or createdAt for a connection without one.
 */
export function openConnectionDrawer(connection: AdsConnection) {
  const { connectionId, platform, displayName, status, accountHandle, health, updatedAt, createdAt } = connection;
  return openInfoDrawer((close) => ({
    kind: lang('Platform connection', 'Muunganisho wa jukwaa'),
    title: displayName || platformLabel(platform),
    rows: [
      [ADS_WORDS.platform(), platformLabel(platform)],
      [WORDS.status(), statuses.label(status)],
      [lang('Handle', 'Jina la mtumiaji'), accountHandle],
      [lang('Health', 'Hali ya muunganisho'), health],
      [lang('Connection ID', 'Namba ya muunganisho'), connectionId],
      [ADS_WORDS.updated(), stampText(updatedAt ?? createdAt)],
    ],
    raw: connection,
    footer: (
      <Button
        variant="primary"
        icon={RefreshCw}
        busyLabel={lang('Syncing…', 'Inasawazisha…')}
        onClick={async () => (await syncAccounts(connectionId)) && close()}
      >
        {ADS_WORDS.sync()}
      </Button>
    ),
  }));
}

export function openAccountDrawer(account: AdAccount) {
  const { adAccountId, platform } = account;
  // Searched once as the drawer opens, among the clients already held. Without a match the Client
  // row reads Unassigned.
  const client = clients.data?.find(({ clientId }) => clientId === account.clientId);
  // Closes the drawer, then sets both filters before the section is shown, so that Campaigns opens
  // on this account. The platform is set first, so listAccount() is called with the new platform
  // in place.
  function openCampaigns(close: () => void) {
    close();
    listPlatform.value = platform;
    listAccount().value = adAccountId;
    showSection('campaigns');
  }
  // Falls back where the account lacks a value: to adAccountId for externalAccountId, and to TZS
  // for the currency. Sync account leaves the drawer open, while Open campaigns closes it.
  return openInfoDrawer((close) => ({
    kind: ADS_WORDS.account(),
    title: accountName(account),
    rows: [
      [ADS_WORDS.platform(), platformLabel(platform)],
      [lang('Account ID', 'Namba ya akaunti'), account.externalAccountId || adAccountId],
      [WORDS.currency(), account.currency || 'TZS'],
      [lang('Funding', 'Fedha'), fundingText(account)],
      [lang('Client', 'Mteja'), client ? client.name || client.displayName : lang('Unassigned', 'Haijagawiwa')],
      [ADS_WORDS.updated(), stampText(account.updatedAt ?? account.createdAt)],
    ],
    children: (
      <DrawerSection title={lang('Isolation', 'Utengano')}>
        {lang(
          'Campaigns, ad sets, ads, audiences and insights are scoped to this account when selected in Campaigns.',
          'Ukiichagua kwenye Kampeni, utaona kampeni, seti, matangazo, hadhira na takwimu za akaunti hii pekee.',
        )}
      </DrawerSection>
    ),
    footer: (
      <>
        <Button icon={RefreshCw} onClick={() => syncLiveAds(adAccountId)}>
          {lang('Sync account', 'Sawazisha akaunti')}
        </Button>
        <Button variant="primary" onClick={() => openCampaigns(close)}>
          {lang('Open campaigns', 'Fungua kampeni')}
        </Button>
      </>
    ),
  }));
}
