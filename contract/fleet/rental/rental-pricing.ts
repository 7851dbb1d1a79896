import { DAY_MS } from '../../durations.ts';
import { toAmount } from '../../money.ts';
import type { RecordOf } from '../record-types.ts';
import type { RentalRatePlan } from './rental-records.ts';

export type Season = 'peak' | 'high' | 'low';

export interface PricingSettings {
  peakSeasonMultiplier: number;
  highSeasonMultiplier: number;
  lowSeasonMultiplier: number;
  utilizationSurgeThreshold: number;
  utilizationSurgeMultiplier: number;
}

const PEAK_MONTHS = new Set([7, 8, 9, 12]);
const LOW_MONTHS = new Set([4, 5]);

/** The safari months and December are the peak, and the long rains are the low season. */
export function rentalSeason(day: string): Season {
  const month = Number(day.slice(5, 7));
  if (PEAK_MONTHS.has(month)) return 'peak';
  return LOW_MONTHS.has(month) ? 'low' : 'high';
}

export function dynamicMultiplier(season: Season, util: number, settings: PricingSettings) {
  const seasonMult = toAmount(settings[`${season}SeasonMultiplier`]) || 1;
  const surge = util >= settings.utilizationSurgeThreshold ? toAmount(settings.utilizationSurgeMultiplier) || 1 : 1;
  return { season, seasonMult, util, surge, total: seasonMult * surge };
}

/** A time without a zone is East Africa's, as a form gives it. A bare day starts at midnight. */
export function momentOf(text: string | undefined): number {
  if (!text) return Number.NaN;
  if (/(Z|[+-]\d\d:?\d\d)$/.test(text) && text.includes('T')) return Date.parse(text);
  return Date.parse(`${text.includes('T') ? text : `${text}T00:00`}+03:00`);
}

export interface Hire {
  pickupAt?: string | undefined;
  returnAt?: string | undefined;
}

/** Every day that is begun counts. */
export function hireDays({ pickupAt, returnAt }: Hire): number {
  return Math.max(Math.ceil((momentOf(returnAt) - momentOf(pickupAt)) / DAY_MS) || 0, 1);
}

/** One hire may start at the moment another ends. */
export function overlaps(one: Hire, other: Hire): boolean {
  return momentOf(one.pickupAt) < momentOf(other.returnAt) && momentOf(other.pickupAt) < momentOf(one.returnAt);
}

const sameText = (one = '', other = '') => one.toLowerCase() === other.toLowerCase();

/** The vehicle's own plan comes before one for its type, and that before its daily rate and a plan for any vehicle. */
export function rateOf(
  vehicle: RecordOf<'vehicle'>,
  plans: readonly RentalRatePlan[],
  rentalType: string | undefined,
): Omit<RentalRatePlan, 'ratePlanId'> | undefined {
  const offered = plans.filter(
    (plan) => plan.status !== 'inactive' && (!rentalType || !plan.rentalType || plan.rentalType === rentalType),
  );
  const general = offered.filter((plan) => !plan.vehicleId);
  return (
    offered.find((plan) => plan.vehicleId === vehicle.vehicleId) ??
    general.find((plan) => plan.vehicleType && sameText(plan.vehicleType, vehicle.vehicleType)) ??
    (vehicle.dailyRate ? { dailyRate: vehicle.dailyRate } : general.find((plan) => !plan.vehicleType))
  );
}
