import { createModuleData } from '#core/requests/module-data.ts';
import { tryAgainText } from './firm-failures.ts';

/** The firm's server takes the company from the token, so no request names it. */
export const firm = createModuleData({
  mayBeEmpty: true,
  // A write is not cut short: it may carry files, or wait for the AI, and may have been stored.
  readPatience: { ms: 15_000, failure: tryAgainText },
  changes: {
    '/attorneys/matter-statuses': ['/attorneys/matter-statuses'],
    '/attorneys/proceeding-types': ['/attorneys/proceeding-types'],
    '/attorneys/party-roles': ['/attorneys/party-roles'],
    '/attorneys/dictation': [],
    '/attorneys/firm-site-assets': [],
    '/attorneys/generate-firm-page': [],
    '/attorneys/blog-posts': ['/attorneys/blog-posts'],
    '/attorneys/blog-posts/generate': [],
    '/attorneys/engagement-reports': ['/attorneys/engagement-reports'],
    '/attorneys/time-entries': ['/attorneys/matters/:matterId'],
    '/attorneys/expenses': ['/attorneys/matters/:matterId'],
    '/accounting/invoices': ['/accounting/invoices', '/attorneys/today'],
  },
});

export const firmSettings = firm.resource('GET /attorneys/settings');
export const memberRights = firm.resource('GET /attorneys/rbac/me');
export const todaySummary = firm.resource('GET /attorneys/today');

export const readCase = (matterId: string) =>
  firm.call('GET /attorneys/matters/:matterId/pack', { params: { matterId } });

export const matters = firm.list('GET /attorneys/matters', 'matters?');
export const clients = firm.list('GET /attorneys/clients', 'clients?');
export const parties = firm.list('GET /attorneys/parties', 'parties?');
export const serviceTypes = firm.list('GET /attorneys/service-types', 'serviceTypes?');

export const matterStatuses = firm.list('GET /attorneys/matter-statuses', 'statuses?');
export const proceedingTypes = firm.list('GET /attorneys/proceeding-types', 'types?');
export const partyRoles = firm.list('GET /attorneys/party-roles', 'roles?');
const courtPacks = firm.list('GET /attorneys/court-packs', 'packs?');

/** The pack of this country, else that of the firm's bar, else the first. */
export function currentCourtPack(countryCode?: string) {
  const packs = courtPacks.data ?? [];
  const packOf = (code: string | undefined) => packs.find((pack) => pack.countryCode === code);
  return packOf(countryCode) ?? packOf(firmSettings.data?.barCountry) ?? packs[0];
}
