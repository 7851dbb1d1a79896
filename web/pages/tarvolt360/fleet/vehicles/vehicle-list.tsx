/*
 * Shows the vehicle register and, below it, a small board of vehicles with what each is busy with.
 * The register can be searched, and filtered by status. The board combines vehicles with trips
 * that are scheduled, assigned or in progress, and clicking a tile opens the vehicle.
 */
import { hasStatus } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Tile } from '#ui/display/card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { label, optionsOf, statusLook } from '../../register/display.ts';
import { newAction, openRecord } from '../../register/openers.ts';
import { rowsOf } from '../../register/records.ts';
import { RegisterList, statusColumn, WithRecords } from '../../register/register-list.tsx';

function Availability() {
  // Grouped once, so each tile finds its trips by vehicle id without searching the whole list
  // again. Trips in other statuses are dropped first; otherwise a finished trip could stand on the
  // tile as current work.
  const active = Map.groupBy(
    rowsOf('trip').filter((trip) => hasStatus(trip, 'assigned', 'in_progress', 'scheduled')),
    (trip) => trip.vehicleId,
  );
  // Only the first ten vehicles get a tile, in the order the records come in. The register above
  // is not cut short by this.
  const vehicles = rowsOf('vehicle').slice(0, 10);
  // With no vehicles the heading disappears too, and the register's own empty text says what there
  // is to say.
  if (vehicles.length === 0) return null;
  // A tile names the first unfinished trip of its vehicle, else the current driver, else that
  // nobody is assigned. A vehicle with two such trips shows only the first. A trip without a
  // number falls through to the driver, because `||` skips empty text. The badge comes from the
  // vehicle's own status and is not worked out from the trips.
  return (
    <>
      <h2>{lang('Availability', 'Upatikanaji')}</h2>
      <Grid columns={4} gap="small">
        {vehicles.map(({ vehicleId, plateNumber, status, currentDriverName }) => (
          <Tile
            key={vehicleId}
            title={plateNumber}
            description={
              active.get(vehicleId)?.[0]?.tripNumber || currentDriverName || lang('Unassigned', 'Halina dereva')
            }
            badge={<Badge tone={statusLook(status).tone}>{statusLook(status).label}</Badge>}
            onClick={() => openRecord('vehicle', vehicleId)}
          />
        ))}
      </Grid>
    </>
  );
}

export function View() {
  // The board is wrapped separately because it reads trips, which the register does not ask for.
  // It is passed as a function, so its element is created only when the wrapper calls it.
  return (
    <Screen title={lang('Vehicle registry', 'Daftari la magari')} mainAction={newAction('vehicle', label('vehicle'))}>
      <RegisterList<'vehicle'>
        type="vehicle"
        search={lang('Search plate, make, driver…', 'Tafuta namba, aina, dereva…')}
        empty={lang('No vehicles registered.', 'Hakuna magari yaliyosajiliwa.')}
        filters={[statusFilter(optionsOf(['available', 'in_use', 'maintenance', 'idle']))]}
        columns={[
          textColumn(lang('Plate', 'Namba'), (vehicle) => vehicle.plateNumber, {
            strong: true,
            nowrap: true,
            // Only `third_party` is mentioned under the plate; for a vehicle of one's own the
            // second line stays empty.
            detail: ({ ownershipType }) => (ownershipType === 'third_party' ? label(ownershipType) : ''),
          }),
          textColumn(lang('Make', 'Mtengenezaji'), ({ make, model }) => [make, model].filter(Boolean).join(' '), {
            phone: 'double',
          }),
          textColumn(WORDS.type(), (vehicle) => label(vehicle.vehicleType)),
          textColumn(label('driver'), (vehicle) => vehicle.currentDriverName, { phone: 'double' }),
          amountColumn(lang('Daily rate', 'Bei kwa siku'), (vehicle) => vehicle.dailyRate),
          statusColumn(),
        ]}
      />
      <WithRecords types={['vehicle', 'trip']}>{() => <Availability />}</WithRecords>
    </Screen>
  );
}
