// A sandbox that plays the hosts from which clients move: cPanel accounts with their mailboxes.
import type { OldAccount } from '#contract/hosting/migration-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import type { ArrivingLetter } from './letters.ts';
import { OUTSIDE } from './provider.ts';

const oldAccounts = defineCollection<{ domain: string; username: string; sealedPassword: string }, 'domain'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-old-accounts',
  noun: 'account',
  idField: 'domain',
});

/**
 * The letters lie inside the mailbox record, in the shape that `deliverLetter` takes, attachments
 * included.
 */
export const oldMailboxes = defineCollection<
  { address: string; domain: string; sealedPassword: string; letters: ArrivingLetter[] },
  'address'
>({
  ...OUTSIDE,
  name: 'hosting-sandbox-old-mailboxes',
  noun: 'mailbox',
  idField: 'address',
});

/**
 * Measures the JSON with attachments still in base64, so it comes out larger than the size
 * `deliverLetter` stores for a letter with files.
 */
export const letterSize = (letter: ArrivingLetter) => Buffer.byteLength(JSON.stringify(letter));

/** The account and its mailboxes share the password. */
export function addOldAccount(
  context: TenantContext,
  { domain, username, password }: Omit<OldAccount, 'apiToken'>,
  mailboxes: Record<string, ArrivingLetter[]>,
) {
  const sealedPassword = context.secrets.seal(password);
  oldAccounts.insert(context, { domain, username, sealedPassword });
  for (const [localPart, given] of Object.entries(mailboxes)) {
    const address = `${localPart}@${domain}`;
    // The message id depends only on the letter's place and the address, and replaces any that was
    // given: the second letter's id starts with `1.`. Since `deliverLetter` keeps a given id, it
    // stays the same after a move.
    const letters = given.map((letter, index) => ({ ...letter, messageId: `<${index}.${address}>` }));
    oldMailboxes.insert(context, { address, domain, sealedPassword, letters });
  }
}

export function opensWith(
  { secrets }: TenantContext,
  record: { sealedPassword: string } | undefined,
  password: string,
): boolean {
  // A missing record answers false before anything is opened, so the result of a `find` can be
  // passed straight in.
  return record !== undefined && secrets.open(record.sealedPassword) === password;
}

/** The sandbox takes the password as an API token too. */
export function findOldAccount(context: TenantContext, { domain, username, password, apiToken }: OldAccount) {
  // The domain is looked up in lower case, so an account has to be stored that way to be found.
  const account = oldAccounts.find(context, domain.toLowerCase());
  // The token counts only when the password is empty. The username is compared only when one is
  // given.
  return opensWith(context, account, password || apiToken) && (!username || username === account?.username)
    ? account
    : undefined;
}

/**
 * Turns the `undefined` of `findOldAccount` into a refusal, for callers that cannot go on without
 * the account.
 */
export function openOldAccount(context: TenantContext, login: OldAccount) {
  return (
    findOldAccount(context, login) ??
    refuse(422, 'old_host_refused', [
      'The old host (sandbox) refused this domain and login.',
      'Seva ya zamani (ya majaribio) imekataa kikoa na akaunti hii.',
    ])
  );
}
