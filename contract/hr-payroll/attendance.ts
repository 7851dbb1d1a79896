/*
 * Checks a day's attendance for several employees at once, and a single employee's clocking with
 * an optional place. `AttendanceRecord` joins both: one status per date, with times and places for
 * coming and going.
 */
import * as v from 'valibot';
import { day, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';

const status = v.picklist(['present', 'absent', 'half']);

export type AttendanceStatus = v.InferOutput<typeof status>;

export const attendanceDayInput = v.object({
  date: day,
  records: v.array(v.object({ employeeId: requiredLongText, status, notes: optionalLongText })),
});

/**
 * `lat` and `lng` are degrees, each optional by itself, so one may come without the other.
 */
export const clockInput = v.object({
  employeeId: requiredLongText,
  source: optionalLongText,
  lat: v.optional(v.pipe(v.number(), v.minValue(-90), v.maxValue(90))),
  lng: v.optional(v.pipe(v.number(), v.minValue(-180), v.maxValue(180))),
});

export type ClockPlace = Omit<v.InferOutput<typeof clockInput>, 'employeeId'>;

export interface AttendanceRecord {
  attendanceId: string;
  employeeId: string;
  date: string;
  status: AttendanceStatus;
  notes?: string;
  checkInTs?: string;
  checkOutTs?: string;
  checkInPlace?: ClockPlace;
  checkOutPlace?: ClockPlace;
  workedMinutes?: number;
  overtimeMinutes?: number;
}
