/*
 * Types the calls for uploads, users, ownership, usage and modules by merging them into the shared
 * `Requests` interface. The same keys are declared in `tenant-requests.ts`, and TypeScript accepts
 * a repeated property only while both types are identical, so a change to one has to be made in
 * the other.
 */
import type { OfTenant } from '../requests.ts';
import type { ModuleEntry, RoleCatalogReply } from '../team/team-member.ts';
import type { MonthUsage, StorageUsage } from './usage.ts';

export type UploadPurpose = 'logo' | 'favicon' | 'og-image' | 'seal' | 'staff_signature';

export type WorkspaceUser = Partial<
  Record<'id' | 'userId' | 'displayName' | 'fullName' | 'name' | 'email', string | undefined>
>;

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /tenants/upload': {
      query: OfTenant;
      form: { file: Blob; purpose: UploadPurpose; tenantId: string; userId?: string | undefined };
      reply: { url?: string };
    };

    'GET /tenants/users': {
      query: OfTenant;
      /**
       * A reader has to handle a bare array as well as a list under `users` or `data`, and an
       * object with neither.
       */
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
