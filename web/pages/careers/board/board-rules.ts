/*
 * Filters, counts, sorts and groups jobs without keeping state or changing the lists it is given.
 * Jobs first become listings through `toListing`; `indexListings` then prepares the facets, and
 * `filterListings` uses that index with the current filters. Matches keep the order of the indexed
 * listings, so sorting has to come before indexing. An index belongs to one list, because its
 * places are found by row number. The grouping functions at the end work on plain jobs.
 */
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { salarySortValue } from '../site/job-formats.ts';
import { FACETS, type Facet, type Filters } from './board-address.ts';

const POPULAR_DEPARTMENTS = 6;
const FEATURED_JOBS = 3;

/**
 * One collator is kept for all comparisons, since creating one per comparison is slow. Its
 * `compare` is already bound, so it can be passed around alone.
 */
const byText = new Intl.Collator().compare;

/** A job with what filtering and sorting compare, worked out once for the thousands of them. */
export interface Listing {
  job: PublicJob;
  /**
   * The fields are joined with spaces in lower case, so a search can also match across two
   * neighbouring ones.
   */
  searchText: string;
  /**
   * In milliseconds, or 0 for a missing or unreadable date. Such a job sorts as the oldest; NaN
   * would make the comparison meaningless.
   */
  publishedTime: number;
  values: Record<Facet, string>;
}

export function toListing(job: PublicJob): Listing {
  return {
    job,
    searchText: [job.title, job.tenantName, job.department, job.location].join(' ').toLowerCase(),
    publishedTime: Date.parse(job.publishedAt ?? '') || 0,
    values: {
      department: job.department ?? '',
      location: job.location ?? '',
      company: job.tenantName ?? '',
      work: job.workplaceType ?? '',
      type: job.employmentType ?? '',
    },
  };
}

/**
 * Counts each chosen value, and the search text as one: a search with two locations gives 3.
 */
export function activeFilterCount(filters: Filters): number {
  return FACETS.reduce((count, facet) => count + filters[facet].length, filters.q ? 1 : 0);
}

/** A facet's values in alphabetical order, and each job's place among them: numbers are quicker to count than texts. */
function indexFacet(listings: readonly Listing[], facet: Facet) {
  // The departments Sales, Finance, Finance and an empty one give the values ['', 'Finance',
  // 'Sales'] and the places [2, 1, 1, 0].
  const values = [...new Set(listings.map((listing) => listing.values[facet]))].toSorted(byText);
  const placeOf = new Map(values.map((value, place) => [value, place]));
  return { facet, values, places: listings.map((listing) => placeOf.get(listing.values[facet]) ?? 0) };
}

export function indexListings(listings: readonly Listing[]) {
  return { listings, facets: FACETS.map((facet) => indexFacet(listings, facet)) };
}

/** The matching jobs, and for each facet how many jobs each value would give under the other filters. */
export function filterListings(index: ReturnType<typeof indexListings>, filters: Filters) {
  const searched = filters.q.toLowerCase();
  // `isChosen` and `counts` run parallel to `values`, so a job's place serves as the index into
  // both. The chosen values are looked up once per value, not once per job.
  const tallies = index.facets.map(({ facet, values, places }) => ({
    facet,
    values,
    places,
    isChosen: values.map((value) => filters[facet].includes(value)),
    counts: values.map(() => 0),
  }));
  // Holds the same tally objects, not copies, so counts raised through this list also appear in
  // `tallies`.
  const narrowing = tallies.filter(({ facet }) => filters[facet].length > 0);
  const matching: PublicJob[] = [];

  index.listings.forEach((listing, row) => {
    if (searched && !listing.searchText.includes(searched)) return;
    let unmet = 0;
    // Values within a facet are alternatives, while each facet with a choice must be met.
    for (const { isChosen, places } of narrowing) if (!isChosen[places[row] ?? 0]) unmet += 1;
    if (unmet === 0) matching.push(listing.job);
    // Choosing one more value can't let in a job that fails two facets, so it counts for none.
    if (unmet > 1) return;
    // A job that fails one facet alone counts for that facet: choosing its value there would let it through.
    for (const { isChosen, places, counts } of unmet === 0 ? tallies : narrowing) {
      const place = places[row] ?? 0;
      // A full match counts in each facet. A job with one unmet facet counts in that one alone:
      // the facets it meets are skipped here, as its place there is chosen.
      if (unmet === 0 || !isChosen[place]) counts[place] = (counts[place] ?? 0) + 1;
    }
  });

  const facets = tallies.map(({ facet, values, counts }) => ({
    facet,
    choices: facetChoices(values, counts, filters[facet]),
  }));
  // A facet disappears when no job gives it a value under the other filters and none is chosen in
  // it.
  return { matching, facets: facets.filter(({ choices }) => choices.length > 0) };
}

