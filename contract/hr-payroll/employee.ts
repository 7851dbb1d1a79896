import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, longText, optionalDay, optionalLongText, requiredName } from '#contract/field-shapes.ts';

/** A web address or a raster picture's data URL; empty for none. */
export const photoAddress = v.pipe(
  v.string(),
  v.maxLength(2_000_000, inBoth(['The photo is too large.', 'Picha ni kubwa mno.'])),
  v.regex(
    /^$|^data:image\/(jpeg|png|webp);base64,|^https?:\/\/|^\/api\/media\//u,
    inBoth(['The photo is not a picture.', 'Faili hilo si picha.']),
  ),
);

export const employeeInput = v.object({
  fullName: requiredName(inBoth(['Full name is required.', 'Jina kamili linahitajika.'])),
  employeeNumber: optionalLongText,
  department: optionalLongText,
  jobTitle: optionalLongText,
  baseSalary: v.optional(amount, 0),
  status: v.optional(longText, 'active'),
  managerId: optionalLongText,
  photoUrl: v.optional(photoAddress),
  email: optionalLongText,
  phone: optionalLongText,
  nationalId: optionalLongText,
  paymentFrequency: optionalLongText,
  physicalAddress: optionalLongText,
  dateOfBirth: optionalDay,
  gender: optionalLongText,
  maritalStatus: optionalLongText,
  employmentType: optionalLongText,
  hiredAt: optionalDay,
  contractEndDate: optionalDay,
  bankName: optionalLongText,
  bankAccountNumber: optionalLongText,
  bankAccountName: optionalLongText,
  mobileMoneyProvider: optionalLongText,
  mobileMoneyNumber: optionalLongText,
  taxId: optionalLongText,
  nssfMemberNumber: optionalLongText,
  wcfMemberNumber: optionalLongText,
  nhifMember: v.optional(v.boolean()),
  nhifMemberNumber: optionalLongText,
  heslbBeneficiary: v.optional(v.boolean()),
  emergencyContactName: optionalLongText,
  emergencyContactPhone: optionalLongText,
  branchId: optionalLongText,
});

export type EmployeeInput = v.InferOutput<typeof employeeInput>;

export interface Employee extends EmployeeInput {
  employeeId: string;
  employeeNumber: string;
  /** The portal login. Only the server links one. */
  userId?: string;
  /** What older records have in place of `jobTitle`. */
  position?: string;
  createdAt?: string;
}

/** A record about one employee. The name is kept with it, so that it outlives the employee's own record. */
export interface OfEmployee {
  employeeId: string;
  employeeName: string;
}
