import { mapResult } from '#core/requests/request.ts';
import { connector } from '../frame/connector.ts';

/** As the billing system holds it at this moment. */
export const readService = async (serviceId: string) =>
  mapResult(
    await connector.call('GET /whmcs-connector/services/:serviceId', { params: { serviceId } }),
    ({ service = {} }) => service,
  );
