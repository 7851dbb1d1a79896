import type { OfTenant } from '../requests.ts';
import type { Details, ManufacturingAction } from './action.ts';
import type { Amendment, AmendmentPolicy, Decision, TargetKind } from './amendment.ts';
import type { ProductionOrder } from './order.ts';

type AmendmentRequest = OfTenant & { targetKind: TargetKind; targetId: string; reason: string };

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * With `limit` the newest come first, without it the oldest. Production: `order` is our own, for the records that name
     * a production order, and so are `id`, which answers that one record, and `summed`, which makes one `sale-record` of
     * those of a product, day and price, and one below zero of what a credit note took back. A `sale-record`, an
     * `expense-record` or a `crushing-cost` of a branch that the member may not use is left out, here and in the amendments.
     */
    'GET /manufacturing/actions': {
      query: OfTenant & {
        type?: string;
        id?: string;
        order?: string;
        summed?: 'day';
        limit?: number;
        includeVoided?: '1';
      };
      reply: { actions?: ManufacturingAction[] };
    };
    /**
     * Production: "Date" is the day on which a record's money and stock are booked. A sale's price includes the tax
     * that "VAT %" names; without it there is none. A row of a `stock-receive` with a `cost` costs that, and only the
     * others share the rest of the total. A `material-issue` may name a closed order, whose batch then costs as much
     * more. A `scrap-rework` whose outcome is "Scrap" takes the goods of a closed order out of stock at cost, and
     * without an order as many as are there, also when the papers of those come later. Without an order, a dish, a combo
     * or a package takes out what a sale of that day would. The sale of a product that only an order names yet makes its item, and
     * that of a package takes the stocked items out that it held then. So does that of a combo, once the sets that were
     * made ahead are gone; its sales share those anew when their batch or one of the sales changes, and the invoice's
     * `costPrice` is what its contents have cost by now. What neither Inventory nor an order names takes out what its
     * recipe said then, as far as units can be compared, also in a combo; a batch that is typed later gives that back,
     * before its materials are issued. An `expense-record` or a quarry's cost of a usual kind, such as Rent, goes to
     * its standard account. What was sold before its item existed leaves the stock with the next `batch-close` or
     * `stock-receive` of that item, or with its first goods from elsewhere, if it was sold since the first record of
     * that order or on the day of that receipt or later, and what a package holds once that is entered, since it was
     * bought; and so does what an invoice names exactly so without a product, unless its stock was counted since. Of a
     * locked month, goods leave on the first open day. An item without a price takes the one of the plant's catalogue,
     * less its VAT, and follows it. A name that an item had before it was renamed still means that item, unless another
     * one has it now.
     *
     * A second `coffee-farmer` of one name is refused, since deliveries and advances name their grower, in whatever case.
     * A delivery that gets its price later is paid less all advances that are owed by then. A batch may have several
     * `coffee-consignment-settlement`, for growers get a second payment after an auction.
     *
     * From the day of a product's first `crushing-weighbridge` on, only these take it out of the stock. Until then, and
     * where nobody weighs, its invoices do. So the invoices since that day follow when the first one is recorded, corrected
     * or cancelled, except in locked months.
     */
    'POST /manufacturing/actions': { body: OfTenant & { actionType: string; actorUserId?: string; details: Details } };
    'GET /manufacturing/orders': { query: OfTenant; reply: { orders?: ProductionOrder[] } };
    'GET /manufacturing/amendments': {
      query: OfTenant & { limit: number };
      reply: { amendments?: Amendment[] } & Partial<AmendmentPolicy>;
    };
    /**
     * Production: a patch may fill in details that the record lacks, and add rows to its lists or leave some out. A
     * `batch-close` is corrected with the unit cost and the cost of what was sold since, and its cancellation opens the
     * order again. So is a `material-issue` whose batch is closed. What leaves goods, day and quantity alone moves the
     * same stock as before, whatever has been renamed, entered or counted since. A correction may take the stock below
     * zero wherever a new record may, as with weighbridge tickets and blends. What a gate pass copied from its
     * `crushing-weighbridge`, and a delivery with its transporter's bill from the pass, is corrected with it. So is the
     * name of a `coffee-farmer` or `coffee-driver` on the records that name them, unless a namesake is registered.
     * Where both names had records before, only those that were entered since the registration follow.
     *
     * A corrected coffee delivery or settlement keeps back what it did, and more only of what its grower owed when it
     * was first paid. A `coffee-farmer-advance` that is lowered, cancelled or moved to another grower is paid out again by
     * the latest payments that kept it back. Once it is put right, or entered again with its day and amount, they keep
     * it back again. A price that comes when the delivery's month is locked is paid on the day of the correction.
     *
     * A record with documents or stock movements is corrected or cancelled only by a member with access to its branch.
     * A ticket whose gate pass stands is not cancelled.
     *
     * A change of the menu is applied at once, but for one that is asked for by a cashier without a
     * higher role here than `factory_counter_clerk`.
     */
    'POST /manufacturing/amendments': {
      body: AmendmentRequest & ({ changeKind: 'edit'; patch: Details } | { changeKind: 'void' });
      reply: { applied?: boolean };
    };
    'POST /manufacturing/amendments/decide': {
      body: OfTenant & { amendmentId: string; decision: Decision; note: string };
    };
  }
}
