/*
 * Carries a client's details between the record, the form and the request, and asks the server
 * whether an email address receives mail. kycValues fills the form, with blanks where the record
 * has nothing; kycInput goes the other way, emptying answers that the chosen statuses rule out
 * before it tidies the rest. The lists of names drive both directions as well as the type, so a
 * text added to a list is covered throughout.
 */
import { tanzanianPhone } from '#contract/microfinance/clients/identity.ts';
import type { KycInput } from '#contract/microfinance/portal/borrower-portal.ts';
import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { employmentStatuses } from '../client-terms.ts';
import { clearableTexts, textsOf } from '../form-values.ts';

const EMAIL_CHECK_MS = 10_000;

const publicData = createModuleData();

const OPTIONAL_TEXTS = [
  'middleName',
  'gender',
  'dateOfBirth',
  'maritalStatus',
  'spouseName',
  'nationalIdType',
  'nationalId',
  'nationalIdExpiry',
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

/**
 * Kept apart from the other texts because kycInput also passes these through tanzanianPhone.
 */
const OPTIONAL_PHONES = ['alternatePhone', 'employerPhone', 'mobileMoneyNumber', 'nextOfKinPhone'] as const;
const TEXTS = [...OPTIONAL_TEXTS, ...OPTIONAL_PHONES, 'firstName', 'lastName', 'phoneNumber'] as const;

/** What staff and borrowers alike fill in about a client. */
export type KycValues = Record<(typeof TEXTS)[number], string> &
  Record<'monthlyIncome' | 'farmSizeAcres', number | null>;

/**
 * The ID type falls back to 'nida' even when it is an empty string, whereas a farm size of 0 is
 * kept, since only null or undefined becomes null.
 */
export function kycValues(client: Partial<KycInput>): KycValues {
  return {
    ...textsOf(TEXTS, client),
    nationalIdType: client.nationalIdType || 'nida',
    monthlyIncome: client.monthlyIncome ?? null,
    farmSizeAcres: client.farmSizeAcres ?? null,
  };
}

export type WorkSection = 'business' | 'government' | 'employer' | 'farm';

/**
 * A status that is not listed, such as 'unemployed', has no section.
 */
const WORK_SECTIONS: Partial<Record<string, WorkSection>> = {
  business_owner: 'business',
  self_employed: 'business',
  government_employee: 'government',
  private_employee: 'employer',
  employed: 'employer',
  farmer: 'farm',
};

export const workSectionOf = (employmentStatus: string) => WORK_SECTIONS[employmentStatus];

/** What borrowers are asked: a civil servant also names the employer, and a farmer the business. */
export function workSectionsOf(employmentStatus: string): WorkSection[] {
  // So 'government_employee' gives employer and government, 'farmer' gives business and farm,
  // 'employed' gives employer alone, and 'unemployed' or a blank gives an empty list.
  const section = workSectionOf(employmentStatus);
  if (section === 'government') return ['employer', section];
  if (section === 'farm') return ['business', section];
  return section ? [section] : [];
}

/**
 * The employer's name stands under two sections, so it survives a move from private to government
 * work.
 */
const WORK_FIELDS: Record<WorkSection, (keyof KycValues)[]> = {
  business: ['businessName', 'businessType', 'businessLicenseNumber', 'businessLicenseExpiry'],
  government: ['employerName', 'checkNumber'],
  employer: ['employerName', 'employeeNumber', 'employerPhone'],
  farm: ['farmProduce', 'farmSizeAcres'],
};

/** A former employer or spouse has no box any more in which to remove it. */
function withoutFormer(values: KycValues, sections: readonly WorkSection[]): KycValues {
  const { employmentStatus, maritalStatus } = values;
  const kept = sections.flatMap((section) => WORK_FIELDS[section]);
  // Only a known status may clear work answers. A blank or unfamiliar one says nothing about them,
  // so they all stay, while 'unemployed' is known and has no sections, so they all go.
  const ofWork = employmentStatuses.values.some((status) => status === employmentStatus)
    ? Object.values(WORK_FIELDS).flat()
    : [];
  const former = ofWork.filter((name) => !kept.includes(name));
  if (maritalStatus && maritalStatus !== 'married') former.push('spouseName');
  // An empty form supplies the right blank for each name: null for the farm size, an empty string
  // for the texts.
  const empty = kycValues({});
  return { ...values, ...Object.fromEntries(former.map((name) => [name, empty[name]])) };
}

/** `sections` are those whose answers belong to the chosen employment status. */
export function kycInput(typed: KycValues, sections = workSectionsOf(typed.employmentStatus)): KycInput {
  const values = withoutFormer(typed, sections);
  const phones = clearableTexts(OPTIONAL_PHONES, values);
  // Blank phones are already null by now and stay so; only those with text are rewritten.
  for (const name of OPTIONAL_PHONES) phones[name] &&= tanzanianPhone(values[name]);
  return {
    ...clearableTexts(OPTIONAL_TEXTS, { ...values, email: values.email.toLowerCase() }),
    ...phones,
    firstName: values.firstName.trim(),
    lastName: values.lastName.trim(),
    phoneNumber: tanzanianPhone(values.phoneNumber),
    monthlyIncome: values.monthlyIncome,
    farmSizeAcres: values.farmSizeAcres,
  };
}

/** Undefined when nobody could say. An address that has an account here does receive mail. */
export async function receivesMail(email: string): Promise<boolean | undefined> {
  const signal = AbortSignal.timeout(EMAIL_CHECK_MS);
  const check = await publicData.call('GET /auth/validate-email', { query: { email }, signal });
  // A successful reply counts as yes unless it says otherwise, and 'taken' is a yes too.
  if (check.ok) return check.data.ok !== false || check.data.reason === 'taken';
  const { detail, message, error } = check.data;
  // Only this wording counts as a no. Any other failed reply leaves the question open.
  return [detail, message, error].some((text) => /cannot receive mail/i.test(String(text))) ? false : undefined;
}

export const deadEmailText = () =>
  lang(
    'This email address does not exist or cannot receive mail. Please use a real, working email address.',
    'Barua pepe hii haipo au haiwezi kupokea ujumbe. Tafadhali tumia barua pepe halisi inayofanya kazi.',
  );

/** A checker that cannot be reached never blocks a save. */
export async function deadEmail({ email }: KycInput): Promise<string | undefined> {
  // Compared strictly with false, so an undefined answer lets the save go on.
  return email && (await receivesMail(email)) === false ? deadEmailText() : undefined;
}
