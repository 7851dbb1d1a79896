/*
 * Turns an engine fault code into a severity and a description in the user's language. The codes
 * sit in a map built once at load, with both languages side by side, and the lookup picks the
 * language on each call. A code that is not in the map still gets a usable answer, so callers need
 * no check of their own.
 */
import { lang } from '#core/language.ts';

/**
 * The order matters: dtcDescribe unpacks the entry by position, so swapping the two texts would
 * compile and show the wrong language.
 */
type Fault = [severity: 'critical' | 'warning' | 'info', english: string, swahili: string];

/**
 * Keys must be upper case without outer spaces, because the lookup normalises its input to that
 * form before matching.
 */
const FAULT_CODES = new Map<string, Fault>([
  ['P0087', ['critical', 'Fuel rail pressure too low', 'Shinikizo la mafuta liko chini mno']],
  ['P0101', ['warning', 'Air flow sensor out of range', 'Kihisi cha hewa kiko nje ya kiwango']],
  ['P0117', ['warning', 'Coolant temperature sensor low', 'Kihisi cha joto la maji kiko chini']],
  ['P0128', ['info', 'Coolant below thermostat temperature', 'Maji ya kupoza hayafikii joto lake']],
  ['P0171', ['warning', 'Fuel mixture too lean', 'Mafuta ni machache kwenye mchanganyiko']],
  ['P0172', ['warning', 'Fuel mixture too rich', 'Mafuta ni mengi kwenye mchanganyiko']],
  ['P0217', ['critical', 'Engine overheating', 'Injini inachemka']],
  ['P0218', ['critical', 'Transmission overheating', 'Giaboksi inachemka']],
  ['P0234', ['critical', 'Turbo overboost', 'Turbo imezidi nguvu']],
  ['P0299', ['warning', 'Turbo underboost', 'Turbo imepungua nguvu']],
  ['P0300', ['critical', 'Random cylinder misfire', 'Silinda zinakosa moto']],
  ['P0335', ['critical', 'Crankshaft position sensor fault', 'Hitilafu ya kihisi cha krankishafti']],
  ['P0401', ['warning', 'EGR flow insufficient', 'Mtiririko wa EGR hautoshi']],
  ['P0420', ['warning', 'Catalyst efficiency below threshold', 'Kichocheo cha moshi kimedhoofika']],
  ['P0455', ['info', 'Large evaporative leak', 'Mvuke wa mafuta unavuja']],
  ['P0500', ['warning', 'Vehicle speed sensor fault', 'Hitilafu ya kihisi cha mwendo']],
  ['P0524', ['critical', 'Engine oil pressure too low', 'Shinikizo la oili liko chini mno']],
  ['P0562', ['warning', 'System voltage low', 'Umeme uko chini']],
  ['P0700', ['warning', 'Transmission control fault', 'Hitilafu ya udhibiti wa giaboksi']],
  ['P2002', ['warning', 'Particulate filter efficiency low', 'Chujio la moshi limeziba']],
  ['C0035', ['warning', 'Left front wheel speed sensor fault', 'Hitilafu ya kihisi cha gurudumu la mbele kushoto']],
  [
    'U0100',
    ['critical', 'Lost communication with the engine computer', 'Mawasiliano na kompyuta ya injini yamekatika'],
  ],
]);

/**
 * For example, ' p0300 ' becomes 'P0300' and gives 'critical' with the misfire text. An omitted or
 * unlisted code gives 'warning'.
 */
export function dtcDescribe(code = ''): { severity: string; description: string } {
  const [severity, english, swahili] = FAULT_CODES.get(code.trim().toUpperCase()) ?? [
    'warning',
    'Unlisted fault code',
    'Msimbo wa hitilafu usiojulikana',
  ];
  return { severity, description: lang(english, swahili) };
}
