/*
 * Puts together the bulk SMS area: the route lists for contacts, campaigns and trash are joined
 * with the template, settings, report and dashboard routes defined here. No totals are stored. The
 * reports, the export and the dashboard's monthly figure are summed on request by one function,
 * from the counters kept on the campaign records. The area also hands over three pieces of due
 * work, which send scheduled campaigns, send birthday greetings and purge the trash.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, calendarDay, startOfMonth, today } from '#contract/calendar-day.ts';
import { requiredLongText, requiredName, wholeNumber } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { serve } from '#server/platform/serve.ts';
import { statusLabel } from '#server/platform/status-words.ts';
import { bulkSettings, campaigns, contacts, groups, type StoredCampaign, templates } from './bulk-records.ts';
import { campaignRoutes } from './campaign-routes.ts';
import { fieldKeysOf, hasBirthdayOn, sendBirthdayGreetings, sendDueCampaigns } from './campaign-sending.ts';
import { contactRoutes } from './contact-routes.ts';
import { bulkTrashRoutes, purgeBulkTrash } from './trash-routes.ts';

/**
 * Caps two dashboard lists separately, the recent campaigns and the coming birthdays.
 */
const SHOWN_ON_DASHBOARD = 5;

/**
 * Shared by create and update, so a PATCH must carry both name and body.
 */
const templateInput = v.object({ name: requiredName(), body: requiredLongText });

/**
 * The check looks at two fields together: a blank greeting is accepted while greetings are off,
 * but not once they are on, and one of spaces alone counts as blank.
 */
const settingsInput = v.pipe(
  v.object({
    birthdayEnabled: v.boolean(),
    birthdayTemplate: v.pipe(v.string(), v.maxLength(918)),
    birthdayHour: wholeNumber(0, 23),
    optOutFooter: v.pipe(v.string(), v.maxLength(160)),
  }),
  v.check(
    (settings) => !settings.birthdayEnabled || settings.birthdayTemplate.trim() !== '',
    inBoth(['Write the greeting first.', 'Andika salamu kwanza.']),
  ),
);

/**
 * A campaign belongs to the day it ended, not the day it was scheduled for.
 */
const dayOf = ({ completedAt }: StoredCampaign) => calendarDay(completedAt);
/**
 * The counters default to 0 because a campaign that was refused whole or came too late has none.
 */
const sentBy = (sent: readonly StoredCampaign[]) => sumBy(sent, ({ sentCount = 0 }) => sentCount);
const failedIn = (sent: readonly StoredCampaign[]) => sumBy(sent, ({ failedCount = 0 }) => failedCount);

/**
 * Both ends are inclusive and compared as text. A missing start becomes an empty string, which
 * sorts before any day, and a missing end is not tested.
 */
function reportOf(context: TenantContext, { from = '', to }: { from?: string; to?: string }) {
  // The order by completion carries through: the days come out in the order their first campaign
  // is met, and the campaign list is that order reversed.
  const run = campaigns
    .list(context, { status: { in: ['sent', 'failed'] } }, { orderBy: 'completedAt' })
    .filter((campaign) => dayOf(campaign) >= from && (!to || dayOf(campaign) <= to));
  // Opted-out numbers are not recipients, so they do not lower the success rate. A campaign that
  // came too late keeps its planned count and does lower it: 38 sent of 40, plus 10 never sent,
  // gives 38 of 50, or 76 percent.
  const recipients = sumBy(run, ({ recipientCount = 0 }) => recipientCount);
  return {
    totals: {
      campaigns: run.length,
      recipients,
      sent: sentBy(run),
      failed: failedIn(run),
      skipped: sumBy(run, ({ skippedCount = 0 }) => skippedCount),
      credits: sumBy(run, ({ credits = 0 }) => credits),
      successRate: wholePercentOf(sentBy(run), recipients),
    },
    days: Array.from(Map.groupBy(run, dayOf), ([day, ofDay]) => ({
      day,
      sent: sentBy(ofDay),
      failed: failedIn(ofDay),
    })),
    campaigns: run.toReversed(),
  };
}

