/*
 * Draws the tables and cards that come from the fleet's own records instead of the server's
 * figures. Each panel receives the same loaded scope, has `scope-rows.ts` turn it into rows, and
 * adds only wording, columns and totals. The sums and the order of the rows are therefore decided
 * there, not here.
 */
import { useMemo } from 'preact/hooks';
import { tripDistance } from '#contract/fleet/fleet-rules.ts';
import type { ReportScope } from '#contract/fleet/report-scope.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { label } from '../../register/display.ts';
import { openRecord } from '../../register/openers.ts';
import { Bars, Kpis } from '../../register/panels.tsx';
import { findVehicle } from '../../register/records.ts';
import { unitColumn } from '../fleet-columns.ts';
import {
  carbonRows,
  driverPerformanceRows,
  type LedgerRow,
  ledgerRows,
  madeTrips,
  vehicleSummaryRows,
} from './scope-rows.ts';

/**
 * Kilograms offset by one tree in a year. The card's caption spells the 21 out in both languages,
 * so the three must change together.
 */
const KG_PER_TREE = 21;

interface Scoped {
  scope: ReportScope;
}

/**
 * The first amount column is what the trips cost, not how many there were. Fuel has its own
 * column, and no cost falls into two of them, so each can be totalled and together they make the
 * total cost.
 */
export function VehicleCosts({ scope }: Scoped) {
  // Kept until the scope changes, so other renders do not group and sum all the records again.
  const rows = useMemo(() => vehicleSummaryRows(scope), [scope]);
  return (
    <RecordList<(typeof rows)[number]>
      heading={lang('Costs by vehicle', 'Gharama kwa gari')}
      source={rows}
      rowKey={(row) => row.vehicleId}
      onRowClick={(row) => openRecord('vehicle', row.vehicleId)}
      empty={lang('No vehicles registered.', 'Hakuna magari yaliyosajiliwa.')}
      columns={[
        textColumn(label('vehicle'), (row) => row.plate, { strong: true, nowrap: true }),
        amountColumn(lang('Trips', 'Safari'), (row) => row.tripExpenses, { total: true }),
        amountColumn(lang('Fuel', 'Mafuta'), (row) => row.fuelCost, { total: true }),
        amountColumn(lang('Parts', 'Vipuri'), (row) => row.partsCost, { total: true }),
        amountColumn(lang('Labour', 'Ufundi'), (row) => row.labourCost, { total: true }),
        amountColumn(label('maintenance'), (row) => row.maintenanceCost, { total: true }),
        amountColumn(label('other'), (row) => row.otherCost, { total: true }),
        amountColumn(lang('Total cost', 'Gharama yote'), (row) => row.totalCost, { total: true, strong: true }),
      ]}
    />
  );
}

/**
 * Money columns are totalled; distance, events and score are not. The rows arrive sorted by
 * revenue, though it has no column here.
 */
export function DriverCash({ scope }: Scoped) {
  const rows = useMemo(() => driverPerformanceRows(scope), [scope]);
  return (
    <RecordList<(typeof rows)[number]>
      heading={lang('Allowances, cash and conduct', 'Posho, fedha na mwenendo')}
      source={rows}
      rowKey={(row) => row.key}
      columns={[
        textColumn(label('driver'), (row) => row.name, { strong: true }),
        unitColumn(lang('Distance', 'Umbali'), (row) => row.distanceKm, 'km'),
        amountColumn(lang('Driver allowances', 'Posho'), (row) => row.allowances, { total: true }),
        amountColumn(lang('Night allowances', 'Posho za kulala'), (row) => row.nightAllowances, { total: true }),
        amountColumn(label('fuel_float'), (row) => row.fuelFloats, { total: true }),
        amountColumn('COD', (row) => row.codCollections, { total: true }),
        numberColumn(lang('Harsh events', 'Matukio hatari'), (row) => row.harshEvents),
        numberColumn(lang('Score', 'Alama'), (row) => row.overallScore),
      ]}
    />
  );
}

