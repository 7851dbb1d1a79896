import { signal } from '@preact/signals';
import type { Contract, InputIssue, Intake, Settlement, Visit } from '#contract/farming/scheme.ts';
import { joined } from '#core/requests/joined.ts';
import { companyData } from '#core/session/company-data.ts';
import { serverWorkers } from '../store/farm-view.ts';
import { realFarmers } from './farmer-rules.ts';

const listedFarmers = companyData.list('GET /contract-farming/farmers', 'farmers?');
export const contracts = companyData.list('GET /contract-farming/contracts', 'contracts?');
export const inputIssues = companyData.list('GET /contract-farming/input-issues', 'inputIssues?');
export const visits = companyData.list('GET /contract-farming/visits', 'visits?');
export const intakes = companyData.list('GET /contract-farming/intakes', 'intakes?');
export const settlements = companyData.list('GET /contract-farming/settlements', 'settlements?');

const farmerRecords = [contracts, inputIssues, visits, intakes, settlements];

export const farmers = joined([listedFarmers, ...farmerRecords], () =>
  realFarmers(
    listedFarmers.data ?? [],
    farmerRecords.flatMap((records) => records.data ?? []),
    serverWorkers.data ?? [],
  ),
);

/** Whom the dashboard's cards show. */
export const selectedFarmerId = signal('');

export const idOfContract = (contract: Contract) => contract.id || contract.contractId || '';
export const idOfInput = (input: InputIssue) =>
  input.id || input.inputId || input.recordId || `input-${inputIssues.data?.indexOf(input)}`;
export const idOfVisit = (visit: Visit) => visit.id || visit.visitId || '';
export const idOfIntake = (intake: Intake) => intake.id || intake.intakeId || intake.recordId || '';
export const idOfSettlement = (settlement: Settlement) =>
  settlement.id || settlement.settlementId || settlement.recordId || '';
