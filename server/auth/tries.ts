import { MINUTE_MS } from '#contract/durations.ts';
import { counted } from '#contract/wording.ts';
import type { Services } from '#server/platform/context.ts';
import { callerAddress } from '#server/platform/http/caller-address.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Database } from '#server/platform/store/database.ts';

const COUNTED_FOR_MS = 10 * MINUTE_MS;
const MOST_TRIES = 5;
/** An account with so many has one try for each further address: guessing is slowed down, and nobody is locked out. */
const MANY_TRIES = 50;

interface Try {
  account: string;
  address: string;
  at: number;
}

/** Kept in memory: a refusal undoes what its route has stored, but never a count. */
const triesOf = new WeakMap<Database, Try[]>();

function recentTries({ db }: Pick<Services, 'db'>): Try[] {
  const recent = (triesOf.get(db) ?? []).filter(({ at }) => at > Date.now() - COUNTED_FOR_MS);
  triesOf.set(db, recent);
  return recent;
}

/** How long this caller must wait before another try at the account. */
function waitMs(services: Pick<Services, 'db'>, account: string): number {
  const atAccount = recentTries(services).filter((one) => one.account === account);
  const own = atAccount.filter(({ address }) => address === callerAddress());
  const allowed = atAccount.length < MANY_TRIES ? MOST_TRIES : 1;
  const freeing = own.at(-allowed);
  return freeing ? freeing.at + COUNTED_FOR_MS - Date.now() : 0;
}

export const hasTries = (services: Services, account: string): boolean => waitMs(services, account) === 0;

/** Refuses a caller who has used up the tries at an account, such as `referrer:asha@example.com`, and says how long. */
export function requireTries(services: Services, account: string): void {
  const wait = waitMs(services, account);
  if (wait === 0) return;
  const minutes = Math.ceil(wait / MINUTE_MS);
  refuse(429, 'too_many_requests', [
    `Too many tries. Please try again in ${counted(minutes, 'minute')}.`,
    `Majaribio ni mengi mno. Tafadhali jaribu tena baada ya dakika ${minutes}.`,
  ]);
}

/** Counts a wrong password, a wrong code or a requested one. Call it before comparing, and `forgetTries` if it was right. */
export function spendTry(services: Services, account: string): void {
  requireTries(services, account);
  recentTries(services).push({ account, address: callerAddress(), at: Date.now() });
}

/** After a right answer. What others have tried still counts for them. */
export function forgetTries(services: Services, account: string): void {
  const address = callerAddress();
  const others = recentTries(services).filter((one) => one.account !== account || one.address !== address);
  triesOf.set(services.db, others);
}
