/*
 * Describes clients, their groups and the staff who serve them, and evens out how a client is read
 * and named. A client is put together from details, compliance data and figures worked out by the
 * server, which are separate types so that requests can reuse the first two without the third.
 * `withUsualKeys` brings differently keyed replies to one shape, and `clientDisplayName` then
 * finds the best name to show, reading the usual keys alone.
 */
import type { Frequency } from '../applications/product.ts';

export type ClientStatus =
  | 'pending_kyc'
  | 'active'
  | 'blacklisted'
  | 'dormant'
  | 'closed'
  | 'pending'
  | 'approved'
  | 'rejected';

/** A field that an edit clears by sending null. */
type Clearable<Fields> = { [Name in keyof Fields]?: Fields[Name] | null };

export interface ComplianceCustomField {
  key: string;
  label: string;
  value: string;
  updatedAt: string;
  updatedBy: string;
}

/**
 * Every field here may be absent or null. In an edit the two differ: an absent field stays as it
 * is, and null clears it. Don't turn one into the other when building a body.
 */
export type ClientDetails = Clearable<{
  middleName: string;
  gender: string;
  dateOfBirth: string;
  maritalStatus: string;
  spouseName: string;
  nationalIdType: string;
  nationalId: string;
  nationalIdExpiry: string;
  photoUrl: string;
  loanOfficerUserId: string;

  email: string;
  alternatePhone: string;
  employerPhone: string;
  mobileMoneyNumber: string;
  region: string;
  district: string;
  ward: string;
  /** The street or village. */
  village: string;
  kitongoji: string;
  postcode: string;

  employmentStatus: string;
  occupation: string;
  employerName: string;
  employeeNumber: string;
  /** A government employee's payroll number. */
  checkNumber: string;
  farmProduce: string;
  farmSizeAcres: number;
  businessName: string;
  businessType: string;
  businessLicenseNumber: string;
  businessLicenseExpiry: string;
  monthlyIncome: number;
  employmentContractUrl: string;

  nextOfKinName: string;
  nextOfKinRelationship: string;
  nextOfKinPhone: string;
  nextOfKinAddress: string;
  nextOfKinId: string;
}>;

/**
 * Kept apart from the details because a new client's input leaves these out, while an edit may
 * include them. The consent flags have three states: true, false, and null or absent for no
 * answer.
 */
export type ClientCompliance = Clearable<{
  bankStandingOrderStatus: string;
  bankStandingOrderEffectiveDate: string;
  amlStatus: string;
  amlLastCheckedAt: string;
  sanctionsScreenedAt: string;
  sanctionsScreenedList: string;
  isPep: boolean;
  sourceOfFunds: string;
  crbConsentGiven: boolean;
  crbConsentAt: string;
  dataPrivacyConsentGiven: boolean;
  dataPrivacyConsentAt: string;
  kycReviewedAt: string;
  kycReviewedBy: string;
  complianceCustomFields: ComplianceCustomField[];
}>;

/** What the server works out from the client's loans. */
export interface ClientFigures {
  crbStatus?: string;
  riskRating?: string;
  totalLoansCount?: number;
  activeLoansCount?: number;
  completedLoansCount?: number;
  arrearsCount?: number;
  dtiRatio?: number;
  cashFlowScore?: number;
}

/**
 * The names and phone number are declared here and not among the clearable details, so they can't
 * be emptied with null.
 */
export interface Client extends ClientDetails, ClientCompliance, ClientFigures {
  clientId: string;
  clientNumber: string;
  branchId: string;
  status: ClientStatus;
  kycStatus?: string;
  groupId?: string;
  blacklistReason?: string | null;
  firstName: string;
  lastName: string;
  fullName?: string;
  displayName?: string;
  /** 255 and nine digits. */
  phoneNumber: string;
  onboardedAt?: string;
  createdAt?: string;
}

type OtherKey = 'idNumber' | 'mobileNumber' | 'phone' | 'street' | 'employer' | 'businessSector';
type Renamed = Pick<Client, 'nationalId' | 'phoneNumber' | 'village' | 'employerName' | 'businessType'>;

/** A server may send a few of a client's fields under other keys. */
export function withUsualKeys<Person extends Renamed>(client: Person & Partial<Record<OtherKey, string>>): Person {
  // The spread comes first so that the keys below replace what it copied; the other keys stay on
  // the result. `||` rather than `??` lets an empty string fall through too: a `phoneNumber` of ''
  // with a `phone` present takes the `phone`. The phone number ends as '' when nothing is found,
  // because its type requires a string, while the others may end undefined.
  return {
    ...client,
    nationalId: client.nationalId || client.idNumber,
    phoneNumber: client.phoneNumber || client.mobileNumber || client.phone || '',
    village: client.village || client.street,
    employerName: client.employerName || client.employer,
    businessType: client.businessType || client.businessSector,
  };
}

/** Clients who answer for each other's loans. */
export interface Group {
  groupId: string;
  groupNumber: string;
  groupName: string;
  branchId: string;
  status: string;
  formationDate?: string;
  meetingFrequency?: Frequency;
  meetingDay?: string;
  meetingLocation?: string;
  /**
   * Offices are held as client ids on the group, and null or absence means that the office is
   * vacant.
   */
  chairpersonClientId?: string | null;
  secretaryClientId?: string | null;
  treasurerClientId?: string | null;
  loanOfficerUserId?: string;
  loanOfficerName?: string;
  chairpersonName?: string;
  memberCount?: number;
}

/** A member who works in the module. */
export interface StaffMember {
  /**
   * The id is the one field sure to be there, so a label needs a fallback.
   */
  userId: string;
  name?: string;
  fullName?: string;
  email?: string;
  role?: string;
}

export function clientDisplayName(client: Partial<Client> | undefined): string {
  if (!client) return '';
  // Blank parts are dropped before joining, so a missing middle name leaves no double space:
  // 'Ann', null and ' Lee ' give 'Ann Lee'.
  const names = [client.firstName, client.middleName, client.lastName].map((name) => name?.trim()).filter(Boolean);
  // In order of preference. With no names at all the join gives '', which is passed over for the
  // client number and then the phone number.
  const choices = [client.fullName, client.displayName, names.join(' '), client.clientNumber, client.phoneNumber];
  // Trimming before the search makes a name of spaces count as missing. The result is '' when
  // every choice is blank, the same as for no client.
  return choices.map((choice) => choice?.trim()).find(Boolean) ?? '';
}

/** A member carries no role: it is read from the group's offices, the first that names them. */
export const OFFICE_FIELDS = {
  chairperson: 'chairpersonClientId',
  secretary: 'secretaryClientId',
  treasurer: 'treasurerClientId',
} as const;
