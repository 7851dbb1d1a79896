/*
 * Draws the live tracking screen: alert figures, a map, the latest position of each vehicle, the
 * geofences and the engine faults. Positions are first reduced to the newest one per vehicle, and
 * the geofence check then runs on that reduced list, so old pings raise no alerts. Fault rows take
 * their severity and meaning from the record, with the fault-code table filling the gaps. The
 * panels compute their figures from the records on every render and keep no state here.
 */
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { Kpis, RecordLines } from '../../register/panels.tsx';
import { positionColumns } from '../../register/position-columns.ts';
import { rowsOf, vehiclePlate } from '../../register/records.ts';
import { RegisterList, statusColumn, vehicleColumn, WithRecords } from '../../register/register-list.tsx';
import { VehicleMap } from '../../register/vehicle-map.tsx';
import { severityColumn, unitColumn } from '../fleet-columns.ts';
import { dtcDescribe } from './fault-codes.ts';
import { geofenceBreaches, latestPositions } from './tracking-rules.ts';

/**
 * 24 × 60 × 60 × 1000 milliseconds, the unit in which Date.now() and Date.parse() are subtracted
 * below.
 */
const DAY_MS = 86_400_000;

/**
 * A severity stored on the record wins over the code table. The test is || and not ??, because the
 * fault form offers a blank choice meaning 'as the code says', and a blank must fall through too.
 * A P0217 fault saved without a severity is therefore critical, while the same code saved as
 * 'info' stays 'info'.
 */
const severityOf = (fault: RecordOf<'vehicle_diagnostic'>) => fault.severity || dtcDescribe(fault.faultCode).severity;

/**
 * Expects vehicles, positions and geofences to be at hand, so View wraps it in WithRecords for
 * those three types. The breach card is left out when there is nothing to list. It shows at most
 * 12 lines while the figure above it counts them all: with 15 breaches the figure reads 15.
 */
function Alerts() {
  // Kept whole for the 24-hour figure, which counts pings and not vehicles. A ping without a time
  // parses to NaN, and since any comparison with NaN is false, it is not counted.
  const positions = rowsOf('vehicle_position');
  // One entry per vehicle with at least one usable position, so its length is the number of
  // tracked vehicles. Three vehicles with 40 pings each give 3, not 120.
  const latest = latestPositions(positions);
  // Fed with the latest positions only. Passing the full list would report a vehicle once for each
  // old ping that matched a zone.
  const breaches = geofenceBreaches(rowsOf('geofence'), latest, vehiclePlate);
  return (
    <>
      <Kpis
        cards={[
          { label: lang('Tracked vehicles', 'Magari yanayofuatiliwa'), value: formatNumber(latest.length) },
          {
            label: lang('Geofences', 'Mipaka ya maeneo'),
            value: formatNumber(rowsOf('geofence').filter(({ status }) => status !== 'inactive').length),
          },
          { label: lang('Breaches', 'Ukiukaji'), value: formatNumber(breaches.length) },
          {
            label: lang('Pings (24h)', 'Taarifa (saa 24)'),
            value: formatNumber(
              positions.filter(({ recordedAt = '' }) => Date.now() - Date.parse(recordedAt) <= DAY_MS).length,
            ),
          },
        ]}
      />
      {breaches.length > 0 && (
        <Card title={lang('Geofence & boundary alerts', 'Tahadhari za mipaka')}>
          <RecordLines lines={breaches} most={12} />
        </Card>
      )}
    </>
  );
}

/**
 * The table lists fault records of whatever status, while the line under it counts only active
 * ones. That line appears as soon as one fault record exists, so it can read 0 active when the
 * faults on file have another status.
 */
