/**
 * Gives the stored shapes of the rental records and enters each in the shared `RecordFields` map
 * under its type name. A record's own id is required, while the other fields are optional, so
 * readers must cope with gaps. Records point to one another by plain ids such as `bookingId`, and
 * nothing in these types ensures that the other record exists.
 */
export interface RentalBooking {
  bookingId: string;
  bookingNumber?: string;
  customerId?: string;
  customerName?: string;
  phone?: string;
  email?: string;
  vehicleId?: string;
  rentalType?: string;
  pickupAt?: string;
  returnAt?: string;
  /** When it was due back, once a late return has moved `returnAt`. */
  agreedReturnAt?: string;
  rateAmount?: number;
  totalAmount?: number;
  depositAmount?: number;
  depositMethod?: string;
  insuranceCoverage?: string;
  coverageVerified?: boolean;
  notes?: string;
  status?: string;
}

/**
 * Gaps carry meaning when `rateOf` picks a plan. Without `vehicleId` the plan is general, without
 * `rentalType` it fits any type asked for, and without `status` it still counts as offered, since
 * only `inactive` rules it out.
 */
export interface RentalRatePlan {
  ratePlanId: string;
  name?: string;
  vehicleId?: string;
  vehicleType?: string;
  rentalType?: string;
  dailyRate?: number;
  depositAmount?: number;
  status?: string;
}

export interface RentalKycDocument {
  kycDocumentId: string;
  customerId?: string;
  customerName?: string;
  bookingId?: string;
  documentType?: string;
  documentNumber?: string;
  expiryDate?: string;
  documentRef?: string;
  verificationStatus?: string;
}

export interface RentalContract {
  rentalContractId: string;
  contractNumber?: string;
  bookingId?: string;
  terms?: string;
  signedByName?: string;
  signedAt?: string;
  status?: string;
}

export interface RentalDeposit {
  rentalDepositId: string;
  bookingId?: string;
  amount?: number;
  method?: string;
  paymentRef?: string;
  checkoutSessionId?: string;
  /** The customer advance that holds the money in the books. */
  advanceId?: string;
  /** What of it is left, once it has been paid. */
  heldAmount?: number;
  status?: string;
}

export interface RentalExtra {
  rentalExtraId: string;
  bookingId?: string;
  name?: string;
  quantity?: number;
  unitAmount?: number;
  totalAmount?: number;
  status?: string;
}

export interface DamageZone {
  zone?: string;
  /** `none` when undamaged, and absent when not assessed. */
  severity?: string;
  note?: string;
  photoRef?: string;
}

/**
 * The link shared by checks, damage and claims. Both ids are optional because damage or a claim
 * may be entered without a booking.
 */
interface OfHire {
  bookingId?: string;
  vehicleId?: string;
}

export interface RentalDamageMap extends OfHire {
  rentalDamageMapId: string;
  checkType?: string;
  zones?: DamageZone[];
  completedAt?: string;
}

/**
 * What handover and return have in common. Each adds an id under its own name, so the two aren't
 * interchangeable as types.
 */
export interface VehicleCheck extends OfHire {
  mileage?: number;
  fuelLevel?: string;
  exteriorCondition?: string;
  interiorCondition?: string;
  photoRefs?: string[];
}

export interface HandoverCheck extends VehicleCheck {
  handoverCheckId: string;
}

export interface ReturnCheck extends VehicleCheck {
  returnCheckId: string;
  returnedAt?: string;
}

export interface DamageRecord extends OfHire {
  damageId: string;
  description?: string;
  severity?: string;
  estimatedChargeAmount?: number;
  customerChargeAmount?: number;
  photoRefs?: string[];
  status?: string;
}

export interface InsuranceClaim extends OfHire {
  insuranceClaimId: string;
  clearingJobId?: string;
  claimType?: string;
  insurer?: string;
  policyNumber?: string;
  referenceNumber?: string;
  claimAmount?: number;
  deductibleAmount?: number;
  settledAmount?: number;
  status?: string;
}

/**
 * Declaration merging adds these keys to the interface in the other module. If the same key were
 * declared there with a different type, compilation would fail.
 */
declare module '#contract/fleet/record-types.ts' {
  interface RecordFields {
    insurance_claim: InsuranceClaim;
    rental_booking: RentalBooking;
    rental_rate_plan: RentalRatePlan;
    rental_kyc_document: RentalKycDocument;
    rental_contract: RentalContract;
    rental_deposit: RentalDeposit;
    rental_extra: RentalExtra;
    rental_damage_map: RentalDamageMap;
    handover_check: HandoverCheck;
    return_check: ReturnCheck;
    damage_record: DamageRecord;
  }
}
