/*
 * Builds the four reports on an event as plain titles, metrics, headers and rows, with no drawing
 * of its own. `buildSolvaneReport` filters and sorts the guests, decides whether the family pot
 * takes part, and passes them to the builder for the chosen type. Amounts in the metrics are
 * formatted text, while those in the rows stay numbers. The cells of a row must follow the order
 * of the headers, as nothing else ties them together.
 */
import { startOfMonth, startOfWeek, today, formatDayFirst } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { eventTotals, owedBy } from '#contract/solvane/event-totals.ts';
import { byRankAndName, FAMILY_GROUP, groupOf, type Guest, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { methodKey, type Payment } from '#contract/solvane/payment.ts';
import { lang, language } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import type { Workspace } from '../event-data.ts';
import { hasStatus } from '../guests/guest-filters.ts';
import { paymentCollectorName, paymentRecorderName } from '../payments/holders.ts';
import { paidDay } from '../payments/payment-rules.ts';
import { EVENT_WORDS, groupNamer, groupOptions, methodLabel, statusLabel, TAB_NAMES } from '../words.ts';

export const reportTypes = vocabulary({
  guests: ['Guests and pledges', 'Waalikwa na ahadi'],
  payments: ['Payments', 'Malipo'],
  outstanding: ['Outstanding pledges', 'Ahadi zisizokamilika'],
  groups: ['By group', 'Kwa makundi'],
});

/**
 * Not every filter acts on every type: the status narrows the guest and outstanding reports, the
 * period and method only the payments, and the group report uses none of them.
 */
export interface ReportFilters {
  type: (typeof reportTypes.values)[number];
  period: string;
  status: string;
  method: string;
  from: string;
  to: string;
}

export type ReportRow = (string | number)[];

export interface EventReport {
  type: string;
  title: string;
  metrics: { label: string; value: string }[];
  headers: string[];
  rows: ReportRow[];
}

type Content = Pick<EventReport, 'metrics' | 'headers' | 'rows'>;

const money = (label: string, amount: number) => ({ label, value: formatMoney(amount) });
const count = (label: string, rows: readonly unknown[]) => ({ label, value: formatNumber(rows.length) });

/**
 * `from` and `to` count only for a custom period. A period that is none of the known ones gives no
 * limits, so payments of all days are kept.
 */
function daysOf({ period, from, to }: ReportFilters): { from?: string; to?: string } {
  if (period === 'custom') return { from, to };
  const first = { today: today(), week: startOfWeek(), month: startOfMonth(today()) }[period];
  return first ? { from: first, to: today() } : {};
}

function filteredPayments(payments: readonly Payment[], filters: ReportFilters): Payment[] {
  // An empty `from` needs no check, since any text is at or after the empty string. An empty `to`
  // does, as it would shut out every day. Both end days are included.
  const { from = '', to } = daysOf(filters);
  return payments.filter(
    (payment) =>
      paidDay(payment) >= from &&
      (!to || paidDay(payment) <= to) &&
      (!filters.method || methodKey(payment.method) === filters.method),
  );
}

function totalsMetrics(guests: readonly Guest[], pot?: Workspace['pot']) {
  const { pledged, collected, outstanding } = eventTotals(guests, pot);
  return [
    count(TAB_NAMES.guests(), guests),
    money(EVENT_WORDS.pledged(), pledged),
    money(EVENT_WORDS.collected(), collected),
    money(EVENT_WORDS.outstanding(), outstanding),
  ];
}

/** The whole event, with the family counted by its pot. */
export const eventMetrics = ({ guests, pot }: Workspace) => totalsMetrics(guests, pot);

/** What the pot holds beyond its members' own lines, so that the columns add up to the totals. */
function potRow(guests: readonly Guest[], pot: Workspace['pot'], group: string): ReportRow {
  // The totals are taken with and without the pot, and the row holds the difference. If the event
  // has 900,000 pledged with it and 700,000 without, the row shows 200,000, and the guest rows
  // make up the rest.
  const [whole, listed] = [eventTotals(guests, pot), eventTotals(guests, undefined)];
  const figures = (['pledged', 'collected', 'outstanding'] as const).map((name) => whole[name] - listed[name]);
  // The note appears only if a family member among these guests has paid something, as only then
  // is there a payment in the rows below.
  const listedFamily = guests.some((guest) => groupOf(guest) === FAMILY_GROUP && paidOf(guest) > 0);
  const note = listedFamily ? lang('Payments listed below', 'Malipo yako hapa chini') : '';
  return [lang('The family together', 'Familia kwa pamoja'), '', group, ...figures, note];
}

function guestReport({ event }: Workspace, guests: readonly Guest[], pot: Workspace['pot']): Content {
  const groupName = groupNamer(event);
  // Seven cells, in the order of the headers below. `potRow` has the same seven, with the phone
  // left empty and its note in the place of the status.
  const guestRows = guests.map((guest) => [
    guest.fullName,
    formatPhone(guest.phone),
    groupName(guest),
    pledgeOf(guest),
    paidOf(guest),
    owedBy(guest),
    statusLabel(guest),
  ]);
  return {
    metrics: totalsMetrics(guests, pot),
    headers: [
      WORDS.name(),
      WORDS.phone(),
      EVENT_WORDS.group(),
      EVENT_WORDS.pledged(),
      EVENT_WORDS.paid(),
      WORDS.balance(),
      WORDS.status(),
    ],
    rows: pot ? [potRow(guests, pot, groupName(FAMILY_GROUP)), ...guestRows] : guestRows,
  };
}

function paymentReport({ guestsById }: Workspace, payments: readonly Payment[]): Content {
  // The average is per payment, not per person: 10,000, 20,000 and 30,000 from two guests count as
  // 2 people with an average of 20,000. Without payments the total is divided by 1, which gives 0
  // and not NaN.
  const total = sumBy(payments, (payment) => payment.amountTzs);
  return {
    metrics: [
      count(TAB_NAMES.payments(), payments),
      count(lang('People who paid', 'Waliolipa'), [...new Set(payments.map((payment) => payment.guestId))]),
      money(WORDS.total(), total),
      money(lang('Average', 'Wastani'), total / (payments.length || 1)),
    ],
    headers: [
      EVENT_WORDS.guest(),
      WORDS.date(),
      WORDS.method(),
      EVENT_WORDS.recordedBy(),
      EVENT_WORDS.heldBy(),
      WORDS.amount(),
    ],
    rows: payments.map((payment) => [
      guestsById.get(payment.guestId)?.fullName ?? '',
      formatDayFirst(paidDay(payment)),
      methodLabel(payment.method),
      paymentRecorderName(payment),
      paymentCollectorName(payment, guestsById),
      payment.amountTzs,
    ]),
  };
}

function groupReport(workspace: Workspace): Content {
  return {
    metrics: eventMetrics(workspace),
    headers: [
      EVENT_WORDS.group(),
      TAB_NAMES.guests(),
      EVENT_WORDS.pledged(),
      EVENT_WORDS.collected(),
      EVENT_WORDS.outstanding(),
    ],
    rows: groupOptions(workspace.event).map(({ value, label }) => {
      // Every group option gets a row, so a group without guests is listed with 0 members.
      const members = workspace.guests.filter((guest) => groupOf(guest) === value);
      // Only the family's row is given the pot. Passing it for each group would bring the same pot
      // into several rows.
      const { pledged, collected, outstanding } = eventTotals(
        members,
        value === FAMILY_GROUP ? workspace.pot : undefined,
      );
      return [label, members.length, pledged, collected, outstanding];
    }),
  };
}

export function buildSolvaneReport(workspace: Workspace, filters: ReportFilters): EventReport {
  const { type, status } = filters;
  // `toSorted` works on a copy, so the order of the workspace's own guests is not disturbed.
  const guests = workspace.guests.filter((guest) => hasStatus(guest, status)).toSorted(byRankAndName(language.value));
  // The pot has no payment status of its own, so a choice of status leaves it out.
  const pot = status ? undefined : workspace.pot;
  // The builders are functions, so only the one for the chosen type runs.
  const build = {
    guests: () => guestReport(workspace, guests, pot),
    // Guests who owe 0 drop out. The pot is passed on only while something remains on it, so a
    // settled pot adds no row and does not enter the totals.
    outstanding: () => guestReport(workspace, guests.filter(owedBy), pot?.remainingTzs ? pot : undefined),
    payments: () => paymentReport(workspace, filteredPayments(workspace.payments, filters)),
    groups: () => groupReport(workspace),
  }[type];
  return { type, title: `${reportTypes.label(type)}: ${workspace.event.title}`, ...build() };
}
