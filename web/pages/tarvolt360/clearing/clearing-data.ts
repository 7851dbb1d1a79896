/*
 * Holds the lookups and settings that the clearing screens share. Records refer to each other by
 * id, and these helpers follow the ids through the loaded records to a number or a status. They
 * find nothing for a record type that has not been loaded, so a screen has to request the types
 * first.
 */
import { lang } from '#core/language.ts';
import { type Column, textColumn } from '#ui/table/columns.tsx';
import { findRecord, rowsOf, settingValue } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';
import { demurrageRows } from './demurrage/demurrage-clock.ts';

export const jobNumber = (id: string | undefined) => findRecord('clearing_job', id)?.jobNumber;

/** What was prepared for a cancelled job no longer counts. */
export const isOfStandingJob = ({ clearingJobId }: { clearingJobId?: string | undefined }) =>
  findRecord('clearing_job', clearingJobId)?.status !== 'cancelled';

/**
 * Follows the declaration to its job. Where no declaration is found, the empty object leaves the
 * job id undefined, and the line is kept unless a cancelled job is found.
 */
export const isOfStandingDeclaration = ({ declarationId }: { declarationId?: string | undefined }) =>
  isOfStandingJob(findRecord('customs_declaration', declarationId) ?? {});

/** The list `needs` clearing jobs. */
export function jobColumn<Row extends { clearingJobId?: string }>(): Column<Row> {
  return textColumn(TRADE.job(), (row) => jobNumber(row.clearingJobId), { nowrap: true });
}

export function declarationNumber(id: string | undefined) {
  const declaration = findRecord('customs_declaration', id);
  // An empty TANSAD number also falls through to the declaration number, which `??` would not do.
  return declaration?.tansadNumber || declaration?.declarationNumber;
}

/**
 * A function and not a constant, so the settings are read afresh on each call.
 */
export const vatSettings = () => ({
  vatRatePercent: settingValue('clearing', 'vatRatePercent', 18),
  vatCalculationEnabled: settingValue('clearing', 'vatCalculationEnabled', true),
});

export const demurrageSettings = () => ({
  demurrageFreeDaysDry: settingValue('clearing', 'demurrageFreeDaysDry', 14),
  demurrageFreeDaysReefer: settingValue('clearing', 'demurrageFreeDaysReefer', 7),
  demurrageFreeDaysTransit: settingValue('clearing', 'demurrageFreeDaysTransit', 30),
  demurrageDailyRate: settingValue('clearing', 'demurrageDailyRate', 60_000),
  demurrageAlertLeadDays: settingValue('clearing', 'demurrageAlertLeadDays', 3),
});

export const containersOnTheClock = () =>
  demurrageRows(rowsOf('clearing_package'), rowsOf('clearing_job'), demurrageSettings());

export const daysText = (days: number) => lang(`${days}d`, `siku ${days}`);
