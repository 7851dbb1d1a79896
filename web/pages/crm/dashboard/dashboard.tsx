/*
 * Draws the CRM dashboard: a strip of key figures above four cards for the funnel, the deals by
 * month, the lead sources and the follow-ups. The screen keeps leads and deals fresh, and the
 * sections read those shared resources themselves, so nothing is passed down to them. The sums are
 * worked out in key-figures and chart-figures and only laid out here. Clicks lead to another
 * section or open a lead.
 */
import { BadgeCheck, Briefcase, Trophy, Users } from 'lucide-preact';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate, formatMonth, monthName } from '#core/time/dates.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import { openNewLeadModal, openNewOpportunityModal } from '../openers.ts';
import { deals, leads, people, sources } from '../records.ts';
import { sendMenu } from '../sending/send-menu.ts';
import { funnelRows, monthlyValues, sourceRows } from './chart-figures.ts';
import { dealRate, keyFigures } from './key-figures.ts';
import './dashboard.css';

/**
 * Handed out by rank and then started over: the fifth source, at place 4, gets 'info' again
 * because 4 % 4 is 0.
 */
const SOURCE_TONES = ['info', 'success', 'warning', 'danger'] as const;
const FRESH_FOR_MS = 5000;

function Totals() {
  // Each card below must name the resource its number is made from: deals for the pipeline and won
  // figures, people for the contacts, leads for the qualified. With another one, a card could
  // count as loaded while its value is still undefined.
  const { pipeline, won, contacts, qualified } = keyFigures();
  // Turns a key figure into the props that the four cards have in common. The type of won serves
  // for all of them, as each is a label with a value that may be missing.
  const shown = ({ label, value }: typeof won, section: string) => ({
    label,
    figures: () => ({ value }),
    // The pipeline and won figures lead to the pipeline section, the contacts and qualified
    // figures to the contacts section.
    onClick: () => showSection(section),
  });
  return (
    <div id="crmKpis" class="vxmh-repeat">
      <KpiStrip>
        <LoadedKpi
          id="kpi-pipeline"
          resource={deals}
          icon={Briefcase}
          tone="accent"
          caption={lang('Open deals, in shillings', 'Mikataba iliyo wazi, kwa shilingi')}
          {...shown(pipeline, 'pipeline')}
        />
        <LoadedKpi
          id="kpi-won"
          resource={deals}
          icon={Trophy}
          tone="success"
          caption={lang('All time', 'Muda wote')}
          {...shown(won, 'pipeline')}
        />
        <LoadedKpi
          id="kpi-leads"
          resource={people}
          icon={Users}
          caption={lang('Leads and contacts', 'Watarajiwa na anwani')}
          {...shown(contacts, 'contacts')}
        />
        <LoadedKpi
          id="kpi-qualified"
          resource={leads}
          icon={BadgeCheck}
          tone="highlight"
          caption={lang('Leads ready for a proposal', 'Walio tayari kwa pendekezo')}
          {...shown(qualified, 'contacts')}
        />
      </KpiStrip>
    </div>
  );
}

/**
 * The bar is drawn from width but the text beside it from count and share, because width is raised
 * for small rows: a stage without leads still has a bar of 2 next to "0 · 0%".
 */
function Funnel() {
  return (
    <Card
      id="crm-funnel"
      title={lang('Pipeline funnel', 'Hatua za watarajiwa')}
      description={lang('Leads at each stage', 'Watarajiwa katika kila hatua')}
    >
      <Loaded resource={leads}>
        {(all) => (
          <Stack>
            {funnelRows(all).map(({ status, tone, count, share, width }) => (
              <Progress label={leadStages.label(status)} tone={tone} value={width} detail={`${count} · ${share}%`} />
            ))}
          </Stack>
        )}
      </Loaded>
    </Card>
  );
}

