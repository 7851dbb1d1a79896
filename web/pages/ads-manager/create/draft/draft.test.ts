/*
 * Tests the rules of a draft as pure functions: each test builds a loaded draft, applies one or
 * more rules and compares the fields they answer with. A rule returns only what changes, so tests
 * that take several steps spread each answer over the draft before the next call. The accounts and
 * media are small fixtures held in memory, and the expected messages are the English ones.
 */
import { expect, it } from 'vitest';
import { type Draft, freshDraft, type LoadedDraft } from './draft.ts';
import { addLink, leaveLink, linkFor, removeLink, typeLink } from './links.ts';
import { mediaError } from './media-fit.ts';
import { slotFill, slotsOf } from './slots.ts';
import { addKeywords, takeKeywords, targetingFor, withoutForeignTargeting } from './targeting.ts';
import { amountOfTarget, keepCurrency, targetsOf } from './targets.ts';
import { changeWords, takeWritten, wordsOf } from './words.ts';

/**
 * Each account's id is its platform's name, so the accountIds in the tests read as a list of
 * platforms. None of these has a currency.
 */
const accounts = ['meta', 'google', 'x'].map((platform) => ({ adAccountId: platform, platform }));
/**
 * 800 by 1000 counts as a portrait: it fits the feed but neither Stories nor X.
 */
const library = [{ mediaId: 'tall', width: 800, height: 1000 }];

/**
 * The given fields come last and override the defaults. Without accountIds of its own, a test has
 * a pool of Meta and Google.
 */
function draftWith(fields: Partial<Draft>): LoadedDraft {
  return {
    ...freshDraft(),
    accountIds: ['meta', 'google'],
    accounts,
    library,
    specs: [],
    companyName: 'Duka',
    ...fields,
  };
}

// App stands only as the sole network of a draft for Google alone. Beside display it is dropped,
// and in a pool with X the Google campaign falls back to search.
it.each([
  [['google'], ['app'], ['app']],
  [['google'], ['app', 'display'], ['display']],
  [['google', 'x'], ['app'], ['search', 'x']],
])('accounts %o with the networks %o make %o', (accountIds, channels, made) => {
  expect(targetsOf(draftWith({ accountIds, channels })).map(({ channel, platform }) => channel ?? platform)).toEqual(
    made,
  );
});

// 10,000 over three Google networks is 3333 each with 1 left over, which the first one takes: 3334
// + 3333 + 3333. Meta has a single campaign and keeps its 5000 whole.
it('a platform’s amount is divided among its campaigns without losing a shilling', () => {
  const draft = draftWith({
    channels: ['search', 'display', 'demand_gen'],
    poolAuto: false,
    poolAmounts: { meta: 5000, google: 10_000 },
  });
  expect(targetsOf(draft).map((target) => amountOfTarget(draft, target))).toEqual([5000, 3334, 3333, 3333]);
});

// The two drafts differ only in their networks, one against two. For the account in USD that step
// empties the typed 20; for the one without a currency no new budget is answered.
it.each([
  [['dollars'], ['search', 'display'], ''],
  [['google'], ['search', 'display'], undefined],
])('with %o, %o makes the typed budget %o', (accountIds, channels, budget) => {
  const held = [...accounts, { adAccountId: 'dollars', platform: 'google', currency: 'USD' }];
  const former = draftWith({ accountIds, budget: '20' });
  const [one, several] = [former, { ...former, channels }].map((draft) => ({ ...draft, accounts: held }));
  expect(one && several && keepCurrency(one, several)?.budget).toBe(budget);
});

// The country goes to Meta as a code, the numbered city to Meta alone and the geoTargetConstants
// place to Google alone. The typed text yields two keywords, because spaces and capitals do not
// make "mabati" a new one.
it('a place goes only to the platform that knows it, and a pool sends no keywords', () => {
  const geo = [
    { type: 'country', key: 'KE', name: 'Kenya' },
    { type: 'city', key: '7', name: 'Arusha' },
    { type: 'google', key: 'geoTargetConstants/9', name: 'Mbeya' },
  ];
  const typed = addKeywords(draftWith({}), 'Mabati, mabati ,bei');
  const draft = draftWith({ geo, ...typed });
  expect(typed.keywords).toHaveLength(2);
  expect(targetingFor(draft, 'meta').geoSpec).toEqual({
    countries: ['KE'],
    regions: [],
    cities: [{ key: '7', name: 'Arusha', radiusKm: 25 }],
  });
  expect(targetingFor(draft, 'google')).toMatchObject({
    keywords: undefined,
    geoSpec: { regions: [{ name: 'Mbeya' }] },
  });
});

// "Bei" repeats the typed "bei", so it is neither added nor counted as the AI's. Otherwise the
// second answer, which takes out "taa", would take the typed word with it.
it('the AI’s keywords replace those that it gave before, and no typed ones', () => {
  const typed = draftWith(addKeywords(draftWith({}), 'bei'));
  const first = { ...typed, ...takeKeywords(typed, ['taa', 'Bei']) };
  const second = { ...first, ...takeKeywords(first, ['saruji']) };
  expect([first, second].map(({ keywords }) => keywords.map(({ text }) => text))).toEqual([
    ['bei', 'taa'],
    ['bei', 'saruji'],
  ]);
});

