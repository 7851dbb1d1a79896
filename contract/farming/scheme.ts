import { toAmount } from '../money.ts';
import { listedWord, RECOVERY_TYPES } from './scheme-words.ts';

export const ACTION_TYPES = [
  'new-farmer',
  'farmer-update',
  'contract',
  'contract-update',
  'visit',
  'visit-update',
  'inputs',
  'intake',
  'intake-grade',
  'settlement',
  'dispute-resolve',
] as const;
export type ActionType = (typeof ACTION_TYPES)[number];

/** A form's filled fields, by their English labels. */
export type Details = Record<string, string>;

/** Any field may be missing from a record: it is then read from the details of the form that made it. */
export interface SchemeRecord {
  id?: string;
  recordId?: string;
  farmerId?: string;
  farmerName?: string;
  details?: Details;
  createdAt?: string;
}

export interface Farmer extends SchemeRecord {
  name?: string;
  phoneNumber?: string;
  phone?: string;
  region?: string;
  crop?: string;
  kycStatus?: string;
  paymentMethod?: string;
  note?: string;
}

export interface Contract extends SchemeRecord {
  contractId?: string;
  plotLabel?: string;
  crop?: string;
  status?: string;
  targetOutput?: number;
  unit?: string;
  pricePerUnit?: number;
  pricingRule?: string;
  recoveryRule?: string;
  dueDate?: string;
  harvestDate?: string;
}

export interface InputIssue extends SchemeRecord {
  inputId?: string;
  inputType?: string;
  quantity?: number;
  unit?: string;
  /** Of one unit, as is `unitCost`. */
  valueTsh?: number;
  unitCost?: number;
  recoveryType?: string;
  /** How much of its worth settlements have deducted. */
  recovered?: number;
  acknowledgment?: string;
}

export interface Visit extends SchemeRecord {
  visitId?: string;
  plotLabel?: string;
  stageObserved?: string;
  nextFollowUp?: string;
}

export interface Intake extends SchemeRecord {
  intakeId?: string;
  crop?: string;
  status?: string;
  grossWeight?: number;
  acceptedWeight?: number;
  rejectWeight?: number;
  grade?: string;
}

export type SettlementStatus = 'pending_review' | 'approved' | 'paid' | 'dispute' | 'void';

export interface Settlement extends SchemeRecord {
  settlementId?: string;
  intakeId?: string;
  status?: string;
  /** What the accepted weight is worth at the contract's price; 0 where the contract names none. */
  worth?: number;
  grossAmount?: number;
  /** The inputs that were deducted, and how much of each. */
  recoveries?: { inputId: string; amount: number }[];
  recoveredAmount?: number;
  netPayable?: number;
  paidAt?: string;
}

export const detail = ({ details }: SchemeRecord, key: string) => details?.[key] ?? '';

export const farmerNameOf = (record: SchemeRecord) =>
  record.farmerName || detail(record, 'Farmer') || detail(record, 'farmerName');

export const farmerIdOf = (record: SchemeRecord) => record.farmerId || detail(record, 'farmerId');

export const contractedQuantity = (contract: Contract) =>
  toAmount(contract.targetOutput || detail(contract, 'Expected output'));

export const contractPrice = (contract: Contract) =>
  toAmount(contract.pricePerUnit || detail(contract, 'Price per unit'));

export const contractDueDate = (contract: Contract) =>
  contract.dueDate || detail(contract, 'Due date') || contract.harvestDate || detail(contract, 'Harvest date');

export const issuedAt = (input: InputIssue) => detail(input, 'Date') || input.createdAt || detail(input, 'Issued at');

export const issuedQuantity = (input: InputIssue) => toAmount(input.quantity ?? detail(input, 'Quantity'));

/** An issue without a quantity counts as one unit. */
export const issuedValue = (input: InputIssue) =>
  toAmount(input.valueTsh || input.unitCost || detail(input, 'Unit cost')) * (issuedQuantity(input) || 1);

export const recoveryTypeOf = (input: InputIssue) => input.recoveryType || detail(input, 'Recovery type');

/** "Non-recoverable" and "No recovery" hold the word too, and must not be taken from the farmer's pay. */
export function isRecoverableType(recoveryType: string): boolean {
  const type = listedWord(RECOVERY_TYPES, recoveryType);
  return /recover/i.test(type) && !/\b(no|non|not|un)[\s-]*recover/i.test(type);
}

export const isRecoverable = (input: InputIssue) => isRecoverableType(recoveryTypeOf(input));
