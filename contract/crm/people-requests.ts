/*
 * Types the requests for leads, contacts and the trash they share. Each is a key of method and
 * path, merged into the shared `Requests` interface with the query, body and reply it carries.
 * Listed records also allow the older field names, so a reader may have to look under both. What
 * the trash lists as a `TrashEntry` is restored or purged by its id, through `PeopleIds`.
 */
import type { PerBranch, OfTenant } from '../requests.ts';
import type { Contact, Person } from './contact.ts';
import type { Lead, LeadDetails, LeadStatus, OlderNames } from './lead.ts';

export type ListedLead = Lead & OlderNames;
export type ListedContact = Contact & OlderNames;

export interface TrashEntry {
  recordType: string;
  recordId: string;
  fullName?: string | undefined;
  companyName?: string | undefined;
  reference?: string;
  phoneNumber?: string | undefined;
  emailAddress?: string | undefined;
  deletedAt?: string | undefined;
}

/**
 * Both lists are required, so a request about leads alone still sends an empty `contactIds`.
 */
export interface PeopleIds {
  leadIds: string[];
  contactIds: string[];
}

/**
 * One bulk request may mix the two forms. The only status it can set is `inactive`.
 */
export type ContactUpdate = { contactId: string; tags: string[] } | { contactId: string; status: 'inactive' };

type Search = OfTenant & { q?: string; limit?: number };

/**
 * The name and the creating member are required here, whatever `Person` leaves optional.
 */
type NewPerson = OfTenant &
  Pick<Person, 'companyName' | 'phoneNumber' | 'emailAddress'> & { fullName: string; createdByUserId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /crm/leads': {
      query: Search & PerBranch & { segment?: string | undefined };
      /**
       * Test for a bare array first, then look for `leads` or `items`: either may be absent.
       */
      reply: { leads?: ListedLead[]; items?: ListedLead[] } | ListedLead[];
    };
    'GET /crm/leads/:leadId': { reply: ListedLead };
    'POST /crm/leads': { body: NewPerson & { leadNumber: string; source?: string | undefined; status: LeadStatus } };
    /** A change of stage sends the status alone. */
    'PUT /crm/leads/:leadId': { body: OfTenant & { status: LeadStatus; source?: string } & Person & LeadDetails };
    'POST /crm/leads/:leadId/stage': { body: OfTenant & { status: LeadStatus; updatedByUserId: string } };
    'DELETE /crm/leads/:leadId': {};
    'POST /crm/leads/bulk-delete': { body: OfTenant & { leadIds: string[] }; reply: { deleted?: number } };

    'GET /crm/contacts': {
      /**
       * `Partial` lets even the members of `OfTenant` be left out here.
       */
      query: Partial<Search> & { source?: string };
      reply: { contacts?: ListedContact[] } | ListedContact[];
    };
    'POST /crm/contacts': { body: NewPerson & { source: 'manual'; tags: string[] } };
    'DELETE /crm/contacts/:contactId': { query: OfTenant };
    'POST /crm/contacts/bulk-delete': { body: OfTenant & { contactIds: string[] }; reply: { deleted?: number } };
    'POST /crm/contacts/bulk-update': { body: { updates: ContactUpdate[] }; reply: { updated?: number } };

    'GET /crm/trash': { query: OfTenant; reply: { entries?: TrashEntry[]; retentionDays?: number } };
    'POST /crm/trash/restore': {
      body: OfTenant & PeopleIds;
      reply: { restoredLeads?: number; restoredContacts?: number };
    };
    'POST /crm/trash/purge': {
      /**
       * Either chosen records or everything: `all` can only be `true`, so `{ all: false }` does
       * not compile.
       */
      body: OfTenant & (PeopleIds | { all: true });
      reply: { purgedLeads?: number; purgedContacts?: number };
    };
  }
}
