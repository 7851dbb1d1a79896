/*
 * Lists the campaigns that pass the scope filters, each beside its figures. The rows come from
 * campaigns() and the figures from the insights handed in, joined by campaign id, so a campaign
 * may well have a row and no figures.
 */
import type { Campaign } from '#contract/ads-manager/campaign.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { campaigns } from '../ads-data.ts';
import { campaignBadge, figureColumns, nameColumn, openCampaign } from '../campaigns/campaign-columns.tsx';
import { isInView } from '../figures/figure-scope.ts';
import { type Insights, roasText } from '../figures/figures.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';

export function CampaignFigures({ insights }: { insights: Insights }) {
  const figuresOf = ({ campaignId }: Campaign) => insights.byEntity.get(campaignId);
  // Tells two empty cases apart: a campaign without insight rows gives undefined, while one with
  // figures but no spend or no purchase value gets the "—" of roasText.
  const roasOf = (campaign: Campaign) => {
    const figures = figuresOf(campaign);
    return figures && roasText(figures);
  };
  return (
    <RecordList<Campaign>
      heading={ADS_WORDS.campaigns()}
      source={partOf(campaigns(), (rows) => rows.filter(isInView))}
      rowKey={({ campaignId }) => campaignId}
      pageSize={10}
      search={false}
      columns={[
        nameColumn((campaign) => campaign),
        ...figureColumns(figuresOf),
        textColumn('ROAS', roasOf, { align: 'end', phone: 'hidden' }),
        badgeColumn(WORDS.status(), (campaign) => campaignBadge(campaign)),
      ]}
      onRowClick={({ campaignId }) => openCampaign(campaignId)}
      empty={lang('No campaigns yet.', 'Bado hakuna kampeni.')}
    />
  );
}
