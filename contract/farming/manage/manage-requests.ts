import type * as v from 'valibot';
import type { OfTenant } from '../../requests.ts';
import type { FarmBlob } from './farm-records.ts';
import type { FarmWorker, StaffMember, workerInput, WorkLogEntry } from './labour-records.ts';

export type NoticeModule = 'accounting' | 'payments' | 'procurement' | 'notifications';

interface Notice<Details> {
  body: OfTenant & { actionType: string; actorUserId: string; details: Details };
}

type Notices = Record<`POST /${NoticeModule}/actions`, Notice<object>>;

declare module '#contract/requests.ts' {
  interface Requests extends Notices {
    'GET /contract-farming/fm-blob': { reply: { data?: Partial<FarmBlob> | null; updatedAt?: string | null } };
    'PUT /contract-farming/fm-blob': { body: { data: Partial<FarmBlob> }; reply: { updatedAt?: string } };
    'POST /contract-farming/units/rename': { body: { fromUnit: string; toUnit: string } };

    'GET /contract-farming/workers': { query: { type?: string; limit?: number }; reply: { workers: FarmWorker[] } };
    'POST /contract-farming/workers': { body: v.InferInput<typeof workerInput>; reply: { worker: FarmWorker } };
    'DELETE /contract-farming/workers/:workerId': { body: { reason: string } };
    'GET /contract-farming/work-log': { query: { limit: number }; reply: { logs: WorkLogEntry[] } };

    'POST /inventory/actions': Notice<{ item: string; qty: number; unit?: string; plotId?: string }>;
    'GET /hr/employees': { query: OfTenant; reply: { employees: StaffMember[] } };
  }
}
