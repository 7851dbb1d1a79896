/*
 * Works out the CRM's key figures as ready text, for the dashboard and for the home page. The deal
 * sums are made first, keyFigures adds labels and the counts of people and qualified leads, and
 * figures rearranges the result for the home page. The shared lists are read again at each call
 * and nothing is stored, so the figures follow the lists.
 */
import { Check } from 'lucide-preact';
import type { Deal } from '#contract/crm/pipeline-requests.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { deals, leads, people, stageOf } from '../records.ts';

/**
 * The monthly chart is given this same function, so its sums and those here convert a deal alike.
 */
export const dealRate = (deal: Deal) => rateFor(deal.currencyCode, 1);

/** In shillings. */
export const worthOf = (some: readonly Deal[]) => sumBy(some, (deal) => toAmount(deal.amount) * dealRate(deal));

function dealFigures(all: Deal[]) {
  const won = all.filter((deal) => stageOf(deal) === 'won');
  const lost = all.filter((deal) => stageOf(deal) === 'lost');
  // Open means neither won nor lost, so a deal in any other stage counts towards the pipeline
  // value.
  const open = all.filter((deal) => !['won', 'lost'].includes(stageOf(deal)));
  // Deals without an amount stay out of the average so that they don't pull it down: 300, 100 and
  // an empty one average 200. With no priced deal the divisor becomes 1 and the average 0. The win
  // rate likewise leaves out open deals: 3 won, 1 lost and 6 open give 75%.
  const priced = all.filter(({ amount }) => amount);
  return {
    pipeline: formatMoney(worthOf(open)),
    won: formatNumber(won.length),
    count: formatNumber(all.length),
    winRate: `${wholePercentOf(won.length, won.length + lost.length)}%`,
    average: formatMoney(Math.round(worthOf(priced) / (priced.length || 1))),
  };
}

/** A figure has no value until its list has loaded. */
export function keyFigures() {
  // An empty array is truthy, so a loaded list without deals still gets its figures, and only a
  // missing one leaves them undefined.
  const ofDeals = deals.data && dealFigures(deals.data);
  const countOf = (rows: unknown[] | undefined) => rows && formatNumber(rows.length);
  return {
    pipeline: { label: lang('Pipeline value', 'Thamani ya mikataba'), value: ofDeals?.pipeline },
    won: { label: lang('Deals won', 'Mikataba iliyopatikana'), value: ofDeals?.won },
    contacts: { label: lang('Contacts', 'Mawasiliano'), value: countOf(dataOf(people)) },
    qualified: {
      label: lang('Qualified', 'Waliothibitishwa'),
      value: countOf(leads.data?.filter(({ status }) => status === 'qualified')),
    },
    deals: { label: lang('Deals', 'Mikataba'), value: ofDeals?.count },
    winRate: { label: lang('Win rate', 'Kiwango cha ushindi'), value: ofDeals?.winRate },
    average: { label: lang('Avg deal', 'Wastani wa mkataba'), value: ofDeals?.average },
  };
}

export function figures(): HomeFigures {
  // The five figures left over fill the ticker in the order keyFigures writes them, so one added
  // there appears in the ticker too.
  const { pipeline, won, ...ticker } = keyFigures();
  return {
    headline: pipeline,
    pill: { label: won.label.toLowerCase(), value: won.value, icon: Check, tone: 'pos' },
    ticker: Object.values(ticker),
  };
}
