import type { OfTenant } from '../requests.ts';
import type { ModuleEntry, RoleCatalogReply } from '../team/team-member.ts';
import type { TenantSettings } from './settings.ts';
import type { MonthUsage, StorageUsage } from './usage.ts';

export type UploadPurpose = 'logo' | 'favicon' | 'og-image' | 'seal' | 'staff_signature';

export type WorkspaceUser = Partial<
  Record<'id' | 'userId' | 'displayName' | 'fullName' | 'name' | 'email', string | undefined>
>;

declare module '#contract/requests.ts' {
  interface Requests {
    /** The settings come under `settings`, or bare. */
    'GET /tenants/settings': { query: OfTenant; reply: TenantSettings & { settings?: TenantSettings } };
    /** Each key that is sent replaces its whole value; the others stay. */
    'PATCH /tenants/settings': { query: OfTenant; body: TenantSettings };
    /** Where the tax pickers save the company's whole tax list. */
    'PATCH /settings': { query: OfTenant; body: { taxTypes: object[] } };

    /** The company is the token's. `data` is null, or absent, while nothing was stored. */
    'GET /tenants/blob/:key': { reply: { data?: object | null; updatedAt?: string | null } };
    'PUT /tenants/blob/:key': { body: { data: unknown }; reply: { updatedAt?: string } };

    'POST /tenants/upload': {
      query: OfTenant;
      form: { file: Blob; purpose: UploadPurpose; tenantId: string; userId?: string | undefined };
      reply: { url?: string };
    };

    'GET /tenants/users': {
      query: OfTenant;
      reply: WorkspaceUser[] | { users?: WorkspaceUser[]; data?: WorkspaceUser[] };
    };
    'POST /tenants/transfer-ownership': { body: OfTenant & { newOwnerId: string } };
    'DELETE /tenants/:tenantId': {};

    'GET /tenants/storage/usage': { query: OfTenant; reply: StorageUsage };
    'GET /tenants/usage': { query: OfTenant; reply: MonthUsage; own: true };

    'GET /tenants/modules': { query: OfTenant; reply: { modules: ModuleEntry[] }; own: true };
    /** Where our own module list says that an app's roles are read. Another server may name any path. */
    'GET /tenants/modules/:moduleKey/roles': { reply: RoleCatalogReply; own: true };
  }
}
