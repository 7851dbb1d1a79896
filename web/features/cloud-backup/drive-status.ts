import type { DriveStatus } from '#contract/backup/drive-backup.ts';
import { api } from '#core/request.ts';
import { createBackgroundResource } from '#core/resource.ts';

export const driveStatus = createBackgroundResource(() => api.get<DriveStatus>('/backup/drive/status?scope=tenant'));
