import { createModuleData } from '#core/requests/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';

/** For the farming requests that name the company. */
export const farmingData = createModuleData({ supplies: () => ({ tenantId: tenantId() }) });
