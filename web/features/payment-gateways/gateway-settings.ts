import type { GatewaySettings } from '#contract/payments/gateways.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';

export const gatewaySettings = createResource(() => tenantApi.get<GatewaySettings>('/payments/gateways/settings'));