// An empty answer means no change: the interests stay in the draft while Meta is among its
// platforms, even in a pool. Once X is the only platform, the catalogue becomes X's and the list
// is emptied.
it('interests of one platform are never sent to another', () => {
  const interests = [{ id: '6003', name: 'Farming' }];
  const draft = draftWith({ accountIds: ['meta'], catalogue: 'meta', interests });
  const pooled = { ...draft, accountIds: ['meta', 'x'] };
  expect([draft, pooled].map(withoutForeignTargeting)).toEqual([{}, {}]);
  expect(withoutForeignTargeting({ ...draft, accountIds: ['x'] })).toMatchObject({ catalogue: 'x', interests: [] });
});

// The headline changes to "Mpya" before Google's words are read, yet they still come from "Ofa".
// The descriptions are each sentence, then the whole text, then the headline with the company's
// name.
it('Google’s words follow from the shared text once, and then stay its own', () => {
  const draft = draftWith({ headline: 'Ofa', primary: 'Moja. Mbili!' });
  const edited = { ...draft, ...changeWords(draft, 'meta', { headline: 'Mpya' }) };
  expect(edited.headline).toBe('Mpya');
  expect(wordsOf(edited, 'google')).toMatchObject({
    headlines: ['Ofa', '', ''],
    descriptions: ['Moja.', 'Mbili!', 'Moja. Mbili!', 'Ofa — Duka'],
  });
});

// takeWritten compares the present draft with the one that was asked about. The headline differs
// from it and stays; the main text is still "Zamani" and is replaced; the business name was not in
// the answer.
it('the AI’s words leave alone what was typed meanwhile, and what it did not write', () => {
  const asked = draftWith({ headline: 'Ofa', primary: 'Zamani', businessName: 'Duka Kuu' });
  const typed = { ...asked, ...changeWords(asked, 'meta', { headline: 'Yangu' }) };
  const settled = { ...typed, ...takeWritten(typed, asked, 'meta', { headline: 'Ya AI', primary: 'Mpya' }) };
  expect(wordsOf(settled, 'meta')).toMatchObject({ headline: 'Yangu', primary: 'Mpya', businessName: 'Duka Kuu' });
});

it('links get their scheme, and the next one becomes the site', () => {
  expect(addLink(draftWith({}), 'duka.co.tz')).toEqual({ links: ['https://duka.co.tz'], url: 'https://duka.co.tz' });
  expect(addLink(draftWith({}), 'duka')).toBe('The link must start with https://');
  const draft = draftWith({ links: ['a', 'b'], url: 'a', linkBy: { meta: 'a', google: 'b' } });
  expect(removeLink(draft, 'a')).toEqual({ links: ['b'], url: 'b', linkBy: { google: 'b' } });
});

// The slots come in the order feed, Stories, X. Only X depends on the site: with a link its slot
// is strict and a crop will not do, without one the portrait is cropped.
it.each([
  ['', ['ok', 'crop', 'crop']],
  ['https://duka.co.tz', ['ok', 'crop', 'missing']],
])('with the site "%s" a portrait fills feed, Stories and X as %o', (url, states) => {
  const draft = draftWith({ accountIds: ['meta', 'x'], mediaIds: ['tall'], url });
  expect(slotsOf(draft).map((slot) => slotFill(draft, slot).state)).toEqual(states);
});

// Each call of typed stands for one state of the input. While typing, only Meta's own link
// changes; leaveLink then adds the scheme and, as the pool had no link yet, makes it the site that
// Google reads.
it('in a pool, a link typed for one platform leaves the others’ alone', () => {
  const typed = (draft: LoadedDraft, text: string) => ({ ...draft, ...typeLink(draft, 'meta', text) });
  const links = (draft: LoadedDraft) => ['meta', 'google'].map((platform) => linkFor(draft, platform));
  const shared = draftWith({ links: ['https://duka.co.tz'], url: 'https://duka.co.tz' });
  const corrected = typed(typed(shared, 'https://duka.co.tz'), 'https://duka.co.tz/meta');
  expect(links(corrected)).toEqual(['https://duka.co.tz/meta', 'https://duka.co.tz']);
  const first = typed(typed(draftWith({}), 'd'), 'duka.co.tz');
  expect(links({ ...first, ...leaveLink(first, 'meta') })).toEqual(['https://duka.co.tz', 'https://duka.co.tz']);
});

// In the first two cases the slot stays empty, so the message comes from checking the main media
// that was left out. LinkedIn's slot is not strict and its spec does not insist on the shape, so
// the portrait passes.
it.each([
  ['x', 'tall', 'X: item 1 — Wrong shape (use 1:1)'],
  ['linkedin', 'film', 'LinkedIn: item 1 — Takes no video'],
  ['linkedin', 'tall', undefined],
])('%s says why it does not take the chosen %s', (platform, mediaId, problem) => {
  const square = { key: 'square', label: '1:1', minW: 1, minH: 1, recW: 1, recH: 1 } as const;
  const image = { types: [], maxMb: 1, shapes: [square], strictShape: platform === 'x' };
  const draft = draftWith({ accountIds: [platform], mediaIds: [mediaId], url: 'https://duka.co.tz' });
  const specs = [
    { platform: 'x', format: 'card', image },
    { platform: 'linkedin', format: 'single', image },
  ];
  const held = { accounts: [{ adAccountId: platform, platform }], specs };
  const film = { mediaId: 'film', contentType: 'video/mp4', kind: 'video' };
  expect(mediaError({ ...draft, ...held, library: [...library, film] })).toBe(problem);
});
