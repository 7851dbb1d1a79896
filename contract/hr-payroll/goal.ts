/*
 * Checks new goals and the check-ins that follow them, and types the stored goal that combines the
 * two.
 */
import * as v from 'valibot';
import { longText, optionalDay, optionalLongText, requiredLongText, wholeNumber } from '#contract/field-shapes.ts';
import type { OfEmployee } from './employee.ts';

/**
 * Both schemas share this range. A new goal may leave progress out and gets 0, but a check-in has
 * to give it.
 */
const progress = wholeNumber(0, 100);

export const goalInput = v.object({
  employeeId: requiredLongText,
  title: requiredLongText,
  category: v.optional(longText, 'performance'),
  metric: optionalLongText,
  dueDate: optionalDay,
  target: v.optional(v.number()),
  current: v.optional(v.number()),
  progress: v.optional(progress, 0),
});

export const checkInInput = v.object({
  progress,
  status: v.optional(v.picklist(['on-track', 'at-risk', 'completed', 'cancelled'])),
  note: optionalLongText,
});

export type CheckIn = v.InferOutput<typeof checkInInput>;

/**
 * A check-in can't set `not-started` or `in-progress`, as its picklist lacks both.
 */
export interface Goal extends v.InferOutput<typeof goalInput>, OfEmployee {
  goalId: string;
  status: 'not-started' | 'in-progress' | 'on-track' | 'at-risk' | 'completed' | 'cancelled';
  /** From the latest check-in that had one. */
  note?: string;
}
