/*
 * Draws the fleet overview: headline figures on top, status boards, expenses and alerts in the
 * wide column, a snapshot and shortcuts in the side column. View only arranges; the figures come
 * from the two neighbouring modules and from Snapshot, which does its sums while rendering. Cards
 * that read records directly sit inside WithRecords with a list of types, and their content is
 * passed as a function, so the rows are read when that function runs. The top figures need no such
 * wrapper, since they cope with data that isn't there yet.
 */
import { Fuel, Route, Ship, CarFront, TriangleAlert } from 'lucide-preact';
import {
  currentDocuments,
  isAtRisk,
  isCounted,
  isOpenMaintenance,
  isUnfinished,
  tripDistance,
} from '#contract/fleet/fleet-rules.ts';
import { FORM_KINDS } from '#contract/fleet/record-types.ts';
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { AttentionCard, linesOf } from '../../register/attention.tsx';
import { label } from '../../register/display.ts';
import { openForm } from '../../register/openers.ts';
import { Bars, Kpis, RecordLines, StatusBoard } from '../../register/panels.tsx';
import { mayKeep, rowsOf, vehiclePlate } from '../../register/records.ts';
import { WithRecords } from '../../register/register-list.tsx';
import { fleetKpis, nextStep } from './fleet-figures.ts';
import { driverRoster, expenseRows, FLEET_ALERT_NEEDS, fleetAlerts, type RosterRow } from './overview-rules.ts';

/**
 * Reads six record types through rowsOf, and the WithRecords around it in View lists the same six.
 * Keep the two in step when a figure here starts to use another type.
 */
function Snapshot() {
  // Cancelling out uncounted trips here settles it for both the distance and the active trips
  // below.
  const trips = rowsOf('trip').filter(isCounted);
  // Both parts of the compliance score come from this narrowed list, so documents that
  // currentDocuments leaves out weigh on neither side. With 12 documents of which 3 are at risk,
  // the score is 9 of 12, or 75%. With none at all the value stays undefined, as there is no share
  // to state.
  const documents = currentDocuments(rowsOf('compliance_document'));
  const valid = documents.filter((document) => !isAtRisk(document)).length;
  // Maintenance and work orders are added without matching one against the other. Fuel is kept
  // out, because this sum is also shown by itself as vendor spend.
  const vendorSpend =
    sumBy(rowsOf('maintenance').filter(isCounted), (record) => record.costAmount) +
    sumBy(rowsOf('work_order').filter(isCounted), (order) => order.totalCostAmount);
  // The divisor for the cost per kilometre. At 0 the card gets an undefined value, which avoids a
  // division by zero.
  const distance = sumBy(trips, tripDistance);
  // Fuel joins the vendor spend only here. A vendor spend of 400,000 and fuel of 600,000 over 800
  // km come to 1,250 per km. Trip expenses are not part of it, in line with the caption.
  const runningCost = vendorSpend + sumBy(rowsOf('fuel_log').filter(isCounted), (log) => log.totalCost);
  // Kept whole, although the table shows the first 12 rows: the message for an empty table depends
  // on the full length.
  const roster = driverRoster();
  // The utilization score sets unfinished trips against all vehicles, third-party ones included,
  // so its base can be larger than the total in the headline figures. 3 active trips on 12
  // vehicles make 25%. The base is at least 1, so an empty register doesn't divide by zero.
  return (
    <>
      <Kpis
        compact
        cards={[
          {
            label: lang('Cost / km', 'Gharama / km'),
            value: distance > 0 ? formatMoney(Math.round(runningCost / distance)) : undefined,
            caption: lang('Fuel + maintenance', 'Mafuta + matengenezo'),
          },
          {
            label: lang('Utilization score', 'Kiwango cha matumizi'),
            value: `${wholePercentOf(trips.filter(isUnfinished).length, Math.max(rowsOf('vehicle').length, 1))}%`,
            caption: lang('Active trips', 'Safari zinazoendelea'),
          },
          {
            label: lang('Compliance score', 'Kiwango cha uzingatiaji'),
            value: documents.length > 0 ? `${wholePercentOf(valid, documents.length)}%` : undefined,
            caption: lang(`${valid} of ${documents.length} valid`, `${valid} kati ya ${documents.length} ni halali`),
          },
          {
            label: lang('Vendor spend', 'Malipo kwa gereji'),
            value: formatMoney(vendorSpend),
            caption: lang('Maintenance + work orders', 'Matengenezo + maagizo ya kazi'),
          },
        ]}
      />
      <h3>{lang('Driver roster', 'Orodha ya madereva')}</h3>
      <Table<RosterRow>
        label={lang('Driver roster', 'Orodha ya madereva')}
        rows={roster.slice(0, 12)}
        empty={roster.length === 0 && lang('No linked drivers', 'Hakuna madereva')}
        columns={[
          textColumn(label('driver'), (row) => row.name),
          textColumn(label('vehicle'), (row) => row.vehicle, { nowrap: true }),
          numberColumn(lang('Trips', 'Safari'), (row) => row.trips),
        ]}
      />
      <h3>{lang('Maintenance due', 'Matengenezo yanayosubiri')}</h3>
      <RecordLines
        lines={linesOf(
          'maintenance',
          isOpenMaintenance,
          (record) => `${record.issue} - ${vehiclePlate(record.vehicleId)}`,
        )}
      />
      <h3>{lang('Open work orders', 'Maagizo ya kazi yaliyo wazi')}</h3>
      <RecordLines
        most={6}
        lines={linesOf(
          'work_order',
          isUnfinished,
          (order) =>
            `${order.workOrderNumber || order.title || label('work_order')} - ${vehiclePlate(order.vehicleId)}`,
        )}
      />
    </>
  );
}

