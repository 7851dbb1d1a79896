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
    /**
     * Production: `X-Record-Version` counts here too, as for a record. Keep what the member's farming role may not
     * change (`permittedCopy`), and answer no `updatedAt` then. An approval counts only from a member whose role gives
     * it, under that member's own name, and nobody gives both of an edit's two. No push removes or rewrites a request or
     * an audit event that is stored, and a new one must be the member's own. A joined copy carries what others have approved, and passes. Refuse the other writes of Farming alike.
     */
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
