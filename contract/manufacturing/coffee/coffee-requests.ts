import type { OfTenant } from '../../requests.ts';
import type { CertifyRequest } from '../shared-mode/certification.ts';
import type { Movement, MovementDecision } from './movement.ts';
import type { CoffeeSettings } from './settings.ts';
import type { StockLedger } from './stock.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /manufacturing/coffee/settings': { query: OfTenant; reply: { settings?: CoffeeSettings | null } };
    /** Replaces the whole record. */
    'PUT /manufacturing/coffee/settings': {
      body: OfTenant & { settings: CoffeeSettings };
      reply: { settings?: CoffeeSettings };
    };
    /**
     * `from` and `to` are instants; `to` itself is outside the range. Production: bags move as their record counts them,
     * and by weight where it names none.
     */
    'GET /manufacturing/coffee/stock-ledger': {
      query: OfTenant & { from: string; to: string; locationId?: string };
      reply: StockLedger;
    };
    'GET /manufacturing/coffee/movements': {
      query: OfTenant;
      reply: {
        movements?: Movement[];
        can?: { approve: boolean; dispatch: boolean; receive: boolean };
        policy?: { approvalRequired: boolean; varianceTolerancePct?: number };
      };
    };
    /** An `approvedKg` of 0 approves what was asked for. */
    'POST /manufacturing/coffee/movements/decide': {
      body: OfTenant & { movementId: string; decision: MovementDecision; remarks: string; approvedKg?: number };
    };
    'POST /manufacturing/coffee/actions/certify': { body: CertifyRequest };
    /** Production: `vatPct` is the VAT that the price includes, kept as "VAT %". Without it the sale keeps what it has. */
    'POST /manufacturing/coffee/sale/price': {
      body: OfTenant & { actionId: string; pricePerKg: number; vatPct?: number };
    };
  }
}
