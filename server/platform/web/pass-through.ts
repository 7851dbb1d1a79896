import { errorResponse } from '../http/json-response.ts';
import { languageOf, say } from '../language.ts';

/** These describe one hop. `fetch` also unpacks the body, so its encoding and length no longer hold. */
const HOP_HEADERS = ['host', 'connection', 'keep-alive', 'transfer-encoding', 'content-encoding', 'content-length'];

function withoutHopHeaders(headers: Headers): Headers {
  const copy = new Headers(headers);
  for (const name of HOP_HEADERS) copy.delete(name);
  return copy;
}

/** Hands `/api/` on to a real server. Replies are streamed, so live events arrive as they happen. */
export function createPassThrough(apiUrl: string): (request: Request) => Promise<Response> {
  const { origin } = new URL(apiUrl);

  return async (request) => {
    const { pathname, search } = new URL(request.url);
    try {
      const response = await fetch(origin + pathname + search, {
        method: request.method,
        headers: withoutHopHeaders(request.headers),
        body: ['GET', 'HEAD'].includes(request.method) ? null : await request.arrayBuffer(),
        redirect: 'manual',
        signal: request.signal,
      });
      return new Response(response.body, { status: response.status, headers: withoutHopHeaders(response.headers) });
    } catch {
      return errorResponse(
        502,
        'server_unreachable',
        say(['The server could not be reached.', 'Seva haikupatikana.'], languageOf(request)),
      );
    }
  };
}
