import type { OfTenant } from '../requests.ts';
import type { Details, ManufacturingAction } from './action.ts';
import type { Amendment, AmendmentPolicy, Decision, TargetKind } from './amendment.ts';
import type { ProductionOrder } from './order.ts';

type AmendmentRequest = OfTenant & { targetKind: TargetKind; targetId: string; reason: string };

declare module '#contract/requests.ts' {
  interface Requests {
    /** With `limit` the newest come first, without it the oldest. */
    'GET /manufacturing/actions': {
      query: OfTenant & { type?: string; limit?: number; includeVoided?: '1' };
      reply: { actions?: ManufacturingAction[] };
    };
    'POST /manufacturing/actions': { body: OfTenant & { actionType: string; actorUserId?: string; details: Details } };
    'GET /manufacturing/orders': { query: OfTenant; reply: { orders?: ProductionOrder[] } };
    'GET /manufacturing/amendments': {
      query: OfTenant & { limit: number };
      reply: { amendments?: Amendment[] } & Partial<AmendmentPolicy>;
    };
    'POST /manufacturing/amendments': {
      body: AmendmentRequest & ({ changeKind: 'edit'; patch: Details } | { changeKind: 'void' });
      reply: { applied?: boolean };
    };
    'POST /manufacturing/amendments/decide': {
      body: OfTenant & { amendmentId: string; decision: Decision; note: string };
    };
  }
}
