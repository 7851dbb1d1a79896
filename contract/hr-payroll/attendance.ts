import * as v from 'valibot';
import { day, optionalText, requiredText } from './input-fields.ts';

const status = v.picklist(['present', 'absent', 'half']);

export type AttendanceStatus = v.InferOutput<typeof status>;

export const attendanceDayInput = v.object({
  date: day,
  records: v.array(v.object({ employeeId: requiredText, status, notes: optionalText })),
});

export const clockInput = v.object({
  employeeId: requiredText,
  source: optionalText,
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
