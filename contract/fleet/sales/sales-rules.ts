/*
 * Answers what a sales status allows, so that callers needn't compare the texts themselves. A
 * missing status fails each test.
 */
import type { SalesAgreement, SalesVehicle } from './sales-records.ts';

const SALES_LIVE = new Set(['active', 'in_arrears', 'defaulted']);

type WithStatus = { status?: string | undefined };

export const isLive = ({ status = '' }: WithStatus) => SALES_LIVE.has(status);

/** A draft waits for its deposit, so it takes payments too. */
export const takesPayments = (agreement: WithStatus) => isLive(agreement) || agreement.status === 'draft';

export const isPaidOff = ({ status }: WithStatus) => status === 'completed' || status === 'settled';

export const isForSale = ({ status }: WithStatus) => status === 'in_stock' || status === 'repossessed';

export function salesVehicleTitle(unit: SalesVehicle): string {
  const name = [unit.make, unit.model].filter(Boolean).join(' ');
  return [name, unit.plateNumber || unit.stockNumber].filter(Boolean).join(' · ');
}

/**
 * Gives an empty object when the agreement or its position is missing, so callers can read a
 * figure directly and get undefined.
 */
export const pos = (agreement: SalesAgreement | undefined) => agreement?.position ?? {};
