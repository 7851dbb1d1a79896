import { computed } from '@preact/signals';
import { type FarmIndex, indexFarms } from '#contract/farming/manage/farm-index.ts';
import { joined } from '#core/joined.ts';
import { companyData } from '#core/session/company-data.ts';
import { manageData } from './farm-requests.ts';
import { farmBlob, farmStore } from './farm-store.ts';

export const workLogs = manageData.list('GET /contract-farming/work-log', 'logs', { query: { limit: 5000 } });
export const serverWorkers = manageData.list('GET /contract-farming/workers', 'workers', { query: { limit: 500 } });
export const hrEmployees = companyData.list('GET /hr/employees', 'employees');

const index = computed(() => indexFarms(farmBlob(), { logs: workLogs.data ?? [], workers: serverWorkers.data }));

/** The farm records with their lookups. The work log joins the figures when it arrives. */
export function farmIndex(): FarmIndex {
  return index.value;
}

export const farmView = joined([farmStore], farmIndex);