/** A trip's line includes its allowances and fuel, which also have lines of their own: so there is no total. */
export function Ledger({ scope }: Scoped) {
  // The rows contain translated words, not keys. The label for a trip is among the dependencies so
  // that a change of its wording rebuilds them; with the scope alone they would keep the old
  // language.
  const rows = useMemo(() => ledgerRows(scope), [scope, label('trip')]);
  // The keys must match the `list` values that `ledgerRows` gives out, since the filter compares
  // the two. Their order here is the order of the filter's options.
  const lists = {
    trips: lang('Trips', 'Safari'),
    fuel: lang('Fuel', 'Mafuta'),
    allowances: lang('Allowances', 'Posho'),
    parts: lang('Parts', 'Vipuri'),
    other: lang('Other expenses', 'Gharama nyingine'),
  };
  // Revenue exists on trip lines alone. The others hold 0, which is passed on as undefined,
  // whereas a cost of 0 is passed as it is.
  return (
    <RecordList<LedgerRow>
      source={rows}
      rowKey={(row) => row.key}
      empty={lang('No rows in selected report scope', 'Hakuna rekodi katika kipindi hiki')}
      filters={[
        {
          label: WORDS.category(),
          all: label('all'),
          options: Object.entries(lists).map(([value, name]) => ({ value, label: name })),
          value: (row) => row.list,
        },
      ]}
      columns={[
        textColumn(WORDS.category(), (row) => row.category, { strong: true, detail: (row) => row.reference }),
        dateColumn(WORDS.date(), (row) => row.date),
        textColumn(label('vehicle'), (row) => row.vehicle, { detail: (row) => row.driver }),
        textColumn(WORDS.description(), (row) => row.description),
        amountColumn(lang('Revenue', 'Mapato'), (row) => row.amount || undefined),
        amountColumn(lang('Cost', 'Gharama'), (row) => row.cost),
      ]}
    />
  );
}

/**
 * Fuel is grouped by vehicle and turned into kilograms of CO₂e by the vehicle's fuel type.
 */
export function CarbonReport({ scope }: Scoped) {
  const rows = carbonRows(scope.fuelLogs, findVehicle);
  // The distance comes from the trips made, not from the fuel logs, so the figure per km relates
  // all fuel in the scope to the trips' mileage.
  const [co2, litres, distance] = [
    sumBy(rows, (row) => row.co2),
    sumBy(rows, (row) => row.litres),
    sumBy(madeTrips(scope), tripDistance),
  ];
  // Without litres there is nothing to derive, so a notice replaces cards full of zeros. Logs that
  // add up to no litres end here as well.
  if (litres === 0)
    return (
      <Card>
        <EmptyState>
          {lang(
            'No fuel logs yet — CO₂e is derived from litres dispensed.',
            'Bado hakuna rekodi za mafuta — CO₂e hukokotolewa kutoka lita zilizotumika.',
          )}
        </EmptyState>
      </Card>
    );
  // As an example, 1,000 litres of diesel give 2,680 kg, shown as 2.68 t. Over 5,000 km that is
  // 0.54 kg/km, and divided by 21 it is about 127.6 trees. With no distance the figure per km is
  // left undefined, which avoids a division by zero. The bars take the first ten rows, which are
  // the largest because the rows come sorted by emission.
  return (
    <Card title={lang('Carbon report', 'Ripoti ya kaboni')}>
      <Kpis
        compact
        cards={[
          {
            label: lang('Total CO₂e', 'Jumla ya CO₂e'),
            value: `${(co2 / 1000).toFixed(2)} t`,
            caption: lang(`${formatNumber(litres, 2)} L fuel`, `Lita ${formatNumber(litres, 2)} za mafuta`),
          },
          {
            label: lang('Per km', 'Kwa km'),
            value: distance > 0 ? `${(co2 / distance).toFixed(2)} kg/km` : undefined,
            caption:
              distance > 0 ? `${formatNumber(distance)} km` : lang('add trip mileage', 'weka kilomita za safari'),
          },
          {
            label: lang('Vehicles', 'Magari'),
            value: formatNumber(rows.length),
            caption: lang('Emitting', 'Yanayotoa moshi'),
          },
          {
            label: lang('≈ Trees / yr', '≈ Miti / mwaka'),
            value: formatNumber(co2 / KG_PER_TREE),
            caption: lang('to offset (21 kg/tree)', 'ya kufidia (kg 21/mti)'),
          },
        ]}
      />
      <Bars
        rows={rows
          .slice(0, 10)
          .map(({ plate, co2: amount }) => ({ label: plate, amount, display: `${formatNumber(amount)} kg` }))}
      />
      <p class="muted">
        {lang(
          'Diesel 2.68 / petrol 2.31 / CNG 2.0 kg CO₂e per litre. Set a vehicle fuel type for accuracy. Suitable for tender & donor ESG reporting.',
          'Dizeli 2.68 / petroli 2.31 / CNG 2.0 kg CO₂e kwa lita. Weka aina ya mafuta ya gari kwa usahihi. Inafaa kwa ripoti za ESG za zabuni na wafadhili.',
        )}
      </p>
    </Card>
  );
}
