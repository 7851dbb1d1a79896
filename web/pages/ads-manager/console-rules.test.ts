/*
 * Checks the console's rules that work on plain data: adding up figures, wording results and
 * refusals, reading a preview snippet, grouping budgets, and correcting what was typed or stored.
 * Nothing is rendered or requested; each test passes small records in and compares what comes out.
 */
import { expect, it } from 'vitest';
import type { InsightRow } from '#contract/ads-manager/insight.ts';
import { isAiActor } from './activity/activity-rules.ts';
import { budgetGroups, parseMetaPreview, whereText } from './campaigns/campaign-rules.ts';
import { metricValue, sumInsights } from './figures/figures.ts';
import { resultShort, resultSummary } from './figures/results.ts';
import { formatSpends } from './frame/ads-money.ts';
import { friendlyError } from './frame/failures.ts';
import { stagesOf, withWords } from './funnels/funnel-rules.ts';

/**
 * The level doubles as the entity's id, and the given fields come last, so a test can override the
 * date or currency.
 */
const row = (level: string, fields: InsightRow): InsightRow => ({
  scope: { level, entityId: level },
  date: '2026-03-01',
  currency: 'TZS',
  ...fields,
});

// The ad row repeats the campaign row's 50,000, and the total stays 50,000 and not 100,000. The
// 12.50 in dollars stands beside it, and 4 leads and 10 conversions are not made into 14.
it('counts spend once, and adds neither currencies nor goals', () => {
  const meta = { spendTzs: 50_000, metrics: { 'r:leads': 4 } };
  const { totals } = sumInsights([
    row('campaign', meta),
    row('ad', meta),
    row('account', { platform: 'google', currency: 'usd', spendTzs: 12.5, leads: 10 }),
  ]);
  expect(formatSpends(totals.spends, 'TZS')).toBe('TSh 50,000 + USD 12.50');
  expect(resultSummary(undefined, totals)).toMatchObject({ text: '4 leads · 10 conversions', costText: '—' });
  expect(resultShort(undefined, totals.results)).toBe('10 conversions · +1 other goal');
});

// 10 spent on 2,000 reached is 0.005 each, so 5 for 1,000.
it('gives the cost of a per-thousand result for 1,000', () => {
  const { totals } = sumInsights([row('campaign', { spendTzs: 10, metrics: { 'r:reach': 2000 } })]);
  expect(resultSummary({ perThousand: ['reach'] }, totals).cost).toBe(5);
});

// The same person may be reached on both days, so 100 and 100 must not become 200. The total has
// no value, the entity takes the 130 given for the whole period, and clicks still add up to 10.
it('never adds up the people reached each day', () => {
  const days = ['2026-03-01', '2026-03-02'].map((date) =>
    row('campaign', { date, metrics: { reach: 100, clicks: 5 } }),
  );
  const reached = { key: 'reach', additive: false };
  const { totals, byEntity } = sumInsights(days, [{ scope: { entityId: 'campaign' }, reach: 130 }]);
  const whole = byEntity.get('campaign') ?? totals;
  expect([metricValue(reached, totals), metricValue(reached, whole), metricValue({ key: 'clicks' }, whole)]).toEqual([
    undefined,
    130,
    10,
  ]);
});

// The two rows lie 1,155 days apart, more than is filled, yet the later one must still come last
// with its 7 clicks.
it('fills at most 800 days, and keeps every day that has figures', () => {
  const { days } = sumInsights([
    row('account', { date: '2023-01-01' }),
    row('account', { date: '2026-03-01', clicks: 7 }),
  ]);
  expect(days).toHaveLength(801);
  expect(days.at(-1)).toMatchObject({ date: '2026-03-01', clicks: 7 });
});

// Missing settings are named in brackets, a detail is followed by its code and reference, and a
// known error keeps its own wording even when a detail comes with it.
it.each([
  [
    503,
    { error: 'ads_platform_not_configured', platform: 'google', missingEnv: ['A', 'B'] },
    'Google is not set up on the server (A, B)',
  ],
  [422, { detail: 'Refused', code: 100, requestId: 'r1' }, 'Refused (100, ref r1)'],
  [403, { error: 'ads_client_scope_mismatch', detail: 'x' }, 'That belongs to another client.'],
])('words a refusal of %i', (status, data, text) => {
  expect(friendlyError({ ok: false, status, data })).toBe(text);
});

