/*
 * Adds the routes that read a tenant's WhatsApp settings and that save, activate and verify its
 * own connection to the provider.
 */
import type { OfTenant } from '#contract/requests.ts';

interface Connection {
  status?: string;
  phoneNumber?: string;
  phoneNumberId?: string;
  maskedPhoneNumber?: string;
}

/**
 * The literal type fixes the provider, so these bodies can't name another one without a change
 * here.
 */
type OfProvider = OfTenant & { provider: 'meta_direct' };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /whatsapp/settings': { query: OfTenant; reply: { activeProvider?: string; connections?: Connection[] } };
    'POST /whatsapp/connections': {
      query: OfTenant;
      body: OfProvider & {
        createdByUserId: string;
        credentials: Record<'accessToken' | 'wabaId' | 'phoneNumberId', string>;
      };
    };
    'POST /whatsapp/connections/activate': { query: OfTenant; body: OfProvider };
    'POST /whatsapp/connections/verify': {
      /**
       * The tenant goes in both the query and the body, since `OfProvider` includes it too.
       */
      query: OfTenant;
      body: OfProvider;
      reply: { healthy?: boolean; lastVerificationError?: string };
    };
  }
}
