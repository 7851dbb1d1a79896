import type { OfTenant } from '../../requests.ts';
import type { StaffMember } from '../labour/labour-records.ts';
import type { FarmBlob } from './farm-records.ts';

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

    'POST /inventory/actions': Notice<{ item: string; qty: number; unit?: string; plotId?: string }>;
    /** The first of the three lists that is there. */
    'GET /hr/employees': {
      query: OfTenant;
      reply: { employees?: StaffMember[]; items?: StaffMember[]; records?: StaffMember[] };
    };
  }
}
