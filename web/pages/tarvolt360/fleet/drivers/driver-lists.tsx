/*
 * Draws the drivers page as three lists on one screen: the register of drivers, their scorecards
 * and their events. Each list names its record type and describes its columns as small functions
 * that take one row and return what to show. The page's main action creates a driver, while the
 * other two lists carry their own create buttons. The lists have no data in common here beyond the
 * search prompt.
 */
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { expiryBadge, label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { RegisterList, statusColumn, vehicleColumn } from '../../register/register-list.tsx';
import { driverColumn } from '../fleet-columns.ts';

/**
 * The type argument on each list has to agree with its type property, since it decides which row
 * fields the column functions may read. The event list also names vehicle in needs, to go with its
 * vehicle column.
 */
export function View() {
  // Worked out inside the view so that it follows the language in use at drawing time, and shared
  // so that all three lists show the same prompt.
  const search = lang('Search driver…', 'Tafuta dereva…');
  return (
    <Screen title={lang('Drivers', 'Madereva')} mainAction={newAction('driver', label('driver'))}>
      <RegisterList<'driver'>
        type="driver"
        search={search}
        empty={lang(
          'No drivers yet. Staff and third-party hauliers share one register.',
          'Bado hakuna madereva. Wafanyakazi na wasafirishaji wa nje hutumia daftari moja.',
        )}
        columns={[
          textColumn(label('driver'), (driver) => driver.fullName, {
            strong: true,
            detail: (driver) => formatPhone(driver.phone),
          }),
          textColumn(lang('Engagement', 'Aina ya ajira'), (driver) => label(driver.engagement), {
            // The haulier's name sits under the engagement because it explains that value. The
            // form leaves it optional, so a row may have none.
            detail: (driver) => driver.transporterName,
          }),
          textColumn(lang('Usual vehicle', 'Gari lake'), (driver) => driver.defaultPlateNumber, { nowrap: true }),
          textColumn(lang('Licence number', 'Namba ya leseni'), (driver) => driver.licenceNumber),
          badgeColumn(
            lang('Licence expires', 'Leseni inaisha'),
            ({ licenceExpiresAt }) => (licenceExpiresAt ? expiryBadge(licenceExpiresAt) : undefined),
            { phone: 'hidden' },
          ),
          statusColumn(),
        ]}
      />
      <RegisterList<'driver_scorecard'>
        type="driver_scorecard"
        heading={lang('Scorecards', 'Alama za madereva')}
        search={search}
        buttons={[newAction('driverScorecard', lang('Scorecard', 'Alama'))]}
        columns={[
          driverColumn(),
          numberColumn(lang('Trips', 'Safari'), (card) => card.tripCount),
          numberColumn(lang('Safety', 'Usalama'), (card) => card.safetyScore),
          numberColumn(lang('Fuel', 'Mafuta'), (card) => card.fuelScore),
          numberColumn(lang('Compliance', 'Uzingatiaji'), (card) => card.complianceScore),
          numberColumn(lang('Overall', 'Jumla'), (card) => card.overallScore, { strong: true }),
          textColumn(lang('Trend', 'Mwenendo'), (card) => label(card.trend)),
        ]}
      />
      <RegisterList<'driver_event'>
        type="driver_event"
        needs={['vehicle']}
        heading={lang('Driver events', 'Matukio ya madereva')}
        search={search}
        buttons={[newAction('driverEvent', lang('Event', 'Tukio'))]}
        columns={[
          driverColumn(),
          textColumn(WORDS.type(), (event) => label(event.eventType), { detail: (event) => event.notes }),
          vehicleColumn(),
          dateColumn(WORDS.date(), (event) => event.occurredAt, { withTime: true }),
        ]}
      />
    </Screen>
  );
}