// 'mail' and 'Zainab' contain the letters too, but inside a word.
it('knows the AI only by the word', () => {
  expect(['ai', 'AI Operator', 'ai_rules', 'mail', 'Zainab'].filter((actor) => isAiActor(actor))).toEqual([
    'ai',
    'AI Operator',
    'ai_rules',
  ]);
});

// The size of 800 by 1,400 is cut to 540 by 1,100, and the escaped ampersand in the address is
// turned back.
it('takes only Meta’s own preview frame', () => {
  const frame = (src: string) =>
    parseMetaPreview(`<iframe src="${src}" width="800" height="1400">`, ['www.facebook.com']);
  expect(frame('https://www.facebook.com/ads/api/preview_iframe.php?d=1&amp;t=2')).toEqual({
    src: 'https://www.facebook.com/ads/api/preview_iframe.php?d=1&t=2',
    width: 540,
    height: 1100,
  });
  // The host must match as a whole; beginning with a listed one is not enough.
  expect(frame('https://www.facebook.com.example/ads/api/preview_iframe.php?d=1')).toBeUndefined();
  // The right host with another path is refused as well.
  expect(frame('https://www.facebook.com/login?d=1')).toBeUndefined();
});

// 'KE' is dropped because the detailed spec names places. One country and four regions make five:
// three are shown and two counted. The regions have no name, so their keys stand in.
it('names three places, and prefers the detailed ones', () => {
  expect(
    whereText({
      geoLocations: ['KE'],
      geoSpec: { countries: ['TZ'], regions: ['a', 'b', 'c', 'd'].map((key) => ({ key })) },
    }),
  ).toBe('TZ, a, b +2');
});

// The 10 has no budget type and joins the daily 20, since anything but lifetime counts as daily.
// The paused set stays in, and the deleted one is left out.
it('adds up only budgets of one kind, without what has ended', () => {
  const adSet = { adSetId: '', campaignId: '', adAccountId: '', name: '', status: 'active' };
  const groups = budgetGroups([
    { ...adSet, budgetTzs: 10 },
    { ...adSet, budgetTzs: 500, budgetType: 'lifetime' },
    { ...adSet, budgetTzs: 20, budgetType: 'daily', status: 'paused' },
    { ...adSet, budgetTzs: 40, budgetType: 'daily', status: 'deleted' },
  ]);
  expect(groups.map((sets) => sets.map(({ budgetTzs }) => budgetTzs))).toEqual([[10, 20], [500]]);
});

// The headline was empty when the AI was asked and is now 'Mine', so it stays; the text is still
// 'Old', so it is replaced.
it('lets the AI replace only the words that nobody has touched since', () => {
  const asked = [{ mediaId: 'a', headline: '', primaryText: 'Old' }];
  const typed = [{ mediaId: 'a', headline: 'Mine', primaryText: 'Old' }];
  expect(withWords(typed, asked, 'a', { headline: 'AI', primaryText: 'New' })).toEqual([
    { mediaId: 'a', headline: 'Mine', primaryText: 'New' },
  ]);
});

// The source 'gone' is not on offer, so the first stage gets 'a' and the later ones 'b'. A missing
// target becomes 100, 6 is raised to 10, and 999 days are cut to 365.
it('corrects a funnel’s stages', () => {
  const rows = [null, 400, 6].map((poolTarget) => ({ name: '', poolSource: 'gone', poolTarget, retentionDays: 999 }));
  expect(
    stagesOf(rows, ['a', 'b']).map((stage) => [
      stage.poolSource,
      stage.poolTarget,
      stage.refillWhenBelow,
      stage.retentionDays,
    ]),
  ).toEqual([
    ['a', 100, undefined, 365],
    ['b', 400, 100, 365],
    ['b', 10, 3, 365],
  ]);
});
