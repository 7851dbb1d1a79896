import type { Words } from '#contract/wording.ts';
import type { TokenGrant } from '../company/tokens.ts';
import type { Services } from '../context.ts';
import { say } from '../language.ts';
import { refuse } from '../refuse.ts';
import type { LongAnswer } from '../route.ts';
import { defineTables } from '../store/database.ts';
import type { JsonReply } from './json-response.ts';

defineTables(`
  CREATE TABLE IF NOT EXISTS replies (
    tenant_id TEXT NOT NULL, subject_id TEXT NOT NULL, key TEXT NOT NULL, address TEXT NOT NULL,
    status INTEGER NOT NULL, sealed_json TEXT NOT NULL, sent_at INTEGER NOT NULL,
    PRIMARY KEY (tenant_id, subject_id, key)
  );
  DELETE FROM replies WHERE sent_at < unixepoch('now', '-30 days')`);

interface KeptReply {
  address: string;
  status: number;
  sealed_json: string;
}

const GIVEN_UP = 'given_up';
const givenUpWords: Words = ['This was given up before it was done.', 'Hili liliachwa kabla ya kufanyika.'];

/**
 * A write that arrives again with its `idempotency-key` gets the first reply and is not done twice. Long work keeps the
 * outcome of each `step` in the same way.
 *
 * With `X-Give-Up`, the page asks what became of a write that it would rather correct: one of which nothing is stored is
 * given up, also for a copy of it that is still on its way.
 */
export function oncePerKey<Other extends Response | LongAnswer>(
  { db, secrets }: Services,
  grant: TokenGrant | undefined,
  request: Request,
  write: () => JsonReply | Other,
  step = '',
): JsonReply | Other {
  const key = request.headers.get('idempotency-key');
  if (!key) return write();

  const owner = [grant?.tenantId ?? '', grant?.subjectId ?? ''];
  const address = `${request.method} ${new URL(request.url).pathname}`;
  const replyTo = (name: string) =>
    db.first<KeptReply>('SELECT * FROM replies WHERE tenant_id = ? AND subject_id = ? AND key = ?', ...owner, name);
  const name = step ? `${key} ${step}` : key;
  function keep(status: number, json: string) {
    // Sealed, because a reply may carry a token or a key.
    const sealed = secrets.seal(json);
    db.run('INSERT INTO replies VALUES (?, ?, ?, ?, ?, ?, unixepoch())', ...owner, name, address, status, sealed);
    return { status, json };
  }

  const earlier = replyTo(name);
  if (earlier) {
    if (earlier.address !== address)
      refuse(422, 'idempotency_key_reused', [
        'This key was used for another request.',
        'Ufunguo huu ulitumika kwa ombi jingine.',
      ]);
    return { status: earlier.status, json: secrets.open(earlier.sealed_json) };
  }
  // Long work that was given up between its start and its first step.
  if (step && replyTo(key)?.status === 409) refuse(409, GIVEN_UP, givenUpWords);

  if (!step && request.headers.has('x-give-up')) {
    const begun = 'SELECT 1 FROM replies WHERE tenant_id = ? AND subject_id = ? AND key > ? AND key < ?';
    if (!db.first(begun, ...owner, `${key} `, `${key}!`))
      return keep(409, JSON.stringify({ error: GIVEN_UP, message: say(givenUpWords) }));
  }

  const answer = write();
  if ('json' in answer && typeof answer.json === 'string' && answer.status < 400) keep(answer.status, answer.json);
  return answer;
}
