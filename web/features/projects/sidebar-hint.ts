import { tenantJson } from '#core/storage/tenant-storage.ts';

/** Whether the company works with Teamwork's projects, so that the Projects app shows before any request. */
export const usesProjectsHint = tenantJson<boolean>('vexla-uses-projects:');
