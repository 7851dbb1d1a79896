/*
 * Builds the input forms for drivers, their scorecards, their events and their daily duty logs.
 * Each entry is a function, so labels, today's date and the current time are worked out when a
 * form is asked for, not once when the module loads. The entries share no state. Only the
 * scorecard form derives a value: its overall score comes from the three part scores through a
 * small averaging helper.
 */
import { today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { choice, day, moment, notes, number, text } from '../../forms/fields.tsx';
import type { Forms, FormValues } from '../../forms/form-spec.ts';
import { newDriver } from '../../forms/namesakes.ts';
import { employee } from '../../forms/other-module-pickers.tsx';
import { driver, pick, vehicle } from '../../forms/pickers.tsx';

/**
 * Keeps one upper bound of 100 for the part scores and the overall score, so an average of valid
 * parts also stays within that bound.
 */
const score = (name: string, label: string) => number(name, label, { max: 100 });

/**
 * Takes the plain mean of the scores that were entered, with equal weight for each. Safety 80 and
 * fuel 85 with no compliance score give 165 / 2 = 82.5, which rounds to 83.
 */
function averageScore({ safetyScore, fuelScore, complianceScore }: FormValues): number | null {
  // Tests the type rather than truthiness, so a score of 0 still counts and pulls the average
  // down, while a blank field is left out of both the sum and the divisor.
  const given = [safetyScore, fuelScore, complianceScore].filter((value) => typeof value === 'number');
  // With no scores given the result is null, which avoids dividing by zero and keeps an unscored
  // card apart from one that scored 0.
  return given.length > 0 ? Math.round(sumBy(given, (value) => value) / given.length) : null;
}

export const driverForms: Forms = {
  driver: () => ({
    title: lang('New driver', 'Dereva mpya'),
    beforeCreate: newDriver,
    fields: [
      text('fullName', lang('Driver name', 'Jina la dereva'), { required: true }),
      text('phone', WORDS.phone(), { type: 'tel' }),
      choice('engagement', lang('Engagement', 'Aina ya ajira'), [
        { value: 'third_party', label: lang('Third-party haulier', 'Msafirishaji wa nje') },
        { value: 'employee', label: lang('Employee (on payroll)', 'Mfanyakazi (analipwa mshahara)') },
        'contractor',
      ]),
      text('transporterName', lang('Transport company', 'Kampuni ya usafirishaji')),
      employee('employeeId', lang('Link to HR employee', 'Unganisha na mfanyakazi'), {
        placeholder: lang('Search employee…', 'Tafuta mfanyakazi…'),
      }),
      text('licenceNumber', lang('Licence number', 'Namba ya leseni')),
      text('licenceClass', lang('Licence class', 'Daraja la leseni')),
      day('licenceExpiresAt', lang('Licence expires', 'Leseni inaisha')),
      text('nationalId', lang('National ID / NIDA', 'Kitambulisho / NIDA')),
      pick('defaultVehicleId', lang('Usual vehicle', 'Gari lake la kawaida'), 'vehicle', {
        nameField: 'defaultPlateNumber',
        hint: lang(
          'Search fleet vehicles or create one — plate is stored with the driver.',
          'Tafuta gari au unda jipya — namba yake huhifadhiwa na dereva.',
        ),
      }),
      choice('status', WORDS.status(), ['active', 'suspended', 'inactive']),
      notes(),
    ],
  }),
  driverScorecard: () => ({
    title: lang('New scorecard', 'Alama mpya za dereva'),
    fields: [
      driver({ required: true, wide: true }),
      day('periodEnd', lang('Period ending', 'Kipindi kinachoishia'), { initial: today() }),
      number('tripCount', lang('Trips', 'Safari'), { whole: true }),
      score('safetyScore', lang('Safety score', 'Alama za usalama')),
      score('fuelScore', lang('Fuel score', 'Alama za mafuta')),
      score('complianceScore', lang('Compliance score', 'Alama za uzingatiaji')),
      score('overallScore', lang('Overall score', 'Alama za jumla')),
      choice('trend', lang('Trend', 'Mwenendo'), ['stable', 'improving', 'declining']),
      notes(),
    ],
    // The key must match the name of the overall score field above, and averageScore reads the
    // part scores by their field names, so renaming a field means changing both places.
    automatic: (values) => ({ overallScore: averageScore(values) }),
  }),
  // The start value is a full timestamp, unlike the plain days used in the scorecard and log
  // forms, because an event is recorded with its time.
  driverEvent: () => ({
    title: lang('New driver event', 'Tukio jipya la dereva'),
    fields: [
      driver({ required: true, wide: true }),
      vehicle(),
      choice('eventType', WORDS.type(), [
        'speeding',
        'harsh_braking',
        'harsh_acceleration',
        'idling',
        'route_deviation',
        'other',
      ]),
      moment('occurredAt', WORDS.date(), { initial: new Date().toISOString() }),
      notes(),
    ],
  }),
  driverLog: () => ({
    title: lang('New log entry', 'Rekodi mpya ya saa za kazi'),
    fields: [
      driver({ required: true, wide: true }),
      day('logDate', WORDS.date(), { initial: today(), required: true }),
      vehicle(),
      choice('dutyStatus', lang('Duty', 'Kazi'), ['driving', 'on_duty', 'rest', 'off_duty']),
      number('drivingHours', lang('Driving hours', 'Saa za kuendesha'), { max: 24, suffix: 'h' }),
      number('distanceKm', lang('Distance', 'Umbali'), { suffix: 'km' }),
      notes(),
    ],
  }),
};
