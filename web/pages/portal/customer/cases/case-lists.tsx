/*
 * Draws the lists on the customer's case pages: progress steps, updates, appointments and
 * activities. A row shows a short line of facts, and except for the steps a click hands the whole
 * record to its drawer. The lists share one wrapper, which supplies the text for an empty list.
 * Missing arrays are mostly read as empty, so a part that the server leaves out shows that text.
 */
import { Circle, CircleCheck, CircleDot } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import type {
  CaseUpdate,
  ClientAppointment,
  ClientCase,
  SharedActivity,
  SharedDocument,
} from '#contract/customer-portal/case-requests.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Item, ItemList, ShortList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { openActivity, openAppointment, openUpdate } from './case-drawers.ts';
import {
  activityTitle,
  CASE_WORDS,
  dated,
  displayLabel,
  meetingLook,
  meetingMode,
  meetingTitle,
  momentLabel,
  updateHeading,
} from './case-words.ts';

export const badge = ({ label, tone }: BadgeLook) => <Badge tone={tone}>{label}</Badge>;

/**
 * `most` is set to Infinity so that ShortList shows every row. The default text is worked out at
 * each call, which lets it follow the language in use.
 */
export function Rows({ empty = CASE_WORDS.nothingYet(), children }: { empty?: string; children: ComponentChildren[] }) {
  return (
    <ShortList most={Infinity} empty={empty}>
      {children}
    </ShortList>
  );
}

/**
 * A finished or running step has an icon with a spoken label. Any other status gets a plain
 * circle, hidden from screen readers because it tells them nothing beyond the step's title.
 */
function StepMark({ status }: { status: string }) {
  if (status === 'done')
    return (
      <Text tone="success">
        <CircleCheck size={18} role="img" aria-label={CASE_WORDS.done()} />
      </Text>
    );
  if (status === 'in_progress')
    return (
      <Text tone="info">
        <CircleDot size={18} role="img" aria-label={lang('In progress', 'Inaendelea')} />
      </Text>
    );
  return (
    <span class="muted">
      <Circle size={18} aria-hidden="true" />
    </span>
  );
}

/**
 * A case without milestones draws nothing, not even a percentage it may have. A finished step
 * shows when it was done; if that yields no text, it falls back to its target date, as the other
 * steps do.
 */
export function CaseProgress({ milestones = [], progressPercent }: ClientCase) {
  if (milestones.length === 0) return null;
  // Counted from the milestones, whereas the percentage comes with the case. The two can differ: 2
  // steps done of 5 may stand beside 50%. The bar needs a number, and the typeof test lets 0
  // through, so a case just begun still has its bar.
  const done = milestones.filter(({ status }) => status === 'done').length;
  const steps = lang(`${done} of ${counted(milestones.length, 'step')}`, `Hatua ${done} kati ya ${milestones.length}`);
  return (
    <>
      {typeof progressPercent === 'number' && (
        <Progress
          label={lang('Progress', 'Maendeleo')}
          value={progressPercent}
          detail={`${steps} · ${progressPercent}%`}
        />
      )}
      <ItemList>
        {milestones.map(({ title, status, completedAt, dueDate }) => (
          <Item
            leading={<StepMark status={status} />}
            title={title}
            detail={
              (status === 'done' && dated(CASE_WORDS.done(), completedAt)) || dated(lang('Target', 'Lengo'), dueDate)
            }
          />
        ))}
      </ItemList>
    </>
  );
}

/**
 * Here the list is required, unlike in the two components below, so the caller must pass an array
 * even when there are no updates.
 */
export function Updates({ updates }: { updates: CaseUpdate[] }) {
  return (
    <Rows empty={CASE_WORDS.noUpdates()}>
      {updates.map((update) => (
        <Item
          title={updateHeading(update)}
          detail={dotted(formatCalendarDate(update.occurredAt), update.summary)}
          onClick={() => openUpdate(update)}
        />
      ))}
    </Rows>
  );
}

/**
 * The date, the way of meeting and the case share one line, and the badge takes its look from the
 * same meetingLook that words the drawer's status.
 */
export function Appointments({ appointments = [] }: { appointments?: ClientAppointment[] }) {
  return (
    <Rows>
      {appointments.map((meeting) => (
        <Item
          title={meetingTitle(meeting)}
          detail={dotted(momentLabel(meeting.startsAt), meetingMode(meeting), displayLabel(meeting.matterTitle))}
          trailing={badge(meetingLook(meeting))}
          onClick={() => openAppointment(meeting)}
        />
      ))}
    </Rows>
  );
}

/**
 * `documents` isn't drawn here; it goes along to the drawer, which looks up the attached files in
 * it. The date falls back to the creation date, the same choice the drawer makes. The comment
 * count is left out at zero, as a bare 0 would otherwise say nothing useful.
 */
export function Activities({
  activities = [],
  documents = [],
}: {
  activities?: SharedActivity[];
  documents?: SharedDocument[];
}) {
  return (
    <Rows empty={CASE_WORDS.noUpdates()}>
      {activities.map((activity) => (
        <Item
          title={activityTitle(activity)}
          detail={dotted(
            formatCalendarDate(activity.occurredAt ?? activity.createdAt),
            activity.authorName,
            displayLabel(activity.matterTitle),
          )}
          trailing={activity.comments?.length ? `💬 ${activity.comments.length}` : undefined}
          onClick={() => openActivity(activity, documents)}
        />
      ))}
    </Rows>
  );
}
