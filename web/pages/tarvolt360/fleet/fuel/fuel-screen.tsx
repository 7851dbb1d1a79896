/*
 * Draws the fuel page: four summary figures, then the tanks, the fuel logs and the anomalies. The
 * figures are computed in a component of their own, placed inside a wrapper that names the three
 * record types it reads. The lists below fetch nothing from it and describe only their own columns
 * and buttons. Logging fuel is the page's main action, while tank work and anomalies start from
 * buttons on their lists.
 */
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber, formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { rowsOf } from '../../register/records.ts';
import {
  cancelledColumn,
  RegisterList,
  statusColumn,
  vehicleColumn,
  WithRecords,
} from '../../register/register-list.tsx';
import { severityColumn, unitColumn } from '../fleet-columns.ts';

/**
 * Reads three record types, and each must also be named in the wrapper that View puts around it. A
 * new figure drawn from another type needs that type added there.
 */
function FuelFigures() {
  // Logs that do not count are dropped once here, so litres and spend cover the same rows. The
  // list of logs further down applies no such filter, so its rows can add up to more than these
  // cards.
  const logs = rowsOf('fuel_log').filter(isCounted);
  // An anomaly counts as open unless its status is resolved, so one without a status is included.
  // The tank balance adds up every tank, inactive ones too.
  return (
    <Kpis
      cards={[
        { label: lang('Total litres', 'Jumla ya lita'), value: formatQuantity(sumBy(logs, (log) => log.litres)) },
        { label: lang('Fuel spend', 'Gharama ya mafuta'), value: formatMoney(sumBy(logs, (log) => log.totalCost)) },
        {
          label: lang('Open anomalies', 'Hitilafu zilizo wazi'),
          value: formatNumber(rowsOf('fuel_anomaly').filter(({ status }) => status !== 'resolved').length),
        },
        {
          label: lang('Tank balance', 'Salio la matanki'),
          value: `${formatQuantity(sumBy(rowsOf('fuel_tank'), (tank) => tank.balanceLitres))} L`,
        },
      ]}
    />
  );
}

export function View() {
  // Shared by the log and anomaly lists. The tank list turns searching off instead.
  const search = lang('Search station, vehicle…', 'Tafuta kituo, gari…');
  const station = lang('Station', 'Kituo');
  // Several columns have a fallback: a tank without a name shows its number, a missing balance
  // reads as 0 L, and a log without a fuel date shows when it was filled. A missing capacity gets
  // no such default, since 0 would claim that the tank holds nothing.
  return (
    <Screen title={lang('Fuel', 'Mafuta')} mainAction={newAction('fuel', label('fuel_log'))}>
      <WithRecords types={['fuel_log', 'fuel_anomaly', 'fuel_tank']}>{() => <FuelFigures />}</WithRecords>
      <RegisterList<'fuel_tank'>
        type="fuel_tank"
        heading={lang('Fuel reservoirs / tanks', 'Matanki ya mafuta')}
        search={false}
        buttons={[
          newAction('fuelTank', lang('New tank', 'Tanki jipya')),
          newAction('fuelTankPurchase', label('purchase')),
          newAction('fuelTankIssue', label('issue')),
        ]}
        empty={lang(
          'No fuel tanks yet. Add a reservoir for bulk diesel / petrol stock.',
          'Bado hakuna matanki. Ongeza tanki la kuhifadhi dizeli au petroli.',
        )}
        columns={[
          textColumn(lang('Tank', 'Tanki'), (tank) => tank.name || tank.tankNumber, { strong: true }),
          textColumn(WORDS.type(), (tank) => label(tank.fuelType)),
          unitColumn(WORDS.balance(), (tank) => tank.balanceLitres ?? 0, 'L'),
          amountColumn(lang('Avg cost', 'Wastani wa bei'), (tank) => tank.avgCostPerLitre),
          unitColumn(lang('Capacity', 'Ujazo'), (tank) => tank.capacityLitres, 'L'),
          statusColumn(),
        ]}
      />
      <RegisterList<'fuel_log'>
        type="fuel_log"
        needs={['vehicle']}
        heading={lang('Fuel logs', 'Rekodi za mafuta')}
        search={search}
        columns={[
          vehicleColumn(),
          dateColumn(WORDS.date(), (log) => log.fuelDate ?? log.filledAt),
          numberColumn(lang('Litres', 'Lita'), (log) => log.litres),
          amountColumn(WORDS.total(), (log) => log.totalCost),
          textColumn(station, (log) => log.fuelStation, { phone: 'double' }),
          numberColumn(lang('Odometer', 'Odomita'), (log) => log.odometerReading),
          cancelledColumn(),
        ]}
      />
      <RegisterList<'fuel_anomaly'>
        type="fuel_anomaly"
        needs={['vehicle']}
        heading={lang('Fuel anomaly detection', 'Hitilafu za mafuta')}
        search={search}
        buttons={[newAction('fuelAnomaly', lang('Anomaly', 'Hitilafu'))]}
        empty={lang('No fuel anomalies detected.', 'Hakuna hitilafu za mafuta.')}
        columns={[
          vehicleColumn(),
          textColumn(WORDS.type(), (anomaly) => label(anomaly.anomalyType), {
            // The driver's name goes under the type, which saves a separate column for a value
            // that the anomaly form does not require.
            detail: (anomaly) => anomaly.driverName,
          }),
          severityColumn((anomaly) => anomaly.severity),
          numberColumn(lang('Variance', 'Tofauti'), (anomaly) => anomaly.variancePercent, {
            // Rounds to whole percents for display only: 12.4 shows as 12% and -3.6 as -4%. The
            // stored value is untouched.
            format: (percent) => `${Math.round(percent)}%`,
          }),
          textColumn(station, (anomaly) => anomaly.fuelStation),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
