/*
 * Lets the organisers of an event see, reword, switch and preview its automatic messages, and
 * reports on the texts that rules have produced. The rules come from the table, overlaid with what
 * the event has saved; changes go through `changeRule`, and the preview asks `dueNow`, which works
 * out messages without sending them. Routes for one event obtain it through `openEvent`, while the
 * report spans events and filters them with `mayOpen`.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { wholeNumber } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { RULE_BODY_LENGTH, type SetupStep } from '#contract/solvane/automation.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { shillingsText } from '../messages.ts';
import { committeeMembers, events, guests, mayOpen, openEvent } from '../records.ts';
import { smsLinkOf } from '../sms/sms-link.ts';
import { RULES } from './rule-table.ts';
import { changeRule, dueNow, isRuleKey, ruleRuns, rulesOf, upcomingSends } from './run-rules.ts';

const RECENT_RUNS = 50;

const ruleBody = v.pipe(v.string(), v.maxLength(RULE_BODY_LENGTH));
/**
 * One language may stay blank, but not both: the two bodies are joined and trimmed, so '' with '
 * ' is refused.
 */
const ruleInput = v.pipe(
  v.object({ bodySw: ruleBody, bodyEn: ruleBody, offsetDays: wholeNumber(0, 365) }),
  v.check(
    ({ bodySw, bodyEn }) => Boolean((bodySw + bodyEn).trim()),
    inBoth(['Enter a message body.', 'Andika ujumbe.']),
  ),
);

/**
 * Turns the path parameter into a known rule key, so an unknown name is refused before it can be
 * saved as a choice.
 */
const namedRule = ({ ruleId }: { ruleId: string }) => (isRuleKey(ruleId) ? ruleId : refuseAsMissing('rule'));

/**
 * A step is done when its value is truthy: 0 guests gives an open step without a value, 12 guests
 * a done step showing '12'. The keys must match the `needs` names in the rule table, because
 * `unlocks` counts by them. Text messages count for every rule; 'minimum' unlocks one, and 'venue'
 * none.
 */
function setupSteps(context: TenantContext, event: FamilyEvent): SetupStep[] {
  const minimum = event.settings?.committeeMinPledgeTzs;
  const values = {
    sms: smsLinkOf(context)?.senderName,
    eventDate: formatDayFirst(event.eventDate),
    venue: event.venue,
    guests: guests.count(context, { eventId: event.id }),
    committee: committeeMembers.count(context, { eventId: event.id }),
    meetings: event.settings?.maandalizi?.meetings?.length,
    minimum: minimum && shillingsText(minimum),
  };
  return Object.entries(values).map(([key, value]) => ({
    key,
    done: Boolean(value),
    value: value ? String(value) : undefined,
    unlocks: Object.values(RULES).filter(({ needs }) => key === 'sms' || needs === key).length,
  }));
}

export const automationRoutes = [
  serve('GET /solvane/events/:eventId/automations', (context) => {
    const event = openEvent(context);
    return {
      rules: rulesOf(context, event).map(({ key, trigger, bodySw, bodyEn, offsetDays, active }) => ({
        rule: { id: key, key, trigger, bodySw, bodyEn, offsetDays },
        active,
      })),
      runs: ruleRuns.latest(context, RECENT_RUNS, { eventId: event.id }),
      smsReady: smsLinkOf(context) !== null,
      setup: { steps: setupSteps(context, event) },
      upcoming: upcomingSends(context, event),
    };
  }),

  serve('PUT /solvane/events/:eventId/automations/:ruleId', { body: ruleInput }, (context) => {
    // Only the wording and the offset are passed, so saving them leaves the switch and its start
    // time as they were.
    changeRule(context, openEvent(context), { ...context.body, key: namedRule(context.params) });
    return { ok: true };
  }),

  serve(
    'POST /solvane/events/:eventId/automations/:ruleId/switch',
    { body: v.object({ active: v.boolean() }) },
    (context) => {
      // The start time is renewed at each switch. Recurring rules count their days from it, and
      // the invitation rule takes it as the earliest joining time, so switching off and on again
      // restarts both.
      changeRule(context, openEvent(context), {
        ...context.body,
        key: namedRule(context.params),
        activeSince: now().toISOString(),
      });
      return { ok: true };
    },
  ),

  serve('POST /solvane/events/:eventId/automations/preview', (context) => ({
    preview: dueNow(context, openEvent(context)).map(({ rule, messages }) => ({
      ruleKey: rule.key,
      sent: messages.length,
    })),
  })),

  serve('GET /solvane/automation-sms-report', (context) => {
    const { from = '', to, eventId } = context.query;
    // Days are compared as text, which works because year, month and day stand in that order. Both
    // ends are included. An empty `from` sorts before any day, and a missing `to` leaves the
    // period open.
    const isInPeriod = (day: string) => day >= from.slice(0, 10) && (!to || day <= to.slice(0, 10));
    // Events that the user may not open are removed before their runs are read, so neither the
    // rows nor the totals reveal them.
    const rows = events
      .list(context, { id: eventId || undefined })
      .filter((event) => mayOpen(context, event))
      .flatMap((event) => ruleRuns.of(context, event).map((run) => ({ ...run, eventTitle: event.title })))
      .filter(({ createdAt }) => isInPeriod(calendarDay(createdAt)))
      .toSorted((one, other) => other.createdAt.localeCompare(one.createdAt));
    // Runs with another status, such as skipped, are in the total but in neither of the two
    // counts. A run without a segment count adds 0.
    const counted = (status: string) => rows.filter(({ dispatchStatus }) => dispatchStatus === status).length;
    const segments = sumBy(rows, (run) => run.segmentCount ?? 0);
    return { rows, kpis: { total: rows.length, delivered: counted('delivered'), failed: counted('failed'), segments } };
  }),
];
