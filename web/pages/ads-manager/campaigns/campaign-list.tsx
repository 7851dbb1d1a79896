/*
 * Draws the campaign list, joining three resources: the campaign tree gives the rows, the insights
 * give the figures by campaign id, and the accounts give names and currencies. `load` fetches all
 * three together, and the view then keeps the first two fresh at their own pace. The on/off switch
 * arrives separately as background code, so the table doesn't wait for it. Opening a row and
 * syncing are handed to other modules.
 */
import { Plus, RefreshCw } from 'lucide-preact';
import { accountName, platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import { type CampaignNode, platformOf, statusKey } from '#contract/ads-manager/campaign.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { NO_REPLY, succeed } from '#core/requests/request.ts';
import { createBackgroundResource, useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { accounts } from '../ads-data.ts';
import { allInsights } from '../figures/figure-scope.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import {
  budgetsOf,
  campaignBadge,
  deliveryStates,
  figureColumns,
  nameColumn,
  openCampaign,
} from './campaign-columns.tsx';
import { canSwitch } from './campaign-rules.ts';
import { campaignTree, listAccount, listPlatform } from './campaign-tree.ts';

/** What `load` has just read is not read again. */
const FRESH_MS = 1000;

/** The rows stand before the fields of forms have come. */
const controlsCode = createBackgroundResource(() => import('./entity-controls.tsx').then(succeed, () => NO_REPLY));

function RowSwitch({ campaign }: Pick<CampaignNode, 'campaign'>) {
  const code = controlsCode.data;
  // Holds the switch's place until its code arrives, so the cell doesn't jump. Rows that can't be
  // switched get no placeholder.
  if (!code) return canSwitch(campaign) && <div class="campaign-switch-place" />;
  return <code.StatusSwitch kind="campaigns" id={campaign.campaignId} record={campaign} />;
}

/**
 * The module is imported on the click, so the list opens without it. No account id is passed, so
 * the sync isn't limited to one account.
 */
const syncLiveAds = async () => (await import('./campaign-actions.ts')).syncLiveAds();

/**
 * Shown as the detail under the budget: one set with three ads reads "1 ad set · 3 ads".
 */
const contentsOf = ({ adsets, ads }: CampaignNode) =>
  lang(
    `${adsets.length} ad ${adsets.length === 1 ? 'set' : 'sets'} · ${ads.length} ${ads.length === 1 ? 'ad' : 'ads'}`,
    `seti ${adsets.length} · matangazo ${ads.length}`,
  );

/**
 * Starts the three reads at once, so the wait is that of the slowest and not the sum.
 */
export const load = () => Promise.all([campaignTree().load(), allInsights().load(), accounts().load()]);

export function View() {
  // The tree may be a second old and the figures a minute, so coming back to the page rereads the
  // rows far sooner than the insights.
  useFresh(campaignTree(), FRESH_MS);
  useFresh(allInsights(), MINUTE_MS);
  // Undefined until the insights are in; the figure columns then show dashes while the rows
  // already stand.
  const byEntity = allInsights().data?.byEntity;
  // Feeds the account filter, which has no options to pick from until the accounts are read.
  const known = accounts().data ?? [];
  return (
    <Screen
      title={ADS_WORDS.campaigns()}
      mainAction={{ label: ADS_WORDS.newAd(), icon: Plus, run: () => runPageAction('AdsNewAd') }}
      moreActions={[{ label: ADS_WORDS.sync(), icon: RefreshCw, run: syncLiveAds }]}
    >
      <RecordList<CampaignNode>
        id="axListHost"
        source={campaignTree()}
        rowKey={({ campaign }) => campaign.campaignId}
        search={lang('Search campaigns…', 'Tafuta kampeni…')}
        searchText={({ campaign, adsets, ads }) => [campaign, ...adsets, ...ads].map(({ name }) => name)}
        filters={[
          {
            label: WORDS.status(),
            all: lang('All statuses', 'Hali zote'),
            options: deliveryStates.options(),
            // The options are the keys of `deliveryStates`, so the stored status is turned into
            // such a key first. Comparing the raw status could leave a campaign out of every
            // choice.
            value: ({ campaign }) => statusKey(campaign.status),
          },
          {
            label: ADS_WORDS.platform(),
            all: lang('All platforms', 'Majukwaa yote'),
            chosen: listPlatform,
            options: PLATFORMS.map((value) => ({ value, label: platformLabel(value) })),
            // Goes through `platformOf` so that it can be compared with the `PLATFORMS` values
            // offered above.
            value: ({ campaign }) => platformOf(campaign),
          },
          {
            label: ADS_WORDS.account(),
            all: lang('All accounts', 'Akaunti zote'),
            chosen: listAccount(),
            options: known.map((account) => ({ value: account.adAccountId, label: accountName(account) })),
            // Compared by id, as two accounts may carry the same name.
            value: ({ campaign }) => campaign.adAccountId,
          },
        ]}
        columns={[
          nameColumn(({ campaign }) => campaign),
          textColumn(lang('Budget', 'Bajeti'), budgetsOf, { nowrap: true, detail: contentsOf, phone: 'double' }),
          ...figureColumns<CampaignNode>(({ campaign }) => byEntity?.get(campaign.campaignId)),
          badgeColumn(WORDS.status(), ({ campaign, ads }) => campaignBadge(campaign, ads)),
          {
            header: lang('On', 'Washa'),
            isStateless: true,
            // A component of its own, so the check for the loaded code sits in the cell and the
            // column list stays the same before and after it arrives.
            cell: ({ campaign }) => <RowSwitch campaign={campaign} />,
          },
        ]}
        onRowClick={({ campaign }) => openCampaign(campaign.campaignId)}
        empty={lang('No campaigns yet. Make your first ad.', 'Bado hakuna kampeni. Unda tangazo lako la kwanza.')}
      />
    </Screen>
  );
}
