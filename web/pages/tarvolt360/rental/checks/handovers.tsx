/*
 * Shows the pickup and return inspections of hired vehicles, with counts on top and the walkaround
 * guide and damage maps below. The two inspection lists share their first columns and then add
 * their own: the interior for handovers, the time of return for returns. The counts come from the
 * same record types as the lists, and the damaged-zone figure is added up over the damage maps.
 */
import type { VehicleCheck } from '#contract/fleet/rental/rental-records.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { type Column, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { listOf } from '../../register/records.ts';
import { RegisterList, vehicleColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { bookingColumn } from '../booking-column.ts';
import { damagedZones } from '../rental-figures.ts';
import { DamageMaps, WalkaroundGuide } from './damage-maps.tsx';

/**
 * Generic over the check type so that one set of columns fits both lists while each keeps its own
 * record type for the columns added after it. A column put here appears in handovers and returns
 * alike, so it may read only fields that `VehicleCheck` has.
 */
function checkColumns<Check extends VehicleCheck>(): Column<Check>[] {
  return [
    bookingColumn(),
    vehicleColumn(),
    numberColumn(TRADE.mileage(), (check) => check.mileage),
    textColumn(TRADE.fuel(), (check) => label(check.fuelLevel)),
    textColumn(lang('Exterior', 'Nje'), (check) => check.exteriorCondition, { phone: 'wide' }),
  ];
}

/**
 * A handover is the main action and a return the second one. The returns list turns off its
 * `emptyAction`, unlike the handovers list.
 */
export function View() {
  // `data` may be undefined, and the cards pass that on instead of a zero, so a missing list is
  // not mistaken for an empty one. An empty array is truthy, so `maps && …` still runs the sum for
  // it.
  const maps = listOf('rental_damage_map').data;
  return (
    <Screen
      title={lang('Handovers and returns', 'Makabidhiano na urejeshaji')}
      mainAction={newAction('handover', lang('Handover', 'Makabidhiano'))}
      moreActions={[newAction('return', TRADE.return())]}
    >
      <Kpis
        cards={[
          { label: lang('Handovers', 'Makabidhiano'), value: listOf('handover_check').data?.length },
          { label: lang('Returns', 'Yaliyorudishwa'), value: listOf('return_check').data?.length },
          { label: lang('Damage maps', 'Ramani za uharibifu'), value: maps?.length },
          {
            label: TRADE.damagedZones(),
            value: maps && sumBy(maps, damagedZones),
            tone: 'warning',
          },
        ]}
      />
      <RegisterList<'handover_check'>
        type="handover_check"
        needs={['rental_booking', 'vehicle']}
        heading={lang('Vehicle handovers', 'Makabidhiano ya magari')}
        search={lang('Search booking, condition…', 'Tafuta ukodishaji, hali…')}
        empty={lang(
          'No handover inspections yet — record mileage, fuel and condition at pickup.',
          'Bado hakuna makabidhiano — andika kilomita, mafuta na hali gari linapochukuliwa.',
        )}
        columns={[
          ...checkColumns(),
          textColumn(lang('Interior', 'Ndani'), (check) => check.interiorCondition, { phone: 'hidden' }),
        ]}
      />
      <RegisterList<'return_check'>
        type="return_check"
        needs={['rental_booking', 'vehicle']}
        heading={lang('Vehicle returns', 'Magari yaliyorudishwa')}
        emptyAction={false}
        empty={lang('No return inspections yet.', 'Bado hakuna ukaguzi wa kurudisha.')}
        columns={[
          ...checkColumns(),
          dateColumn(lang('Returned', 'Limerudishwa'), (check) => check.returnedAt, {
            withTime: true,
            phone: 'double',
          }),
        ]}
      />
      <WalkaroundGuide />
      <DamageMaps
        heading={lang('Damage maps (zone-by-zone)', 'Ramani za uharibifu (kwa sehemu)')}
        empty={lang(
          'No walkarounds logged. Capture a damage map at handover and return.',
          'Hakuna ukaguzi. Jaza ramani ya uharibifu wakati wa kukabidhi na kurudisha.',
        )}
      />
    </Screen>
  );
}
