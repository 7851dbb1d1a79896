import type { GatewaySettings } from '#contract/payments/gateways.ts';
import { api } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';

export const gatewaySettings = createResource(() =>
  api.get<GatewaySettings>('/payments/gateways/settings', { query: { tenantId: tenantId() } }),
);
