/*
 * Answers a member's request for their own legal work: assigned matters with their hearings, open
 * tasks, appointments and recent field log. The handler finds the start of today once and uses it
 * as the lower bound for both hearings and appointments. Assignments, tasks and log entries pass
 * through the inSight filter, and records are given their matter number and client name last, so
 * the names are looked up just for what is shown.
 */
import type { LegalWork } from '#contract/attorneys/own-work-requests.ts';
import { startOfDay, today } from '#contract/calendar-day.ts';
import { isOpenTask } from '#contract/teamwork/task-state.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { appointmentsBetween } from './bookings/appointments.ts';
import { inSight } from './case-access.ts';
import { hearingsBetween } from './cases/court-dates.ts';
import { activities, assignments, clients, matters } from './firm-records.ts';
import { taskLinks } from './tasks/task-records.ts';

const FIELD_LOG_KEPT = 20;
/**
 * Upper bound for date strings compared as text: "9999" sorts after a value such as "2027-05-02".
 */
const FAR_AHEAD = '9999';

interface OfWork {
  matterId?: string | undefined;
  clientId?: string | undefined;
}

function namesOf(context: TenantContext, { matterId, clientId }: OfWork) {
  const matter = matters.find(context, matterId);
  // An empty clientId also falls back to the matter's client, which is why this is || and not ??.
  return { matterNo: matter?.matterNo, clientName: clients.find(context, clientId || matter?.clientId)?.displayName };
}

function ownCases(context: MemberContext, from: string): LegalWork {
  const assigned = assignments.list(context, { userId: context.userId }).filter(inSight(context));
  // Keyed by matter, so two assignments to one matter give one row, with the role of the later
  // one.
  const roles = new Map(assigned.map(({ matterId, role }) => [matterId, role]));
  const upcoming = hearingsBetween(context, from, FAR_AHEAD).filter(
    ({ matterId, status }) => roles.has(matterId) && status === 'scheduled',
  );
  const cases = [...roles].map(([matterId, role]) => {
    const { title, status } = matters.get(context, matterId);
    // Takes the first match, so upcoming must run from soonest to latest.
    const nextHearingAt = upcoming.find((hearing) => hearing.matterId === matterId)?.scheduledAt;
    return { ...namesOf(context, { matterId }), title, status, role, nextHearingAt };
  });
  return { matters: cases, hearings: upcoming };
}

function ownWork(context: MemberContext): LegalWork {
  const { userId } = context;
  const from = startOfDay(today());
  const named = <Work extends OfWork>(work: Work) => ({ ...work, ...namesOf(context, work) });
  const openTasks = tasks
    .list(context, { sourceModule: 'attorneys', assignedToUserId: userId }, { orderBy: 'dueDate' })
    .filter(isOpenTask)
    .map(({ taskId, title, dueDate, status }) => {
      // A task without a link keeps both ids undefined and still goes on to the inSight filter.
      const { matterId, clientId } = taskLinks.findBy(context, { taskId }) ?? {};
      return { title, dueDate, status, matterId, clientId };
    });
  // The log is cut to its latest 20 entries before the filter, so fewer than 20 may be shown.
  return {
    ...ownCases(context, from),
    tasks: openTasks.filter(inSight(context)).map(named),
    appointments: appointmentsBetween(context, from, FAR_AHEAD)
      .filter(({ assignedUserIds, status }) => assignedUserIds?.includes(userId) && status !== 'cancelled')
      .map(named),
    fieldLog: activities
      .latest(context, FIELD_LOG_KEPT, { createdByUserId: userId })
      .filter(inSight(context))
      .map(named),
  };
}

/** Open to every member, since the employee portal shows each their own legal work. */
export const ownWorkArea = defineArea({
  modules: 'any-member',
  routes: [serve('GET /attorneys/me/work', ownWork)],
});
