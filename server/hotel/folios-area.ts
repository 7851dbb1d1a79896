/*
 * Routes through which the hotel's folios are listed, charged, corrected, split, paid, closed and
 * reopened, with two hand-off routes that confirm what the hotel has already booked. Reads answer
 * with sums derived from the folio, not stored ones. Changes to lines start from changeableFolio,
 * which refuses a closed folio and adds lines for nights stayed on; storing its lines therefore
 * stores those nights as well. Correcting and splitting a line share one path that replaces the
 * line and audits the change, and they differ only in how the new line is made.
 */
import * as v from 'valibot';
import {
  type FolioLine,
  lineChanges,
  lineInput,
  paymentInput,
  receiptInput,
  splitInput,
} from '#contract/hotel/stays.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { closeFolio, reopenFolio } from './check-out.ts';
import {
  changeableFolio,
  listedFolios,
  payFolio,
  paymentsOf,
  pricedLine,
  sharesOf,
  sumsOf,
  upToDate,
} from './folios.ts';
import { guestPhones, needs } from './hotel-rights.ts';
import { takeUpPaidLinks } from './paid-links.ts';
import { audit, folios, guestNames, reservations } from './records.ts';

/** "2 × 12,000" */
const priceOf = ({ quantity, unitPrice }: FolioLine) =>
  `${quantity.toLocaleString('en-US')} × ${unitPrice.toLocaleString('en-US')}`;

/**
 * The new line is worked out before anything is written, so a refusal raised inside the callback
 * leaves the folio and its audit trail as they were.
 */
function changeLine(
  context: TenantContext & { params: { folioId: string; lineId: string } },
  action: string,
  change: (line: FolioLine) => FolioLine,
) {
  const { folioId, lines, reservationCode } = changeableFolio(context, context.params.folioId);
  // The search includes nights that were added just now and are not stored yet, so such a night
  // can be corrected or split directly.
  const line = lines.find(({ lineId }) => lineId === context.params.lineId) ?? refuseAsMissing('line');
  const changed = change(line);
  // indexOf compares by identity, so the line must be the very object found in this array. The
  // whole array is written, with one entry replaced.
  folios.update(context, folioId, { lines: lines.with(lines.indexOf(line), changed) });
  const [before, after] = [priceOf(line), priceOf(changed)];
  const summary = `${reservationCode}: ${line.description}`;
  // Prices appear only when the quantity or unit price differs, as in "2 × 12,000 → 3 × 12,000". A
  // split changes neither, so its entry names just the reservation and the line.
  audit(context, folios, folioId, action, before === after ? summary : `${summary}: ${before} → ${after}`);
  return { ok: true };
}

const handedPayment = v.object({ ...paymentInput.entries, source: v.string(), referenceId: v.string() });

const refuseUnbooked = () =>
  refuse(409, 'not_booked', ['The hotel has no record of this payment.', 'Hoteli haina rekodi ya malipo haya.']);

