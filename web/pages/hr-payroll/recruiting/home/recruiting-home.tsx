/*
 * Lays out the recruiting start page: four figures on top, then the latest candidates, the
 * upcoming interviews and the tasks. Hires and upcoming interviews have no request of their own
 * here; they are derived from the shared candidate and interview lists. The view refreshes the
 * recruiting records, and the cards draw from those lists through `Loaded`. Clicking a candidate
 * or an interview opens the same candidate drawer.
 */
import { CalendarDays, ExternalLink, FileCheck, Inbox, UserCheck } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { withQuery } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { careersSite } from '#features/job-posting/careers-site.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded, partOf, type Loadable } from '#ui/feedback/loaded.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { relativeTime } from '../activity-feed.tsx';
import { openCandidateDrawer, StageBadge } from '../candidates/candidate-drawer.tsx';
import { newJobAction } from '../jobs/new-job-action.ts';
import { candidates, interviews, offers, recruitingRecords } from '../recruiting-records.ts';
import { RecruitingTasks } from './recruiting-tasks.tsx';
import { StatCard } from './stat-card.tsx';

/**
 * Shared by the candidate and interview cards, which hand over their full lists and leave the
 * cutting to `ShortList`.
 */
const MOST_LISTED = 6;

/**
 * The stat card counts by `createdAt`, so the day of hiring is put under that name. A candidate
 * who applied in one week and was hired in the next is thus counted in the week of the hire.
 */
const hires = partOf(candidates, (all) =>
  all.filter(({ stage }) => stage === 'hired').map(({ candidateId, hiredAt }) => ({ candidateId, createdAt: hiredAt })),
);

/**
 * Compares days, not times, so an interview at 08:00 today is still listed at 15:00. Cancelled or
 * finished ones drop out through their status. `toSorted` returns a new array, which leaves the
 * shared list in its own order, and puts the earliest interview first.
 */
const upcomingInterviews = partOf(interviews, (all) =>
  all
    .filter(({ status, scheduledAt }) => status === 'scheduled' && calendarDay(scheduledAt) >= today())
    .toSorted((first, second) => inOrder(first.scheduledAt, second.scheduledAt)),
);

/**
 * `children` is a function that draws one row. It also has to set the `key`, because its results
 * are placed directly in the list.
 */
interface LatestCardProps<Row> {
  title: string;
  empty: string;
  source: Loadable<Row[]>;
  children: (row: Row) => ComponentChildren;
}

/**
 * Generic in the row type, so that candidates and interviews share one frame. Rows appear in the
 * order of the source; a caller that needs another order sorts beforehand, as the upcoming
 * interviews do.
 */
function LatestCard<Row>({ title, empty, source, children }: LatestCardProps<Row>) {
  return (
    <Card title={title}>
      <Loaded resource={source}>
        {(rows) => (
          <ShortList most={MOST_LISTED} empty={empty}>
            {rows.map(children)}
          </ShortList>
        )}
      </Loaded>
    </Card>
  );
}

export function View() {
  useFresh(recruitingRecords);
  const careersBoard = {
    label: lang('Careers board', 'Ubao wa matangazo ya kazi'),
    icon: ExternalLink,
    // The address is put together on the click, so it carries the tenant of that moment and not
    // the one at render time.
    run: () => openExternal(withQuery(`${careersSite()}/`, { tenant: tenantId() })),
  };
  // The four figures count by each record's `createdAt`. For interviews that is not `scheduledAt`,
  // which matters in the list of upcoming interviews below. An interview opens the drawer by its
  // `candidateId`, since the drawer knows candidates and not interviews.
  return (
    <Screen
      id="rec-view-home"
      title={lang('Recruiting', 'Uajiri')}
      mainAction={newJobAction()}
      moreActions={[careersBoard]}
    >
      <Grid class="hiring-stats" columns={4} align="start">
        <StatCard label={lang('Candidates', 'Waombaji')} icon={Inbox} source={candidates} />
        <StatCard label={lang('Interviews', 'Usaili')} icon={CalendarDays} source={interviews} />
        <StatCard label={lang('Offers', 'Ofa')} icon={FileCheck} source={offers} />
        <StatCard label={lang('Hired', 'Walioajiriwa')} icon={UserCheck} source={hires} />
      </Grid>
      <Grid align="start">
        <LatestCard
          title={lang('Latest candidates', 'Waombaji wapya')}
          empty={lang('Applications appear here as they arrive.', 'Maombi yataonekana hapa yakifika.')}
          source={candidates}
        >
          {({ candidateId, fullName, requisitionTitle, createdAt, stage }) => (
            <Item
              key={candidateId}
              leading={<Avatar name={fullName} />}
              title={fullName}
              detail={dotted(requisitionTitle, relativeTime(createdAt))}
              trailing={<StageBadge stage={stage} />}
              onClick={() => openCandidateDrawer(candidateId)}
            />
          )}
        </LatestCard>
        <Stack>
          <LatestCard
            title={lang('Upcoming interviews', 'Usaili ujao')}
            empty={lang('No interviews ahead.', 'Hakuna usaili ujao.')}
            source={upcomingInterviews}
          >
            {(interview) => (
              <Item
                key={interview.interviewId}
                title={interview.candidateName}
                detail={interview.requisitionTitle}
                trailing={formatDateTime(interview.scheduledAt)}
                onClick={() => openCandidateDrawer(interview.candidateId)}
              />
            )}
          </LatestCard>
          <RecruitingTasks />
        </Stack>
      </Grid>
    </Screen>
  );
}
