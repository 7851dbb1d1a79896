import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { gatewayBalanceParts } from '#core/sms-routes.ts';

/** What the company's own gateway accounts hold, as short texts. */
export const gatewayBalance = follow(
  createResource(async () =>
    mapResult(await companyData.call('GET /notification-settings/sms/balance'), gatewayBalanceParts),
  ),
  '/notification-settings',
);