function Diagnostics() {
  const active = rowsOf('vehicle_diagnostic').filter(({ status }) => status === 'active');
  // Goes through severityOf, as the severity column does, so that the count and the badges agree.
  // Testing fault.severity directly would miss faults whose severity comes from the code table.
  const critical = active.filter((fault) => severityOf(fault) === 'critical').length;
  return (
    <>
      <RegisterList<'vehicle_diagnostic'>
        type="vehicle_diagnostic"
        needs={['vehicle']}
        heading={lang('OBD-II engine diagnostics', 'Hitilafu za injini (OBD-II)')}
        buttons={[newAction('vehicleDiagnostic', lang('OBD fault', 'Hitilafu ya OBD'))]}
        empty={lang(
          'No engine fault codes. Connect an OBD-II dongle to stream live odometer + DTCs.',
          'Hakuna hitilafu za injini. Unganisha kifaa cha OBD-II kupokea odomita na misimbo ya hitilafu.',
        )}
        columns={[
          vehicleColumn(),
          textColumn(lang('Code', 'Msimbo'), (fault) => fault.faultCode),
          textColumn(
            lang('Meaning', 'Maana'),
            (fault) => fault.description || dtcDescribe(fault.faultCode).description,
            { phone: 'double' },
          ),
          severityColumn(severityOf),
          dateColumn(lang('Recorded', 'Ilirekodiwa'), (fault) => fault.recordedAt, { withTime: true, phone: 'double' }),
          statusColumn(),
        ]}
      />
      {rowsOf('vehicle_diagnostic').length > 0 && (
        <p class="muted">
          {lang(
            `Active faults ${active.length} · critical ${critical} — fed from OBD-II dongles via POST /api/tarvolt360/vehicle-diagnostics.`,
            `Hitilafu hai ${active.length} · hatari ${critical} — kutoka vifaa vya OBD-II kupitia POST /api/tarvolt360/vehicle-diagnostics.`,
          )}
        </p>
      )}
    </>
  );
}

/**
 * The alerts are passed to WithRecords as a function, so they are not built until it calls that
 * function. The positions table is given latestPositions as its rows function, the same reduction
 * the alerts use, so both work from one position per vehicle. A geofence without a vehicle shows
 * the label for 'all', in line with the breach check, which applies such a zone to every vehicle.
 */
export function View() {
  // Shared by the positions and geofence tables, which is why it names both.
  const search = lang('Search vehicle, geofence…', 'Tafuta gari, eneo…');
  return (
    <Screen title={lang('Live tracking', 'Ufuatiliaji')} mainAction={newAction('geofence', label('geofence'))}>
      <WithRecords types={['vehicle', 'vehicle_position', 'geofence']}>{() => <Alerts />}</WithRecords>
      <Card
        title={lang('Live map', 'Ramani hai')}
        description={lang(
          'Live positions from your GPS aggregator (POST /api/tarvolt360/telematics/ingest). Street tiles load online; the table + geofence checks always work offline.',
          'Mahali halisi kutoka kwa mtoa huduma wako wa GPS (POST /api/tarvolt360/telematics/ingest). Mitaa huhitaji mtandao; jedwali na ukaguzi wa mipaka hufanya kazi bila mtandao.',
        )}
      >
        <VehicleMap />
      </Card>
      <RegisterList<'vehicle_position'>
        type="vehicle_position"
        needs={['vehicle']}
        rows={latestPositions}
        heading={lang('Latest vehicle positions', 'Mahali magari yalipo sasa')}
        search={search}
        emptyAction={false}
        empty={lang(
          'No telematics positions yet. Point your GPS tracker / aggregator at POST /api/tarvolt360/telematics/ingest (vehicleId, lat, lng).',
          'Bado hakuna taarifa za mahali. Elekeza kifaa chako cha GPS kwenye POST /api/tarvolt360/telematics/ingest (vehicleId, lat, lng).',
        )}
        columns={[
          ...positionColumns(),
          textColumn(lang('Source', 'Chanzo'), (position) => position.source || position.deviceId),
        ]}
      />
      <RegisterList<'geofence'>
        type="geofence"
        needs={['vehicle']}
        heading={lang('Geofences', 'Mipaka ya maeneo')}
        search={search}
        empty={lang(
          'No geofences yet. Define zones to get exit / unauthorized-use alerts.',
          'Bado hakuna mipaka. Weka maeneo ili upate tahadhari gari likitoka au likitumika bila ruhusa.',
        )}
        columns={[
          textColumn(label('geofence'), (zone) => zone.name, { strong: true }),
          textColumn(WORDS.type(), (zone) => label(zone.zoneType)),
          textColumn(label('vehicle'), (zone) => vehiclePlate(zone.vehicleId) || label('all')),
          unitColumn(lang('Radius', 'Nusukipenyo'), (zone) => zone.radiusKm ?? 0, 'km'),
          textColumn(lang('Alerts', 'Tahadhari'), (zone) =>
            [zone.alertOnExit && lang('exit', 'kutoka'), zone.alertOnEnter && lang('enter', 'kuingia')]
              .filter(Boolean)
              .join(' / '),
          ),
          statusColumn(),
        ]}
      />
      <Diagnostics />
    </Screen>
  );
}
