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
     * change (`permittedCopy`), and answer no `updatedAt` then. An approval counts only from a member whose role
     * gives it, under that member's own name, and nobody gives both of an edit's two. No push removes or rewrites a
     * request or an audit event that is stored, and a new one must be the member's own. A joined copy carries what
     * others have approved, and passes. Refuse the other writes of Farming alike. From a member without
     * `payment.approve`, keep what is paid, and the amounts of paid work and expenses and the input of paid work but
     * for corrections that need no approval, and book an expense (`POST /accounting/invoices`) only for a record that
     * is stored as paid, at its amount. Work has one expense, whoever sends it, and whether its notes open with `[FM-ACT-` or `[FM-VPAY-`. What is
     * paid stays where their copy leaves it out: paid work goes to the trash only with its farm, plot or sub-plot, and
     * what is paid leaves the trash after 30 days, which begin when the server hears of it. Sales stay free.
     */
    'PUT /contract-farming/fm-blob': { body: { data: Partial<FarmBlob> }; reply: { updatedAt?: string } };
    'POST /contract-farming/units/rename': { body: { fromUnit: string; toUnit: string } };

    /**
     * Production: "litre" and "ltr" are one unit (`counted-units.ts`), and "Manure" may be the item "Samadi"
     * (`practice-words.ts`). An `activityId` takes its input out of the stock once, whoever sends it. The page posts
     * the activity's expense after the answer, also after a refusal, so what came from the stock is not paid for again.
     * Where its cost turns out later, that holds for the activity's planned `inputCost`. Take from a member without
     * `payment.approve` only what an activity that is stored as paid has used. `date` is our own field: the input
     * leaves the stock on the activity's day, or on the first open one since.
     */
    'POST /inventory/actions': Notice<{
      item: string;
      qty: number;
      unit?: string;
      plotId?: string;
      activityId?: string;
      date?: string;
    }>;
    /** The first of the three lists that is there. */
    'GET /hr/employees': {
      query: OfTenant;
      reply: { employees?: StaffMember[]; items?: StaffMember[]; records?: StaffMember[] };
    };
  }
}
