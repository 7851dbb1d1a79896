/*
 * Declares the routes of bulk messaging: the phonebook and its groups, templates, campaigns,
 * reports, trash and settings. The payload types come from the bulk module, and `Read`, `Write`
 * and `Removal` wrap them into the entries that are merged into the shared `Requests` map. A
 * `Read` takes its reply first and then its query, while a `Write` takes its body first and then
 * its reply, so swapping the two arguments describes a different request. Some entries are also
 * marked with `OurPath`.
 */
import type {
  BulkContact,
  BulkOverview,
  BulkReport,
  BulkSettings,
  BulkTemplate,
  Campaign,
  CampaignAudience,
  CampaignPreview,
  CampaignRecipient,
  ContactAction,
  ContactInput,
  GroupsOverview,
  ImportedContact,
  ImportTally,
  NewCampaign,
  SenderRecord,
  TrashEntry,
} from './bulk.ts';
import type { OurPath, Read, Removal, Write } from './event-requests.ts';

/**
 * `limit` and `offset` are both required, so each read of contacts states its page: with 50 to a
 * page, the third starts at offset 100. The filters are optional and can be combined.
 */
type ContactQuery = { limit: number; offset: number; q?: string; groupId?: string; status?: string };
/**
 * A new group may go without a description, but the PATCH below wraps this in `Required`, so an
 * edit has to send both fields even when one hasn't changed.
 */
type GroupInput = { name: string; description?: string };
/**
 * Drops the id, which the PATCH route carries in its path instead. Creating and editing therefore
 * share one body, and an edit sends the name as well as the text.
 */
type TemplateInput = Omit<BulkTemplate, 'id'>;
/**
 * Shared by the report and its export, so the same two bounds can be handed to both and the file
 * covers the period on screen.
 */
type Period = { from: string; to: string };

/**
 * The import of this module's types makes the file a module, so this block extends the existing
 * declaration instead of replacing it. Paths with `:id` are literal keys, and the id is not part
 * of the body types.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /solvane/bulk/overview': Read<BulkOverview> & OurPath;

    'GET /solvane/bulk/contacts': Read<{ contacts?: BulkContact[]; total?: number }, ContactQuery>;
    'POST /solvane/bulk/contacts': Write<ContactInput>;
    'PATCH /solvane/bulk/contacts/:id': Write<ContactInput | { groupIds: string[] }>;
    'DELETE /solvane/bulk/contacts/:id': Removal;
    'POST /solvane/bulk/contacts/bulk': Write<
      { action: ContactAction; ids: string[]; groupIds: string[] },
      { affected?: number }
    >;
    'POST /solvane/bulk/contacts/import': Write<{ contacts: ImportedContact[]; groupIds: string[] }, ImportTally> &
      OurPath;
    'GET /solvane/bulk/contacts/export': Read<Blob> & OurPath;
    'GET /solvane/bulk/contacts/google': Read<{ connected?: boolean; accounts?: { googleEmail?: string }[] }>;
    'POST /solvane/bulk/contacts/google': Write<{ groupIds: string[] }, ImportTally>;
    'GET /solvane/bulk/optouts': Read<{ contacts?: BulkContact[] }>;

    'GET /solvane/bulk/groups': Read<GroupsOverview> & OurPath;
    'POST /solvane/bulk/groups': Write<GroupInput, { id: string }>;
    'PATCH /solvane/bulk/groups/:id': Write<Required<GroupInput>>;
    'DELETE /solvane/bulk/groups/:id': Removal;

    'GET /solvane/bulk/templates': Read<{ templates: BulkTemplate[] }> & OurPath;
    'POST /solvane/bulk/templates': Write<TemplateInput>;
    'PATCH /solvane/bulk/templates/:id': Write<TemplateInput>;
    'DELETE /solvane/bulk/templates/:id': Removal;

    'POST /solvane/bulk/preview': Write<{ body: string; audience: CampaignAudience }, CampaignPreview>;
    'POST /solvane/bulk/test-send': Write<{ phone: string; body: string }, { simulated?: boolean }>;
    'GET /solvane/bulk/campaigns': Read<{ campaigns: Campaign[] }> & OurPath;
    'POST /solvane/bulk/campaigns': Write<NewCampaign, Campaign>;
    /** Production: a recipient from the phonebook names its `contactId`. */
    'GET /solvane/bulk/campaigns/:id': Read<{ campaign: Campaign; recipients?: CampaignRecipient[] }>;
    'DELETE /solvane/bulk/campaigns/:id': Removal;
    'POST /solvane/bulk/campaigns/:id/send': Write<unknown>;
    'POST /solvane/bulk/campaigns/:id/cancel': Write<unknown>;
    'POST /solvane/bulk/campaigns/:id/resend-failed': Write<unknown, { id: string }>;
    'GET /solvane/bulk/campaigns/:id/export': Read<Blob>;

    'GET /solvane/bulk/reports': Read<BulkReport, Period> & OurPath;
    'GET /solvane/bulk/reports/export': Read<Blob, Period> & OurPath;
    'GET /solvane/bulk/trash': Read<{ entries: TrashEntry[] }> & OurPath;
    'POST /solvane/bulk/trash/:id/restore': Write<unknown> & OurPath;
    'GET /solvane/bulk/settings': Read<BulkSettings> & OurPath;
    'PUT /solvane/bulk/settings': Write<BulkSettings, BulkSettings>;
    'GET /solvane/bulk/sender-names': Read<SenderRecord, { check?: string }>;
  }
}