export interface FacetChoice {
  value: string;
  count: number;
}

/**
 * The values arrive in alphabetical order and sorting is stable, so equal counts stay
 * alphabetical. Chosen values that were not counted follow at the end with 0, where they can still
 * be seen and unchosen.
 */
function facetChoices(values: string[], counts: number[], chosen: string[]): FacetChoice[] {
  const counted = values
    .map((value, place) => ({ value, count: counts[place] ?? 0 }))
    .filter(({ value, count }) => value && count > 0)
    .toSorted((first, second) => second.count - first.count);
  const withoutJobs = chosen.filter((value) => !counted.some((choice) => choice.value === value));
  return [...counted, ...withoutJobs.map((value) => ({ value, count: 0 }))];
}

type Order = (first: Listing, second: Listing) => number;

const newestFirst: Order = (first, second) => second.publishedTime - first.publishedTime;

/**
 * A missing figure counts as 0. Equal figures give a difference of 0, so `||` passes on to the
 * date.
 */
function highestFirst(figure: (job: PublicJob) => number | undefined): Order {
  return (first, second) => (figure(second.job) ?? 0) - (figure(first.job) ?? 0) || newestFirst(first, second);
}

const ORDERS = new Map<string, Order>([
  ['az', (first, second) => byText(first.job.title ?? '', second.job.title ?? '')],
  ['company', (first, second) => byText(first.values.company, second.values.company)],
  ['mostViewed', highestFirst((job) => job.viewsCount)],
  ['mostApplicants', highestFirst((job) => job.applicantCount)],
  ['mostOpenings', highestFirst((job) => job.openings)],
  ['salaryHigh', highestFirst(salarySortValue)],
]);

export function sortJobs(listings: readonly Listing[], sort: string): Listing[] {
  // An unknown sort falls back to the newest first. `toSorted` answers a new array, so the
  // caller's list keeps its order.
  return listings.toSorted(ORDERS.get(sort) ?? newestFirst);
}

function engagement({ viewsCount = 0, applicantCount = 0, openings = 1 }: PublicJob): number {
  // An applicant weighs as much as three views, and each opening after the first as two. With 5
  // views, 2 applicants and 3 openings that is 5 + 6 + 4 = 15. `Math.max` keeps 0 openings from
  // lowering the score.
  return viewsCount + 3 * applicantCount + 2 * Math.max(0, openings - 1);
}

/** The three liveliest jobs, among those with a picture when any has one; none on a small board. */
export function featuredJobs(listings: readonly Listing[]): PublicJob[] {
  const pictured = listings.filter(({ job }) => job.featuredImageUrl);
  const pool = pictured.length > 0 ? pictured : listings;
  // The first test looks at the whole board, the second at the pool. Ten jobs with two pictures
  // therefore feature none, instead of filling up with jobs that lack a picture.
  if (listings.length <= FEATURED_JOBS || pool.length < FEATURED_JOBS) return [];
  return pool
    .toSorted(highestFirst(engagement))
    .slice(0, FEATURED_JOBS)
    .map(({ job }) => job);
}

export function popularDepartments(jobs: readonly PublicJob[]): string[] {
  // Names are trimmed before grouping, so "Sales" and "Sales " count together; blank ones are
  // dropped. Equal sizes keep the order in which the departments first appear.
  return [...Map.groupBy(jobs, (job) => job.department?.trim() ?? '')]
    .filter(([name]) => name)
    .toSorted(([, first], [, second]) => second.length - first.length)
    .slice(0, POPULAR_DEPARTMENTS)
    .map(([name]) => name);
}

export function byDepartment(jobs: readonly PublicJob[], otherName: string): [name: string, jobs: PublicJob[]][] {
  // Jobs without a department join a department that already bears `otherName`. Group names are
  // distinct, so the comparison needs no case for equality.
  return [...Map.groupBy(jobs, (job) => job.department || otherName)].toSorted(([first], [second]) =>
    first < second ? -1 : 1,
  );
}

/**
 * An empty array adds nothing in `flatMap`, so jobs without a location leave no gap.
 */
export const locationsOf = (jobs: readonly PublicJob[]) => [...new Set(jobs.flatMap((job) => job.location || []))];

export function companiesOf(jobs: readonly PublicJob[]) {
  // Jobs group by tenant id, or by name where there is no id; those with neither form one group
  // with an empty name. The name comes from the first job in the group that has one.
  const companies = Array.from(Map.groupBy(jobs, (job) => job.tenantId || job.tenantName).values(), (own) => ({
    name: own.find((job) => job.tenantName)?.tenantName ?? '',
    jobs: own,
  }));
  return companies.toSorted(
    (first, second) => second.jobs.length - first.jobs.length || byText(first.name, second.name),
  );
}
