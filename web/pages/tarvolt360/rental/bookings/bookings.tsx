/*
 * Puts the rental bookings on one screen: their list, a calendar of those still open, and below
 * them the contracts, deposits, extras and waiver tiers. `load` and the lists draw on the same
 * kept records, so a type is not read separately for each part that shows it. The lower part is
 * mounted only after the page's first reads, which keeps its own requests out of their way.
 */
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { fromRecords } from '../../register/records.ts';
import { RegisterList, statusColumn, vehicleColumn, WithRecords } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { useAfterFirstReads } from '../../register/use-after-first-reads.ts';
import { bookingColumn } from '../booking-column.ts';
import { copyDeskLink } from './desk-link.ts';
import { RentalCalendar } from './rental-calendar.tsx';
import { WaiverTiers } from './waiver-tiers.tsx';

/**
 * Three lists that each name `rental_booking` as a need, because their booking column holds only
 * an id and looks the number up. Each list therefore waits for the bookings as well as for its own
 * type. A contract with no signer's name shows the time of signing in that column instead.
 */
function BookingPapers() {
  return (
    <>
      <RegisterList<'rental_contract'>
        type="rental_contract"
        needs={['rental_booking']}
        heading={lang('Contracts', 'Mikataba')}
        buttons={[newAction('rentalContract', TRADE.contract())]}
        empty={lang('No rental contracts yet.', 'Bado hakuna mikataba ya ukodishaji.')}
        columns={[
          textColumn(TRADE.contract(), (contract) => contract.contractNumber, { strong: true }),
          bookingColumn(),
          statusColumn(),
          textColumn(
            lang('Signed', 'Umesainiwa na'),
            (contract) => contract.signedByName || formatDateTime(contract.signedAt),
            { phone: 'double' },
          ),
        ]}
      />
      <RegisterList<'rental_deposit'>
        type="rental_deposit"
        needs={['rental_booking']}
        heading={lang('Deposits', 'Amana')}
        buttons={[newAction('rentalDeposit', TRADE.deposit())]}
        columns={[
          bookingColumn(),
          amountColumn(WORDS.amount(), (deposit) => deposit.amount),
          textColumn(WORDS.method(), (deposit) => label(deposit.method)),
          statusColumn(),
          textColumn(lang('Ref', 'Kumbukumbu'), (deposit) => deposit.paymentRef),
        ]}
      />
      <RegisterList<'rental_extra'>
        type="rental_extra"
        needs={['rental_booking']}
        heading={TRADE.extras()}
        buttons={[newAction('rentalExtra', lang('Extra', 'Nyongeza'))]}
        columns={[
          bookingColumn(),
          textColumn(lang('Extra', 'Nyongeza'), (extra) => extra.name),
          numberColumn(lang('Qty', 'Idadi'), (extra) => extra.quantity),
          amountColumn(WORDS.total(), (extra) => extra.totalAmount),
          statusColumn(),
        ]}
      />
    </>
  );
}

/**
 * Covers just the two types that the upper part of the screen needs. The built value is a mere
 * true, since only the loading matters here.
 */
export const load = () => fromRecords(['rental_booking', 'vehicle'], () => true).load();

export function View() {
  // While this is false the papers are not mounted, so their lists ask for nothing. Rendering them
  // at once would send the reads for contracts, deposits and extras alongside those for bookings
  // and vehicles.
  const mayDrawPapers = useAfterFirstReads();
  // The two views of the bookings treat vehicles differently: the list takes them as an extra and
  // can draw without the plates, whereas the calendar waits until both types have loaded. A member
  // who may not add bookings gets false in place of the main action.
  return (
    <Screen title={TRADE.bookings()} mainAction={newAction('rental', TRADE.booking())} moreActions={[copyDeskLink()]}>
      <RegisterList<'rental_booking'>
        type="rental_booking"
        needs={['vehicle']}
        search={lang('Search booking, customer, vehicle…', 'Tafuta ukodishaji, mteja, gari…')}
        searchText={(booking) => label(booking.rentalType)}
        columns={[
          textColumn(TRADE.booking(), (booking) => booking.bookingNumber, { strong: true, nowrap: true }),
          textColumn(WORDS.customer(), (booking) => booking.customerName),
          vehicleColumn(),
          dateColumn(TRADE.pickup(), (booking) => booking.pickupAt, { withTime: true }),
          dateColumn(TRADE.return(), (booking) => booking.returnAt, { withTime: true }),
          amountColumn(WORDS.total(), (booking) => booking.totalAmount),
          statusColumn(),
        ]}
      />
      <Card title={lang('Calendar', 'Kalenda')}>
        <WithRecords types={['rental_booking', 'vehicle']}>{() => <RentalCalendar />}</WithRecords>
      </Card>
      {mayDrawPapers && (
        <>
          <BookingPapers />
          <WaiverTiers />
        </>
      )}
    </Screen>
  );
}
