/*
 * Renders the statutory filings dashboard: a strip of key figures above upcoming deadlines,
 * overdue filings and open tasks. The figures draw on two loads: totals come from the summary,
 * while the small monthly series and the check for an empty register come from the list of filings
 * itself. The tax card reads the accounting books instead, with its own history of balances.
 * Wording that would reassure the user is held back while the register is known to be empty, and
 * in that state a suggested next step is offered above the strip.
 */
import { CalendarClock, CalendarDays, CircleCheck, Download, Landmark, TriangleAlert } from 'lucide-preact';
import { lastSixMonths, today } from '#contract/calendar-day.ts';
import { dueDayOf, type Filing, isFiled } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { DeadlineList, UpcomingDeadlines } from '../filings/deadline-list.tsx';
import { addFiling, filings, filingTasks, isOverdue, overdueFilings, summary } from '../filings/filing-data.ts';
import { statusOf } from '../tasks/task-actions.ts';
import { TaskItems } from '../tasks/task-items.tsx';
import { daysText, FILING_WORDS } from '../words.ts';
import { hasNoFilings, nextStep } from './home-figures.ts';
import { books, taxBalances, taxBreakdown, taxOwed } from './tax-liabilities.ts';

/**
 * Caps both the overdue card and the open tasks card. Tasks are filtered to open ones before the
 * cut, so finished tasks never use up one of the five rows.
 */
const MOST_ROWS = 5;

/**
 * Counts the filings that pass the test by the month they fall due, not the month they were filed.
 * Until the list has loaded every month counts zero, so a card can show its total before its
 * series has real heights.
 */
function countsByMonth(counts: (filing: Filing) => boolean): number[] {
  const months = (filings.data ?? []).filter(counts).map((filing) => dueDayOf(filing).slice(0, 7));
  // The due day is cut to year and month, so "2031-04-15" becomes "2031-04" and counts for the
  // entry that begins with it. Filings due outside the listed months drop out, which is why a
  // series need not add up to the value on its card.
  return lastSixMonths(today()).map((month) => months.filter((due) => month.startsWith(due)).length);
}

/** Nothing is said to be current before the first filing has been entered. */
function overdueChange(overdue: number): { text: string; tone: Tone } | undefined {
  // A positive count wins over the empty-register check below, so a late filing reported by the
  // summary is shown whatever the list holds.
  if (overdue > 0) return { text: lang(`${overdue} overdue`, `${overdue} yamechelewa`), tone: 'danger' };
  if (hasNoFilings()) return undefined;
  return { text: lang('All filings current', 'Hakuna kilichochelewa'), tone: 'success' };
}

/**
 * Defaults in each callback stand in for fields the summary leaves out. The deadline card tests
 * for undefined rather than falsiness, so a deadline zero days away still gets its text. The tax
 * card waits on the books alone: its series is empty until the month-end balances arrive.
 */
function Figures() {
  return (
    <KpiStrip>
      <LoadedKpi
        resource={summary}
        label={FILING_WORDS.upcoming()}
        icon={CalendarDays}
        tone="info"
        figures={({ upcoming = 0, nextFiling }) => ({
          value: upcoming,
          caption: nextFiling
            ? lang(`Next: ${nextFiling}`, `Inayofuata: ${nextFiling}`)
            : !hasNoFilings() && lang('No upcoming filings', 'Hakuna mawasilisho yajayo'),
          series: countsByMonth(() => true),
        })}
      />
      <LoadedKpi
        resource={summary}
        label={lang('Overdue', 'Yaliyochelewa')}
        icon={TriangleAlert}
        figures={({ overdue = 0 }) => ({
          value: overdue,
          tone: overdueChange(overdue)?.tone ?? 'neutral',
          change: overdueChange(overdue),
          series: countsByMonth(isOverdue),
        })}
      />
      <LoadedKpi
        resource={summary}
        label={FILING_WORDS.filedThisYear()}
        icon={CircleCheck}
        tone="success"
        figures={({ filed = 0, onTimePercent = 100 }) => ({
          value: filed,
          caption: hasNoFilings()
            ? lang('None entered yet', 'Bado hakuna')
            : lang(`${onTimePercent}% on time`, `${onTimePercent}% kwa wakati`),
          series: countsByMonth(isFiled),
        })}
      />
      <LoadedKpi
        resource={summary}
        label={FILING_WORDS.nextDeadline()}
        icon={CalendarClock}
        tone="warning"
        figures={({ nextDeadlineDays, nextDeadlineLabel }) =>
          nextDeadlineDays === undefined ? {} : { value: daysText(nextDeadlineDays), caption: nextDeadlineLabel }
        }
      />
      <LoadedKpi
        id="fp-kpi-tax-liabilities"
        resource={books}
        label={FILING_WORDS.taxLiabilities()}
        icon={Landmark}
        tone="highlight"
        figures={(snapshot) => ({
          value: taxOwed(snapshot),
          caption: taxBreakdown(snapshot),
          series: taxBalances.data ?? [],
        })}
      />
    </KpiStrip>
  );
}

export function View() {
  // Both are refreshed here because the strip mixes them: totals come from the summary, series and
  // the empty check from the list.
  useFresh(summary);
  useFresh(filings);
  return (
    <Screen
      id="tab-dashboard"
      title={lang('Statutory Filings', 'Mawasilisho ya Kisheria')}
      mainAction={{ label: FILING_WORDS.newFiling(), run: () => addFiling() }}
      moreActions={[
        { label: FILING_WORDS.complianceReport(), icon: Download, run: () => runPageAction('compliance-report') },
      ]}
    >
      <ScreenNextStep step={nextStep()} />
      <div class="vxmh-repeat">
        <Figures />
      </div>
      <Grid align="start">
        <UpcomingDeadlines />
        <Stack>
          <Card title={lang('Overdue Filings', 'Mawasilisho Yaliyochelewa')}>
            <Loaded resource={overdueFilings}>
              {(late) => (
                <DeadlineList
                  filings={late.slice(0, MOST_ROWS)}
                  empty={lang('Nothing is overdue', 'Hakuna kilichochelewa')}
                />
              )}
            </Loaded>
          </Card>
          <Card title={lang('Open Tasks', 'Kazi Zilizo Wazi')}>
            <Loaded resource={filingTasks}>
              {(tasks) => (
                <TaskItems
                  tasks={tasks.filter((task) => statusOf(task) === 'open').slice(0, MOST_ROWS)}
                  empty={lang('No open tasks', 'Hakuna kazi zilizo wazi')}
                />
              )}
            </Loaded>
          </Card>
        </Stack>
      </Grid>
    </Screen>
  );
}
