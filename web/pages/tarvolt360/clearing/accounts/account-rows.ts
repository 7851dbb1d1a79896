import { ledgerBalance, stands } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingJob, ClientLedgerEntry } from '#contract/fleet/clearing/clearing-records.ts';
import { sumBy } from '#contract/money.ts';
import { isActiveJob } from '../jobs/job-rules.ts';

/** Those who owe most come first. The name is empty for what belongs to no client. */
export function clearingClients(jobs: readonly ClearingJob[], ledger: readonly ClientLedgerEntry[]) {
  const jobsOf = Map.groupBy(jobs, (job) => job.clientName ?? '');
  const entriesOf = Map.groupBy(ledger.filter(stands), (entry) => entry.clientName ?? '');
  return [...new Set([...jobsOf.keys(), ...entriesOf.keys()])]
    .map((name) => {
      const [own, entries] = [jobsOf.get(name) ?? [], entriesOf.get(name) ?? []];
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
  const byAgent = Map.groupBy(
    jobs,
    (job) => job.clearingAgent || job.assignedOfficerName || job.assignedClearingOfficerName || '',
  );
  byAgent.delete('');
  return Array.from(byAgent, ([name, own]) => {
    const charge = sumBy(own, (job) => job.chargeAmount);
    const completed = own.filter((job) => job.status === 'completed').length;
    return { name, jobs: own.length, completed, charge, avgCharge: Math.round(charge / own.length) };
  });
}
