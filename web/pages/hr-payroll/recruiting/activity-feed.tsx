import type { RecruitingActivity } from '#contract/recruiting/requisition.ts';
import { formatDayFirst } from '#core/dates.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/request.ts';
import { useResource } from '#core/resource.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { EmptyState } from '#ui/empty-state.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { Timeline } from '#ui/timeline.tsx';
import { timeAgo } from '#widgets/notification-bell/activity-rules.ts';
import { employeeName } from './recruiting-records.ts';

const WEEK_MS = 604_800_000;

export function relativeTime(moment = ''): string {
  return Date.now() - Date.parse(moment) >= WEEK_MS ? formatDayFirst(moment) : timeAgo(moment);
}

function toEntry({ message, type, actorName, actorUserId, createdAt }: RecruitingActivity) {
  return {
    title: message || type || lang('Activity', 'Shughuli'),
    detail: dotted(actorName ?? employeeName(actorUserId), relativeTime(createdAt)),
  };
}

async function readActivity(path: string) {
  const result = await hrApi.get<Partial<Record<'activity' | 'activities', RecruitingActivity[]>>>(`${path}/activity`);
  return mapResult(result, (reply) => reply.activity ?? reply.activities ?? []);
}

/** The history of the job or candidate at `path`, read again whenever `record` is. */
export function ActivityFeed({ path, record }: { path: string; record: object }) {
  const activity = useResource(() => readActivity(path), [path, record]);
  return (
    <Loaded resource={activity}>
      {(entries) =>
        entries.length > 0 ? (
          <Timeline entries={entries.map(toEntry)} />
        ) : (
          <EmptyState compact>{lang('No activity recorded yet.', 'Bado hakuna shughuli iliyorekodiwa.')}</EmptyState>
        )
      }
    </Loaded>
  );
}
