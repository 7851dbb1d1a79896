import { fieldsOf } from '#contract/fields.ts';
import { readBody } from './read-body.ts';

/** The request with the token that it names, in its path, its query or its body, as its only bearer token. */
export async function withNamedToken(
  request: Request,
  field: string,
  params: Record<string, string>,
): Promise<Request> {
  const inAddress = params[field] ?? new URL(request.url).searchParams.get(field);
  const token: unknown = inAddress ?? fieldsOf(await readBody(request.clone()))[field];
  const headers = new Headers(request.headers);
  headers.delete('authorization');
  if (typeof token === 'string' && /^[\w-]+$/.test(token)) headers.set('authorization', `Bearer ${token}`);
  // The listener's request only poses as a `Request`, so it cannot be handed to the constructor.
  const { url, method, body, signal } = request;
  const init = { method, headers, body, signal, duplex: 'half' };
  return new Request(url, init);
}
