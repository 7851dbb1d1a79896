/*
 * Draws the trip register: a searchable table with one row for each trip and an action for adding
 * a new one. Each column takes its text from the trip itself, apart from the plate, which is
 * looked up among the vehicle records. On a phone the smaller second lines are emptied and the
 * main columns stay.
 */
import { namesCustomer } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { humanDisplay, label, routeText } from '../../register/display.ts';
import { incomeLabel } from '../../register/earnings.ts';
import { newAction } from '../../register/openers.ts';
import { rowsOf, vehiclePlate } from '../../register/records.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { cargoText } from './dispatch-rules.ts';

/** Left to the drawer on a phone, whose first screen then holds four trips. */
const besides = (text: string | undefined) => (isPhoneLayout.value ? '' : text);

export function View() {
  // Vehicles are listed under `needs` because both the search text and the vehicle column turn a
  // vehicle id into a plate. The heading of the income column is worded after the first trip that
  // names a customer. If there is none, an empty record stands in, so a heading still comes out.
  return (
    <Screen title={lang('Trips', 'Safari')} mainAction={newAction('trip', label('trip'))}>
      <RegisterList<'trip'>
        type="trip"
        needs={['vehicle']}
        search={lang('Search trip, customer, route…', 'Tafuta safari, mteja, njia…')}
        searchText={(trip) => [
          trip.tripNumber,
          trip.customerName,
          trip.driverName,
          trip.origin,
          trip.destination,
          trip.cargoDetails,
          trip.status,
          vehiclePlate(trip.vehicleId),
        ]}
        columns={[
          textColumn(label('trip'), (trip) => humanDisplay(trip.tripNumber, label('trip')), {
            strong: true,
            nowrap: true,
            detail: (trip) => formatCalendarDate(trip.tripDate),
          }),
          textColumn(WORDS.customer(), (trip) => trip.customerName, { phone: 'double' }),
          textColumn(label('vehicle'), (trip) => vehiclePlate(trip.vehicleId), {
            nowrap: true,
            // Emptied on a phone, yet the driver can still be found there, since the search text
            // takes the name from the trip and not from the cell.
            detail: (trip) => besides(trip.driverName),
          }),
          textColumn(lang('Route', 'Njia'), (trip) => routeText(trip.origin, trip.destination), {
            phone: 'double',
            // The cargo gives way on a phone as well. Search uses the full `cargoDetails`, not the
            // text prepared for this cell.
            detail: (trip) => besides(cargoText(trip.cargoDetails)),
          }),
          amountColumn(incomeLabel(rowsOf('trip').find(namesCustomer) ?? {}), (trip) => trip.incomeAmount ?? 0),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
