/*
 * Serves a company's filings and the tasks that go with them. A filing is created as a draft or
 * pending, and from then on its status changes through moveFiling, which checks the move against
 * NEXT_STATUSES and keeps the day, reference and name of filing in step with it. summaryOf reads
 * those same fields to work out what is late, filed and on time. Creating, moving and deleting a
 * filing all go through auditFiling, while tasks leave no audit record here. A task may point to a
 * filing, and that link is emptied when the filing is deleted.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import {
  amount,
  day,
  longText,
  optionalDay,
  optionalLongText,
  optionalText,
  requiredName,
  shortText,
} from '#contract/field-shapes.ts';
import {
  dueDayOf,
  dueFrom,
  type Filing,
  type FilingSummary,
  type FilingTask,
  financialStartYear,
  isFiled,
  PERIOD_TYPES,
} from '#contract/filing-pro/filing.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import { defineCollection, type Stored } from '#server/platform/store/collection.ts';

/**
 * The last day counts: a filing due exactly 30 days from today is still upcoming, one due in 31
 * days is not.
 */
const UPCOMING_DAYS = 30;

const filings = defineCollection<Filing & { filingId: string }, 'filingId'>({
  name: 'filing-pro-filings',
  module: 'filing_pro',
  noun: 'filing',
  idField: 'filingId',
});

const tasks = defineCollection<FilingTask, 'taskId'>({
  name: 'filing-pro-tasks',
  module: 'filing_pro',
  noun: 'filing task',
  idField: 'taskId',
});

/**
 * A filing cannot be created as submitted or accepted, because those need the day and name that
 * moveFiling records. Only the type and the due day must be given; the other fields have a default
 * or may be left out.
 */
const filingInput = v.object({
  filingType: requiredName(inBoth(['The type of filing is required.', 'Aina ya wasilisho inahitajika.'])),
  filingSystem: v.optional(shortText, ''),
  description: v.optional(longText, ''),
  period: v.optional(shortText, ''),
  periodType: v.optional(v.picklist(PERIOD_TYPES), 'monthly'),
  periodStart: v.optional(shortText),
  periodEnd: v.optional(shortText),
  dueDate: day,
  amount: v.optional(v.nullable(amount), null),
  status: v.optional(v.picklist(['draft', 'pending']), 'pending'),
});

/**
 * Any text passes as a status here. The real check is in moveFiling, where the answer can name
 * both the present status and the one asked for.
 */
const statusInput = v.object({ status: v.string(), filedOn: optionalDay, reference: v.optional(shortText) });

const taskInput = v.object({
  title: requiredName(inBoth(['Title is required.', 'Kichwa kinahitajika.'])),
  description: optionalLongText,
  priority: v.optional(shortText, 'normal'),
  dueDate: optionalDay,
  filingId: optionalText,
  assignedToUserId: optionalText,
});

/**
 * Maps each status to the ones that may follow it. A status does not list itself, so submitting
 * the same filing twice is refused, and a status with no entry can go nowhere.
 */
const NEXT_STATUSES = new Map([
  ['draft', ['pending', 'submitted']],
  ['pending', ['submitted']],
  // A filing that was marked by mistake can be taken back.
  ['submitted', ['accepted', 'pending']],
  ['accepted', ['pending']],
]);

/**
 * The comparison is strict, so a filing due today is not overdue yet.
 */
const overdueOf = (all: Filing[]) => all.filter((filing) => !isFiled(filing) && dueDayOf(filing) < today());

/**
 * The count and name of upcoming filings stop at the window, but the next deadline does not. If
 * the nearest filing is due in 45 days, upcoming is 0 and nextFiling is undefined, while
 * nextDeadlineDays is still 45. Both take the first entry as the nearest, so they rely on dueFrom
 * returning filings in order of due day.
 */
function summaryOf(context: TenantContext): FilingSummary {
  const all = filings.list(context);
  const ahead = dueFrom(all, today());
  const upcoming = ahead.filter((filing) => dueDayOf(filing) <= addDays(today(), UPCOMING_DAYS));
  // The financial year is judged by the day of filing, not the due day. A return due last year but
  // filed this year counts in this year's figures.
  const filed = all.filter(({ filedOn }) => filedOn && financialStartYear(filedOn) === financialStartYear(today()));
  // Filing on the due day itself is on time. The empty fallback only satisfies the type, since the
  // filter above has dropped filings without a day.
  const onTime = filed.filter((filing) => (filing.filedOn ?? '') <= dueDayOf(filing));
  const [next] = ahead;
  return {
    upcoming: upcoming.length,
    nextFiling: upcoming[0]?.filingType,
    overdue: overdueOf(all).length,
    filed: filed.length,
    onTimePercent: filed.length > 0 ? wholePercentOf(onTime.length, filed.length) : undefined,
    nextDeadlineDays: next && daysBetween(today(), dueDayOf(next)),
    nextDeadlineLabel: next && [next.filingType, next.period].filter(Boolean).join(' · '),
  };
}

