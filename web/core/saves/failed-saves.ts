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

/** `/schedules/7/pause` and `/schedules/7/resume` concern one record. */
function areRelated(one: Write, other: Write): boolean {
  const parentOf = ({ address }: Write) => address.replace(/\/[^/]*(\?.*)?$/, '');
  return one.address.startsWith(parentOf(other)) || other.address.startsWith(parentOf(one));
}

/** What is stored now overtakes a failed save of the same record: pause, resume, pause must pause again. */
export function forgetOvertaken(made: Write[]): void {
  const stored = made.filter(isStored);
  const isOvertaken = (write: Write) => made.includes(write) || stored.some((later) => areRelated(write, later));
  failedSaves = failedSaves.filter(({ writes }) => !writes.some(isOvertaken));
}
