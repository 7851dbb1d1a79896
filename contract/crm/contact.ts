import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalLongText, shortText, trimmedText } from '../field-shapes.ts';
import type { GroupRules } from './group-rules.ts';

const name = v.optional(
  v.pipe(
    trimmedText,
    v.maxLength(254, inBoth(['A name can have at most 254 characters.', 'Jina linaweza kuwa na herufi 254 au chini.'])),
  ),
);

/** A person as a form or a spreadsheet gives them. */
export const personFields = v.object({
  fullName: name,
  firstName: name,
  middleName: name,
  lastName: name,
  phoneNumber: v.optional(shortText),
  emailAddress: v.optional(shortText),
  companyName: name,
  jobTitle: name,
  notes: optionalLongText,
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