function DealsByMonth() {
  const title = lang('Deals by month', 'Mikataba kwa mwezi');
  // The deals figure is renamed to count, since deals is also the imported resource used below.
  // These values can be undefined here, but they are drawn only inside Loaded. They cover all
  // loaded deals, while the chart under them covers six months.
  const { deals: count, winRate, average } = keyFigures();
  return (
    <Card id="crm-monthly-chart" title={title}>
      <Loaded resource={deals}>
        {(all) => {
          // The day is taken anew at each render, so the six months move along with the calendar.
          // Every month is a year-first date text, from which the labels cut the month's number:
          // 2026-06 gives 6.
          const months = monthlyValues(all, today(), dealRate);
          return (
            <Stack>
              <div id="crmMetrics" class="vxmh-repeat">
                <Facts facts={[count, winRate, average].map((figure) => ({ ...figure, strong: true }))} />
              </div>
              <BarChart
                label={title}
                height={190}
                labels={months.map(({ month }) => monthName(Number(month.slice(5, 7)), 'short'))}
                fullLabels={months.map(({ month }) => formatMonth(month))}
                series={[
                  { name: lang('Deals created', 'Mikataba iliyoundwa'), values: months.map(({ value }) => value) },
                ]}
                empty={lang(
                  'No deal value in the last six months.',
                  'Hakuna thamani ya mikataba katika miezi sita iliyopita.',
                )}
              />
            </Stack>
          );
        }}
      </Loaded>
    </Card>
  );
}

/**
 * Without leads sourceRows gives no rows, so the message stands alone. Leads without a source
 * appear as one bar called Unknown, and the bar's text is the real count, not the raised width.
 */
function Sources() {
  return (
    <Card id="crm-source-chart" title={lang('Lead sources', 'Vyanzo vya watarajiwa')}>
      <Loaded resource={leads}>
        {(all) => (
          <Stack>
            {all.length === 0 && (
              <EmptyState compact>{lang('No lead source data', 'Hakuna taarifa za vyanzo')}</EmptyState>
            )}
            {sourceRows(all).map(({ source, count, width }, place) => (
              <Progress
                label={source ? sources.label(source) : lang('Unknown', 'Hakijulikani')}
                tone={SOURCE_TONES[place % SOURCE_TONES.length]}
                value={width}
                detail={count}
              />
            ))}
          </Stack>
        )}
      </Loaded>
    </Card>
  );
}

/**
 * Keeps the leads that have a follow-up date and are neither won nor lost, with the earliest day
 * first. The filter has to come before calendarDay, so that only leads with a date reach it, and
 * the sort before ShortList, which is given a limit of 5, so that the most overdue lead the list.
 * A day before today is marked as danger; a follow-up due today is still neutral.
 */
function FollowUps() {
  // A click fetches people-actions on demand. If forDialog answers with nothing, the optional
  // chaining makes the click do nothing more.
  return (
    <Card title={lang('Follow-ups', 'Ufuatiliaji')}>
      <Loaded resource={leads}>
        {(all) => (
          <ShortList most={5} empty={lang('No follow-up is planned.', 'Hakuna ufuatiliaji uliopangwa.')}>
            {all
              .filter(({ nextFollowUpAt, status }) => nextFollowUpAt && !['won', 'lost'].includes(status))
              .map((lead) => ({ lead, day: calendarDay(lead.nextFollowUpAt) }))
              .toSorted((first, second) => inOrder(first.day, second.day))
              .map(({ lead, day }) => (
                <Item
                  key={lead.leadId}
                  title={lead.fullName}
                  detail={lead.companyName}
                  trailing={<Badge tone={day < today() ? 'danger' : 'neutral'}>{formatCalendarDate(day)}</Badge>}
                  onClick={async () =>
                    (await forDialog(import('../contacts/people-actions.ts')))?.openCrm360('lead', lead.leadId)
                  }
                />
              ))}
          </ShortList>
        )}
      </Loaded>
    </Card>
  );
}

export function View() {
  // Leads feed the funnel, the sources, the follow-ups and the qualified figure; deals feed the
  // monthly chart and the deal figures. Both get the same time, so the cards stay about equally
  // recent.
  useFresh(leads, FRESH_FOR_MS);
  useFresh(deals, FRESH_FOR_MS);
  return (
    <Screen
      id="tab-dashboard"
      title="CRM"
      mainAction={{ label: lang('New Lead', 'Mtarajiwa Mpya'), run: () => openNewLeadModal('lead') }}
      moreActions={[
        sendMenu(),
        { label: lang('New Deal', 'Mkataba Mpya'), icon: Briefcase, run: openNewOpportunityModal },
      ]}
    >
      <Totals />
      <Grid>
        <Funnel />
        <DealsByMonth />
        <Sources />
        <FollowUps />
      </Grid>
    </Screen>
  );
}
