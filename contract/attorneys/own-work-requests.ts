import type { LegalWork } from './own-work.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/me/work': { reply: LegalWork };
  }
}
