/*
 * Turns a text and an audience into messages, sends them and keeps repeating campaigns going.
 * Previews and real runs share one planning step that yields a row for each number, so both follow
 * the same rules on opt-outs, duplicates and cost. A run checks the plan, sends the queued rows,
 * stores them under the campaign's id and writes the counts onto the campaign, which must already
 * be stored. The scheduled and birthday jobs run campaigns through a wrapper that records a
 * refusal as a failed campaign, as nobody is there to see it.
 */
import { addDays, addMonths, dayAndTimeOf, instantOf, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { sumBy } from '#contract/money.ts';
import { isReachablePhone, normalizePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import type { CampaignAudience, CampaignPreview } from '#contract/solvane/bulk.ts';
import { isTooLate } from '#server/messaging/late-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { type Refusal, refuse } from '#server/platform/refuse.ts';
import { attempt, onceFor } from '#server/platform/scheduler.ts';
import { eastAfricaHour, fillPlaceholders } from '../messages.ts';
import { hasCreditsFor, requireCreditsFor, sendText, smsLinkOf } from '../sms/sms-link.ts';
import {
  bulkSettings,
  campaigns,
  type Contact,
  contacts,
  groups,
  sendings,
  type SentRow,
  type StoredCampaign,
} from './bulk-records.ts';
import { byEveryNumber, distinct, optedOutInTrash } from './phonebook.ts';

export const NOBODY: CampaignAudience = {
  allContacts: false,
  groupIds: [],
  contactIds: [],
  phones: [],
  numberMode: 'one',
};

export const fieldKeysOf = (people: readonly Contact[]) =>
  distinct(people.flatMap(({ fields }) => Object.keys(fields)));

function chosenContacts(
  context: TenantContext,
  people: Contact[],
  { allContacts, groupIds, contactIds }: CampaignAudience,
): Contact[] {
  // A group id that can no longer be found is dropped, so it adds nobody even when contacts still
  // carry it.
  const [ids, inGroups] = [new Set(contactIds), new Set(groupIds.filter((id) => groups.find(context, id)))];
  return people.filter(
    (contact) => allContacts || ids.has(contact.id) || contact.groupIds.some((id) => inGroups.has(id)),
  );
}

/** Each number once, with its own text. Parts are counted after the variables and the footer are in. */
export function planMessages(context: TenantContext, text: string, audience: CampaignAudience) {
  const people = contacts.list(context);
  const owners = byEveryNumber(people);
  const blocked = optedOutInTrash(context);
  // Gives contacts an empty value for fields they lack, and doubles as the list of variable names
  // the preview treats as known.
  const blanks = Object.fromEntries(['jina', 'jina_kwanza', 'simu', ...fieldKeysOf(people)].map((key) => [key, '']));
  const footer = bulkSettings.read(context).optOutFooter.trim();
  // Two contacts sharing a number yield one message. Typed numbers are normalized before the
  // comparison, and those that cannot be reached never become rows.
  const numbers = distinct(
    chosenContacts(context, people, audience).flatMap(({ phone, phones }) =>
      audience.numberMode === 'all' ? phones : [phone],
    ),
    audience.phones.filter((phone) => isReachablePhone(phone)).map((phone) => normalizePhone(phone)),
  );

  const rows = numbers.map((phone): SentRow => {
    // A typed number that belongs to a contact takes on that contact's name and opt-out. The
    // opted-out contacts in the trash decide only when the owner has no opt-out value of its own
    // or there is no owner.
    const { id: contactId, name = '', fields, optedOut = blocked.has(phone) } = owners.get(phone) ?? {};
    // The built-in values come last, so a custom field with the same key cannot replace them. The
    // first name is the part before the first space: Anna Mbise gives Anna.
    const values = { ...blanks, ...fields, jina: name, jina_kwanza: name.split(/\s+/)[0] ?? '', simu: phone };
    // Dropping empty parts keeps a missing footer from leaving a line break at the end.
    const body = [fillPlaceholders(text, values), footer].filter(Boolean).join('\n');
    // Opted-out numbers keep a row so that they can be counted and shown, but with no parts they
    // cost nothing.
    return {
      phone,
      name,
      contactId,
      body,
      status: optedOut ? 'skipped' : 'queued',
      parts: optedOut ? 0 : smsMeter(body).parts,
    };
  });
  const going = rows.filter(({ status }) => status === 'queued');
  // With five rows of which one has opted out, the recipient count is 4 and the opted-out count 1.
  // A variable is unknown when no contact has such a field; the own-key test keeps words like
  // constructor from passing as known.
  const preview: CampaignPreview = {
    recipientCount: going.length,
    creditsEstimate: sumBy(going, ({ parts }) => parts),
    optedOut: rows.length - going.length,
    invalid: audience.phones.filter((phone) => !isReachablePhone(phone)),
    unknownVariables: distinct(text.match(/(?<=\{)\w+(?=\})/g) ?? []).filter((key) => !Object.hasOwn(blanks, key)),
    samples: going.slice(0, 3).map(({ body, name, phone }) => ({ body, name, phone })),
  };
  return { rows, preview };
}

export function requireRecipients({ recipientCount }: CampaignPreview): void {
  if (recipientCount === 0)
    refuse(400, 'no_recipients', [
      'Nobody in this audience can be texted.',
      'Hakuna anayeweza kutumiwa SMS kwenye kundi hili.',
    ]);
}

/**
 * A skipped row passes through untouched. Otherwise the outcome and parts reported by sendText
 * replace the planned ones, and an error is noted on the row.
 */
function sendRow(context: TenantContext, row: SentRow, campaignId: string): SentRow {
  if (row.status !== 'queued') return row;
  const { status, parts, error } = sendText(context, row.phone, row.body, campaignId);
  return { ...row, status, parts, providerState: error, delivery: status === 'sent' ? 'delivered' : undefined };
}

/** Refused whole when the credits do not cover it. */
export function runCampaign(context: TenantContext, { id, body, audience }: StoredCampaign): StoredCampaign {
  // Planned at the moment of sending, so contacts, groups, opt-outs and the footer are those of
  // now, not of when the campaign was made.
  const plan = planMessages(context, body, audience);
  requireRecipients(plan.preview);
  // Both checks come before the first message, so a refusal leaves no rows behind, and resending
  // relies on that.
  requireCreditsFor(context, plan.preview.creditsEstimate);
  const startedAt = now().toISOString();
  const { rows } = sendings.insert(context, { id, rows: plan.rows.map((row) => sendRow(context, row, id)) });
  const counted = (status: string) => rows.filter((row) => row.status === status).length;
  // One sent message is enough for the status sent. Take ten rows with 7 sent, 1 failed, 1
  // simulated and 1 skipped: the recipient count is 9, sent 7, failed 2 and skipped 1.
  return campaigns.update(context, id, {
    status: counted('sent') > 0 ? 'sent' : 'failed',
    errorCode: counted('simulated') > 0 ? 'sms_not_connected' : undefined,
    startedAt,
    completedAt: now().toISOString(),
    senderName: smsLinkOf(context)?.senderName,
    recipientCount: plan.preview.recipientCount,
    sentCount: counted('sent'),
    failedCount: counted('failed') + counted('simulated'),
    skippedCount: counted('skipped'),
    credits: sumBy(rows, ({ parts }) => parts),
  });
}

/** The first repeat after now and after this one: those missed while the server was off are not made up. */
function nextRepeat({
  recurrence = 'none',
  recurrenceUntil,
  scheduledFor = '',
  firstScheduledFor = scheduledFor,
}: StoredCampaign): string | undefined {
  if (recurrence === 'none' || !scheduledFor) return undefined;
  const [day = '', time] = dayAndTimeOf(firstScheduledFor).split('T');
  const dayOf = (turn: number) =>
    recurrence === 'monthly' ? addMonths(day, turn) : addDays(day, turn * (recurrence === 'weekly' ? 7 : 1));
  // Turns count from the first date, not the latest. For a monthly campaign begun on 31 January
  // and now at 28 February, turn 1 is not later than the current date, and turn 2 gives 31 March.
  for (let turn = 1; ; turn += 1) {
    const moment = instantOf(`${dayOf(turn)}T${time}`);
    // A daily campaign due on 3 May at 09:00 and handled on 6 May at 10:00 goes on to 7 May. The
    // first test matters when one is sent ahead of time. A repeat falling exactly on the end
    // moment is still made.
    if (moment > scheduledFor && moment > now().toISOString())
      return recurrenceUntil && moment > recurrenceUntil ? undefined : moment;
  }
}

/** Each sending of a repeating campaign is a record of its own. */
export function scheduleRepeat(context: TenantContext, campaign: StoredCampaign): void {
  const scheduledFor = nextRepeat(campaign);
  if (!scheduledFor) return;
  // Only the plan is copied, so the results of the finished run stay behind. The first date is
  // handed on from record to record to keep the whole series on one origin.
  campaigns.insert(context, {
    ...only(campaign, 'name', 'body', 'audience', 'recurrence', 'recurrenceUntil', 'recipientCount'),
    firstScheduledFor: campaign.firstScheduledFor ?? campaign.scheduledFor,
    scheduledFor,
    status: 'scheduled',
  });
}

/**
 * Hands the refusal back after recording it, so that a caller can still act on its cause.
 */
function runUnattended(context: TenantContext, campaign: StoredCampaign): Refusal | undefined {
  const refusal = attempt(context, () => runCampaign(context, campaign));
  if (refusal) endAsFailed(context, campaign, refusal.error);
  return refusal;
}

function endAsFailed(context: TenantContext, { id }: StoredCampaign, errorCode: string): void {
  campaigns.update(context, id, { status: 'failed', errorCode, completedAt: now().toISOString() });
}

export function sendDueCampaigns(context: TenantContext): void {
  for (const campaign of campaigns.list(context, { status: 'scheduled', scheduledFor: { to: now().toISOString() } })) {
    if (isTooLate(campaign.scheduledFor)) endAsFailed(context, campaign, 'too_late');
    else runUnattended(context, campaign);
    // Reached whether the campaign was sent, refused or too late, so one bad turn does not end the
    // series.
    scheduleRepeat(context, campaign);
  }
}

/** Someone born on 29 February is greeted on the 28th of a common year. */
export function hasBirthdayOn(day: string): (contact: Contact) => boolean {
  // On 28 February 2027 the next day is 1 March, so both 02-28 and 02-29 match. In 2028 the next
  // day is the 29th and only 02-28 does.
  const days = [day.slice(5), ...(addDays(day, 1).endsWith('03-01') ? ['02-29'] : [])];
  // Reading the last five characters works for birthdays with or without a year.
  return ({ birthday, optedOut }) => !optedOut && days.includes(birthday.slice(-5));
}

/** For want of credits they wait until some are bought the same day. */
export function sendBirthdayGreetings(context: TenantContext): void {
  const { birthdayEnabled, birthdayHour, birthdayTemplate: body } = bulkSettings.read(context);
  // The hour is the earliest time, not the exact one: set to 9, a run at 14 still sends. Credits
  // for a single greeting are tested here, before the day's key is used.
  if (!birthdayEnabled || eastAfricaHour() < birthdayHour || !hasCreditsFor(context, body)) return;
  onceFor(context, `bulk-birthdays:${today()}`, () => {
    const contactIds = contacts
      .list(context)
      .filter(hasBirthdayOn(today()))
      .map(({ id }) => id);
    if (contactIds.length === 0) return;
    const audience = { ...NOBODY, contactIds };
    const refusal = runUnattended(
      context,
      campaigns.insert(context, {
        name: 'Salamu za kuzaliwa',
        body,
        audience,
        status: 'sending',
        recipientCount: contactIds.length,
      }),
    );
    // Thrown on so that the day is not taken as done and a later run can try again. Other refusals
    // are not thrown, and the greetings stay recorded as failed.
    if (refusal?.error === 'insufficient_sms_credits') throw refusal;
  });
}
