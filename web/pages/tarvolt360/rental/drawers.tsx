/*
 * Describes what the side drawer shows for five rental record types: figures, actions and, for
 * damage maps, a list of zones. The `drawers` table is the way in; each `describe` reads the
 * record's status and offers the steps that fit it, and an action's `run` then calls a request
 * helper above. Booking figures are gathered from extras and deposits, which is why that entry
 * names them in `needs`. Offered actions depend on both the status and `mayKeep`, where the code
 * asks for it.
 */
import { Check, CreditCard, ScanText, ShieldCheck } from 'lucide-preact';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { hireDays } from '#contract/fleet/rental/rental-pricing.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { PicturePreview } from '#features/workspace-images/picture-preview.tsx';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import type { Drawers, Particulars } from '../drawer/drawer-spec.ts';
import { transitionRecord } from '../drawer/record-actions.tsx';
import { label } from '../register/display.ts';
import { customerLoginLink } from '../register/login-link.ts';
import { newAction } from '../register/openers.ts';
import { fleetData, mayKeep, rowsOf, scoped } from '../register/records.ts';
import { withSandboxNote } from '../register/sandbox-note.ts';
import { TRADE } from '../register/trade-words.ts';
import { WALKAROUND_ZONES } from './checks/walkaround-zones.ts';
import { heldDepositsAmount, isOnHire, rentalExtrasAmount } from './rental-figures.ts';

/**
 * Asks for a payment page for the deposit, then reports whichever outcome came back. The order
 * matters: failure first, then the page, then the message for a missing invoice, and last a
 * general note of the gateway's status.
 */
async function payDeposit(rentalDepositId: string): Promise<void> {
  // Sent through `saveOnce` because this request starts a payment, where a repeat costs more than
  // in a plain read.
  const result = await saveOnce(() =>
    fleetData.call('POST /tarvolt360/rental-deposits/payment-request', { body: { rentalDepositId } }),
  );
  if (!result.ok) return toast(failureText(result), 'error');
  // A reply without a status is reported as requested.
  const { checkoutUrl, gatewayStatus = 'requested' } = result.data;
  const opened = lang('Opening secure checkout…', 'Inafungua ukurasa salama wa malipo…');
  // Once the page has opened there is nothing more to tell, so the messages below are for replies
  // that gave no page to open.
  if (openAnsweredPage(checkoutUrl, { opened })) return;
  if (gatewayStatus === 'no_accounting_invoice') {
    return toast(
      lang(
        'Raise an invoice for this booking first, then collect the deposit.',
        'Toa ankara ya ukodishaji huu kwanza, kisha kusanya amana.',
      ),
      'warning',
    );
  }
  toast(`${lang('Deposit payment', 'Malipo ya amana:')} ${label(gatewayStatus).toLowerCase()}.`, 'info');
}

/** What an earlier use left is held again, and pays the invoices that have come since. */
async function useDeposit(deposit: RecordOf<'rental_deposit'>): Promise<void> {
  // `as const` keeps the type name a literal, which the typed calls below need, instead of
  // widening it to string.
  const [recordType, recordId] = ['rental_deposit', deposit.rentalDepositId] as const;
  // A captured deposit goes through two moves, captured to held and then held to captured. If the
  // first fails, its error is shown and the second is not tried.
  if (deposit.status === 'captured') {
    const body = { recordType, recordId, status: 'held' };
    const held = await fleetData.call('POST /tarvolt360/records/transition', { body });
    if (!held.ok) return toast(failureText(held), 'error');
  }
  // `deposit` is the copy read before the first move and may still say captured. The status is
  // overwritten so that the transition starts from held in both cases.
  await transitionRecord(recordType, { ...deposit, status: 'held' }, 'captured');
}

/**
 * The message carries the status from the reply, or "done" when the reply's status has no label.
 */
function verifyKyc(kycDocumentId: string) {
  return runRequest({
    request: () => fleetData.call('POST /tarvolt360/rental-kyc/verify', { query: scoped(), body: { kycDocumentId } }),
    success: (reply) =>
      withSandboxNote(
        `${lang('Identity check', 'Uhakiki')}: ${label(reply.verificationStatus) || lang('done', 'tayari')}`,
        reply,
      ),
  });
}

/**
 * Works like the identity check but reports the number read from the document. `dotted` joins it
 * to the message.
 */
function ocrKyc(kycDocumentId: string) {
  return runRequest({
    request: () => fleetData.call('POST /tarvolt360/rental-kyc/ocr', { query: scoped(), body: { kycDocumentId } }),
    success: (reply) =>
      withSandboxNote(dotted(lang('OCR scan complete', 'Usomaji wa hati umekamilika'), reply.documentNumber), reply),
  });
}

/**
 * Builds the drawer of a booking from its own row and the loaded extras and deposits. The entries
 * of `actions` may be false, which is how a step that does not fit the status drops out. A
 * confirmed booking offers the handover, for example, but neither confirming nor completing.
 */
