import { RefreshCw } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import type { Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import type { Action } from '#ui/actions/menu.tsx';

export const connector = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  changes: { '/whmcs-connector/invoices/remind': [], '/whmcs-connector/services/:serviceId/package/quote': [] },
});

export const connectionStatus = connector.resource('GET /whmcs-connector/status');

/** False while unknown, so that a connected company's page does not flicker. */
export const isUnconnected = () => Boolean(connectionStatus.data && !connectionStatus.data.connection);

/** What the server keeps a snapshot of. `refresh` has it ask the billing system again. */
export function createSnapshot<Data>(read: (query: { refresh?: true }) => Promise<Result<Data>>) {
  let isForced = false;
  const resource = createResource(() => {
    const query = isForced ? { refresh: true as const } : {};
    isForced = false;
    return worded(read(query));
  });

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
