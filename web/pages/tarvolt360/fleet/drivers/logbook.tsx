/*
 * Draws the driver logbook: summary figures, a filterable list of duty logs and a note that states
 * the driving limit. The limit is read from settings on each drawing and feeds one test, which
 * both the violation figure and the row badges use, so the two agree. The figures are computed
 * from the full set of log rows, so choosing a filter in the list does not change them.
 */
import { hasStatus } from '#contract/fleet/fleet-rules.ts';
import { type RecordOf, STATUS_FLOW } from '#contract/fleet/record-types.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { label, optionsOf } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { rowsOf, settingValue } from '../../register/records.ts';
import { RegisterList, statusColumn, vehicleColumn, WithRecords } from '../../register/register-list.tsx';
import { driverColumn, unitColumn } from '../fleet-columns.ts';

/**
 * Hours per day, used when the settings hold no usable limit.
 */
const USUAL_LIMIT_HOURS = 9;

export function View() {
  // The second fallback catches a stored 0, which would otherwise flag every log with any driving
  // at all. A setting of 0 therefore means 9 hours here, not a ban on driving.
  const limit = settingValue('fleet', 'maxDrivingHoursPerDay', USUAL_LIMIT_HOURS) || USUAL_LIMIT_HOURS;
  // The limit itself is allowed: with a limit of 9, a log of 9 hours is ok and one of 9.5 is over.
  // A log without driving hours counts as 0 and is not flagged. One log is judged at a time.
  const isOver = ({ drivingHours = 0 }: RecordOf<'driver_log'>) => drivingHours > limit;
  // Read once per drawing and shared by all four figures, so they describe the same set of rows.
  const logs = rowsOf('driver_log');
  return (
    <Screen
      title={lang('Driver logbook — Hours of Service', 'Daftari la madereva — Saa za kazi')}
      mainAction={newAction('driverLog', lang('Log entry', 'Rekodi'))}
    >
      <WithRecords types={['driver_log']}>
        {() => (
          <Kpis
            cards={[
              { label: lang('Log entries', 'Rekodi'), value: formatNumber(logs.length) },
              {
                label: lang('Open / on duty', 'Wazi / kazini'),
                value: formatNumber(logs.filter((log) => hasStatus(log, 'open', 'on_duty', 'driving')).length),
              },
              { label: lang('HOS violations', 'Waliozidi saa'), value: formatNumber(logs.filter(isOver).length) },
              {
                label: lang('Driving hours', 'Saa za kuendesha'),
                value: `${formatNumber(
                  sumBy(logs, (log) => log.drivingHours),
                  1,
                )} h`,
              },
            ]}
          />
        )}
      </WithRecords>
      <RegisterList<'driver_log'>
        type="driver_log"
        needs={['vehicle']}
        filters={[
          {
            ...statusFilter(optionsOf(STATUS_FLOW.driver_log ?? [])),
            // Must come after the spread to replace the filter's own matching. A log carries both
            // a status and a duty status, and a choice may name either, so a log with status open
            // and duty driving is found under both.
            matches: ({ status, dutyStatus }, choice) => [status, dutyStatus].includes(choice),
          },
        ]}
        search={lang('Search driver, date…', 'Tafuta dereva, tarehe…')}
        empty={lang(
          'No driver logs yet. Record a daily duty entry to track Hours-of-Service and fatigue compliance (LATRA).',
          'Bado hakuna rekodi. Andika kazi ya kila siku ili kufuatilia saa za kazi na uchovu (LATRA).',
        )}
        columns={[
          dateColumn(WORDS.date(), (log) => log.logDate),
          { ...driverColumn(), phone: 'title' },
          vehicleColumn(),
          textColumn(lang('Duty', 'Kazi'), (log) => label(log.dutyStatus)),
          unitColumn(lang('Driving', 'Kuendesha'), (log) => log.drivingHours, 'h'),
          unitColumn(lang('Distance', 'Umbali'), (log) => log.distanceKm, 'km'),
          badgeColumn('HOS', (log) =>
            isOver(log)
              ? { label: lang(`over ${limit}h`, `zaidi ya saa ${limit}`), tone: 'danger' }
              : { label: lang('ok', 'sawa'), tone: 'success' },
          ),
          statusColumn(),
        ]}
      />
      <p class="muted">
        {lang(
          `HOS limit ${limit} driving hours/day. A log is flagged when driving hours exceed the limit. Set the limit in Settings → Driver performance.`,
          `Kikomo ni saa ${limit} za kuendesha kwa siku. Rekodi inayozidi huwekewa alama. Badili kikomo katika Mipangilio → Utendaji wa madereva.`,
        )}
      </p>
    </Screen>
  );
}