export const foliosArea = defineArea({
  modules: ['hotel'],
  routes: [
    serve('GET /hotel/folios', needs('folios.read'), (context) => {
      const { status, reservationId } = context.query;
      // Without a status in the query, open and closed folios are both kept.
      const found = folios.list(context, { reservationId }).filter((folio) => !status || folio.status === status);
      return { folios: listedFolios(context, found) };
    }),

    serve('GET /hotel/folios/:folioId', needs('folios.read'), (context) => {
      // Nights added here are shown but not stored. The spreads below rely on their order: the
      // payments from paymentsOf must come after the folio's own, or the stored amounts would be
      // shown.
      const folio = upToDate(context, folios.get(context, context.params.folioId));
      return {
        ...folio,
        ...sumsOf(context, folio),
        payments: paymentsOf(context, folio),
        guestName: guestNames(context)(folio.guestId),
        guestPhone: guestPhones(context)(folio.guestId),
      };
    }),

    serve('POST /hotel/folios/:folioId/lines', { ...needs('charges.write'), body: lineInput }, (context) => {
      const { folioId, lines, reservationCode } = changeableFolio(context, context.params.folioId);
      const line = pricedLine(context.body);
      folios.update(context, folioId, { lines: [...lines, line] });
      audit(context, folios, folioId, 'charged', `${reservationCode}: ${line.description}`);
      return line;
    }),

    serve('PUT /hotel/folios/:folioId/lines/:lineId', { ...needs('folios.write'), body: lineChanges }, (context) =>
      changeLine(context, 'updated', (line) => {
        // Values from the body replace those of the old line, and the amount is then worked out
        // again from the merged quantity and unit price.
        const edited = pricedLine({ ...line, ...context.body });
        // The shares are scaled from the line as it was before the edit, since sharesOf needs the
        // old amount beside the new one. They replace the allocations that the merge copied.
        return { ...edited, ...sharesOf(edited.amount, line) };
      }),
    ),

    serve(
      'POST /hotel/folios/:folioId/lines/:lineId/split',
      { ...needs('folios.write'), body: splitInput },
      (context) =>
        changeLine(context, 'split', (line) => {
          const { allocations } = context.body;
          // A line of 30,000 accepts 20,000 and 10,000 but refuses 20,000 and 9,000. Rounding the
          // sum keeps tiny fractions of the addition from causing a refusal.
          if (roundMoney(sumBy(allocations, ({ amount }) => amount)) !== line.amount) {
            refuse(400, 'shares_do_not_add_up', [
              `The shares must add up to ${line.amount.toLocaleString('en-US')}.`,
              `Migao lazima ifikie jumla ya ${line.amount.toLocaleString('en-US')}.`,
            ]);
          }
          // Shares remembered from before the line was set to 0 are dropped, because the new split
          // takes their place.
          return { ...line, allocations, formerAllocations: undefined };
        }),
    ),

    serve('POST /hotel/folios/:folioId/payments', { ...needs('folios.write'), body: receiptInput }, (context) => {
      payFolio(context, context.params.folioId, context.body);
      return { ok: true };
    }),

    serve('POST /hotel/folios/:folioId/close', needs('folios.write'), (context) => {
      closeFolio(context, context.params.folioId);
      return { ok: true };
    }),

    serve('POST /hotel/folios/:folioId/reopen', needs('folios.write'), (context) => {
      const { reservationId } = reopenFolio(context, context.params.folioId);
      // The reservation is read after reopenFolio has run, so the links are taken up against what
      // is stored by then.
      takeUpPaidLinks(context, reservations.get(context, reservationId));
      return { ok: true };
    }),

    // The money was booked with the hotel's own step, so a hand-off only confirms it, however often it comes.
    serve('POST /hotel/hand-offs/payment', { ...needs('hand-offs.write'), body: handedPayment }, (context) => {
      const { source, referenceId, amount } = context.body;
      // The source decides what referenceId points to: a reservation for 'hotel-deposit', a folio
      // for any other value.
      const booked =
        source === 'hotel-deposit'
          ? reservations.get(context, referenceId).deposits
          : folios.get(context, referenceId).payments;
      // The amount is rounded as receiveMoney rounds it before booking, so the same input finds
      // its payment. Stored amounts are compared, not what paymentsOf would still count of them.
      return { ok: booked.some((payment) => payment.amount === roundMoney(amount)) || refuseUnbooked() };
    }),

    serve(
      'POST /hotel/hand-offs/invoice',
      { ...needs('folios.write'), body: v.object({ referenceId: v.string() }) },
      (context) => {
        const { status, invoiceNumber } = folios.get(context, context.body.referenceId);
        // An invoice number is given out once the folio is closed; until then the answer is a 409.
        return status === 'closed' ? { invoiceNumber } : refuseUnbooked();
      },
    ),
  ],
});
