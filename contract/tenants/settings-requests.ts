import type { OfTenant } from '../requests.ts';
import type { TenantSettings } from './settings.ts';

interface SavedTaxType {
  id: string;
  name: string;
  /** A percent. */
  rate: number;
  description: string;
  configurable: boolean;
  custom?: boolean;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /** The settings are the reply's `settings`, else the reply itself. */
    'GET /tenants/settings': { query: OfTenant; reply: TenantSettings & { settings?: TenantSettings } };
    /** Changes only the keys that are sent. Production: a key that no module owns is for administrators. */
    'PATCH /tenants/settings': { query: OfTenant; body: TenantSettings };
    /** Where the tax pickers save the company's tax types. */
    'PATCH /settings': { query: OfTenant; body: { taxTypes: SavedTaxType[] } };

    /** `updatedAt` is compared only for equality. */
    'GET /tenants/blob/:key': { reply: { data?: unknown; updatedAt?: string | null } };
    /**
     * Production: `X-Record-Version` counts here too, as for a record; it is `none` where the page has read that nothing
     * is stored. A key that no module owns is for administrators. Of `accounting-lookups`, only Accounting changes
     * `exchangeRates` and `taxTypes`.
     */
    'PUT /tenants/blob/:key': { body: { data: object }; reply: { updatedAt?: string } };
  }
}
