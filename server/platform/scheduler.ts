import { asOf, now } from '#contract/clock.ts';
import { definedAreas } from './area.ts';
import { headOffice } from './company/locations.ts';
import { companies } from './company/members.ts';
import { forTenant, type Services, type TenantContext } from './context.ts';
import { Refusal } from './refuse.ts';
import { defineTables } from './store/database.ts';

const ROUND_MS = 30_000;

defineTables(`CREATE TABLE IF NOT EXISTS occasions (
  tenant_id TEXT NOT NULL, name TEXT NOT NULL, PRIMARY KEY (tenant_id, name)
) WITHOUT ROWID`);

/** Does one piece of due work, all or nothing. A refusal is answered and not thrown, so that the rest goes on. */
export function attempt({ db }: TenantContext, work: () => void): Refusal | undefined {
  try {
    db.transaction(work);
    return undefined;
  } catch (failure) {
    if (failure instanceof Refusal) return failure;
    throw failure;
  }
}

/**
 * Does work once for an occasion, such as `birthday:${memberId}:${today()}`, however many rounds and restarts follow.
 * Work that is refused does not count, and is tried again in the next round.
 */
export function onceFor(context: TenantContext, occasion: string, work: () => void): Refusal | undefined {
  return attempt(context, () => {
    if (context.db.run('INSERT OR IGNORE INTO occasions VALUES (?, ?)', context.tenantId, occasion) > 0) work();
  });
}

/** Spares the rounds after it from finding out that there is nothing left to do. */
export function isDone({ db, tenantId }: TenantContext, occasion: string): boolean {
  return db.first('SELECT 1 FROM occasions WHERE tenant_id = ? AND name = ?', tenantId, occasion) !== undefined;
}

function logFailure(failure: unknown): void {
  console.error('[scheduler]', failure);
}

/** One round for one company, with the clock held at `moment`. Work that fails is undone, and the rest still runs. */
export function runDueWork(services: Services, tenantId: string, moment = now(), onFailure = logFailure): void {
  const tenant = forTenant(services, tenantId);
  for (const work of definedAreas().flatMap((area) => area.dueWork ?? [])) {
    try {
      asOf(moment, () => services.db.transaction(() => work({ ...tenant, homeBranchId: headOffice(tenant).branchId })));
    } catch (failure) {
      onFailure(failure);
    }
  }
}

/** Catches up with what fell due while the server was off, then keeps going. Answers the function that stops it. */
export function startScheduler(services: Services): () => void {
  function round(): void {
    for (const { tenantId } of companies.acrossTenants(services, {})) runDueWork(services, tenantId);
  }
  round();
  const timer = setInterval(() => services.db.isFree() && round(), ROUND_MS).unref();
  return () => clearInterval(timer);
}
