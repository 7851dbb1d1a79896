import type { OfTenant } from '../requests.ts';
import type { Contact } from './contact.ts';
import type { Lead } from './lead.ts';

type Search = OfTenant & { q?: string; limit?: number };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /crm/leads': {
      query: Search & { segment?: string | undefined };
      reply: { leads?: (Lead & { phone?: string })[] };
    };
    'GET /crm/contacts': {
      query: Search & { source?: string };
      reply: { contacts?: (Contact & { phone?: string })[] } | (Contact & { phone?: string })[];
    };
    'DELETE /crm/contacts/:contactId': { query: OfTenant };
    'POST /crm/contacts/bulk-delete': { body: OfTenant & { contactIds: string[] }; reply: { deleted?: number } };
  }
}
