/*
 * Keeps each company's gateway credentials and tells the rest of the module whether a gateway may
 * be used. Saving seals the credentials and marks them unverified; verifying then stores the
 * outcome as a new status on the same record. isGatewayReady reads that status, which is what lets
 * a payment link be opened. The sealed text is written here but goes into no reply.
 */
import * as v from 'valibot';
import { trimmedText } from '#contract/field-shapes.ts';
import { GATEWAY_KEYS, GATEWAYS, type GatewayState, isGatewayConnected } from '#contract/payments/gateways.ts';
import { isRequired } from '#contract/wording.ts';
import { gatewayObjection } from '#server/outside/payment-gateway.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

interface StoredCredentials extends Required<GatewayState> {
  sealed: string;
}

/**
 * The provider is the id, so a company has at most one set of credentials for a gateway.
 */
const gatewayCredentials = defineCollection<StoredCredentials, 'provider'>({
  name: 'gateway-credentials',
  module: 'payments',
  noun: 'gateway',
  idField: 'provider',
  inBackups: false,
});

const gatewayChoice = v.object({ provider: v.picklist(GATEWAY_KEYS) });
const credentialsBody = v.object({
  ...gatewayChoice.entries,
  mode: v.picklist(['sandbox', 'live']),
  credentials: v.record(v.string(), trimmedText),
});

/** The gateways that have credentials, without the credentials. */
function gatewayStates(context: TenantContext): GatewayState[] {
  // The fields are picked by name so that sealed stays behind. A field added to StoredCredentials
  // is not shown until it is named here.
  return gatewayCredentials.list(context).map(({ provider, status, mode }) => ({ provider, status, mode }));
}

export function isGatewayReady(context: TenantContext, provider: string): boolean {
  // A gateway that was never set up has no record, so the status passed on is undefined.
  return isGatewayConnected(gatewayCredentials.find(context, provider)?.status);
}

export const gatewayCredentialsArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /payments/gateways/settings', (context) => ({
      providers: GATEWAY_KEYS.map((provider) => ({ provider })),
      credentials: gatewayStates(context),
    })),

    serve('POST /payments/gateways/credentials', { admin: true, body: credentialsBody }, (context) => {
      const { provider, mode, credentials } = context.body;
      const { name, fields } = GATEWAYS[provider];
      // An empty credential counts as missing, like an absent one. Optional fields are not
      // checked.
      const missing = fields.find(({ id, required }) => required && !credentials[id]);
      if (missing) refuse(400, 'credential_required', isRequired([missing.label, missing.label]));

      // The old record is replaced as a whole, so no earlier verification carries over to the new
      // credentials.
      if (gatewayCredentials.find(context, provider)) gatewayCredentials.remove(context, provider);
      const sealed = context.secrets.seal(JSON.stringify(credentials));
      gatewayCredentials.insert(context, { provider, mode, sealed, status: 'unverified' });
      recordAudit(context, {
        entityType: 'gateway',
        entityId: provider,
        action: 'updated',
        summary: name,
      });
      return { provider, mode, status: 'unverified' };
    }),

    serve('POST /payments/gateways/credentials/verify', { admin: true, body: gatewayChoice }, (context) => {
      const { provider, mode } = gatewayCredentials.get(context, context.body.provider);
      // The mode comes from the stored record, as the request names only the provider.
      const detail = gatewayObjection(mode);
      // The status is stored before the reply is chosen, so a failed check is kept as failed as
      // well as answered with 422.
      const { status } = gatewayCredentials.update(context, provider, { status: detail ? 'failed' : 'verified' });
      return detail
        ? reply(422, { error: 'verification_failed', message: detail, detail })
        : { provider, mode, status };
    }),
  ],
});
