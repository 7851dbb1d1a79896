/*
 * Keeps the scheme's server lists in one place and builds the farmers from several of them. The
 * joined farmers draw on the listed farmers, the records of the other five lists and the server's
 * workers. The naming helpers read those joined farmers, so what they return can change as the
 * lists load.
 */
import { signal } from '@preact/signals';
import {
  type Contract,
  farmerIdOf,
  farmerNameOf,
  type InputIssue,
  type Intake,
  type SchemeRecord,
  type Settlement,
  type Visit,
} from '#contract/farming/scheme.ts';
import { isSameName } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { joined } from '#core/requests/joined.ts';
import { companyData } from '#core/session/company-data.ts';
import { serverWorkers } from '../store/farm-view.ts';
import { realFarmers } from './farmer-rules.ts';

export const listedFarmers = companyData.list('GET /contract-farming/farmers', 'farmers?');
export const contracts = companyData.list('GET /contract-farming/contracts', 'contracts?');
export const inputIssues = companyData.list('GET /contract-farming/input-issues', 'inputIssues?');
export const visits = companyData.list('GET /contract-farming/visits', 'visits?');
export const intakes = companyData.list('GET /contract-farming/intakes', 'intakes?');
export const settlements = companyData.list('GET /contract-farming/settlements', 'settlements?');

/**
 * Must stand above farmers, which hands this array to joined as soon as the module runs.
 */
const farmerRecords = [contracts, inputIssues, visits, intakes, settlements];

export const farmers = joined(
  [listedFarmers],
  () =>
    realFarmers(
      listedFarmers.data ?? [],
      farmerRecords.flatMap((records) => records.data ?? []),
      serverWorkers.data ?? [],
    ),
  farmerRecords,
);

/** What a form names a farmer by: the name, or the number where several have it. */
export function referenceTo(named: SchemeRecord & { name?: string }): string {
  const name = named.name ?? farmerNameOf(named);
  const namesakes = farmers.data?.filter((farmer) => isSameName(farmer.name, name)) ?? [];
  // Two or more farmers of the same name bring in the number. A record that carries no number
  // keeps the plain name, and so does any record while the farmers are not loaded.
  return (namesakes.length > 1 && (farmerIdOf(named) || (named.name && named.id))) || name;
}

/** For lists and lines: a namesake's number stands beside the name. */
export function farmerShown(record: SchemeRecord): string {
  const name = farmerNameOf(record);
  // Without a name the lookup is skipped: the reference is then empty too, equals the name, and
  // the empty name is returned.
  const reference = name && referenceTo(record);
  return reference === name ? name : dotted(name, reference);
}

/** Whom the dashboard's cards show. */
export const selectedFarmerId = signal('');

export const idOfContract = (contract: Contract) => contract.id || contract.contractId || '';
/**
 * An input without any id is called by its place in the list: the third one is input-2. indexOf
 * compares by identity, so pass the object from inputIssues itself, not a copy.
 */
export const idOfInput = (input: InputIssue) =>
  input.id || input.inputId || input.recordId || `input-${inputIssues.data?.indexOf(input)}`;
export const idOfVisit = (visit: Visit) => visit.id || visit.visitId || '';
export const idOfIntake = (intake: Intake) => intake.id || intake.intakeId || intake.recordId || '';
export const idOfSettlement = (settlement: Settlement) =>
  settlement.id || settlement.settlementId || settlement.recordId || '';
