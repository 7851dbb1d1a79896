/*
 * Adds to the shared `Requests` map the calls that list, make, change and delete contact groups,
 * and the analysis that suggests new ones. `GroupRules` is the common currency: the same rules can
 * be previewed, made into a group, or set on an existing group.
 */
import type { OfTenant } from '../requests.ts';
import type { ContactGroup } from './contact.ts';
import type { GroupRules } from './group-rules.ts';
import type { ListedContact } from './people-requests.ts';

/**
 * All of it is optional, so a missing count has to be told apart from a count of 0.
 */
export interface RulesPreview {
  matchedCount?: number;
  totalContacts?: number;
  explanation?: string;
  sampleContacts?: { fullName?: string | undefined }[];
  unknownKeys?: string[];
}

/**
 * The size after the rebuild and the changes that led to it are required; the figures on
 * exclusions may be absent.
 */
export interface Rebuilt {
  groupName: string;
  memberCount: number;
  added: number;
  removed: number;
  exclusionsCleared?: number;
  remainingExclusions?: number;
}

/**
 * The contact may be named by `contactId` or by `id`, and both are optional, so a reader must try
 * each and allow for neither.
 */
export interface Verdict {
  contactId?: string;
  id?: string;
  quality?: 'high' | 'medium' | 'low';
  category?: string;
  suggestedTags?: string[];
  isFirstNameOnly?: boolean;
  isLikelyRelative?: boolean;
  isLikelyBusiness?: boolean;
}

/**
 * `filters` has the type that `preview-filter` and `from-filter` take, so a suggestion can be
 * passed on without conversion.
 */
export interface SuggestedGroup {
  name: string;
  matchedCount: number;
  explanation?: string;
  filters: GroupRules;
}

/**
 * The ten counts are required. The list of domains is joined on separately because a record of
 * numbers cannot hold it.
 */
export type BookStats = Record<
  | 'highQuality'
  | 'mediumQuality'
  | 'lowQuality'
  | 'business'
  | 'personal'
  | 'firstNameOnly'
  | 'likelyRelative'
  | 'withPhone'
  | 'withEmail'
  | 'withCompany',
  number
> & { topEmailDomains?: { domain: string; count: number }[] };

/**
 * Only `analyzed` is certain to be there; verdicts, suggestions and statistics each need a
 * fallback.
 */
export interface BookAnalysis {
  results?: Verdict[];
  suggestedGroups?: SuggestedGroup[];
  stats?: BookStats;
  analyzed: number;
  /** Present when no model was there and fixed rules made the audiences. */
  aiWarning?: string;
  /** Only from the local server's sandbox. */
  sandboxNote?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /crm/contact-groups': { query: OfTenant; reply: { groups?: ContactGroup[] } };
    'POST /crm/contact-groups': { body: OfTenant & { groupName: string } };
    'DELETE /crm/contact-groups/:groupId': {
      /**
       * Either `true` or left out: the type does not admit `false`.
       */
      query: OfTenant & { deleteContacts?: true | undefined };
      reply: { contactsDeleted?: number };
    };
    'GET /crm/contact-groups/:groupId/members': { query: OfTenant; reply: { contacts?: ListedContact[] } };
    'POST /crm/contact-groups/:groupId/remove-member': { body: OfTenant & { contactId: string } };
    'POST /crm/contact-groups/preview-filter': {
      body: OfTenant & { filters: GroupRules; limit: number };
      reply: RulesPreview;
    };
    'POST /crm/contact-groups/from-filter': {
      body: OfTenant & { targetGroupName: string; filters: GroupRules };
      reply: { targetGroupName?: string; memberCount?: number };
    };
    /** Empty rules without a rebuild make it a manual list. */
    'POST /crm/contact-groups/:groupId/filter-rules': {
      /**
       * `rebuild` must be stated each time, since saving rules and applying them to the members
       * are separate choices.
       */
      body: OfTenant & { filters: GroupRules; rebuild: boolean; clearExclusions?: boolean };
      reply: Rebuilt;
    };
    'POST /crm/whatsapp-leads/sync': {
      body: OfTenant;
      reply: { numbers?: { groupName: string; memberCount: number }[]; leadsCreated?: number };
    };
    'POST /crm/contacts/ai-organize': { body: OfTenant & { instruction: string }; reply: BookAnalysis };
  }
}
