import { poll } from '#core/time/polling.ts';
import { loadData } from '#features/financial-data/snapshot.ts';

const REFRESH_EVERY_MS = 60_000;

/** Follows postings made elsewhere. A ledger that has not changed, or cannot be read, leaves the page alone. */
export function watchLedger(announceChange: () => void): void {
  let known: string | undefined;

  async function look() {
    const { failure, trialBalance, profitLoss, balanceSheet } = await loadData(true);
    if (failure) return;
    const fingerprint = JSON.stringify([trialBalance.rows, profitLoss, balanceSheet]);
    if (known !== undefined && known !== fingerprint) announceChange();
    known = fingerprint;
  }
  void poll(look, { everyMs: REFRESH_EVERY_MS });
}
