/*
 * Gathers the actions that can be called on the connector page behind one set of names. The
 * functions defined here import their code when called, so a dialog or job module isn't loaded by
 * these wrappers until someone needs it. Each then passes its arguments on, with ids turned into
 * strings for the service, domain and client dialogs.
 */
import type { Id } from '#contract/hosting/billing.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export { showSection as switchTab } from '#core/page-navigation.ts';
export { openNewClientForm, openNewOrderModal, openPurgeDormantModal, showClient } from './frame/openers.ts';

/**
 * Kept as functions so the import starts at the call. Repeated calls get the same module instance,
 * so its state is shared between actions.
 */
const invoices = () => import('./invoices/invoice-actions.ts');
const jobs = () => import('./migrations/jobs.tsx');

export const syncCatalog = async () => (await import('./catalog/catalog.ts')).syncCatalog();
export const testConnection = async () => (await import('./settings/test-connection.ts')).testConnection();
export const loadDashboardStats = async () => (await import('./dashboard/stats.ts')).stats.refresh();
export const loadClients = async () => (await import('./clients/roster.ts')).roster.refresh();

/**
 * forDialog may give back nothing, hence the optional call. void drops what the dialog returns, so
 * the caller gets undefined and isn't told how it ended.
 */
export const openServiceModal = async (serviceId: Id) =>
  void (await forDialog(import('./services/service-dialog.tsx')))?.openServiceModal(String(serviceId));
export const openDomainModal = async (domainId: Id) =>
  void (await forDialog(import('./services/domain-dialog.tsx')))?.openDomainModal(String(domainId));
/**
 * Without a label, client 15 is shown as '#15'. The default replaces undefined only; an empty
 * label stays empty.
 */
export const openPurgeClientModal = async (clientId: Id, label = `#${clientId}`) =>
  void (await forDialog(import('./removal/purge-dialog.tsx')))?.openPurgeClientModal(String(clientId), label);
export const openDeleteClientModal = async (clientId: Id, label = `#${clientId}`) =>
  void (await forDialog(import('./removal/delete-dialog.tsx')))?.openDeleteClientModal(String(clientId), label);

export const cancelUnpaidInvoice = async (id: Id) => (await invoices()).cancelInvoice(id);
export const __openTriggerPaidModal = async (whmcsInvoiceId: Id, alreadyMirroredAsVexlaInvoiceId?: string) =>
  (await forDialog(invoices()))?.openMarkPaid({ whmcsInvoiceId, alreadyMirroredAsVexlaInvoiceId });

export const startMigrationJob = async (jobId: string, kind: 'hosting' | 'email') =>
  (await jobs()).startMigrationJob(jobId, kind);
export const cancelMigrationJob = async (jobId: string) => (await jobs()).cancelMigrationJob(jobId);
export const deleteMigrationJob = async (jobId: string) => (await jobs()).deleteMigrationJob(jobId);
