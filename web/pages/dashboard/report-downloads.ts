/*
 * Runs the dashboard's downloads, either by building a financial statement from the loaded books
 * or by saving a list as the server sends it. A table maps each download type to its way of
 * saving, and exportReport looks the type up there. The steps report trouble by throwing, and
 * exportReport turns every such rejection into one alert.
 */
import { today } from '#contract/calendar-day.ts';
import { fetchFile } from '#core/files/fetch-file.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { addressOf } from '#core/requests/call.ts';
import { tenantId } from '#core/session/session-store.ts';
import { branchOnPaper, EVERY_BRANCH, stemOnPaper } from '#features/branch-select.tsx';
import type { DownloadType } from '#features/business-overview/downloads-panel.tsx';
import { loadData } from '#features/financial-data/snapshot.ts';
import { exportCSV } from '#features/financial-data/statement-export.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';

async function saveStatement(kind: 'pnl' | 'bs'): Promise<void> {
  const snapshot = await loadData();
  // A failed load comes back as a value and not as a rejection, so it has to be thrown to reach
  // the alert.
  if (snapshot.failure) throw new Error('The books could not be read.');
  await exportCSV(kind, snapshot);
}

/** Saves a list as the server writes it: as CSV where it can. */
async function saveReply(type: DownloadType, address: string, headers?: typeof EVERY_BRANCH): Promise<void> {
  const reply = await fetchFile(address, headers);
  if (!reply.ok) throw new Error(`The server answered ${reply.status}.`);
  // The type of the reply decides first: text/csv gives csv and application/json gives json. If it
  // names neither, the format asked for in the address decides.
  const extension = /csv|json/.exec(reply.data.type)?.[0] ?? (address.includes('format=csv') ? 'csv' : 'json');
  await saveFile(reply.data, `${stemOnPaper(`${type}-report`, branchOnPaper(headers && ''))}-${today()}.${extension}`);
}

const ofCompany = () => ({ tenantId: tenantId() });
const asCsv = () => ({ ...ofCompany(), format: 'csv' }) as const;

/**
 * The Record type makes the compiler demand an entry for each download type.
 */
const DOWNLOADS: Record<DownloadType, (type: DownloadType) => Promise<void>> = {
  'profit-loss': () => saveStatement('pnl'),
  'balance-sheet': () => saveStatement('bs'),
  invoices: (type) => saveReply(type, addressOf('GET /accounting/invoices', { query: asCsv() })),
  inventory: (type) => saveReply(type, addressOf('GET /inventory/items', { query: asCsv() })),
  // Asked for without a format, so the file is named json unless the reply says that it is CSV.
  payroll: (type) => saveReply(type, addressOf('GET /hr-payroll/payroll-runs', { query: ofCompany() }), EVERY_BRANCH),
  'tra-compliance': (type) => saveReply(type, addressOf('GET /tra-vfd/receipts', { query: asCsv() }), EVERY_BRANCH),
};

export function exportReport(type: DownloadType): Promise<void> {
  // The rejection ends here, so a caller cannot tell a failed export from a finished one.
  return DOWNLOADS[type](type).catch(() =>
    vxAlert(lang('Export failed. Please try again.', 'Imeshindwa kuhamisha. Tafadhali jaribu tena.')),
  );
}
