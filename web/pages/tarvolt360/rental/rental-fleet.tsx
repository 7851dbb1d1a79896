/*
 * Draws the screen for rental vehicles and their prices: the vehicle list, the rate plans, dynamic
 * pricing, a map and the latest positions. The three lists are the same RegisterList with another
 * record type and other columns. The position list alone is handed a rows function,
 * latestPositions, to choose what it shows. The screen keeps no state of its own and leaves
 * loading to its parts.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { latestPositions } from '../fleet/tracking/tracking-rules.ts';
import { label } from '../register/display.ts';
import { newAction } from '../register/openers.ts';
import { positionColumns } from '../register/position-columns.ts';
import { RegisterList, statusColumn } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';
import { VehicleMap } from '../register/vehicle-map.tsx';
import { DynamicPricing, planScope } from './dynamic-pricing.tsx';

export function View() {
  // A vehicle that lacks its make or model shows the other one without a stray space, because
  // empty parts are dropped before joining. Rate plans and positions ask for vehicles through
  // needs, since their rows refer to a vehicle as well. A plan without a deposit shows 0, whereas
  // the daily rate is passed on as it is.
  return (
    <Screen
      title={lang('Rental fleet & rates', 'Magari ya kukodisha na bei')}
      mainAction={newAction('vehicle', TRADE.vehicle())}
    >
      <RegisterList<'vehicle'>
        type="vehicle"
        search={lang('Search rental vehicle…', 'Tafuta gari…')}
        columns={[
          textColumn(TRADE.vehicle(), (vehicle) => vehicle.plateNumber, { strong: true }),
          textColumn(lang('Make', 'Mtengenezaji'), ({ make, model }) => [make, model].filter(Boolean).join(' ')),
          textColumn(WORDS.type(), (vehicle) => label(vehicle.vehicleType)),
          amountColumn(lang('Daily', 'Kwa siku'), (vehicle) => vehicle.dailyRate),
          statusColumn(),
        ]}
      />
      <RegisterList<'rental_rate_plan'>
        type="rental_rate_plan"
        needs={['vehicle']}
        heading={lang('Rate plans', 'Mipango ya bei')}
        buttons={[newAction('ratePlan', lang('Rate plan', 'Mpango wa bei'))]}
        empty={lang('No rate plans yet.', 'Bado hakuna mipango ya bei.')}
        columns={[
          textColumn(TRADE.plan(), (plan) => plan.name, { strong: true }),
          textColumn(lang('Vehicle/type', 'Gari/aina'), planScope),
          textColumn(TRADE.rentalType(), (plan) => label(plan.rentalType), { phone: 'hidden' }),
          amountColumn(lang('Daily', 'Kwa siku'), (plan) => plan.dailyRate),
          amountColumn(TRADE.deposit(), (plan) => plan.depositAmount ?? 0),
          statusColumn(),
        ]}
      />
      <DynamicPricing />
      <Card title={lang('Live vehicle tracking', 'Ufuatiliaji wa magari')}>
        <VehicleMap />
      </Card>
      <RegisterList<'vehicle_position'>
        type="vehicle_position"
        needs={['vehicle']}
        rows={latestPositions}
        search={false}
        emptyAction={false}
        empty={lang(
          'No live positions. Connect a GPS tracker via the telematics ingest endpoint.',
          'Hakuna taarifa za mahali. Unganisha kifaa cha GPS.',
        )}
        columns={positionColumns()}
      />
    </Screen>
  );
}
