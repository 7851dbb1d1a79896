/*
 * Draws the messaging start page: four key figures, a chart of messages by day and the latest
 * campaigns. Most figures come from figures(), which derives them from the shared message log,
 * while the cards wait on the resources themselves. The period chosen in the chart's card is a
 * shared signal, so changing it recalculates the chart and the figures that depend on the period.
 * Clicks lead to other sections or to a campaign's details.
 */
import { FileText, MessageCircle, Send, Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { campaignDate, campaignName, showCampaign, smsCampaigns } from '../campaigns/campaigns.ts';
import { openComposeSmsModal, openNewCampaignModal } from '../frame/openers.ts';
import { statusBadge } from '../frame/status-badge.ts';
import { messageSums } from '../log/message-log.ts';
import { notificationTemplates } from '../templates/templates.ts';
import { figures } from './home-figures.ts';
import { logFigures, period, periodDays, periodOptions } from './log-figures.ts';

function Totals() {
  // The ticker is read by position: entry 0 is WhatsApp here, and Activity takes entries 1 to 3.
  // Reordering it in figures() would put wrong numbers under these labels without a type error.
  const { headline, pill, ticker } = figures();
  // Builds the callback that LoadedKpi expects but ignores the loaded data, since the value is
  // already worked out. A value that is undefined, as when only part of the log is loaded, becomes
  // a dash instead of a misleading zero.
  const shown = (value: string | undefined) => () => ({ value: value ?? '—' });
  return (
    <div class="vxmh-repeat">
      <KpiStrip>
        <LoadedKpi
          resource={messageSums}
          icon={Send}
          label={headline.label}
          caption={lang('SMS, WhatsApp and email', 'SMS, WhatsApp na barua pepe')}
          figures={shown(headline.value)}
          onClick={() => showSection('logs')}
        />
        <LoadedKpi
          resource={messageSums}
          icon={MessageCircle}
          tone="success"
          label="WhatsApp"
          caption={headline.label}
          figures={shown(ticker[0]?.value)}
          onClick={() => showSection('whatsapp')}
        />
        <LoadedKpi
          resource={messageSums}
          icon={Wallet}
          tone="info"
          label={lang('SMS cost', 'Gharama ya SMS')}
          caption={lang('All SMS, at the list price', 'SMS zote, kwa bei ya kawaida')}
          figures={shown(pill.value)}
          onClick={() => showSection('credits')}
        />
        <LoadedKpi
          resource={notificationTemplates}
          icon={FileText}
          tone="highlight"
          label={lang('Templates', 'Violezo')}
          caption={lang('Ready to send', 'Tayari kutumwa')}
          figures={({ length }) => ({ value: formatNumber(length) })}
          onClick={() => showSection('templates')}
        />
      </KpiStrip>
    </div>
  );
}

function Activity() {
  // While the log is missing or partial, logFigures is undefined and the three series fall back to
  // empty arrays. The chart's empty text then uses isPartial to tell an incomplete log from a
  // period without messages.
  const { sms = [], whatsApp = [], email = [] } = logFigures.value?.daily ?? {};
  // These labels and the daily values are both mapped from period, so index 3 of one belongs to
  // index 3 of the other. The short labels drop a trailing four-digit year, so that "5 Mar 2025"
  // becomes "5 Mar", while fullLabels keep it.
  const days = period.value.map((day) => formatCalendarDate(day));
  const title = lang('Messages by day', 'Jumbe kwa siku');
  return (
    <Card
      title={title}
      actions={
        <FilterSelect
          label={WORDS.period()}
          options={periodOptions()}
          value={periodDays.value}
          onChange={(next) => (periodDays.value = next)}
        />
      }
    >
      <Loaded resource={messageSums}>
        {({ isPartial }) => (
          <Stack>
            <Facts
              facts={figures()
                .ticker.slice(1, 4)
                .map((figure) => ({ ...figure, strong: true }))}
            />
            <BarChart
              stacked
              label={title}
              labels={days.map((day) => day.replace(/ \d{4}$/, ''))}
              fullLabels={days}
              format={formatNumber}
              empty={
                isPartial
                  ? lang('Part of the log could not be loaded.', 'Sehemu ya kumbukumbu haikupakiwa.')
                  : lang('Nothing was sent in this period.', 'Hakuna kilichotumwa katika kipindi hiki.')
              }
              series={[
                { name: 'SMS', values: sms },
                { name: 'WhatsApp', values: whatsApp },
                { name: WORDS.email(), values: email },
              ]}
            />
          </Stack>
        )}
      </Loaded>
    </Card>
  );
}

function RecentCampaigns() {
  // The list is cut to six before the rows are built, in the order the resource supplies. Nothing
  // is sorted here, so which campaigns count as recent depends on that order.
  return (
    <Card title={lang('Recent campaigns', 'Kampeni za karibuni')}>
      <Loaded resource={smsCampaigns}>
        {(campaigns) => (
          <ShortList most={6} empty={lang('No SMS campaigns yet.', 'Bado hakuna kampeni za SMS.')}>
            {campaigns.slice(0, 6).map((campaign) => {
              // Label and tone come from one lookup of the status, the same one the campaign list
              // uses, so a campaign wears the same badge in both places.
              const { label, tone } = statusBadge(campaign.status);
              return (
                <Item
                  key={campaign.campaignId}
                  title={campaignName(campaign)}
                  detail={formatCalendarDate(campaignDate(campaign))}
                  trailing={<Badge tone={tone}>{label}</Badge>}
                  onClick={() => showCampaign(campaign)}
                />
              );
            })}
          </ShortList>
        )}
      </Loaded>
    </Card>
  );
}

export function View() {
  // The message log feeds three of the four tiles and the activity card, which is why this
  // resource is the one kept fresh for the whole screen. The templates and campaigns are read
  // through their own resources.
  useFresh(messageSums, 5000);
  return (
    <Screen
      id="tab-dashboard"
      title={lang('Messaging', 'Ujumbe')}
      mainAction={{ label: lang('New Campaign', 'Kampeni Mpya'), run: openNewCampaignModal }}
      moreActions={[{ label: lang('Compose SMS', 'Andika SMS'), icon: Send, run: openComposeSmsModal }]}
    >
      <Totals />
      <Grid columns="main-side" align="start">
        <Activity />
        <RecentCampaigns />
      </Grid>
    </Screen>
  );
}
