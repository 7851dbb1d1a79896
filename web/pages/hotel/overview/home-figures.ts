/*
 * Turns the loaded hotel overview into labelled, formatted figures, shared by the phone home and
 * the overview screen so that both show the same numbers. It also suggests adding rooms when the
 * hotel has none.
 */
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { actionButton } from '../frame/hotel-actions.ts';
import { overview, rooms } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';

/**
 * Until the overview has loaded, the labels are there but the values are undefined. Guests are
 * counted as people, not stays: a missing adults count is taken as 1 and missing kids as 0, so a
 * stay of 2 adults and 1 kid plus one with neither filled in gives 4.
 */
export function keyFigures() {
  const day = overview.data;
  return {
    occupancy: { label: HOTEL_WORDS.occupancy(), value: day && `${day.occupancyPct}%` },
    arrivals: { label: lang('Arrivals', 'Wanaofika'), value: day && String(day.arrivals.length) },
    departures: { label: lang('Departures', 'Wanaoondoka'), value: day && String(day.departures.length) },
    inHouse: {
      label: lang('Guests in house', 'Wageni waliopo'),
      value: day && String(sumBy(day.inHouse, ({ adults, kids }) => (adults ?? 1) + (kids ?? 0))),
    },
    owed: {
      label: lang('Open balances', 'Madeni ya wageni'),
      value: day && formatMoney(sumBy(day.owing, ({ balance }) => balance)),
    },
  };
}

/** A hotel without rooms takes no guest. */
export function nextStep(): NextStep | undefined {
  // Both checks are needed: no rooms in service may just mean that existing rooms are out of use.
  // While either source is still loading its comparison is false, so the hint does not flash up
  // early.
  const action = overview.data?.roomsInService === 0 && rooms.data?.length === 0 && actionButton('new-room');
  if (!action) return undefined;
  return {
    ...action,
    text: lang(
      'Add your rooms and their types to take bookings.',
      'Ongeza vyumba na aina zake ili uanze kuwawekea wageni nafasi.',
    ),
  };
}

export function figures(): HomeFigures {
  const { owed, occupancy, arrivals, departures, inHouse } = keyFigures();
  return {
    headline: owed,
    pill: { ...occupancy, tone: 'info' },
    ticker: [arrivals, departures, inHouse],
    nextStep: nextStep(),
  };
}
