import { createBackgroundResource } from '#core/resource.ts';
import { serverData } from '#core/server-data.ts';

export const driveStatus = createBackgroundResource(() =>
  serverData.call('GET /backup/drive/status', { query: { scope: 'tenant' } }),
);
