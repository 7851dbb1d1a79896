export const FACETS = ['department', 'location', 'company', 'work', 'type'] as const;

export type Facet = (typeof FACETS)[number];

export type Filters = Record<Facet, string[]> & { q: string };

export interface BoardState extends Filters {
  sort: string;
  view: 'jobs' | 'companies';
}

export const NO_FILTERS: Filters = { q: '', department: [], location: [], company: [], work: [], type: [] };

const DEFAULT_STATE: BoardState = { ...NO_FILTERS, sort: 'newest', view: 'jobs' };

/** Stands in an address for the empty name of a company that gave none. */
const NO_NAME = ' ';

/** A malformed address gives the unfiltered board. */
export function readBoardState(search: string): BoardState {
  const query = new URLSearchParams(search);
  const state: BoardState = {
    ...DEFAULT_STATE,
    q: query.get('q') ?? '',
    sort: query.get('sort') || 'newest',
    view: query.get('view') === 'companies' ? 'companies' : 'jobs',
  };
  try {
    for (const facet of FACETS) {
      const values = (query.get(facet) ?? '').split(',').filter(Boolean).map(decodeURIComponent);
      state[facet] = values.map((value) => (value === NO_NAME ? '' : value));
    }
    return state;
  } catch {
    return DEFAULT_STATE;
  }
}

/** Values are encoded before they are joined, so that "Dar es Salaam, Tanzania" comes back whole. */
export function writeBoardState(state: BoardState): string {
  const entries = [
    ['q', state.q],
    ...FACETS.map((facet) => [facet, state[facet].map((value) => encodeURIComponent(value || NO_NAME)).join(',')]),
    ['sort', state.sort === 'newest' ? '' : state.sort],
    ['view', state.view === 'jobs' ? '' : state.view],
  ];
  const search = new URLSearchParams(entries.filter(([, value]) => value)).toString();
  return search && `?${search}`;
}
