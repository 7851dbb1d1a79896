import { today } from '#contract/calendar-day.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { withQuery, type Query } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import type { DownloadType } from '#features/business-overview/downloads-panel.tsx';
import { loadData } from '#features/financial-data/snapshot.ts';
import { exportCSV } from '#features/financial-data/statement-export.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';

const AS_CSV = { limit: 1000, format: 'csv' };

async function saveStatement(kind: 'pnl' | 'bs'): Promise<void> {
  const snapshot = await loadData();
  if (snapshot.failure) throw new Error('The books could not be read.');
  await exportCSV(kind, snapshot);
}

async function saveReply(type: DownloadType, path: string, query: Query = {}): Promise<void> {
  const response = await fetch(withQuery(path, { tenantId: tenantId(), ...query }));
  if (!response.ok) throw new Error(`The server answered ${response.status}.`);
  const statedType = /csv|json/.exec(response.headers.get('content-type') ?? '')?.[0];
  const day = today();
  await saveFile(await response.blob(), `${type}-report-${day}.${statedType ?? query.format ?? 'json'}`);
}

const DOWNLOADS: Record<DownloadType, (type: DownloadType) => Promise<void>> = {
  'profit-loss': () => saveStatement('pnl'),
  'balance-sheet': () => saveStatement('bs'),
  invoices: (type) => saveReply(type, '/api/accounting/invoices', AS_CSV),
  inventory: (type) => saveReply(type, '/api/inventory/items', AS_CSV),
  payroll: (type) => saveReply(type, '/api/hr-payroll/payroll-runs'),
  'tra-compliance': (type) => saveReply(type, '/api/tra-vfd/receipts', { format: 'csv' }),
};

export function exportReport(type: DownloadType): Promise<void> {
  return DOWNLOADS[type](type).catch(() =>
    vxAlert(lang('Export failed. Please try again.', 'Uhamishaji umeshindikana. Tafadhali jaribu tena.')),
  );
}