/**
 * Hands the filing back so that a store call can be wrapped in it and returned in one expression.
 * The arguments are evaluated first, so a store call that throws leaves no audit record.
 */
function auditFiling(context: TenantContext, action: string, filing: Stored<Filing>): Stored<Filing> {
  const summary = [filing.filingType, filing.period].filter(Boolean).join(' · ');
  recordAudit(context, { entityType: 'filing', entityId: filing.filingId ?? '', action, summary });
  return filing;
}

/**
 * Checks the move first and then takes one of three paths: back to pending, on to accepted, or
 * submitted with its filing details.
 */
function moveFiling(context: MemberContext, filingId: string, change: v.InferOutput<typeof statusInput>) {
  const { status, reference } = change;
  const from = filings.get(context, filingId).status;
  // A present status that is missing from the map gives undefined here, which is refused like any
  // other forbidden move.
  if (!NEXT_STATUSES.get(from)?.includes(status)) {
    refuse(409, 'invalid_status', [
      `A filing that is ${statusInEnglish(from)} cannot become ${statusInEnglish(status)}.`,
      `Wasilisho lenye hali "${statusInSwahili(from)}" haliwezi kuwa "${statusInSwahili(status)}".`,
    ]);
  }
  // Going back to pending wipes the filing details. If filedOn stayed, summaryOf would still count
  // the filing as filed this year. A draft that becomes pending also comes this way.
  if (status === 'pending') {
    const unfiled = { status, filedOn: undefined, reference: undefined, filedByName: undefined };
    return auditFiling(context, 'updated', filings.update(context, filingId, unfiled));
  }
  // Only accepted reaches this line, as the map allows no other target. A day or reference sent
  // along with it is ignored, and the details from the submission stay.
  if (status !== 'submitted') return auditFiling(context, 'updated', filings.update(context, filingId, { status }));
  // An empty day counts as not given, so it also becomes today.
  const filedOn = change.filedOn || today();
  if (filedOn > today())
    refuse(400, 'invalid_date', [
      'The day of filing cannot be in the future.',
      'Siku ya kuwasilisha haiwezi kuwa baada ya leo.',
    ]);
  const { fullName: filedByName } = context.member;
  return auditFiling(context, 'filed', filings.update(context, filingId, { status, filedOn, reference, filedByName }));
}

/**
 * A filed filing has to be moved back to pending before it can be deleted. The record is read
 * first because the audit entry needs its type and period after it is gone.
 */
function removeFiling(context: TenantContext, filingId: string) {
  const filing = filings.get(context, filingId);
  if (isFiled(filing))
    refuse(409, 'invalid_status', [
      'A completed filing cannot be deleted.',
      'Wasilisho lililokamilika haliwezi kufutwa.',
    ]);
  // Tasks outlive their filing. Their links are emptied before the filing goes, so that none is
  // left pointing at a record that no longer exists.
  for (const { taskId } of tasks.list(context, { filingId })) tasks.update(context, taskId, { filingId: '' });
  filings.remove(context, filingId);
  auditFiling(context, 'deleted', filing);
  return { ok: true };
}

export const trackerArea = defineArea({
  modules: ['filing_pro'],
  routes: [
    serve('GET /filing-pro/summary', summaryOf),
    serve('GET /filing-pro/overdue', (context) => ({ filings: overdueOf(filings.list(context)) })),
    serve('GET /filing-pro/filings', (context) => ({ filings: filings.list(context, {}, { orderBy: 'dueDate' }) })),
    serve('POST /filing-pro/filings', { body: filingInput }, (context) =>
      reply(201, auditFiling(context, 'created', filings.insert(context, context.body))),
    ),
    serve('PATCH /filing-pro/filings/:filingId/status', { body: statusInput }, (context) =>
      moveFiling(context, context.params.filingId, context.body),
    ),
    serve('DELETE /filing-pro/filings/:filingId', (context) => removeFiling(context, context.params.filingId)),

    serve('GET /filing-pro/tasks', (context) => ({ tasks: tasks.list(context).toReversed() })),
    serve('POST /filing-pro/tasks', { body: taskInput }, (context) => {
      const { filingId, assignedToUserId } = context.body;
      // The results of these two lookups are not used. They check that the filing and the member
      // exist before a task that names them is stored.
      if (filingId) filings.get(context, filingId);
      if (assignedToUserId) members.get(context, assignedToUserId);
      return reply(201, tasks.insert(context, { ...context.body, status: 'open' }));
    }),
    serve('PATCH /filing-pro/tasks/:taskId/assign', { body: v.object({ userId: v.string() }) }, (context) =>
      tasks.update(context, context.params.taskId, {
        assignedToUserId: members.get(context, context.body.userId).userId,
      }),
    ),
    serve('PATCH /filing-pro/tasks/:taskId/complete', (context) =>
      tasks.update(context, context.params.taskId, { status: 'completed' }),
    ),
    serve('DELETE /filing-pro/tasks/:taskId', (context) => {
      tasks.remove(context, tasks.get(context, context.params.taskId).taskId);
      return { ok: true };
    }),
  ],
});
