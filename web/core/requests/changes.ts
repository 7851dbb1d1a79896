import { whileSaving } from '../saves/underway.ts';

interface Follower {
  paths: readonly string[];
  outdate(): void;
  recheck?: (() => void) | undefined;
}

const followers = new Set<Follower>();
const waiting = new Set<string>();
const doubtful = new Set<string>();
let bulkRuns = 0;

export function isUnder(path: string, start: string): boolean {
  return `${path}/`.startsWith(`${start}/`);
}

/** The first segment of a path: `/mf` of `/mf/loans?status=open`. */
export function areaOf(path: string): string {
  return path.split(/[/?]/, 2).join('/');
}

function tellFollowers(): void {
  if (bulkRuns > 0) return;
  const [changed, doubted] = [[...waiting], [...doubtful]];
  waiting.clear();
  doubtful.clear();
  const readsFrom = (starts: string[], { paths }: Follower) =>
    paths.some((path) => starts.some((start) => isUnder(path, start) || isUnder(start, path)));
  const present = [...followers];
  for (const follower of present) {
    if (readsFrom(changed, follower)) follower.outdate();
    else if (readsFrom(doubted, follower)) follower.recheck?.();
  }
}

/** Outdates whatever was read from under these paths. A write announces itself; a live event or a payment does not. */
export function announceChanges(...paths: string[]): void {
  for (const path of paths) waiting.add(path);
  tellFollowers();
}

/** For a write whose reply was lost: it may have changed what was read from under these paths. */
export function announceDoubt(...paths: string[]): void {
  for (const path of paths) doubtful.add(path);
  tellFollowers();
}

/** Runs `outdate` after each change under these paths, until the returned function is called. */
export function onChanges(paths: readonly string[], outdate: () => void, recheck?: () => void): () => void {
  const follower = { paths, outdate, recheck };
  followers.add(follower);
  return () => void followers.delete(follower);
}

export interface Followed {
  invalidate(): void;
  recheck?(): void;
}

/** For a page-wide resource that joins or reshapes replies: `follow(createResource(readOverview), '/mf')`. */
export function follow<Source extends Followed>(resource: Source, ...paths: string[]): Source {
  onChanges(paths, resource.invalidate, resource.recheck);
  return resource;
}

/** Reloads once, after all the writes of a bulk action or of a save in several steps. */
export async function writeInBulk<Outcome>(run: () => Promise<Outcome>): Promise<Outcome> {
  bulkRuns += 1;
  try {
    return await whileSaving(run);
  } finally {
    bulkRuns -= 1;
    tellFollowers();
  }
}
