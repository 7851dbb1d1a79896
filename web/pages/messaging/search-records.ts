/*
 * Supplies the page's search by running searchList over the SMS campaigns and opening a hit with
 * showCampaign.
 */
import { lang } from '#core/language.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { campaignName, showCampaign, smsCampaigns } from './campaigns/campaigns.ts';

export function searchRecords(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: smsCampaigns,
    badge: () => lang('Campaign', 'Kampeni'),
    // A campaign can be found by its sender ID as well as by its name; a further searchable
    // property would be added here.
    texts: (campaign) => [campaignName(campaign), campaign.senderId],
    open: showCampaign,
  });
}
