/** What a slow line brings, in characters of source, while one of a browser's six requests waits for its answer. */
const WORTH_OF_A_REQUEST = 12_000;

/** A main view is opened so many times as often as another section. */
const TIMES_AS_OFTEN = 60;

interface Chunk {
  name: string;
  size: number;
  /** The main views that load it. */
  views: ReadonlySet<string>;
  /** The other sections that load it. */
  others: ReadonlySet<string>;
  imports: ReadonlySet<string>;
}

function isReached(target: string, from: Chunk, chunks: ReadonlyMap<string, Chunk>): boolean {
  const seen = new Set(from.imports);
  for (const name of seen) for (const next of chunks.get(name)?.imports ?? []) seen.add(next);
  return seen.has(target);
}

/** What is loaded in vain when each user of either chunk loads both. */
function loadedInVain(one: Chunk, other: Chunk, users: 'views' | 'others'): number {
  const shared = one[users].intersection(other[users]).size;
  return one.size * (other[users].size - shared) + other.size * (one[users].size - shared);
}

/** Joined, each view that loads one of the two loads both, in one request. */
function gainOfJoining(one: Chunk, other: Chunk, chunks: ReadonlyMap<string, Chunk>): number {
  const gain = one.views.intersection(other.views).size * WORTH_OF_A_REQUEST - loadedInVain(one, other, 'views');
  if (gain <= 0) return 0;
  const views = one.views.union(other.views);
  const others = one.others.union(other.others);
  const imported = [...one.imports.union(other.imports)].flatMap((name) => {
    const chunk = name === one.name || name === other.name ? undefined : chunks.get(name);
    return chunk ?? [];
  });
  // Neither may bring along what some of these views do not load.
  if (!imported.every((chunk) => chunk.views.isSupersetOf(views))) return 0;
  const brought = imported.reduce((sum, chunk) => sum + chunk.size * others.difference(chunk.others).size, 0);
  return gain - (loadedInVain(one, other, 'others') + brought) / TIMES_AS_OFTEN;
}

function joined(one: Chunk, other: Chunk): Chunk {
  const imports = new Set(one.imports.union(other.imports));
  imports.delete(one.name);
  imports.delete(other.name);
  return {
    name: one.name,
    size: one.size + other.size,
    views: one.views.union(other.views),
    others: one.others.union(other.others),
    imports,
  };
}

/**
 * Small chunks of one kind that several main views share, by the name of the one that each should join. A request costs more on a
 * slow line than a few lines that one of the views does not need.
 */
export function joinPieces(all: readonly Chunk[], kindOf: (name: string) => string | undefined): Map<string, string> {
  const chunks = new Map(all.map((chunk) => [chunk.name, chunk]));
  const joins = new Map<string, string>();
  for (;;) {
    const pieces = [...chunks.values()].filter(({ name, views }) => views.size > 0 && kindOf(name));
    const pairs = pieces.flatMap((one, place) =>
      pieces
        .slice(place + 1)
        .filter(({ name }) => kindOf(name) === kindOf(one.name))
        .map((other) => ({ one, other, gain: gainOfJoining(one, other, chunks) })),
    );
    const best = pairs
      .filter(({ gain }) => gain > 0)
      .toSorted((first, second) => second.gain - first.gain)
      .find(({ one, other }) => {
        const inside = joined(one, other);
        return !isReached(one.name, inside, chunks) && !isReached(other.name, inside, chunks);
      });
    if (!best) return joins;

    const { one, other } = best;
    for (const [name, target] of joins) if (target === other.name) joins.set(name, one.name);
    joins.set(other.name, one.name);
    chunks.delete(other.name);
    chunks.set(one.name, joined(one, other));
    for (const [name, chunk] of chunks) {
      if (!chunk.imports.has(other.name)) continue;
      const imports = new Set(chunk.imports).add(one.name);
      imports.delete(other.name);
      chunks.set(name, { ...chunk, imports });
    }
  }
}
