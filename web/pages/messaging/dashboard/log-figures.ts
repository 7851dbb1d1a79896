/*
 * Computes the messaging figures from the log, the campaigns and the SMS price tiers. The period
 * signal drives the list of days, and the computed values follow when it or the loaded data
 * changes. Totals such as sent cover the whole log, whereas the daily series and the SMS counts
 * cover just the period.
 */
import { computed, signal } from '@preact/signals';
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { quoteSms } from '#contract/sms-credits/sms-pricing.ts';
import { lang } from '#core/language.ts';
import { smsRateCard } from '#features/sms-credits/sms-checkout.ts';
import { smsCampaigns } from '../campaigns/campaigns.ts';
import { channelOf, type LogRow, messageSums } from '../log/message-log.ts';

/** How many days the SMS figures and the chart look back. */
export const periodDays = signal('7');

export const periodOptions = () =>
  ['7', '30', '90'].map((value) => ({ value, label: lang(`Last ${value} days`, `Siku ${value}`) }));

export const period = computed(() => {
  const length = Number(periodDays.value);
  // Runs from oldest to today, both included. With length 7, index 0 gives today minus 6 and index
  // 6 gives today.
  return Array.from({ length }, (_, index) => addDays(today(), index + 1 - length));
});

/**
 * A row can stand for several messages: rows with count 3 and no count add up to 4.
 */
const countOf = (rows: readonly LogRow[] = []) => sumBy(rows, ({ count = 1 }) => count);

const hasFailed = ({ status }: LogRow) => status === 'failed' || status === 'rejected';

/** Absent until the whole log is in hand: half a log would give wrong figures. */
export const logFigures = computed(() => {
  const log = messageSums.data;
  if (!log || log.isPartial) return undefined;
  const sent = log.rows.filter((row) => !hasFailed(row));
  const ofChannel = Map.groupBy(sent, channelOf);
  // A row without a segment count is taken as one segment.
  const segments = sumBy(ofChannel.get('sms') ?? [], (row) => row.segmentCount ?? 1);
  const byDay = Map.groupBy(log.rows, (row) => calendarDay(row.createdAt || row.sentAt));
  // Days without rows give 0, so each series has one value per day of the period.
  const daily = (channel: string, failed = false) =>
    period.value.map((day) =>
      countOf(byDay.get(day)?.filter((row) => channelOf(row) === channel && hasFailed(row) === failed)),
    );
  // With no segments the cost is 0 without asking for a quote. Otherwise it may stay undefined
  // when no quote is found.
  return {
    sent: countOf(sent),
    whatsApp: countOf(ofChannel.get('whatsapp')),
    smsCost: segments === 0 ? 0 : quoteSms(smsRateCard.data?.tiers ?? [], segments)?.total,
    daily: { sms: daily('sms'), whatsApp: daily('whatsapp'), email: daily('email') },
    smsSent: sumBy(daily('sms'), (count) => count),
    smsFailed: sumBy(daily('sms', true), (count) => count),
  };
});

export const campaignsInPeriod = computed(
  () => smsCampaigns.data?.filter(({ createdAt }) => period.value.includes(calendarDay(createdAt))).length,
);
