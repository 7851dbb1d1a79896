import * as v from 'valibot';
import type { GroupRules } from './group-rules.ts';

const text = v.optional(v.pipe(v.string(), v.trim(), v.maxLength(2000)));

/** A person as a form or a spreadsheet gives them. */
export const personFields = v.object({
  fullName: text,
  firstName: text,
  middleName: text,
  lastName: text,
  phoneNumber: text,
  emailAddress: text,
  companyName: text,
  jobTitle: text,
  notes: text,
});

export type Person = v.InferOutput<typeof personFields>;

export interface Contact extends Person {
  contactId: string;
  /** `manual`, `csv_import` or `google_contacts`. */
  source: string;
  /** An `inactive` contact is in no audience. */
  status?: string;
  tags?: string[] | undefined;
  givenName?: string | undefined;
  familyName?: string | undefined;
  /** The address-book entry that a Google contact came from. */
  sourceId?: string | undefined;
  googleResourceName?: string | undefined;
  groupIds: string[];
}

export interface ContactGroup {
  groupId: string;
  groupName: string;
  memberCount?: number;
  /** A smart group's rules. */
  filters?: GroupRules | undefined;
}

export interface DirectoryContact extends Omit<Contact, 'groupIds'> {
  groups?: ContactGroup[];
}

export type DirectoryFilter = 'all' | 'ungrouped';
export type DirectoryCounts = Record<DirectoryFilter, number>;

export interface DirectoryPage {
  contacts: DirectoryContact[];
  total?: number;
  counts?: DirectoryCounts;
}

export interface ImportCounts {
  imported: number;
  skipped?: number;
  failed?: number;
}
