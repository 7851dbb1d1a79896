import { whileSaving } from '../saves/underway.ts';

interface Follower {
  paths: readonly string[];
  outdate(): void;
}

const followers = new Set<Follower>();
const waiting = new Set<string>();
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
  const changed = [...waiting];
  waiting.clear();
  const isChanged = (path: string) => changed.some((start) => isUnder(path, start) || isUnder(start, path));
  for (const follower of [...followers].filter(({ paths }) => paths.some(isChanged))) follower.outdate();
}

/** Outdates whatever was read from under these paths. A write announces itself; a live event or a payment does not. */
export function announceChanges(...paths: string[]): void {
  for (const path of paths) waiting.add(path);
  tellFollowers();
}

/** Runs `outdate` after each change under these paths, until the returned function is called. */
export function onChanges(paths: readonly string[], outdate: () => void): () => void {
  const follower = { paths, outdate };
  followers.add(follower);
  return () => void followers.delete(follower);
}

/** For a page-wide resource that joins or reshapes replies: `follow(createResource(readOverview), '/mf')`. */
export function follow<Source extends { invalidate(): void }>(resource: Source, ...paths: string[]): Source {
  onChanges(paths, resource.invalidate);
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
