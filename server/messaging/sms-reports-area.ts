/*
 * Builds reports on SMS for all campaigns, for one campaign or for one number, and answers them as
 * JSON or as a file to download. Each route gathers rows and heading lines into a DeliveryReport,
 * and `answer` then returns it unchanged or turns it into a table. The two reports that list
 * messages share messageReport, while the campaign list takes its counts from the campaigns
 * themselves. Totals are drawn from rows already narrowed by the query, so they agree with what is
 * listed.
 */
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, EAST_AFRICA_OFFSET_MS, formatDayFirst } from '#contract/calendar-day.ts';
import { deliveryState, filterMessages, type SmsMessage, summariseMessages } from '#contract/documents/sms-history.ts';
import { dayOfBound } from '#contract/ledger/report-period.ts';
import type { DeliveryReport, ReportColumn } from '#contract/messaging/sms-requests.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone, normalizePhone } from '#contract/phone-number.ts';
import { defineArea } from '#server/platform/area.ts';
import { downloadReply, reportFile } from '#server/platform/reports/table-report.ts';
import { serve } from '#server/platform/serve.ts';
import { statusLabel } from '#server/platform/status-words.ts';
import { smsCampaigns } from './sms-campaigns.ts';
import { smsInSight } from './text-messages.ts';

type Query = Partial<Record<'format' | 'from' | 'to' | 'companyName' | 'preparedBy' | 'state' | 'query', string>>;

/**
 * Each key names a field of the rows built in messageReport. `answer` looks cells up by these
 * keys, so renaming one side alone would leave an empty column in the file.
 */
const MESSAGE_COLUMNS: ReportColumn[] = [
  { key: 'sentAt', label: inBoth(['Sent at', 'Ilitumwa']), width: 1.4 },
  { key: 'recipient', label: inBoth(['Recipient', 'Mpokeaji']), width: 1.3 },
  { key: 'deliveryState', label: inBoth(['State', 'Hali']) },
  { key: 'senderId', label: inBoth(['Sender', 'Mtumaji']) },
  { key: 'segments', label: inBoth(['Segments', 'Sehemu']), align: 'right' },
  { key: 'group', label: inBoth(['Group', 'Kundi']), width: 1.3 },
  { key: 'body', label: inBoth(['Message', 'Ujumbe']), width: 4 },
];

/**
 * These keys pair in the same way with the rows of the campaigns route.
 */
const CAMPAIGN_COLUMNS: ReportColumn[] = [
  { key: 'date', label: inBoth(['Date', 'Tarehe']), width: 1.3 },
  { key: 'name', label: inBoth(['Campaign', 'Kampeni']), width: 3 },
  { key: 'status', label: inBoth(['Status', 'Hali']) },
  { key: 'recipients', label: inBoth(['Recipients', 'Wapokeaji']), align: 'right' },
  { key: 'delivered', label: inBoth(['Delivered', 'Zimefika']), align: 'right' },
  { key: 'skipped', label: inBoth(['Skipped', 'Zimerukwa']), align: 'right' },
  { key: 'failed', label: inBoth(['Failed', 'Zimeshindwa']), align: 'right' },
];

/**
 * Both end days count as inside, because whole days are compared and not moments. An absent or
 * empty bound leaves its side open.
 */
function isInPeriod(moment: string, { from, to }: Query): boolean {
  const day = calendarDay(new Date(moment));
  return (!from || day >= dayOfBound(from)) && (!to || day <= dayOfBound(to));
}

/**
 * An open side is put in words: with only `from` given the text ends in "to today", with only `to`
 * it begins with "Start", and with neither it reads "All time".
 */
function periodText({ from, to }: Query): string {
  const [first, last] = [dayOfBound(from), dayOfBound(to)];
  return first || last
    ? inBoth([
        `${first ? formatDayFirst(first) : 'Start'} to ${last ? formatDayFirst(last) : 'today'}`,
        `${first ? formatDayFirst(first) : 'Mwanzo'} hadi ${last ? formatDayFirst(last) : 'leo'}`,
      ])
    : inBoth(['All time', 'Muda wote']);
}

function eastAfricaTime(moment: string): string {
  // toISOString writes UTC, so the offset is added first to make it print East African time. A
  // message of 22:30 UTC becomes 01:30 on the next day, and the day moves with it.
  const [day = '', time = ''] = new Date(Date.parse(moment) + EAST_AFRICA_OFFSET_MS).toISOString().split('T');
  // Five characters keep hours and minutes and drop the seconds.
  return `${formatDayFirst(day)} ${time.slice(0, 5)}`;
}

