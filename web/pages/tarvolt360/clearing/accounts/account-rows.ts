/*
 * Sums up clearing jobs and ledger entries into one row per client or per agent. Nothing is
 * stored: the rows are worked out from the records passed in. Names are the only link between
 * jobs, entries and clients, so they are compared through the shared name rules.
 */
import { ledgerBalance, stands } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingJob, ClientLedgerEntry } from '#contract/fleet/clearing/clearing-records.ts';
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import { sumBy } from '#contract/money.ts';
import { groupByName, isSameName, nameKey } from '#contract/name-key.ts';
import { isActiveJob } from '../jobs/job-rules.ts';

/** Those who owe most come first. The name is empty for what belongs to no client. */
export function clearingClients(jobs: readonly ClearingJob[], ledger: readonly ClientLedgerEntry[]) {
  const entriesOf = Map.groupBy(ledger.filter(stands), (entry) => nameKey(entry.clientName));
  return groupByName<ClearingJob | ClientLedgerEntry>([...jobs, ...ledger.filter(stands)], (one) => one.clientName)
    .map(([name]) => {
      // Names come from all jobs, but only counted ones are added up, so a client can have a row
      // with 0 jobs.
      const own = jobs.filter((job) => isCounted(job) && isSameName(job.clientName, name));
      const entries = entriesOf.get(nameKey(name)) ?? [];
      return {
        name,
        jobs: own.length,
        open: own.filter(isActiveJob).length,
        debits: sumBy(entries, (entry) => entry.debitAmount),
        disbursements: sumBy(entries, (entry) => (entry.entryType === 'disbursement' ? entry.debitAmount : 0)),
        balance: ledgerBalance(entries),
      };
    })
    .toSorted((one, other) => other.balance - one.balance);
}

export function clearingAgents(jobs: readonly ClearingJob[]) {
  // The first name that is not empty gets the job.
  const byAgent = groupByName(
    jobs.filter(isCounted),
    (job) => job.clearingAgent || job.assignedOfficerName || job.assignedClearingOfficerName,
  );
  // Jobs without any of the three names form a nameless group, dropped here.
  return byAgent
    .filter(([name]) => name)
    .map(([name, own]) => {
      // A group has at least one job, so the division is never by zero: 100 over 3 jobs gives 33.
      const charge = sumBy(own, (job) => job.chargeAmount);
      const completed = own.filter((job) => job.status === 'completed').length;
      return { name, jobs: own.length, completed, charge, avgCharge: Math.round(charge / own.length) };
    });
}
