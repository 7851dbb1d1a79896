/*
 * Keeps the dashboard's figures together with the branch they are narrowed to. The branch lives in
 * a signal and in storage, and each read of the dashboard takes it from the signal. A read can
 * also correct the choice, when the remembered branch no longer appears in the reply.
 */
import { signal } from '@preact/signals';
import type { Dashboard } from '#contract/microfinance/reports/portfolio.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { readChoice, writeChoice } from '#core/storage/storage.ts';
import { lendingData } from '../lending-data.ts';

const BRANCH_KEY = 'mf.dashBranch';

/** The one branch that the figures are about; empty for all. */
export const branchView = signal(readChoice(BRANCH_KEY) ?? '');

/**
 * Empty means all branches and is stored as `null`, so no empty choice is written.
 */
function rememberBranch(branchId: string): void {
  branchView.value = branchId;
  writeChoice(BRANCH_KEY, branchId || null);
}

async function readDashboard() {
  // `peek` reads the signal without subscribing whatever runs this to it; reloading is left to
  // `viewBranch`.
  const branchId = branchView.peek();
  const reply = await lendingData.call('GET /mf/dashboard', { query: { branchId } });
  // The empty lists come before the spread, so they stand in just for lists that the reply leaves
  // out.
  const result = mapResult(reply, (data): Dashboard => ({
    trend: [],
    branches: [],
    approved: [],
    pending: [],
    ...data,
  }));
  const isGone = result.ok && !result.data.branches.some((row) => row.branchId === branchId);
  // If `b7` is remembered but the reply lists `b1` and `b2`, the choice falls back to all. The
  // second `peek` guards a late reply: had the user moved on to `b2` meanwhile, that newer choice
  // stays.
  if (isGone && branchId && branchId === branchView.peek()) rememberBranch('');
  return result;
}

export const dashboard = follow(createResource(readDashboard), '/mf/dashboard');

/**
 * The branch must be set before the reload, because `readDashboard` takes it from the signal.
 */
export function viewBranch(branchId: string): void {
  rememberBranch(branchId);
  void dashboard.reload();
}
