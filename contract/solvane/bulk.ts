/**
 * Holds the data shapes of bulk messaging, from contacts and groups through campaigns and their
 * audience to reports and trash, with a few shared limits. The contact type is the base of several
 * others: a stored contact makes its fields optional and adds an id, and an imported one picks
 * some of them and names its groups in place of ids. A campaign is likewise built from the input
 * that creates it. The one function merges a contact's main number with its list of numbers.
 */
export interface ContactInput {
  name: string;
  phone: string;
  /** The main number first. */
  phones: string[];
  email: string;
  /** YYYY-MM-DD, or MM-DD when the year is not known. */
  birthday: string;
  groupIds: string[];
  fields: Record<string, string>;
  notes: string;
}

/**
 * Only the id is certain. A reader has to supply defaults for the rest, even for the name and
 * phone.
 */
export type BulkContact = Partial<ContactInput> & { id: string; optedOut?: boolean };

/** A person of a file. Groups are named, and are made when they are new. */
export interface ImportedContact extends Partial<Pick<ContactInput, 'name' | 'email' | 'birthday' | 'fields'>> {
  phones: string[];
  groups?: string[];
}

/**
 * The three named counts are required, but `skipped` may be absent and must not be added up
 * without a default.
 */
export type ImportTally = Record<'created' | 'updated' | 'nameConflicts', number> & { skipped?: number };

export type ContactAction = 'delete' | 'add_to_group' | 'remove_from_group' | 'opt_out' | 'opt_in';

/**
 * A larger selection has to be split: 450 ids make three requests, of 200, 200 and 50.
 */
export const MOST_IDS_AT_ONCE = 200;
/** The page size that stands for the whole phonebook. */
export const PAGE_ALL = 50_000;
export const GROUP_NAME_LENGTH = 80;

export interface BulkGroup {
  id: string;
  name: string;
  description?: string;
  contactCount: number;
  activeCount: number;
}

/**
 * `ungrouped` is a count of its own because it can't be worked out from the groups: a contact may
 * be in several, so their counts can overlap.
 */
export interface GroupsOverview {
  groups: BulkGroup[];
  activeContacts: number;
  ungrouped: number;
}

export interface BulkTemplate {
  id: string;
  name: string;
  body: string;
}

/**
 * The sources stand side by side and aren't exclusive in the type, so one audience can mix groups,
 * single contacts and typed numbers. `numberMode` is about contacts with more than one number.
 */
export interface CampaignAudience {
  allContacts: boolean;
  groupIds: string[];
  contactIds: string[];
  phones: string[];
  numberMode: 'one' | 'all';
}

/**
 * `as const` keeps the literals, so the type below follows this list and the two can't drift
 * apart.
 */
export const RECURRENCES = ['none', 'daily', 'weekly', 'monthly'] as const;
export type Recurrence = (typeof RECURRENCES)[number];

/**
 * The type doesn't link `mode` to the dates: `schedule` without `scheduledFor` compiles, so the
 * caller has to check it.
 */
export interface NewCampaign {
  body: string;
  name: string;
  audience: CampaignAudience;
  mode: 'send' | 'schedule' | 'draft';
  scheduledFor?: string;
  recurrence?: Recurrence;
  recurrenceUntil?: string;
}

/**
 * `mode` is left out because it is only an instruction at creation; a stored campaign has a
 * `status`. The audience comes back as a partial one, so its lists may be missing.
 */
export interface Campaign extends Omit<NewCampaign, 'mode' | 'audience'> {
  id: string;
  status: string;
  audience?: Partial<CampaignAudience>;
  recipientCount?: number;
  sentCount?: number;
  createdAt?: string;
  startedAt?: string;
  completedAt?: string;
  /** Why it failed as a whole. */
  errorCode?: string;
}

export interface CampaignRecipient {
  contactId?: string | undefined;
  phone: string;
  name?: string;
  status: string;
  delivery?: string;
  providerState?: string;
}

export interface CampaignPreview {
  recipientCount: number;
  creditsEstimate: number;
  invalid?: string[];
  unknownVariables?: string[];
  optedOut?: number;
  samples?: { body: string; name?: string; phone: string }[];
}

export interface BulkSettings {
  birthdayEnabled: boolean;
  birthdayTemplate: string;
  birthdayHour: number;
  optOutFooter: string;
}

export interface BulkReport {
  totals: Record<'campaigns' | 'sent' | 'recipients' | 'failed' | 'skipped' | 'credits' | 'successRate', number>;
  days: { day: string; sent: number; failed: number }[];
  campaigns: Campaign[];
}

export interface BulkOverview {
  fieldKeys?: string[];
  contacts: number;
  groups: number;
  sentThisMonth: number;
  scheduled: Campaign[];
  recent: Campaign[];
  birthdays: BulkContact[];
}

export interface TrashEntry {
  id: string;
  kind: string;
  label?: string;
  detail?: string;
  deletedAt: string;
  purgeAt: string;
}

export interface SenderRecord {
  senderNames?: { senderId: string; delivered: number; refused: number }[];
  check?: { senderId: string; delivered: boolean; refused: boolean };
}

/** Each once, in their order, with `phone` in front unless it is among them. */
export function contactNumbers({ phone = '', phones = [] }: Pick<BulkContact, 'phone' | 'phones'>): string[] {
  // When `phone` is already listed, the list's order stands: '07' with ['06', '07'] gives ['06',
  // '07']. Otherwise it leads: '07' with ['06', '06'] gives ['07', '06']. A missing phone becomes
  // an empty string, which the filter drops. Numbers are compared as written, so two spellings of
  // one number both stay.
  return [...new Set(phones.includes(phone) ? phones : [phone, ...phones])].filter(Boolean);
}
