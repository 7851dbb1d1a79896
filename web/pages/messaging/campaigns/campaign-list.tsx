/*
 * Shows the SMS campaigns as a table, with buttons to start a campaign or a single SMS. The rows
 * come from the shared smsCampaigns resource, which load requests and View keeps fresh while the
 * list reads it. Names, dates and rates are worked out by helpers beside that resource, and a
 * click on a row hands the campaign to showCampaign.
 */
import { Send } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Progress } from '#ui/feedback/progress.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { openComposeSmsModal, openNewCampaignModal } from '../frame/openers.ts';
import { statusBadge } from '../frame/status-badge.ts';
import { type Campaign, campaignDate, campaignName, deliveryRate, showCampaign, smsCampaigns } from './campaigns.ts';

/**
 * The rate column uses deliveryRate for its value and this function for its cell, so both must
 * keep calling the same helper, or the drawn figure would differ from the column's value.
 */
function rateCell(campaign: Campaign) {
  const rate = deliveryRate(campaign);
  // The signal is read during rendering, so the cell switches between plain text and the bar when
  // the layout changes. The rate can exceed 100, and the text then shows the full figure, such as
  // 120%.
  return isPhoneLayout.value ? (
    `${rate}%`
  ) : (
    <Row wrap={false}>
      <Progress label={lang('Delivery rate', 'Kiwango')} value={rate} tone="success" />
      {`${rate}%`}
    </Row>
  );
}

/**
 * Loads the same resource that View passes to the list, so both work on one set of campaigns.
 */
export const load = () => smsCampaigns.load();

export function View() {
  useFresh(smsCampaigns, 5000);
  return (
    <Screen
      id="tab-sms"
      title={lang('SMS Campaigns', 'Kampeni za SMS')}
      mainAction={{ label: lang('New Campaign', 'Kampeni Mpya'), run: openNewCampaignModal }}
      moreActions={[{ label: lang('Compose SMS', 'Andika SMS'), icon: Send, run: openComposeSmsModal }]}
    >
      <RecordList<Campaign>
        source={smsCampaigns}
        rowKey={(campaign) => campaign.campaignId}
        onRowClick={showCampaign}
        rowHint={lang('Click to view campaign details', 'Bofya kuona maelezo ya kampeni')}
        empty={lang(
          'No SMS campaigns yet. Click "+ New Campaign" to create one.',
          'Bado hakuna kampeni za SMS. Bofya "+ Kampeni Mpya" kuunda moja.',
        )}
        failed={lang('Failed to load campaigns', 'Imeshindwa kupakia kampeni')}
        columns={[
          textColumn(lang('Campaign', 'Kampeni'), campaignName, { strong: true }),
          numberColumn(lang('Recipients', 'Wapokeaji'), (campaign) => campaign.estimatedRecipients ?? 0),
          numberColumn(lang('Delivered', 'Zimefika'), (campaign) => campaign.deliveredCount ?? 0, { phone: 'hidden' }),
          numberColumn(lang('Failed', 'Zimeshindwa'), (campaign) => campaign.failedCount ?? 0, { phone: 'hidden' }),
          { header: lang('Delivery rate', 'Kiwango'), value: deliveryRate, cell: rateCell, width: '9rem' },
          { header: lang('Cost', 'Gharama'), cell: () => '—', phone: 'hidden' },
          dateColumn(WORDS.date(), campaignDate),
          badgeColumn(WORDS.status(), (campaign) => statusBadge(campaign.status)),
        ]}
      />
    </Screen>
  );
}
