/*
 * Checks the board's address format and its filtering, sorting and featuring rules against four
 * small jobs. The jobs differ in just the fields that the expected orders and counts depend on.
 */
import { expect, test } from 'vitest';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { NO_FILTERS, readBoardState, writeBoardState } from './board-address.ts';
import { featuredJobs, filterListings, indexListings, sortJobs, toListing } from './board-rules.ts';

/**
 * Cashier and Auditor tie on views, so their dates decide between them. Bookkeeper and Driver have
 * no date, and Driver has no department.
 */
const JOBS: PublicJob[] = [
  { title: 'Cashier', department: 'Sales', location: 'Arusha', viewsCount: 5, publishedAt: '2026-01-01' },
  { title: 'Auditor', department: 'Finance', location: 'Mwanza', viewsCount: 5, publishedAt: '2026-02-01' },
  { title: 'Bookkeeper', department: 'Finance', location: 'Arusha', applicantCount: 2, salaryMin: 900 },
  { title: 'Driver', location: 'Mwanza', salaryMax: 2000, salaryInterval: 'year' },
];
const listings = JOBS.map(toListing);
const titles = (jobs: PublicJob[]) => jobs.map(({ title }) => title);

test('the address keeps commas, percent signs and a company without a name, and a malformed one resets the board', () => {
  const state = { ...readBoardState('?sort=az'), company: ['Moyo, Juma & Co', '', '100% Kahawa'] };
  expect(readBoardState(writeBoardState(state))).toEqual(state);
  // `%25zz` is first decoded to `%zz`, on which `decodeURIComponent` throws. The search text and
  // sort are then dropped too, so the written address is empty.
  expect(writeBoardState(readBoardState('?q=cook&department=%25zz&sort=az'))).toBe('');
});

test('a facet is counted under the other filters, and keeps a chosen value that has no jobs', () => {
  // Cashier fails the location alone and gives Arusha 1; Auditor fails the department alone and
  // gives Finance 1. Bookkeeper fails both and counts nowhere. Driver counts for the empty
  // department, which is not offered.
  const { matching, facets } = filterListings(indexListings(listings), {
    ...NO_FILTERS,
    department: ['Sales'],
    location: ['Mwanza'],
  });
  expect(matching).toEqual([]);
  expect(facets.map(({ choices }) => choices.map(({ value, count }) => `${value} ${count}`))).toEqual([
    ['Finance 1', 'Sales 0'],
    ['Arusha 1', 'Mwanza 0'],
  ]);
});

// `constructor` stands for an unknown sort that a plain object would still find among its
// inherited members; it must give the newest first.
test.each([
  ['mostViewed', ['Auditor', 'Cashier', 'Bookkeeper', 'Driver']],
  ['salaryHigh', ['Bookkeeper', 'Driver', 'Auditor', 'Cashier']],
  ['constructor', ['Auditor', 'Cashier', 'Bookkeeper', 'Driver']],
])('sorting by %s', (sort, expected) => {
  expect(titles(sortJobs(listings, sort).map(({ job }) => job))).toEqual(expected);
});

test('three jobs are featured, unless the board is small or only one or two have a picture', () => {
  // The scores are 6 for Bookkeeper, 5 each for Auditor and Cashier with the newer first, and 0
  // for Driver.
  expect(titles(featuredJobs(listings))).toEqual(['Bookkeeper', 'Auditor', 'Cashier']);
  expect(featuredJobs(listings.slice(1))).toEqual([]);
  expect(featuredJobs([...listings, toListing({ featuredImageUrl: '/cover.png' })])).toEqual([]);
});
