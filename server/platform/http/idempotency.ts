import type { TokenGrant } from '../company/tokens.ts';
import type { Services } from '../context.ts';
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

/**
 * A write that arrives again with its `idempotency-key` gets the first reply and is not done twice. Long work keeps the
 * outcome of each `step` in the same way.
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

  const identity = [grant?.tenantId ?? '', grant?.subjectId ?? '', step ? `${key} ${step}` : key];
  const address = `${request.method} ${new URL(request.url).pathname}`;
  const earlier = db.first<{ address: string; status: number; sealed_json: string }>(
    'SELECT * FROM replies WHERE tenant_id = ? AND subject_id = ? AND key = ?',
    ...identity,
  );
  if (earlier) {
    if (earlier.address !== address)
      refuse(422, 'idempotency_key_reused', [
        'This key was used for another request.',
        'Ufunguo huu ulitumika kwa ombi jingine.',
      ]);
    return { status: earlier.status, json: secrets.open(earlier.sealed_json) };
  }

  const answer = write();
  if ('json' in answer && typeof answer.json === 'string' && answer.status < 400) {
    // Sealed, because a reply may carry a token or a key.
    const sealed = secrets.seal(answer.json);
    db.run('INSERT INTO replies VALUES (?, ?, ?, ?, ?, ?, unixepoch())', ...identity, address, answer.status, sealed);
  }
  return answer;
}
