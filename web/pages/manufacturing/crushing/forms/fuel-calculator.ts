import { detailNumber } from '#contract/manufacturing/action.ts';
import { meteredHours } from '#contract/manufacturing/crushing/chain.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import type { FormField, Typed } from '../../forms/plain-form.ts';
import { vehicleByPlate } from '../fleet/fleet-register.ts';
import { figure } from './crushing-form.ts';

/** Held by the form but never saved: the litres were typed, so the hours leave them alone. */
const BY_HAND = 'fuelByHand';

/** 7.5 hours at 12.4 L/hr are 93 L. */
function burned(typed: Typed) {
  const rate = Number(vehicleByPlate(typed.Equipment ?? '')?.burnRateLitresPerHour);
  const hours = detailNumber(typed, 'Hours used', 'Hours');
  return rate > 0 && hours > 0 ? { rate, hours, litres: roundMoney(rate * hours) } : undefined;
}

/** A form's fuel field, and what its machine and its hours fill in. */
export function fuelCalculator(key: 'Fuel issued (L)' | 'Fuel used (L)') {
  /** Litres that were worked out for another machine go with it. */
  function fills(typed: Typed): Typed {
    return typed[BY_HAND] ? {} : { [key]: burned(typed)?.litres.toString() ?? '' };
  }

  function fromMeter(typed: Typed): Typed {
    const run = meteredHours(typed);
    const hours: Typed = run > 0 ? { 'Hours used': String(run) } : {};
    return { ...hours, ...fills({ ...typed, ...hours }) };
  }

  function field(typed: Typed): FormField {
    const fuel = burned(typed);
    const lead = lang('Auto from burn rate ', 'Kutoka kiwango cha matumizi ');
    return figure(key, {
      hint: fuel && `${lead}${fuel.rate} L/hr × ${fuel.hours} h = ${fuel.litres} L`,
      fills: (now) => ({ [BY_HAND]: now[key] ?? '' }),
    });
  }

  return { fills, fromMeter, field };
}
