/*
 * Merges the crushing endpoints into the `Requests` interface of `#contract/requests.ts`, keyed by
 * method and path. It holds types alone. The top-level imports make it a module, without which the
 * `declare module` block would declare that module instead of extending it.
 */
import type { OfTenant } from '../../requests.ts';
import type { CertifyRequest } from '../shared-mode/certification.ts';
import type { CrushingSettings } from './settings.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** Other modules ask without the query. */
    'GET /manufacturing/crushing/settings': {
      query: Partial<OfTenant>;
      reply: { settings?: Partial<CrushingSettings> | null };
    };
    /** Replaces the whole record. */
    'PUT /manufacturing/crushing/settings': {
      body: OfTenant & { settings: Partial<CrushingSettings> };
      reply: { settings?: Partial<CrushingSettings> };
    };
    'GET /manufacturing/crushing/usage': { reply: { active?: unknown } };
    'POST /manufacturing/crushing/actions/certify': { body: CertifyRequest };
  }
}
