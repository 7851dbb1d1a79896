import type {
  Contract,
  Details,
  Farmer,
  InputIssue,
  Intake,
  Settlement,
  SettlementStatus,
  Visit,
} from '#contract/farming/scheme.ts';
import type { Noun, TableWords } from '#contract/record-names.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** A record's id is its number, as `CTR-0007`, which people read out and type as a reference. */
interface OfFarmer {
  id: string;
  farmerId: string;
  farmerName: string;
  details: Details;
}

export type FarmerRecord = Farmer & { id: string; farmerId: string; name: string };
export type ContractRecord = Contract &
  OfFarmer & { status: string; crop: string; targetOutput: number; pricePerUnit: number };
export type InputRecord = InputIssue &
  OfFarmer & {
    inputType: string;
    quantity: number;
    /** What the stock was carried at, and how much of that settlements have taken back. */
    cost: number;
    recovered: number;
  };
export type VisitRecord = Visit & OfFarmer & { issueFlag?: string; notes?: string };
export type IntakeRecord = Intake &
  OfFarmer & {
    /** `void` with its settlement: the contract expects the harvest again. */
    status: 'received' | 'graded' | 'void';
    crop: string;
    grossWeight: number;
    contractId?: string;
    /** What was agreed for it, where the contract's price has changed since it was graded. */
    pricePerUnit?: number;
    itemId?: string;
    /** The stock movement that took the accepted weight in. */
    movementId?: string;
  };
export type SettlementRecord = Settlement &
  OfFarmer & {
    status: SettlementStatus;
    intakeId: string;
    branchId?: string;
    /** The account that the farmer was paid from. */
    paidFrom?: string;
    grossAmount: number;
    recoveredAmount: number;
    netPayable: number;
    recoveries: { inputId: string; amount: number }[];
  };

function numbered<Row extends { id: string }>(name: TableWords, noun: Noun, byBranch = false) {
  const module = 'contract_farming';
  return defineCollection<Row, 'id'>({ name: `farming-${name}`, module, noun, idField: 'id', byBranch });
}

export const farmers = numbered<FarmerRecord>('farmers', 'farmer');
export const contracts = numbered<ContractRecord>('contracts', 'contract');
export const inputIssues = numbered<InputRecord>('input-issues', 'input issue');
export const visits = numbered<VisitRecord>('visits', 'visit');
export const intakes = numbered<IntakeRecord>('intakes', 'intake');
export const settlements = numbered<SettlementRecord>('settlements', 'settlement', true);
