/*
 * Turns the filtered figures into a row of cards, each with a value, a small line and a change
 * against the period before. Sums over snapshots go through measured(), and things that merely
 * have a date, such as posts and conversations, go through countedOn(). Both end in comparison()
 * and drawable(), so the cards treat missing history and flat lines alike.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import {
  type AccountStats,
  engagementsIn,
  metricTotal,
  type Post,
  type Snapshot,
} from '#contract/social-media/post.ts';
import type { ChannelFilter } from '#contract/social-media/social-requests.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { KpiCard, type KpiCardProps, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { conversations, inbox } from '../inbox/inbox-store.ts';
import { postDay } from '../posts/post-rules.ts';
import { daysOf, periodBefore, runningTotals, snapshotDay } from './analytics-rules.ts';
import './kpi-cards.css';

/** What the filters select, over the period and the one before it. */
export interface Figures {
  period: Period;
  /**
   * Not tied to the period: the follower total is taken from here and captioned as today's.
   */
  stats: AccountStats[];
  snapshots: Snapshot[];
  earlierSnapshots: Snapshot[];
  /**
   * May hold posts from outside the period; countedOn() picks out the days it needs.
   */
  published: Post[];
  /**
   * Applies the page and network filter to records that were not requested with it, such as the
   * inbox conversations.
   */
  isChosen: (record: ChannelFilter) => boolean;
}

/**
 * A base of zero allows no percentage, so the card says that there is no prior data. From 120 to
 * 150 gives 30 / 120, shown as 25% up; from 120 to 90 gives 25% down, the sign being carried by
 * the direction.
 */
function comparison(now: number, before: number): Partial<KpiCardProps> {
  if (before === 0) return { caption: lang('No prior data', 'Hakuna takwimu za awali') };
  // Follower growth can be negative, hence the absolute base. From -10 to 5 is 15 / 10, a rise of
  // 150%; dividing by -10 would turn it into a fall.
  const percent = Math.round(((now - before) / Math.abs(before)) * 100);
  const caption = lang('vs previous period', 'dhidi ya kipindi kilichopita');
  // Changes that round to nothing, such as 1000 to 1002, get no direction or tone.
  if (percent === 0) return { caption, change: { text: '0%' } };
  return {
    caption,
    change: {
      text: `${Math.abs(percent)}%`,
      direction: percent > 0 ? 'up' : 'down',
      tone: percent > 0 ? 'success' : 'danger',
    },
  };
}

/**
 * Returns one number for each day of the period, in the order of daysOf(). A day without snapshots
 * is measured on an empty list and keeps its place, so the line has no missing days.
 */
export function dailySeries(
  { period, snapshots }: Pick<Figures, 'period' | 'snapshots'>,
  measure: (rows: Snapshot[]) => number,
): number[] {
  const byDay = Map.groupBy(snapshots, snapshotDay);
  return daysOf(period).map((day) => measure(byDay.get(day) ?? []));
}

export const reachIn = (rows: Snapshot[]) => metricTotal(rows, 'reach');
export const growthIn = (rows: Snapshot[]) => metricTotal(rows, 'followerDelta');

/** A line needs two days, and says nothing when it never leaves zero. */
const drawable = (series: number[]) => (series.length > 1 && series.some(Boolean) ? series : undefined);

export function KpiCards({ figures }: { figures: Figures }) {
  const { period, snapshots, earlierSnapshots } = figures;
  // Also the divisor of the engagement rate. The line on the followers card is not made from this
  // number but from the daily growth, passed through runningTotals().
  const followers = sumBy(figures.stats, (account) => account.followers);

  // The value is measured over all rows at once, not summed from the daily series, which matters
  // for measures that are not plain sums. The format touches only the shown value; the comparison
  // uses the unrounded numbers.
  const measured = (measure: (rows: Snapshot[]) => number, format: (value: number) => string = formatNumber) => ({
    value: format(measure(snapshots)),
    series: drawable(dailySeries(figures, measure)),
    ...comparison(measure(snapshots), measure(earlierSnapshots)),
  });

  // Takes one date per item, repeats included, so two posts on one day count as 2. Dates outside a
  // span drop out because only the days of that span are looked up.
  function countedOn(days: string[]) {
    const byDay = Map.groupBy(days, (day) => day);
    const countsIn = (span: Period) => daysOf(span).map((day) => byDay.get(day)?.length ?? 0);
    const totalIn = (span: Period) => sumBy(countsIn(span), (count) => count);
    return {
      value: formatNumber(totalIn(period)),
      series: drawable(countsIn(period)),
      ...comparison(totalIn(period), totalIn(periodBefore(period))),
    };
  }

  // Gives one day for each chosen conversation, taken from heardAt; the filter is tested on its
  // first record.
  const daysHeard = () =>
    conversations.value.filter(({ first }) => figures.isChosen(first)).map(({ heardAt }) => calendarDay(heardAt));
  // With 45 engagements and 1500 followers the rate is 3, shown as 3.0%. Without followers it is 0
  // instead of a division by zero. Both periods are divided by the same follower total, so the
  // change in the rate follows the change in engagements.
  const rateIn = (rows: Snapshot[]) => (followers ? (engagementsIn(rows) / followers) * 100 : 0);
  return (
    <div class="social-kpis">
      <KpiCard
        label={lang('Followers', 'Wafuasi')}
        value={formatNumber(followers)}
        caption={lang('Today', 'Leo')}
        series={drawable(runningTotals(dailySeries(figures, growthIn)))}
      />
      <KpiCard label={lang('Reach', 'Waliofikiwa')} {...measured(reachIn)} />
      <KpiCard
        label={lang('Engagement rate', 'Kiwango cha mwitikio')}
        {...measured(rateIn, (rate) => `${rate.toFixed(1)}%`)}
      />
      <KpiCard label={lang('Posts', 'Machapisho')} {...countedOn(figures.published.map(postDay))} />
      <KpiCard label={lang('Engagements', 'Miitikio')} {...measured(engagementsIn)} />
      <LoadedKpi label={lang('Messages', 'Jumbe')} resource={inbox()} figures={() => countedOn(daysHeard())} />
      <KpiCard label={lang('Impressions', 'Mionekano')} {...measured((rows) => metricTotal(rows, 'impressions'))} />
      <KpiCard label={lang('Follower growth', 'Ongezeko la wafuasi')} {...measured(growthIn)} />
    </div>
  );
}
