/*
 * Adds to the shared request map the calls that link a company to its own AI provider, by OAuth
 * sign-in or by API key, and the one that drops the link.
 */
import type { OfTenant } from '../requests.ts';
import type { AiConnection } from './provider-connection.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /ai-provider-auth/account/start': {
      body: OfTenant & {
        authMethod: 'oauth';
        credentialMode: 'account-auth';
        provider: string;
        returnUrl: string;
        scopes: string[];
        userId: string;
      };
      /**
       * The sign-in address may come under three names, all optional, so a caller has to handle a
       * reply with none.
       */
      reply: { redirectUrl?: string; authorizationUrl?: string; prompt?: { authorizationUrl?: string } };
    };
    'GET /ai-provider-auth/connection': { reply: AiConnection; own: true };
    'PUT /ai-provider-auth/api-key': { body: { provider: string; apiKey: string }; reply: AiConnection; own: true };
    'DELETE /ai-provider-auth/connection': { own: true };
  }
}
