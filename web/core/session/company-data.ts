import { createModuleData } from '../requests/module-data.ts';
import { tenantId } from './session-store.ts';

const supplies = () => ({ tenantId: tenantId() });

/** For the many requests that name the company: in the query of a read or a delete, and in the body of a write. */
export const companyData = createModuleData({
  supplies,
  changes: {
    '/notification-settings/email/discover': [],
    '/notification-settings/email/test': [],
  },
});

/** For the few areas that take the company in the query of a write, too. */
export const companyInQuery = createModuleData({
  supplies,
  alwaysInQuery: true,
  changes: {
    '/tenants/settings': ['/tenants/settings', '/tenants/modules'],
    '/tenants/upload': [],
  },
});
