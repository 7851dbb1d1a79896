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

/** The record that a path is about: `/schedules/7/pause` is about 7, and `/schedules` about none. */
const recordIn = (write: Write) =>
  pathOf(write)
    .split('/')
    .findLast((part, place) => place > 2 && /[^a-z-]/.test(part));

/** In its address, or as a text of its body. */
const names = ({ content }: Write, record: string) => content.split(/[/?"\\]/).includes(record);

/** What a body names first after the company, such as a customer. */
const subjectOf = ({ content }: Write) => /(?<!tenant)Id\\":\\"[^\\]+/.exec(content)?.[0];

/**
 * Pause and resume concern one schedule, and so does a letter whose request only names it. What is stored of another
 * schedule, or for another customer, says nothing of either.
 */
function concerns(later: Write, failed: Write): boolean {
  const isAlike = later.address === failed.address && later.init.method === 'POST';
  if (isAlike && subjectOf(later) !== subjectOf(failed)) return false;
  const parentOf = (write: Write) => pathOf(write).replace(/\/[^/]*$/, '');
  if (later.address.startsWith(parentOf(failed))) return true;
  const record = recordIn(later) ?? recordIn(failed);
  if (!record) return failed.address.startsWith(parentOf(later));
  // The payment that seemed lost may be the one that was reversed: `/contracts/7/payments` and `/payments/8/reverse`.
  const isReversed = later.address.includes(`${pathOf(failed).replace(parentOf(failed), '')}/${record}`);
  return isReversed || (names(later, record) && names(failed, record));
}

/** What is stored now overtakes a failed save of the same record: pause, resume, pause must pause again. */
export function forgetOvertaken(made: Write[]): void {
  const stored = made.filter(isStored);
  const isOvertaken = (write: Write) => made.includes(write) || stored.some((later) => concerns(later, write));
  failedSaves = failedSaves.filter(({ writes }) => !writes.some(isOvertaken));
}