const reportRoutes = [
  serve('GET /solvane/bulk/overview', (context) => {
    const people = contacts.list(context);
    // Today and the six days after it.
    const week = Array.from({ length: 7 }, (_, ahead) => addDays(today(), ahead));
    // Birthdays are gathered day by day before the cap is applied, so when there are too many the
    // later days drop off first. The monthly figure counts messages, not campaigns.
    return {
      fieldKeys: fieldKeysOf(people),
      contacts: people.length,
      groups: groups.count(context),
      sentThisMonth: reportOf(context, { from: startOfMonth(today()) }).totals.sent,
      scheduled: campaigns.list(context, { status: 'scheduled' }, { orderBy: 'scheduledFor' }),
      recent: campaigns.latest(context, SHOWN_ON_DASHBOARD, { status: { in: ['sent', 'failed'] } }),
      birthdays: week.flatMap((day) => people.filter(hasBirthdayOn(day))).slice(0, SHOWN_ON_DASHBOARD),
    };
  }),

  serve('GET /solvane/bulk/reports', (context) => reportOf(context, context.query)),

  serve('GET /solvane/bulk/reports/export', (context) => {
    // The cells match the headers below by position, so a column must be added, moved or removed
    // in both.
    const rows = reportOf(context, context.query).campaigns.map((one) => [
      dayOf(one),
      one.name,
      statusLabel(one.status),
      one.recipientCount,
      one.sentCount,
      one.failedCount,
      one.skippedCount,
      one.credits,
    ]);
    const headers = [
      inBoth(['Day', 'Siku']),
      inBoth(['Campaign', 'Kampeni']),
      inBoth(['Status', 'Hali']),
      inBoth(['Recipients', 'Wapokeaji']),
      inBoth(['Sent', 'Zilizotumwa']),
      inBoth(['Failed', 'Zilizoshindwa']),
      inBoth(['Skipped', 'Zilizorukwa']),
      inBoth(['Credits', 'Salio la SMS']),
    ];
    return downloadReply(reportFile({ title: 'SMS report', headers, rows }, 'csv', 'sms-report'));
  }),

  // The outbox refuses no name, and the platform's own has always delivered.
  serve('GET /solvane/bulk/sender-names', (context) => {
    // Names differing only in letter case are counted together, and sent campaigns without a
    // sender name share one entry.
    const byName = Map.groupBy(campaigns.list(context, { status: 'sent' }), ({ senderName = '' }) =>
      senderName.toUpperCase(),
    );
    // Brought to the same upper case as the map's keys, or the lookup would miss. A blank or
    // absent query leaves the check out of the reply.
    const senderId = context.query.check?.trim().toUpperCase();
    return {
      senderNames: Array.from(byName, ([name, sent]) => ({ senderId: name, delivered: sentBy(sent), refused: 0 })),
      check: senderId
        ? { senderId, delivered: senderId === 'VEXLA' || byName.has(senderId), refused: false }
        : undefined,
    };
  }),
];

export const bulkSmsArea = defineArea({
  modules: ['solvane'],
  routes: [
    contactRoutes,
    campaignRoutes,
    reportRoutes,
    bulkTrashRoutes,
    serve('GET /solvane/bulk/templates', (context) => ({ templates: templates.list(context) })),
    serve('POST /solvane/bulk/templates', { body: templateInput }, (context) =>
      templates.insert(context, context.body),
    ),
    serve('PATCH /solvane/bulk/templates/:id', { body: templateInput }, (context) =>
      templates.update(context, context.params.id, context.body),
    ),
    serve('DELETE /solvane/bulk/templates/:id', (context) => templates.trash(context, context.params.id)),
    serve('GET /solvane/bulk/settings', (context) => bulkSettings.read(context)),
    serve('PUT /solvane/bulk/settings', { body: settingsInput }, (context) =>
      bulkSettings.merge(context, context.body),
    ),
  ],
  dueWork: [sendDueCampaigns, sendBirthdayGreetings, purgeBulkTrash],
});
