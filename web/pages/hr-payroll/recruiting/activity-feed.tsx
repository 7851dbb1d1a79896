/*
 * Turns served activity records into a timeline, or a short text when there are none. ActivityFeed
 * leaves waiting for the resource to Loaded, picks the list out of the reply and passes it on to
 * be mapped entry by entry.
 */
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { ServedActivity } from '#contract/recruiting/job-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Resource } from '#core/requests/resource.ts';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { timeAgo } from '#widgets/notification-bell/activity-rules.ts';
import { employeeName } from './recruiting-records.ts';

const WEEK_MS = 604_800_000;

export function relativeTime(moment = ''): string {
  // Six days back reads as an age, exactly seven days as a date. A missing or unreadable moment
  // gives NaN, the comparison is false, and timeAgo receives it.
  return Date.now() - Date.parse(moment) >= WEEK_MS ? formatDayFirst(moment) : timeAgo(moment);
}

/**
 * Without a Swahili text the plain message serves both languages. An empty message falls back to
 * the type, then to a general word.
 */
function toEntry({ message = '', messageSw = message, type, actorName, actorUserId, createdAt }: ServedActivity) {
  return {
    title: lang(message, messageSw) || type || lang('Activity', 'Shughuli'),
    detail: dotted(actorName ?? employeeName(actorUserId), relativeTime(createdAt)),
  };
}

function Entries({ entries }: { entries: ServedActivity[] }) {
  return entries.length > 0 ? (
    <Timeline entries={entries.map(toEntry)} />
  ) : (
    <EmptyState compact>{lang('No activity recorded yet.', 'Bado hakuna shughuli iliyorekodiwa.')}</EmptyState>
  );
}

/**
 * The list comes under either name. activity wins even when it is empty, as only null or undefined
 * is passed over.
 */
interface ActivityReply {
  activity?: ServedActivity[];
  activities?: ServedActivity[];
}

/** The history of a job or of one candidate. */
export function ActivityFeed({ source }: { source: Resource<ActivityReply> }) {
  return (
    <Loaded resource={source}>
      {({ activity, activities }) => <Entries entries={activity ?? activities ?? []} />}
    </Loaded>
  );
}
