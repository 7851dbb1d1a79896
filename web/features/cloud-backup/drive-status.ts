/*
 * Asks the server for the tenant's Drive backup status as one background resource.
 */
import { createBackgroundResource } from '#core/requests/resource.ts';
import { serverData } from '#core/requests/server-data.ts';

export const driveStatus = createBackgroundResource(() =>
  serverData.call('GET /backup/drive/status', { query: { scope: 'tenant' } }),
);
