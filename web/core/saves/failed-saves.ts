import { isInDoubt, isSameRequest, isStored, SAME_SAVE_FOR_MS, type Write } from './write.ts';

/**
 * Saves that failed, for whoever closes the form, or presses a row's button, and asks for the same again. So are those that
 * the screen calls done although a reply was lost, as a meeting is postponed without its notice.
 */
let failedSaves: { writes: Write[]; at: number }[] = [];

export function rememberFailed(writes: Write[]): void {
  failedSaves.push({ writes, at: Date.now() });
}

/** The writes of the failed save that begins as this one does, or that has it in doubt. */
export function takeFailed(fresh: Write): Write[] {
  failedSaves = failedSaves.filter(({ at }) => Date.now() - at < SAME_SAVE_FOR_MS);
  for (const { writes } of failedSaves) {
    const place = writes.findIndex((write, index) => (index === 0 || isInDoubt(write)) && isSameRequest(write, fresh));
    if (place >= 0) return writes.slice(place);
  }
  return [];
}

const pathOf = ({ address }: Write) => address.replace(/\?.*/, '');

/** The records that a request names, in its path and its body. */
function namedIn(write: Write): string[] {
  const parts = pathOf(write).split('/').slice(3);
  const fields = write.content.matchAll(/(?:"i|(?<!tenant)I)d\\":\\"([^\\]+)/g);
  return [...parts.filter((part) => /[^a-z-]/.test(part)), ...Array.from(fields, ([, id = '']) => id)];
}

/**
 * What a form has added stays the same save until one of its kind is changed or taken away; anything else, until something is
 * stored of the same records: pause, resume, pause must pause again.
 */
function isOvertaken(failed: Write, later: Write): boolean {
  const [path, laterPath] = [pathOf(failed), pathOf(later)];
  const place = path.slice(0, path.lastIndexOf('/'));
  const isBeside = laterPath.startsWith(`${place}/`);
  if (failed.adds) {
    const takesBack = isBeside && later.updates && later.init.method === 'POST';
    return !later.adds && (takesBack || laterPath.includes(`${path.slice(place.length)}/`));
  }
  const [fewer = [], more = []] = [namedIn(failed), namedIn(later)].sort((one, other) => one.length - other.length);
  if (fewer.length > 0) return fewer.every((id) => more.includes(id));
  // Who has clocked in and out may clock in again, but another message says nothing of the one before.
  return more.length === 0 && isBeside && (failed.updates || path !== laterPath);
}

export function forgetOvertaken(made: Write[]): void {
  const stored = made.filter(isStored);
  const stands = (write: Write) => !stored.some((later) => isOvertaken(write, later));
  failedSaves = failedSaves
    .filter(({ writes }) => !writes.some((write) => made.includes(write)))
    .map(({ writes, at }) => ({ writes: writes.filter(stands), at }));
}
