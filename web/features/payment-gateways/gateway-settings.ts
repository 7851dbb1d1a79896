/*
 * Holds the shared resource from which payment gateway settings are read.
 */
import { companyData } from '#core/session/company-data.ts';

export const gatewaySettings = companyData.resource('GET /payments/gateways/settings');
