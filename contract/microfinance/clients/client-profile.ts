/*
 * Describes a client's full profile: the client, six lists of entries about them, and their
 * documents, savings and totals. `ProfileEntries` is the one map from list name to entry shape,
 * and the other list types are derived from it. A list added there therefore reaches the full
 * profile and the profile routes without further edits.
 */
import type { FiledDocument } from '../office/filed-document.ts';
import type { Client } from './client.ts';

export interface NextOfKin {
  firstName: string;
  lastName: string;
  relationship: string;
  /**
   * The number may come under either key, so a reader should look at both.
   */
  phone?: string;
  phoneNumber?: string;
  address?: string;
  nationalId?: string;
}

export interface Dependent {
  fullName: string;
  relationship: string;
  dateOfBirth?: string;
}

export interface ClientAsset {
  description: string;
  assetType: string;
  estimatedValue: number;
}

export interface ClientLiability {
  creditor: string;
  outstandingAmount: number;
  monthlyPayment?: number;
}

export interface ClientVisit {
  visitDate: string;
  visitType: string;
  findings: string;
}

export interface CharacterReference {
  fullName: string;
  relationship: string;
  phoneNumber: string;
  comments?: string;
}

/** What each list of a client's profile holds. */
export interface ProfileEntries {
  nextOfKin: NextOfKin;
  dependents: Dependent;
  assets: ClientAsset;
  liabilities: ClientLiability;
  visits: ClientVisit;
  characterReferences: CharacterReference;
}

export type ProfileList = keyof ProfileEntries;

/**
 * Adds what a stored entry carries to what is typed in: `ProfileEntry<'assets'>` is a
 * `ClientAsset` with an optional id and creator. Removing an entry needs that id in its path, so
 * check that it is there.
 */
export type ProfileEntry<List extends ProfileList> = ProfileEntries[List] & {
  entryId?: string;
  createdByUserId?: string;
};

/**
 * Each list may be missing altogether, which a reader should treat like an empty one.
 */
export type ProfileLists = { [List in ProfileList]?: ProfileEntry<List>[] };

/** Some servers name these as they do in a client's own files. */
export type ProfileDocument = FiledDocument & { url?: string; title?: string; uploadedAt?: string };

export interface FullProfile extends ProfileLists {
  client: Client;
  documents?: ProfileDocument[];
  savingsAccounts?: { accountNumber?: string; accountType?: string; balance?: number }[];
  latestCreditReport?: { creditScore?: number | null; createdAt?: string } | null;
  totalAssetValue?: number;
  totalLiabilityValue?: number;
}

export interface ClientPhotos {
  profilePhoto?: string | null;
  idDocuments?: ProfileDocument[];
  allDocuments?: ProfileDocument[];
}
