import type { OfTenant } from '../requests.ts';
import type { FleetReport, ReportQuery } from './fleet-report.ts';
import type { FieldsOf, RecordOf } from './record-types.ts';
import type { Scoped } from './register-requests.ts';

type TankTransaction = RecordOf<'fuel_tank_txn'>;

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /tarvolt360/vehicles/delete': { body: { vehicleId: string } };
    'POST /tarvolt360/trips/status': { body: OfTenant & { tripId: string; status: string } };
    'POST /tarvolt360/trips/optimize-route': {
      query: Scoped;
      body: { tripId: string };
      reply: { routeDistanceKm?: number | undefined; sandboxNote?: string };
    };
    /**
     * Production: its expense belongs to the account 6710, Transport and Fuel, as fuel from a station does. When Accounting
     * corrects that expense, or that of a fuel log, a repair or a trip, the record's cost follows, and so does the tank's.
     */
    'POST /tarvolt360/fuel-tanks/purchase': {
      query: Scoped;
      body:
        | (Partial<OfTenant> & FieldsOf<'fuel_tank_txn'>)
        | (OfTenant & { tankTxnId: string; accountingInvoiceId: string; linkOnly: true });
      reply: TankTransaction;
    };
    'POST /tarvolt360/fuel-tanks/issue': {
      query: Scoped;
      body: Partial<OfTenant> & FieldsOf<'fuel_tank_txn'>;
      reply: TankTransaction;
    };
    /** Sent by trackers, with the company's device key. */
    'POST /tarvolt360/telematics/ingest': { body: FieldsOf<'vehicle_position'> };
    'POST /tarvolt360/telematics/key': { reply: { deviceKey: string }; own: true };
    /**
     * Production: fuel from the company's own tank costs its average there, and a draft trip earns and costs nothing.
     * Of a company with a VRN, revenue and profit leave out the VAT that the prices include, but for the fares of a
     * trip that names no customer. A trip with an invoice earns what that says, in shillings, without VAT or what was
     * credited: its row in GET /tarvolt360/trips has this as `earnedAmount`, as the rows of hires, their extras and
     * damage have. A trip's price that Accounting corrects on the invoice is the trip's `incomeAmount`. The estimated cost
     * of an incident is in no sum.
     */
    'GET /tarvolt360/reports/fleet-financial': { query: Scoped & ReportQuery; reply: FleetReport };
  }
}
