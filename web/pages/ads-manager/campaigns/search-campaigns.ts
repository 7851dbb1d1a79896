/*
 * Finds campaigns by name for the search and turns each into a record that opens the campaign. It
 * filters the loaded list in the browser, and a list that fails to load gives no hits instead of
 * an error.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import { platformOf } from '#contract/ads-manager/campaign.ts';
import { holdsTyped } from '#contract/search-text.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { campaigns } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { openCampaign } from './campaign-columns.tsx';

export async function searchCampaigns(query: string): Promise<SearchRecord[]> {
  const listed = await campaigns().load();
  return (listed.ok ? listed.data : [])
    .filter(({ name }) => holdsTyped(name, query))
    .map((campaign) => ({
      title: campaign.name,
      sub: platformLabel(platformOf(campaign)),
      badge: ADS_WORDS.campaign(),
      open: () => openCampaign(campaign.campaignId),
    }));
}
