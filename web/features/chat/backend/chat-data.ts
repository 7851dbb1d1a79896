import { createModuleData } from '#core/requests/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';

/** The chat's requests name the company in a header. */
export const chatData = createModuleData({ headers: () => ({ 'x-vexla-tenant-id': tenantId() }) });
