/*
 * Holds the module's shared access to its server data: which writes make which reads stale,
 * whether a billing system is connected, and lists that the server keeps as snapshots. A page
 * reads through `connector` or a snapshot, and a refresh by hand goes through the snapshot's
 * `refresh`, which marks the next read as forced before it reloads.
 */
import { RefreshCw } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { toast } from '#ui/feedback/toast.tsx';

/** Requests are limited for each address, so a write re-reads the clients and their records, and no settings. */
const RECORDS = [
  '/whmcs-connector/client-states',
  '/whmcs-connector/clients',
  '/whmcs-connector/services',
  '/whmcs-connector/domains',
  '/whmcs-connector/invoices',
  '/whmcs-connector/orders',
] as const;

/**
 * Each key under `changes` is a path written to, and its list holds the paths to read again. An
 * empty list is for calls that alter no record shown in a list, such as a test or a quote.
 */
export const connector = createModuleData({
  // A function, so that the tenant is looked up when it is needed and not fixed on import.
  supplies: () => ({ tenantId: tenantId() }),
  mayBeEmpty: true,
  worded,
  changes: {
    '/whmcs-connector/connection/test': [],
    '/whmcs-connector/clients': RECORDS,
    '/whmcs-connector/services': RECORDS,
    '/whmcs-connector/services/:serviceId/package/quote': [],
    '/whmcs-connector/domains': RECORDS,
    '/whmcs-connector/invoices': RECORDS,
    '/whmcs-connector/invoices/remind': [],
    '/whmcs-connector/orders': RECORDS,
    '/whmcs-connector/migrations/destination': ['/whmcs-connector/migrations/destination'],
    '/whmcs-connector/migrations/destination/test': [],
    '/whmcs-connector/migrations/destination/login-url': [],
    '/whmcs-connector/migrations/source': [],
    '/whmcs-connector/migrations/prepare': [],
    '/whmcs-connector/migrations/mailboxes': [],
    '/whmcs-connector/migrations/jobs': ['/whmcs-connector/migrations/jobs'],
  },
});

export const connectionStatus = connector.resource('GET /whmcs-connector/status');

/** False while unknown, so that a connected company's page does not flicker. */
export const isUnconnected = () => Boolean(connectionStatus.data && !connectionStatus.data.connection);

/** What the server keeps a snapshot of. `refresh` has it ask the billing system again. */
export function createSnapshot<Data>(read: (query: { refresh?: true }) => Promise<Result<Data>>) {
  // Belongs to one snapshot, so forcing one list does not force another.
  let isForced = false;
  const resource = createResource(
    () => {
      // The mark is cleared before the request goes out, so it serves a single read. Reloads that
      // follow for other reasons send an empty query and are content with the snapshot.
      const query = isForced ? { refresh: true as const } : {};
      isForced = false;
      return worded(read(query));
    },
    {
      tellStale: (failure) =>
        toast(lang('Failed to refresh: ', 'Imeshindwa kuonyesha upya: ') + failureText(failure), 'error'),
    },
  );

  // The mark must be set before `reload`, since the reader looks at it when it runs.
  function refresh() {
    isForced = true;
    return resource.reload();
  }

  return Object.assign(follow(resource, '/whmcs-connector'), { refresh });
}

export const refreshAction = (run: () => unknown): Action => ({
  label: lang('Refresh', 'Onyesha upya'),
  icon: RefreshCw,
  run,
});
