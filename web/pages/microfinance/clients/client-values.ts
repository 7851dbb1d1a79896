import type { ClientInput } from '#contract/microfinance/client-requests.ts';
import type { Client } from '#contract/microfinance/client.ts';
import { tanzanianPhone } from '#contract/microfinance/identity.ts';
import { clearableTexts, textsOf } from '../form-values.ts';

const OPTIONAL_TEXTS = [
  'middleName',
  'gender',
  'dateOfBirth',
  'maritalStatus',
  'spouseName',
  'nationalIdType',
  'nationalId',
  'nationalIdExpiry',
  'loanOfficerUserId',
  'email',
  'region',
  'district',
  'ward',
  'village',
  'kitongoji',
  'postcode',
  'employmentStatus',
  'occupation',
  'employerName',
  'employeeNumber',
  'checkNumber',
  'businessName',
  'businessType',
  'businessLicenseNumber',
  'businessLicenseExpiry',
  'farmProduce',
  'nextOfKinName',
  'nextOfKinRelationship',
  'nextOfKinAddress',
  'nextOfKinId',
] as const;

const OPTIONAL_PHONES = ['alternatePhone', 'employerPhone', 'mobileMoneyNumber', 'nextOfKinPhone'] as const;
const TEXTS = [...OPTIONAL_TEXTS, ...OPTIONAL_PHONES, 'firstName', 'lastName', 'phoneNumber', 'branchId'] as const;

/** A camera photo has no file. */
export interface ChosenPicture {
  dataUrl: string;
  file?: File;
}

export type ClientValues = Record<(typeof TEXTS)[number], string> &
  Record<'photo' | 'idFront' | 'idBack', ChosenPicture | null> & {
    monthlyIncome: number | null;
    farmSizeAcres: number | null;
    contract: File[];
  };

export function clientValues(client: Partial<Client>): ClientValues {
  return {
    ...textsOf(TEXTS, client),
    nationalIdType: client.nationalIdType || 'nida',
    monthlyIncome: client.monthlyIncome ?? null,
    farmSizeAcres: client.farmSizeAcres ?? null,
    photo: null,
    idFront: null,
    idBack: null,
    contract: [],
  };
}

export function clientInput(values: ClientValues): ClientInput {
  const phones = clearableTexts(OPTIONAL_PHONES, values);
  for (const name of OPTIONAL_PHONES) phones[name] &&= tanzanianPhone(values[name]);
  return {
    ...clearableTexts(OPTIONAL_TEXTS, { ...values, email: values.email.toLowerCase() }),
    ...phones,
    firstName: values.firstName.trim(),
    lastName: values.lastName.trim(),
    phoneNumber: tanzanianPhone(values.phoneNumber),
    branchId: values.branchId || undefined,
    monthlyIncome: values.monthlyIncome,
    farmSizeAcres: values.farmSizeAcres,
  };
}

type WorkSection = 'business' | 'government' | 'employer' | 'farm';

const WORK_SECTIONS: Partial<Record<string, WorkSection>> = {
  business_owner: 'business',
  self_employed: 'business',
  government_employee: 'government',
  private_employee: 'employer',
  employed: 'employer',
  farmer: 'farm',
};

export const workSectionOf = (employmentStatus: string) => WORK_SECTIONS[employmentStatus];