function describeBooking(booking: RecordOf<'rental_booking'>): Particulars {
  const { bookingId, vehicleId, status } = booking;
  // The register holds rows of many bookings, so extras and deposits are narrowed to this one
  // before they are added up.
  const own = (row: { bookingId?: string }) => row.bookingId === bookingId;
  // Both statuses mean the vehicle has yet to be handed over.
  const isAwaited = status === 'confirmed' || status === 'handover_due';
  return {
    figures: [
      { label: lang('Days', 'Siku'), value: hireDays(booking) },
      { label: WORDS.total(), value: formatMoney(booking.totalAmount), strong: true },
      { label: TRADE.extras(), value: formatMoney(rentalExtrasAmount(rowsOf('rental_extra').filter(own), [booking])) },
      {
        label: lang('Deposit held', 'Amana iliyoshikiliwa'),
        value: formatMoney(heldDepositsAmount(rowsOf('rental_deposit').filter(own))),
      },
    ],
    actions:
      status === 'cancelled'
        ? []
        : [
            status === 'draft' &&
              mayKeep('rental_booking') && {
                label: lang('Confirm booking', 'Thibitisha'),
                icon: Check,
                // Offered on drafts alone, which makes this the step that opens the way to the
                // handover action.
                run: () => transitionRecord('rental_booking', booking, 'confirmed'),
              },
            isAwaited && newAction('handover', lang('Hand over', 'Kabidhi gari'), { bookingId }),
            isOnHire(booking) && newAction('return', lang('Take back', 'Pokea gari'), { bookingId }),
            status === 'returned' &&
              mayKeep('rental_booking') && {
                label: lang('Complete booking', 'Kamilisha'),
                icon: Check,
                // Completing needs the returned status first. Afterwards the deposit action goes,
                // while contract, extra and damage stay available; a cancelled booking offers no
                // action at all.
                run: () => transitionRecord('rental_booking', booking, 'completed'),
              },
            status !== 'completed' &&
              newAction('rentalDeposit', lang('Add deposit', 'Ongeza amana'), {
                bookingId,
                amount: booking.depositAmount,
              }),
            newAction('rentalContract', lang('Add contract', 'Ongeza mkataba'), { bookingId }),
            newAction('rentalExtra', lang('Add extra', 'Ongeza nyongeza'), { bookingId }),
            newAction('damage', lang('Record damage', 'Andika uharibifu'), { bookingId, vehicleId }),
            customerLoginLink(booking.customerId, booking.customerName),
          ],
  };
}

/**
 * Keyed by record type. `needs` lists the other types whose rows `describe` reads through
 * `rowsOf`; without them the sums would be taken over rows not yet loaded.
 */
export const drawers: Drawers = {
  rental_booking: { needs: ['rental_extra', 'rental_deposit'], describe: describeBooking },
  rental_deposit: {
    // A captured deposit can be used again while some of its amount is still held, so the amount
    // is checked as well as the status. Collecting is for requested or initiated deposits, so the
    // two actions never stand side by side.
    describe: (deposit) => ({
      figures: [
        { label: lang('Deposit held', 'Amana iliyoshikiliwa'), value: formatMoney(heldDepositsAmount([deposit])) },
      ],
      actions: [
        (deposit.status === 'held' || (deposit.status === 'captured' && heldDepositsAmount([deposit]) > 0)) &&
          mayKeep('rental_deposit') && {
            label: lang('Use on the booking’s invoices', 'Tumia kwenye ankara za ukodishaji'),
            run: () => useDeposit(deposit),
          },
        (deposit.status === 'requested' || deposit.status === 'initiated') &&
          mayKeep('rental_deposit') && {
            label: lang('Collect online', 'Kusanya mtandaoni'),
            icon: CreditCard,
            run: () => payDeposit(deposit.rentalDepositId),
          },
      ],
    }),
  },
  rental_extra: {
    describe: ({ totalAmount }) => ({
      figures: [{ label: WORDS.total(), value: formatMoney(totalAmount), strong: true }],
    }),
  },
  rental_kyc_document: {
    // A document without a verification status is shown as pending. One `mayKeep` check covers
    // both actions.
    describe: ({ kycDocumentId, customerName, verificationStatus }) => ({
      name: customerName,
      figures: [{ label: lang('Identity check', 'Uhakiki'), value: label(verificationStatus || 'pending') }],
      actions: mayKeep('rental_kyc_document')
        ? [
            {
              label: lang('Verify identity', 'Hakiki kitambulisho'),
              icon: ShieldCheck,
              run: () => verifyKyc(kycDocumentId),
            },
            { label: lang('Read by OCR', 'Soma kwa OCR'), icon: ScanText, run: () => ocrKyc(kycDocumentId) },
          ]
        : [],
    }),
  },
  rental_damage_map: {
    // Missing zones count as an empty list and a zone without a severity as undamaged. The stored
    // photo address has to pass `safeImageUrl` before a preview is drawn; otherwise the note
    // stands alone.
    describe: ({ zones = [] }) => ({
      extra: (
        <ItemList label={lang('Zones', 'Sehemu')}>
          {zones.map(({ zone, severity = 'none', note, photoRef = '' }) => (
            <Item
              title={WALKAROUND_ZONES.label(zone)}
              detail={
                <>
                  {note}
                  {safeImageUrl(photoRef) && (
                    <PicturePreview shape="wide" address={photoRef} alt={WALKAROUND_ZONES.label(zone)} />
                  )}
                </>
              }
              trailing={<Badge tone={severity === 'none' ? 'success' : 'danger'}>{label(severity)}</Badge>}
            />
          ))}
        </ItemList>
      ),
    }),
  },
};
