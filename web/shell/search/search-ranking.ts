import { holdsTyped } from '#contract/search-text.ts';
interface Candidate {
  label: string;
  keywords: readonly string[];
  isCurrentModule: boolean;
}

/** What the search knows of a candidate, apart from how it is shown and opened. */
export type Searchable = Candidate &
  ({ kind: 'action'; name: string } | { kind: 'page'; tab: string; path: string } | { kind: 'module' });

function wordScore({ label, keywords }: Candidate, query: string): number {
  const text = label.toLowerCase();
  const keywordScore = keywords.some((keyword) => keyword.includes(query)) ? 15 : 0;
  if (text === query) return 50 + keywordScore;
  if (text.startsWith(query)) return 40 + keywordScore;
  return (text.includes(query) ? 25 : 0) + keywordScore;
}

function placeScore(candidate: Searchable, query: string): number {
  const pointsFor = (text: string, points: number) => (holdsTyped(text, query) ? points : 0);
  if (candidate.kind === 'action') return pointsFor(candidate.name, 15);
  if (candidate.kind === 'page') return pointsFor(candidate.tab, 10) + pointsFor(candidate.path, 5);
  return 0;
}

/**
 * Only a real hit earns the bonuses. On the accounting page "invoice" gives its "New Invoice" action
 * 25 (label) + 15 (name) + 30 (this module) + 100 (an action) = 170.
 */
export function searchScore(candidate: Searchable, query: string): number {
  const hits = wordScore(candidate, query) + placeScore(candidate, query);
  if (hits === 0) return 0;
  const nearness = candidate.kind === 'module' ? 25 : 30;
  return hits + (candidate.isCurrentModule ? nearness : 0) + (candidate.kind === 'action' ? 100 : 0);
}

/** The hits, best first; equal scores keep their order. */
export function rankCandidates<Entry extends Searchable>(candidates: readonly Entry[], query: string): Entry[] {
  return candidates
    .map((candidate) => ({ candidate, score: searchScore(candidate, query) }))
    .filter(({ score }) => score > 0)
    .toSorted((first, second) => second.score - first.score)
    .map(({ candidate }) => candidate);
}
