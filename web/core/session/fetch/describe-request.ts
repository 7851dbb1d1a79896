/** The same address has another answer for another member, branch, shop or language. */
const SCOPE_HEADERS = ['Authorization', 'X-Active-Branch', 'X-Active-Warehouse', 'Accept-Language'];

/** What a request asks for, whichever of its two forms `fetch` was called with. */
export function describeRequest(input: RequestInfo | URL, init: RequestInit | undefined) {
  const request = input instanceof Request ? input : undefined;
  return {
    address: input instanceof Request ? input.url : input.toString(),
    method: (init?.method ?? request?.method ?? 'GET').toUpperCase(),
    headers: new Headers(init?.headers ?? request?.headers),
  };
}

/** Equal for two reads that have the same answer. */
export function readKey(address: string, headers: Headers): string {
  const [path, query] = address.split(/\?(.*)/);
  const parameters = new URLSearchParams(query);
  parameters.sort();
  return JSON.stringify([path, parameters.toString(), ...SCOPE_HEADERS.map((name) => headers.get(name) ?? '')]);
}
