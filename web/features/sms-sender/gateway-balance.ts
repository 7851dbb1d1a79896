import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { type GatewayBalance, gatewayBalanceParts } from '#core/sms-routes.ts';

/** What the company's own gateway accounts hold, as short texts. */
export const gatewayBalance = createResource(async () =>
  mapResult(await tenantApi.get<GatewayBalance>('/notification-settings/sms/balance'), gatewayBalanceParts),
);
