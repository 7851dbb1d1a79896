/*
 * Holds the state of the job board in signals and keeps the address bar in step with it. The page
 * address gives the first `state`. From then on changes go through `changeBoard`, which merges
 * them and writes the address. Loaded jobs pass through a chain of computed values, first mapped,
 * then sorted and indexed, then filtered, so a change reruns just the steps that read it. Typed
 * text waits in `typedSearch` until `confirmSearch` moves it into `state`.
 */
import { computed, signal } from '@preact/signals';
import { createResource } from '#core/requests/resource.ts';
import { listJobs } from '../site/public-jobs.ts';
import { NO_FILTERS, readBoardState, writeBoardState, type BoardState, type Facet } from './board-address.ts';
import { activeFilterCount, filterListings, indexListings, sortJobs, toListing } from './board-rules.ts';

const SEARCH_PAUSE_MS = 150;

export const state = signal(readBoardState(location.search));

/** What the two search boxes show. It reaches `state` after a pause, or at once on Enter. */
export const typedSearch = signal(state.peek().q);

/**
 * Zero is never a real timer id, so clearing it before any typing does nothing.
 */
let searchPause = 0;

export const allJobs = createResource(async () => {
  const result = await listJobs();
  if (!result.ok) {
    console.error('[careers] load failed', result.status);
    return result;
  }
  // The embed's "view all" names its company by id, and arrives as an ordinary filter that can be removed.
  const tenant = new URLSearchParams(location.search).get('tenant');
  const name = tenant && result.data.find((job) => job.tenantId === tenant)?.tenantName;
  // Replaces the history entry, so Back does not return to the address without the company filter.
  if (name) changeBoard({ company: [name] }, 'replace');
  return result;
});

export const listings = computed(() => (allJobs.data ?? []).map(toListing));

// Sorted before it is filtered, so that a change of filter costs a single pass.
const sort = computed(() => state.value.sort);
/**
 * Reads `sort` and not `state`, which is a new object after every change and would force a new
 * sort each time.
 */
const sorted = computed(() => indexListings(sortJobs(listings.value, sort.value)));

export const results = computed(() => filterListings(sorted.value, state.value));
export const filterCount = computed(() => activeFilterCount(state.value));

export function changeBoard(changes: Partial<BoardState>, entry: 'push' | 'replace' = 'push'): void {
  state.value = { ...state.value, ...changes };
  // An emptied search also drops the pending timer, which would otherwise bring the old text back.
  if (changes.q === '') {
    clearTimeout(searchPause);
    typedSearch.value = '';
  }
  const address = location.pathname + writeBoardState(state.value);
  if (entry === 'push') history.pushState(null, '', address);
  else history.replaceState(null, '', address);
}

export const clearFilters = () => changeBoard(NO_FILTERS);

/**
 * With a and b chosen, toggling a leaves b, and toggling c gives a, b, c. A new array is built
 * each time and the old one stays unchanged.
 */
export function toggleValue(facet: Facet, value: string): void {
  const chosen = state.value[facet];
  changeBoard({ [facet]: chosen.includes(value) ? chosen.filter((other) => other !== value) : [...chosen, value] });
}

export function confirmSearch(): void {
  clearTimeout(searchPause);
  // Typing replaces the history entry, so Back does not step through half-typed words.
  changeBoard({ q: typedSearch.value.trim(), view: 'jobs' }, 'replace');
}

export function typeSearch(text: string): void {
  typedSearch.value = text;
  clearTimeout(searchPause);
  searchPause = window.setTimeout(confirmSearch, SEARCH_PAUSE_MS);
}

export function followAddress(): void {
  addEventListener('popstate', () => {
    // A search still waiting would overwrite the state that Back or Forward has just restored.
    clearTimeout(searchPause);
    state.value = readBoardState(location.search);
    typedSearch.value = state.value.q;
  });
}