/**
 * Offers shortcuts to forms, some of them for clearing and rental records, so what shows depends
 * on the user's rights and not on the fleet mode alone.
 */
function QuickActions() {
  // The form name leads each row and is used three times: to look up the record type the user must
  // be allowed to keep, as the list key, and to open the form. The as const keeps these names as
  // exact literals, so an entry unknown to FORM_KINDS fails to compile.
  const offered = (
    [
      ['trip', Route, lang('New trip', 'Safari mpya'), lang('Fleet', 'Magari')],
      ['fuel', Fuel, lang('Fuel log', 'Rekodi ya mafuta'), lang('Inventory / Accounting', 'Stoki / Uhasibu')],
      ['clearing', Ship, lang('New clearing job', 'Kazi mpya ya ugomboaji'), 'CRM / Dezero Vev'],
      ['rental', CarFront, lang('New booking', 'Ukodishaji mpya'), lang('CRM / Payments', 'CRM / Malipo')],
      [
        'damage',
        TriangleAlert,
        lang('Damage record', 'Rekodi ya uharibifu'),
        lang('Rental charge', 'Tozo ya ukodishaji'),
      ],
    ] as const
  ).filter(([kind]) => mayKeep(FORM_KINDS[kind]));
  // Without a single permitted action the whole card goes, so no title stands over an empty list.
  if (offered.length === 0) return null;
  return (
    <Card title={lang('Quick actions', 'Vitendo vya haraka')} class="vxmh-repeat">
      <ItemList>
        {offered.map(([kind, icon, title, feeds]) => (
          <Item
            key={kind}
            leading={<IconBox icon={icon} />}
            title={title}
            detail={feeds}
            onClick={() => openForm(kind)}
          />
        ))}
      </ItemList>
    </Card>
  );
}

/**
 * Each card lists the record types for its own content, so adding a figure to a card means
 * checking that card's list and no other. The alerts take theirs from FLEET_ALERT_NEEDS, which is
 * kept beside the function that reads them.
 */
export function View() {
  return (
    <Screen
      title={WORDS.overview()}
      description={lang(
        'Fleet Management · Vehicles, drivers, trips, fuel and maintenance',
        'Usimamizi wa Magari · Magari, madereva, safari, mafuta na matengenezo',
      )}
    >
      <ScreenNextStep step={nextStep()} />
      <div class="vxmh-repeat">
        <Kpis cards={fleetKpis()} />
      </div>
      <Grid columns="main-side" align="start">
        <Stack>
          <Card title={lang('Vehicle utilization', 'Matumizi ya magari')}>
            <WithRecords types={['vehicle', 'trip', 'maintenance']}>
              {() => (
                <Grid columns={3} align="start" gap="large">
                  <StatusBoard title={lang('Status mix', 'Hali za magari')} records={rowsOf('vehicle')} />
                  <StatusBoard title={lang('Trips', 'Safari')} records={rowsOf('trip')} />
                  <StatusBoard title={label('maintenance')} records={rowsOf('maintenance')} />
                </Grid>
              )}
            </WithRecords>
          </Card>
          <Card title={lang('Expense trend', 'Mwenendo wa matumizi')}>
            <WithRecords types={['fuel_log', 'maintenance', 'work_order', 'clearing_charge']}>
              {() => <Bars money rows={expenseRows()} />}
            </WithRecords>
          </Card>
          <AttentionCard title={lang('Attention', 'Ya kuzingatia')} needs={FLEET_ALERT_NEEDS} own={fleetAlerts} />
        </Stack>
        <Stack>
          <Card title={lang('Fleet snapshot', 'Hali ya magari')}>
            <WithRecords types={['vehicle', 'trip', 'fuel_log', 'maintenance', 'work_order', 'compliance_document']}>
              {() => <Snapshot />}
            </WithRecords>
          </Card>
          <QuickActions />
        </Stack>
      </Grid>
    </Screen>
  );
}
