import type { RecordOf } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { type Column, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { vehicleColumn } from './register-list.tsx';

/** Where a vehicle was last seen. */
export const positionColumns = (): Column<RecordOf<'vehicle_position'>>[] => [
  vehicleColumn(),
  dateColumn(lang('Last seen', 'Lilionekana'), (position) => position.recordedAt, { withTime: true, phone: 'double' }),
  numberColumn(lang('Speed', 'Mwendo'), (position) => position.speedKmh, { format: (speed) => `${speed} km/h` }),
  textColumn('Lat, Lng', ({ lat, lng }) => `${lat.toFixed(4)}, ${lng.toFixed(4)}`, { phone: 'double' }),
];