function messageReport(subject: [string, string], all: SmsMessage[], query: Query): DeliveryReport {
  // The query's own filters and the period both apply before anything is summed, so a report on
  // one state also shows totals for that state alone.
  const messages = filterMessages(all, query).filter(({ createdAt }) => isInPeriod(createdAt, query));
  const { totalMessages, totalSegments, delivered, failed } = summariseMessages(messages);
  return {
    meta: [
      subject,
      [inBoth(['Period', 'Kipindi']), periodText(query)],
      [inBoth(['Messages', 'Ujumbe']), totalMessages],
      [inBoth(['Segments', 'Sehemu']), totalSegments],
      [inBoth(['Delivered', 'Zimefika']), delivered],
      [inBoth(['Failed', 'Zimeshindwa']), failed],
    ],
    columns: MESSAGE_COLUMNS,
    rows: messages.map((message) => ({
      sentAt: eastAfricaTime(message.createdAt),
      recipient: message.recipientPhoneNumber,
      deliveryState: deliveryState(message),
      senderId: message.senderId,
      segments: message.segmentCount,
      // An event's texts are grouped by a job's id, which tells a reader nothing.
      group: message.messageGroup?.replace(/^job-.*/, 'events'),
      body: message.body,
    })),
  };
}

/** The page draws a state as a badge and spaces a number by itself; a file has them as they are read. */
function fileCell(key: string, value: string | number) {
  // Rows hold the raw state and number because the JSON answer needs them so; only the file passes
  // through here.
  if (key === 'deliveryState') return statusLabel(String(value));
  return key === 'recipient' ? formatPhone(String(value)) : value;
}

function answer(report: DeliveryReport, query: Query, title: string, fileName: string) {
  const { format = 'json', companyName, preparedBy } = query;
  // JSON leaves before companyName and preparedBy are used, so those two show in files only.
  if (format === 'json') return { report };
  // A file has no separate place for the heading lines, so they are joined into one note, such as
  // "Messages: 12   Segments: 15".
  const summary = report.meta.map(([label, value]) => `${label}: ${value}`).join('   ');
  // An absent or empty note becomes an empty list, which flatMap drops, so no blank line is left
  // for it. Headers and cells both follow report.columns and so stay aligned, and a value that is
  // missing becomes an empty cell.
  const table = {
    title,
    notes: [
      companyName,
      preparedBy && inBoth([`Prepared by ${preparedBy}`, `Imeandaliwa na ${preparedBy}`]),
      summary,
    ].flatMap((note) => note || []),
    headers: report.columns.map(({ label }) => label),
    rows: report.rows.map((row) => report.columns.map(({ key }) => fileCell(key, row[key] ?? ''))),
  };
  return downloadReply(reportFile(table, format, fileName));
}

export const smsReportsArea = defineArea({
  modules: ['messaging', 'crm'],
  routes: [
    serve('GET /bulk-sms/retention', () => ({ retention: { years: 5 } })),

    serve('GET /bulk-sms/reports/campaigns', (context) => {
      const { query } = context;
      // A campaign that has not run has no executedAt and is placed by its creation. The filter
      // and the date column use the same moment, so a row never shows a day outside the period
      // because of that choice. Counts not yet written read as 0.
      const rows = smsCampaigns
        .list(context)
        .filter(({ executedAt, createdAt }) => isInPeriod(executedAt ?? createdAt, query))
        .toReversed()
        .map((campaign) => ({
          date: eastAfricaTime(campaign.executedAt ?? campaign.createdAt),
          name: campaign.name || inBoth(['Campaign', 'Kampeni']),
          status: statusLabel(campaign.status ?? ''),
          recipients: campaign.estimatedRecipients,
          delivered: campaign.deliveredCount ?? 0,
          skipped: campaign.skippedCount ?? 0,
          failed: campaign.failedCount ?? 0,
        }));
      // The sums run over the finished rows, where each count is already a number. Skipped numbers
      // have a column but no total here.
      const meta: DeliveryReport['meta'] = [
        [inBoth(['Period', 'Kipindi']), periodText(query)],
        [inBoth(['Campaigns', 'Kampeni']), rows.length],
        [inBoth(['Delivered', 'Zimefika']), sumBy(rows, (row) => row.delivered)],
        [inBoth(['Failed', 'Zimeshindwa']), sumBy(rows, (row) => row.failed)],
      ];
      return answer(
        { meta, columns: CAMPAIGN_COLUMNS, rows },
        query,
        inBoth(['SMS campaigns', 'Kampeni za SMS']),
        'sms-campaigns',
      );
    }),

    serve('GET /bulk-sms/reports/campaigns/:campaignId', (context) => {
      // The name is optional: the heading falls back to an empty text, and the file name to the
      // campaign's id.
      const { campaignId, name } = smsCampaigns.get(context, context.params.campaignId);
      const report = messageReport(
        [inBoth(['Campaign', 'Kampeni']), name ?? ''],
        smsInSight(context, { campaignId }),
        context.query,
      );
      return answer(
        report,
        context.query,
        inBoth(['SMS campaign report', 'Ripoti ya kampeni ya SMS']),
        `sms-campaign-${name || campaignId}`,
      );
    }),

    serve('GET /bulk-sms/reports/recipients/:phone', (context) => {
      // The history stores numbers as normalizePhone gives them, so the number from the path takes
      // the same form before the lookup. The heading shows it formatted, while the file name keeps
      // the plain form.
      const phone = normalizePhone(context.params.phone);
      const report = messageReport(
        [inBoth(['Recipient', 'Mpokeaji']), formatPhone(phone)],
        smsInSight(context, { recipientPhoneNumber: phone }),
        context.query,
      );
      return answer(report, context.query, inBoth(['SMS history', 'Historia ya SMS']), `sms-history-${phone}`);
    }),
  ],
});
