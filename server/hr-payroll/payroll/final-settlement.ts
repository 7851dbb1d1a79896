/*
 * Works out what an employee is owed on leaving: severance, unused leave and notice pay, less PAYE
 * on their sum. It only calculates from the values passed in and stores nothing. The result
 * carries the amounts together with notes in English and Swahili that explain the rules applied
 * and what HR still has to check.
 */
import { inBoth } from '#contract/both-languages.ts';
import { addDays, addMonths } from '#contract/calendar-day.ts';
import type { FinalSettlement } from '#contract/hr-payroll/final-settlement.ts';
import { hrCalcPaye } from '#contract/hr-payroll/pay-rules.ts';

/**
 * Turns a monthly salary into a daily wage: 780,000 / 26 = 30,000.
 */
const WORKING_DAYS_A_MONTH = 26;
const WORKING_DAYS_A_WEEK = 6;
const SEVERANCE_DAYS_A_YEAR = 7;
const MOST_SEVERANCE_YEARS = 10;
/**
 * Any other reason gives no severance, however long the service, and changes the first note.
 */
const REASONS_WITH_SEVERANCE = ['redundancy', 'termination'];

interface Leaver {
  baseSalary: number;
  hiredAt: string;
  terminationDate: string;
  reason: string;
  accruedLeaveDays: number;
  noticePeriodMonths: number;
  /** Leave of the year before. Only HR knows whether it is still owed. */
  untaken?: { year: number; days: number } | undefined;
}

/** The last day counts: 1 March 2023 to 29 February 2024 is one year. */
function completedYears(firstDay: string, lastDay: string): number {
  // Working with the day after makes the last day count. For 1 March 2023 to 29 February 2024 it
  // is 1 March 2024, the first anniversary, so one year. Leaving a day earlier gives 29 February,
  // which falls short of it, so none.
  const dayAfter = addDays(lastDay, 1);
  const years = Number(dayAfter.slice(0, 4)) - Number(firstDay.slice(0, 4));
  // Calendar days are written year first, so comparing them as text puts them in date order.
  return addMonths(firstDay, years * 12) <= dayAfter ? years : years - 1;
}

export function finalSettlement(leaver: Leaver): FinalSettlement {
  const { untaken } = leaver;
  // Left unrounded, so that rounding happens once for each amount below and not on every day's
  // wage.
  const dailyWage = leaver.baseSalary / WORKING_DAYS_A_MONTH;
  const yearsOfService = completedYears(leaver.hiredAt, leaver.terminationDate);
  const earnsSeverance = REASONS_WITH_SEVERANCE.includes(leaver.reason);
  const severanceYears = earnsSeverance ? Math.min(yearsOfService, MOST_SEVERANCE_YEARS) : 0;

  // At a daily wage of 30,000, three completed years give 30,000 * 7 * 3 = 630,000. Twelve years
  // count as ten, which gives 2,100,000.
  const severancePay = Math.round(dailyWage * SEVERANCE_DAYS_A_YEAR * severanceYears);
  // Leave is counted in consecutive days, so a week of it is six days' wage, and a year's 28 days are 24.
  const accruedLeavePay = Math.round((dailyWage * WORKING_DAYS_A_WEEK * leaver.accruedLeaveDays) / 7);
  // Rounded because the notice period may be part of a month.
  const noticePay = Math.round(leaver.baseSalary * leaver.noticePeriodMonths);
  // Adds the already rounded parts, so the total agrees with the amounts shown beside it.
  const grossSettlement = severancePay + accruedLeavePay + noticePay;
  const payeOnSettlement = hrCalcPaye(grossSettlement);

  // Last year's untaken leave appears only in a note and never in the amounts. The note suggests
  // the combined figure, because the days entered replace the old ones: 5 untaken and 10 accrued
  // give 15 to enter.
  return {
    yearsOfService,
    severancePay,
    accruedLeavePay,
    noticePay,
    grossSettlement,
    payeOnSettlement,
    netSettlement: grossSettlement - payeOnSettlement,
    notes: [
      earnsSeverance
        ? inBoth([
            `Severance is ${SEVERANCE_DAYS_A_YEAR} days' basic wage for each completed year, up to ${MOST_SEVERANCE_YEARS} years.`,
            `Kiinua mgongo ni mshahara wa msingi wa siku ${SEVERANCE_DAYS_A_YEAR} kwa kila mwaka uliokamilika, hadi miaka ${MOST_SEVERANCE_YEARS}.`,
          ])
        : inBoth([
            'No severance is due for this reason of leaving.',
            'Hakuna kiinua mgongo kwa sababu hii ya kuondoka.',
          ]),
      inBoth([
        `${leaver.accruedLeaveDays} consecutive day(s) of leave are paid at ${WORKING_DAYS_A_WEEK} days' wage a week, each 1/${WORKING_DAYS_A_MONTH} of the monthly salary.`,
        `Likizo ya siku ${leaver.accruedLeaveDays} mfululizo hulipwa kwa mshahara wa siku ${WORKING_DAYS_A_WEEK} kwa wiki, kila moja 1/${WORKING_DAYS_A_MONTH} ya mshahara wa mwezi.`,
      ]),
      ...(untaken && untaken.days > 0
        ? [
            inBoth([
              `${untaken.days} day(s) of leave of ${untaken.year} were not taken and are not included. If they are still owed, enter ${untaken.days + leaver.accruedLeaveDays} as the accrued leave days.`,
              `Siku ${untaken.days} za likizo ya ${untaken.year} hazikutumika na hazijajumuishwa. Kama bado zinadaiwa, weka ${untaken.days + leaver.accruedLeaveDays} kwenye siku za likizo zilizobaki.`,
            ]),
          ]
        : []),
      inBoth([
        'The last month worked is paid in that month’s payroll, up to the end of the contract. Fill in “Contract End” on the employee.',
        'Mwezi wa mwisho wa kazi hulipwa kwenye mishahara ya mwezi huo, hadi mwisho wa mkataba. Jaza “Mwisho wa Mkataba” wa mfanyakazi.',
      ]),
      inBoth([
        "PAYE is indicative: it treats the whole settlement as one month's pay.",
        'PAYE ni makadirio: inachukulia malipo yote kama mshahara wa mwezi mmoja.',
      ]),
    ],
  };
}
