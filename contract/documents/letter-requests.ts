import type * as v from 'valibot';
import type { OfTenant } from '../requests.ts';
import type { sendMessageRequest } from './sending.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /email/send-message': { body: OfTenant & v.InferInput<typeof sendMessageRequest> };
  }
}
