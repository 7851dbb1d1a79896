/*
 * Adds to the shared `Requests` map the calls that connect a member's Google account, bring
 * contacts and labels over, and imitate Google in a sandbox. Contacts can travel in the request
 * body as finished records, or `POST /crm/google/sync` can be asked with the tenant alone.
 */
import type { OfTenant } from '../requests.ts';
import type { GoogleContact, GoogleGroup, GooglePerson } from './google-people.ts';

/**
 * The connection calls name the member as well as the tenant; the server's own sync and the label
 * sync name only the tenant.
 */
type OfMember = OfTenant & { userId: string };

export interface SyncCounts {
  imported?: number;
  updated?: number;
  skipped?: number;
}

/**
 * Every count is optional, so a reader must allow for a reply that holds only `message` or
 * `errors`.
 */
export interface ServerSync extends SyncCounts {
  accounts?: number;
  fetched?: number;
  grouped?: number;
  groupsMatched?: string[];
  errors?: unknown[];
  message?: string;
}

/**
 * Ties a label to its contacts by their source ids, not by our contact ids.
 */
export interface LabelRecord {
  groupName: string;
  googleResourceName: string;
  contactSourceIds: string[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /auth/google-contacts/status': { query: OfMember; reply: { connected?: boolean } };
    /** Production: whoever refuses access at Google comes back with `error=access_denied` in the page's address. */
    'POST /auth/google-contacts/start-url': { body: OfMember & { redirect: string }; reply: { redirectUrl?: string } };
    'POST /auth/google-contacts/disconnect': { body: OfMember };
    'GET /auth/google-contacts/token': { query: OfMember; reply: { accessToken?: string } };
    /** At most 500 contacts. */
    'POST /crm/contacts/sync/google': {
      /**
       * Each record repeats the tenant and names its creator, besides the tenant and user of the
       * body itself.
       */
      body: OfMember & { contacts: (GoogleContact & OfTenant & { createdByUserId: string })[] };
      reply: SyncCounts;
    };
    'POST /crm/google/sync': { body: OfTenant; reply: ServerSync };
    'POST /crm/contact-groups/sync': { body: OfTenant & { groups: LabelRecord[] }; reply: { synced?: number } };

    /** Google's own page, and its People interface, which `googlePeopleUrl` names. */
    'GET /sandbox/google-consent/:token': { reply: Blob; sandbox: true };
    'POST /sandbox/google-consent/:token': { form: { decision: 'allow' | 'deny' }; reply: Blob; sandbox: true };
    'GET /sandbox/google-people/v1/contactGroups': { reply: { contactGroups?: GoogleGroup[] }; sandbox: true };
    'GET /sandbox/google-people/v1/contactGroups/:id': { reply: GoogleGroup; sandbox: true };
    'GET /sandbox/google-people/v1/people/me/connections': {
      /**
       * A reply's `nextPageToken` goes back as `pageToken` to fetch the following page; a reply
       * without one is the last page.
       */
      query: { pageSize: number; pageToken?: string };
      reply: { connections?: GooglePerson[]; nextPageToken?: string | undefined };
      sandbox: true;
    };
  }
}
