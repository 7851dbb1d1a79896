/*
 * Keeps companies' backups apart in folders named by tenant id.
 */
import { join } from 'node:path';
import type { TenantContext } from '#server/platform/context.ts';

export const companyFolder = ({ backupsDir, tenantId }: TenantContext): string => join(backupsDir, tenantId);
