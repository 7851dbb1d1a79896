/*
 * Works out which automatic messages are due, sends them and records each outcome. The rule
 * table's defaults are overlaid with an event's saved choices, the event is read into a scene, and
 * each due occasion is multiplied by its people into messages with stable ids. The stored runs are
 * the memory: a message whose id has a run is not produced again, so `runAutomations` can be
 * called as often as wanted. Claim rules stand apart from the timed ones and are sent by
 * `answerClaim`.
 */
import { addDays, calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { AUTO_RULE_LABELS, type AutomationRun, type RuleKey, type RuleWording } from '#contract/solvane/automation.ts';
import { eventTotals } from '#contract/solvane/event-totals.ts';
import type { Claim, FamilyEvent, Notice } from '#contract/solvane/event.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import { personKey } from '#contract/solvane/same-guest.ts';
import { restoreAtRest } from '#server/backup/restore-rules.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { seasonOf } from '../cards/card-settings.ts';
import { eastAfricaHour, fillPlaceholders, noticeOf, shillingsText } from '../messages.ts';
import { defineEventRecords, events } from '../records.ts';
import { peopleOf, reachable, variablesOf } from '../sms/audiences.ts';
import { sendText, type TextOutcome } from '../sms/sms-link.ts';
import { standingOf } from '../standing.ts';
import { type RuleKind, RULES, type Scene } from './rule-table.ts';

const MORNING_HOUR = 7;
const DAYS_AHEAD = 14;

/**
 * What an event has changed about a rule. Fields that are not set fall back to the table.
 */
interface RuleChoices extends Partial<RuleWording> {
  key: RuleKey;
  active?: boolean;
  activeSince?: string;
}

type Rule = RuleKind & Required<RuleChoices>;

interface Message {
  /** The same for one rule, occasion and person. */
  id: string;
  person: Guest;
  values: Record<string, string>;
}

const ruleChoices = defineEventRecords<RuleChoices>('rules', 'rule');
/** Not in backups: going back to an earlier day must not send anything again. */
export const ruleRuns = defineEventRecords<AutomationRun & { personId?: string }>('rule-runs', 'run', false, [
  'personId',
]);

// For an active timed rule the callback returns the change that switches it off; otherwise it
// returns false. Claim rules may stay on, since they send nothing until a claim is answered. Every
// saved key must still exist in the table, or the lookup of its trigger throws.
restoreAtRest(ruleChoices, ({ key, active }) => !!active && RULES[key].trigger !== 'on_claim' && { active: false });

/**
 * Tests own keys, so an inherited name such as 'toString' does not pass for a rule.
 */
export const isRuleKey = (key: string): key is RuleKey => Object.hasOwn(RULES, key);

/**
 * Later spreads win: table first, then the defaults, then the event's saved choices. Timed rules
 * are thus off until someone switches them on, and claim rules on until someone switches them off.
 */
function ruleOf(context: TenantContext, event: FamilyEvent, key: RuleKey): Rule {
  const kind = RULES[key];
  return {
    ...kind,
    key,
    active: kind.trigger === 'on_claim',
    activeSince: '',
    ...ruleChoices.find(context, `${event.id}:${key}`),
  };
}

export function rulesOf(context: TenantContext, event: FamilyEvent): Rule[] {
  return Object.keys(RULES)
    .filter(isRuleKey)
    .map((key) => ruleOf(context, event, key));
}

/**
 * An update carries just the given fields, so a new wording keeps the switch and the reverse. A
 * first save of wording alone stores no `active`, and `ruleOf` goes on supplying the default.
 */
export function changeRule(context: TenantContext, event: FamilyEvent, choices: RuleChoices): void {
  const id = `${event.id}:${choices.key}`;
  if (ruleChoices.find(context, id)) ruleChoices.update(context, id, choices);
  else ruleChoices.insert(context, { ...choices, id, eventId: event.id });
}

/**
 * Reads the guests and totals once and returns a function that makes scenes from them, so a look
 * at many days does not repeat that work.
 */
function sceneReader(context: TenantContext, event: FamilyEvent): (day: string, hour: number) => Scene {
  const { guests, pot } = standingOf(context, event);
  const totals = eventTotals(guests, pot);
  return (day, hour) => ({
    event,
    day,
    hour,
    guests,
    totals,
    daysLeft: event.eventDate ? daysBetween(day, event.eventDate.slice(0, 10)) : Number.NaN,
    inCardDays: seasonOf(context, event, day)?.active ?? false,
    people: (audience) => peopleOf(context, event, audience, guests),
  });
}

function unsentMessages(context: TenantContext, scene: Scene, rule: Rule): Message[] {
  // Counts days without a sign, so the day after the event gives '1'; without a date it is '-'. A
  // meeting supplies its own count, which replaces this one.
  const siku = Number.isNaN(scene.daysLeft) ? '-' : String(Math.abs(scene.daysLeft));
  return rule.due(scene, rule).flatMap(({ key, people, values }) => {
    const occasion = [scene.event.id, rule.key, key].join(':');
    // Earlier, only one of those who share a number was told. Whoever's name was corrected since has been told too.
    const isTold = ({ id: personId, phone, fullName }: Guest) =>
      ruleRuns.find(context, `${occasion}:${phone}`)?.targetName === fullName ||
      ruleRuns.list(context, { personId, phone }).some(({ id }) => id.startsWith(`${occasion}:`));
    return reachable(people)
      .map((person) => ({ id: `${occasion}:${personKey(person)}`, person, values: { siku, ...values } }))
      .filter(({ id, person }) => !ruleRuns.find(context, id) && !isTold(person));
  });
}

const timedRules = (context: TenantContext, event: FamilyEvent) =>
  rulesOf(context, event).filter(({ active, trigger }) => active && trigger !== 'on_claim');

/** A day's messages wait for the morning, but for a rule that was switched on that same day. */
export function dueNow(context: TenantContext, event: FamilyEvent): { rule: Rule; messages: Message[] }[] {
  const hour = eastAfricaHour();
  const rules = timedRules(context, event).filter(
    ({ activeSince }) => hour >= MORNING_HOUR || calendarDay(activeSince) === today(),
  );
  // Leaves before the guests and totals are read, as most of the work lies there.
  if (rules.length === 0) return [];
  const scene = sceneReader(context, event)(today(), hour);
  return rules.map((rule) => ({ rule, messages: unsentMessages(context, scene, rule) }));
}

/** Each active rule's next send within two weeks. */
export function upcomingSends(context: TenantContext, event: FamilyEvent) {
  // Covers today and the 14 days after it. Today is seen at the current hour, but not before 7,
  // and later days at 7. At 16:00 today's scene thus has hour 16 and tomorrow's hour 7.
  const sceneOn = sceneReader(context, event);
  const scenes = Array.from({ length: DAYS_AHEAD + 1 }, (_, ahead) =>
    sceneOn(addDays(today(), ahead), Math.max(MORNING_HOUR, ahead === 0 ? eastAfricaHour() : 0)),
  );
  // The iterator is lazy, so days after the first one with messages are not worked out. A rule
  // with none in the period yields an empty array, which `flatMap` removes.
  const nextOf = (rule: Rule) =>
    scenes
      .values()
      .map((scene) => ({ ruleKey: rule.key, day: scene.day, count: unsentMessages(context, scene, rule).length }))
      .find(({ count }) => count > 0) ?? [];
  return timedRules(context, event)
    .flatMap(nextOf)
    .toSorted((one, other) => one.day.localeCompare(other.day));
}

/**
 * Swahili is used when present, English otherwise. The blanks come first so that a placeholder
 * that does not apply to this rule turns into nothing instead of staying in the text.
 */
function wordsOf(event: FamilyEvent, rule: Rule, { person, values }: Message): string {
  const blanks = { siku: '', kikao: '', saa: '', kazi: '' };
  return fillPlaceholders(rule.bodySw || rule.bodyEn, { ...blanks, ...variablesOf(event, person), ...values });
}

type RunOutcome = Omit<TextOutcome, 'status'> & { status: TextOutcome['status'] | 'skipped' };

/**
 * Zero parts, so that a skipped repeat adds no segments to the report.
 */
const REPEATED: RunOutcome = { status: 'skipped', parts: 0 };

/**
 * Writing the run is what stops a message from being produced again. That holds for failed and
 * skipped outcomes too, so neither is retried.
 */
function noteRun(
  context: TenantContext,
  event: FamilyEvent,
  rule: Rule,
  { id, person: { id: personId, phone = '', fullName: targetName } }: Message,
  outcome: RunOutcome,
): void {
  const [ruleLabelEn, ruleLabelSw] = AUTO_RULE_LABELS[rule.key];
  ruleRuns.insert(context, {
    id,
    eventId: event.id,
    ruleLabelEn,
    ruleLabelSw,
    personId,
    targetName,
    phone,
    runStatus: outcome.status,
    dispatchStatus: outcome.status === 'sent' ? 'delivered' : outcome.status,
    segmentCount: outcome.parts,
  });
}

/** Two rules may say the same on one day, as of a meeting that is planned three days ahead. */
export function runAutomations(context: TenantContext): void {
  // Lives for one call and spans all events. A text is added after a successful send, so if the
  // first attempt failed, another rule with the same words may still deliver it.
  const sent = new Set<string>();
  for (const event of events.list(context)) {
    for (const { rule, messages } of dueNow(context, event)) {
      for (const message of messages) {
        const { phone = '' } = message.person;
        const body = wordsOf(event, rule, message);
        const outcome = sent.has(phone + body) ? REPEATED : sendText(context, phone, body);
        // Leaves no run behind, so the message is still due at the next call, when it may be paid
        // for.
        if (outcome.isUnpaid) continue;
        noteRun(context, event, rule, message, outcome);
        if (outcome.status === 'sent') sent.add(phone + body);
      }
    }
  }
}

/**
 * Any status other than approved gets the rejection text, so the claim must already carry its
 * verdict. The id is built from the claim and the answer, not from event, occasion and person as
 * for timed rules. Stored runs are not consulted first, so each call sends. With the rule switched
 * off there is no notice.
 */
export function answerClaim(context: TenantContext, event: FamilyEvent, claim: Claim): Notice | undefined {
  const rule = ruleOf(context, event, claim.status === 'approved' ? 'claim_approved' : 'claim_rejected');
  if (!rule.active) return undefined;
  const person = { id: claim.id, fullName: claim.claimantName, phone: claim.phone };
  const values = { ahadi: shillingsText(claim.claimedAmountTzs) };
  const message = { id: `${claim.id}:${rule.key}`, person, values };
  const outcome = sendText(context, claim.phone, wordsOf(event, rule, message));
  noteRun(context, event, rule, message, outcome);
  return noticeOf(outcome);
}
