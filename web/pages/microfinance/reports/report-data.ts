import { joined } from '#core/requests/joined.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { branches } from '#core/session/locations.ts';
import { tenantId } from '#core/session/session-store.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { readBranchBook } from '../branch-book.ts';
import { applications, clients, errorAndReason, loans, payments, products } from '../lending-data.ts';
import { type ReportData, reportData } from './report-records.ts';

const RECORDS_LIFETIME_MS = 300_000;
const NOTICE_AFTER_MS = 300;

/** Making, logging or sending a report changes no record, so the large lists stay as they are. */
export const reportRequests = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  changes: {
    '/mf/reports/access-log': ['/mf/reports/access-log'],
    '/mf/reports/email': [],
    '/mf/reports/generate': ['/mf/reports'],
    '/mf/forms': [],
    '/mf/bot-returns': ['/mf/bot-returns'],
  },
});

export const reportRecords = joined([clients, loans, payments, products, applications, branches, teamMembers], () =>
  reportData({
    clients: clients.data ?? [],
    loans: loans.data ?? [],
    payments: payments.data ?? [],
    products: products.data ?? [],
    applications: applications.data ?? [],
    branches: branches.data ?? [],
    users: teamMembers.data ?? [],
  }),
);

/** The page's lists hold what the top bar shows, so any other branch, or all of them, is read for the occasion. */
async function recordsCovering(branchId: string): Promise<Result<ReportData>> {
  reportRecords.renew(RECORDS_LIFETIME_MS);
  const records = await reportRecords.load();
  if (!records.ok || branchId === getActiveBranchId()) return records;
  return mapResult(await readBranchBook(branchId), (book) =>
    reportData({ ...records.data, ...book }, [...records.data.clients, ...book.clients]),
  );
}

/** With an empty id, of every branch. Says why when a list did not load: a report without it would show zeros. */
export async function loadReportData(branchId = getActiveBranchId()): Promise<ReportData | undefined> {
  const records = await recordsCovering(branchId);
  if (records.ok) return records.data;
  toast(failureText(records, errorAndReason()), 'error');
  return undefined;
}

export function logAccess(reportId: string, action: string, detail: Partial<Record<string, string>>): void {
  void reportRequests.call('POST /mf/reports/access-log', { body: { reportId, action, detail }, keepalive: true });
}

/** Says that work is under way, unless it is over at once. */
export function whilePreparing<Value>(message: string, work: Promise<Value>): Promise<Value> {
  const notice = setTimeout(() => toast(message, 'info'), NOTICE_AFTER_MS);
  return work.finally(() => clearTimeout(notice));
}
