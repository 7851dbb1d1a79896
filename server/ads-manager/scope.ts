import * as v from 'valibot';
import { optionalText } from '#contract/field-shapes.ts';
import type { Words } from '#contract/wording.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Collection, Stored } from '#server/platform/store/collection.ts';
import { accounts, agency, type Owned } from './records.ts';

/** A request's context: a read names the client in its query, a write in its body. */
export type AdsContext = TenantContext & { query?: { clientId?: string }; body?: unknown };

export const scopedBody = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.object({ clientId: optionalText, ...entries });

/** The route options of a write that sends nothing of its own. */
export const onlyScope = { body: scopedBody({}) };

export function chosenClientId(context: AdsContext): string | undefined {
  const clientId = (v.is(onlyScope.body, context.body) && context.body.clientId) || context.query?.clientId;
  return clientId ? agency.clients.get(context, clientId).clientId : undefined;
}

function scopeTest(context: AdsContext): (record: Owned) => boolean {
  const chosen = chosenClientId(context);
  if (!chosen) return () => true;
  const own = new Set(accounts.list(context, { clientId: chosen }).map(({ adAccountId }) => adAccountId));
  return ({ adAccountId, clientId }) => (adAccountId ? own.has(adAccountId) : clientId === chosen);
}

/** The agency sees everything, a client only its own. */
export const inScope = <Row extends Owned>(context: AdsContext, rows: Row[]) => rows.filter(scopeTest(context));

export function getInScope<Row extends Owned, Id extends string>(
  context: AdsContext,
  collection: Collection<Row, Id>,
  id: string,
): Stored<Row> {
  const record = collection.get(context, id);
  if (!scopeTest(context)(record))
    refuseAds(403, 'ads_client_scope_mismatch', ['That belongs to another client.', 'Hicho ni cha mteja mwingine.']);
  return record;
}

/** The console shows a refusal's `detail`. */
export function refuseAds(status: number, error: string, words: Words, more: object = {}): never {
  return refuse(status, error, words, { detail: say(words), ...more });
}
