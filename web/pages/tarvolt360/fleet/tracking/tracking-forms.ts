/*
 * Defines the entry forms for geofences and engine faults. Each form is a function returning a
 * title and fields, so labels and starting values are worked out on each call.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { choice, moment, number, text, yesNo } from '../../forms/fields.tsx';
import type { Forms } from '../../forms/form-spec.ts';
import { vehicle } from '../../forms/pickers.tsx';

export const trackingForms: Forms = {
  // The latitude and longitude limits are the full range of degrees. The vehicle is optional,
  // since a zone without one applies to them all. Exit alerts start switched on and entry alerts
  // do not.
  geofence: () => ({
    title: lang('New geofence', 'Mpaka mpya wa eneo'),
    fields: [
      text('name', WORDS.name(), { required: true }),
      choice('zoneType', WORDS.type(), ['depot', 'customer_site', 'restricted', 'other']),
      number('centerLat', lang('Centre latitude', 'Latitudo ya katikati'), {
        required: true,
        min: -90,
        max: 90,
        placeholder: '-6.8',
      }),
      number('centerLng', lang('Centre longitude', 'Longitudo ya katikati'), {
        required: true,
        min: -180,
        max: 180,
        placeholder: '39.28',
      }),
      number('radiusKm', lang('Radius', 'Nusukipenyo'), { required: true, initial: 5, max: 20_000, suffix: 'km' }),
      vehicle({ hint: lang('Leave empty for every vehicle.', 'Acha wazi kwa magari yote.') }),
      yesNo('alertOnExit', lang('Alert on exit', 'Tahadharisha likitoka'), { initial: true }),
      yesNo('alertOnEnter', lang('Alert on entry', 'Tahadharisha likiingia')),
    ],
  }),
  // The blank severity lets the code table decide when the fault is shown, and a chosen one
  // overrides it. The recorded time starts at the moment this function is called.
  vehicleDiagnostic: () => ({
    title: lang('New OBD fault', 'Hitilafu mpya ya OBD'),
    fields: [
      vehicle({ required: true }),
      text('faultCode', lang('Fault code', 'Msimbo wa hitilafu'), { required: true, placeholder: 'P0300' }),
      choice('severity', lang('Severity', 'Uzito'), [
        { value: '', label: lang('As the code says', 'Kwa mujibu wa msimbo') },
        'critical',
        'warning',
        'info',
      ]),
      moment('recordedAt', lang('Recorded', 'Ilirekodiwa'), { initial: new Date().toISOString() }),
      text('description', WORDS.description(), { wide: true }),
    ],
  }),
};
