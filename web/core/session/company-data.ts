import { createModuleData } from '../module-data.ts';
import { tenantId } from './session-store.ts';

/** For the many requests that name the company: in the query of a read or a delete, and in the body of a write. */
export const companyData = createModuleData({ supplies: () => ({ tenantId: tenantId() }) });
