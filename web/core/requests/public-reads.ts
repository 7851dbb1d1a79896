import type { Address, QueryOf, ReplyOf } from '#contract/requests.ts';
import { type Query, withQuery } from './request.ts';

/** Reads a public file afresh, without cookies. A refusal gives nothing; no reply, or one that is not JSON, rejects. */
export async function readPublicFile<Content>(address: string): Promise<Content | undefined> {
  const reply = await fetch(address, { credentials: 'omit', cache: 'no-store' });
  return reply.ok ? reply.json() : undefined;
}

/** The same for a public entry of the request tables. */
export function readPublic<At extends Address & `GET ${string}`>(address: At, query: QueryOf<At> & Query) {
  return readPublicFile<ReplyOf<At>>(withQuery(address.replace('GET ', '/api'), query));
}
