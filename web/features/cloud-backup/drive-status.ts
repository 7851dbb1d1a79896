import type { DriveStatus } from '#contract/backup/drive-backup.ts';
import { api } from '#core/request.ts';
import { createResource } from '#core/resource.ts';

export const driveStatus = createResource(() => api.get<DriveStatus>('/backup/drive/status?scope=tenant'));
