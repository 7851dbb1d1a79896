/*
 * Describes which details of a borrower are accepted, at registration and at a later edit.
 * Registration demands a first name, a last name and a phone number. The shape for edits is built
 * from the one for registration, so a field added there can be edited as well, and it adds
 * compliance, consent and document fields.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { emailAddress, longText, requiredName, shortText } from '#contract/field-shapes.ts';
import { clearableAmount, clearableDay, clearableText, phoneNumber, withAnyReason } from '../input-shapes.ts';

/**
 * May be absent or null, but a number that is given must meet the same rules as the main one.
 */
const clearablePhone = v.nullish(phoneNumber);
/**
 * Null or absent stays distinct from false, so a question nobody has answered does not read as a
 * no.
 */
const clearableSwitch = v.nullish(v.boolean());

/**
 * Valibot's object drops keys that are not listed, so a new client field must be added here or it
 * is lost in parsing without an error.
 */
export const clientInput = v.object({
  firstName: requiredName(inBoth(['First name is required.', 'Jina la kwanza linahitajika.'])),
  middleName: clearableText,
  lastName: requiredName(inBoth(['Last name is required.', 'Jina la mwisho linahitajika.'])),
  gender: clearableText,
  dateOfBirth: clearableDay,
  maritalStatus: clearableText,
  spouseName: clearableText,
  nationalIdType: clearableText,
  nationalId: clearableText,
  nationalIdExpiry: clearableDay,
  branchId: v.optional(shortText),
  loanOfficerUserId: clearableText,

  phoneNumber,
  email: v.nullish(v.pipe(emailAddress, v.toLowerCase())),
  alternatePhone: clearablePhone,
  employerPhone: clearablePhone,
  mobileMoneyNumber: clearablePhone,
  region: clearableText,
  district: clearableText,
  ward: clearableText,
  village: clearableText,
  kitongoji: clearableText,
  postcode: clearableText,

  employmentStatus: clearableText,
  occupation: clearableText,
  employerName: clearableText,
  employeeNumber: clearableText,
  checkNumber: clearableText,
  businessName: clearableText,
  businessType: clearableText,
  businessLicenseNumber: clearableText,
  businessLicenseExpiry: clearableDay,
  farmProduce: clearableText,
  farmSizeAcres: clearableAmount,
  monthlyIncome: clearableAmount,

  nextOfKinName: clearableText,
  nextOfKinRelationship: clearableText,
  nextOfKinPhone: clearablePhone,
  nextOfKinAddress: clearableText,
  nextOfKinId: clearableText,
});

/**
 * All five keys are required in each entry, and one faulty entry fails the whole list.
 */
const customField = v.object({
  key: shortText,
  label: requiredName(),
  value: longText,
  updatedAt: shortText,
  updatedBy: shortText,
});

/**
 * Partial makes the required names and phone number optional, yet a value that is sent must still
 * meet its rule. Status accepts active alone, so an edit in this shape cannot blacklist or close a
 * client. The spread comes first, so a key repeated below it would replace the registration rule.
 */
export const clientChanges = v.object({
  ...v.partial(clientInput).entries,
  ...withAnyReason,
  status: v.optional(v.literal('active')),
  /** An address, or a camera photo as a data URL. */
  photoUrl: v.nullish(v.string()),
  employmentContractUrl: v.nullish(longText),

  bankStandingOrderStatus: clearableText,
  bankStandingOrderEffectiveDate: clearableDay,
  amlStatus: clearableText,
  amlLastCheckedAt: clearableDay,
  sanctionsScreenedAt: clearableDay,
  sanctionsScreenedList: clearableText,
  isPep: clearableSwitch,
  sourceOfFunds: clearableText,
  crbConsentGiven: clearableSwitch,
  crbConsentAt: clearableDay,
  dataPrivacyConsentGiven: clearableSwitch,
  dataPrivacyConsentAt: clearableDay,
  kycReviewedAt: clearableDay,
  kycReviewedBy: clearableText,
  complianceCustomFields: v.nullish(v.array(customField)),
});
