import type { BundleOffer, ReleaseCheck, UpdatePolicy } from './installers.ts';

/** Production offers bundles only to clients of generation 2, which activate one at a cold start. */
type BundleClient = { platform: string; otaClient: number };

declare module '#contract/requests.ts' {
  interface Requests {
    /** `_` is the time, so that no cache answers. The desktop shell also names the version that it serves. */
    'GET /releases/capgo/latest': { query: BundleClient & { _: number; version?: string }; reply: BundleOffer };
    /** Sends an event named `ota` for each bundle that is published. */
    'GET /releases/stream': { query: BundleClient; reply: Blob; own: true };
    /** Where the local server's offers lead. An offer may name any other HTTPS address. */
    'GET /releases/bundles/:name': { reply: Blob; own: true };
    'GET /releases/app-version': {
      query: { platform: string; appVersion: string; product: string };
      reply: UpdatePolicy;
    };
    'GET /releases/check': { query: { platform: string; deviceId: string }; reply: ReleaseCheck; own: true };
  }
}
