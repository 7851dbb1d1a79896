/*
 * Adds to the shared `Requests` map the calls that page through the contact directory, put
 * contacts in a group, and import people as contacts or leads. Both imports answer with counts,
 * not with the stored records.
 */
import type { OfTenant } from '../requests.ts';
import type { DirectoryFilter, DirectoryPage, ImportCounts, Person } from './contact.ts';
import type { LeadStatus } from './lead.ts';

/**
 * `fullName` is optional in `Person`, but an import must give it.
 */
type Named = Person & { fullName: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /crm/contacts/directory': {
      query: OfTenant & { filter: DirectoryFilter; limit: number; offset: number; q?: string; groupId?: string };
      reply: DirectoryPage;
    };
    'POST /crm/contacts/assign-to-group': {
      body: OfTenant & { groupId: string; contactIds: string[] };
      reply: { assigned?: number };
    };
    /** Production: `groupId`, the group that all of them join, is our own. */
    'POST /crm/contacts/import': {
      body: OfTenant & { source: string; contacts: Named[]; groupId?: string | undefined };
      reply: ImportCounts;
    };
    'POST /crm/leads/import': {
      /**
       * Each lead carries its own source and status, while a contact import names one source for
       * the whole batch.
       */
      body: OfTenant & { createdByUserId: string; leads: (Named & { source: string; status: LeadStatus })[] };
      reply: ImportCounts;
      own: true;
    };
  }
}
