import { CAPTURE_MODULE } from '../fiscal/capture.ts';
import type { TaskInput, TeamworkTask } from './task.ts';

export function isOpenTask({ status }: Pick<TeamworkTask, 'status'>): boolean {
  return status !== 'completed' && status !== 'cancelled';
}

/** A task that asks for an invoice's fiscal receipt, and cannot be completed without it. */
export function isFiscalTask({ sourceModule }: Pick<TaskInput, 'sourceModule'>): boolean {
  return sourceModule === CAPTURE_MODULE;
}
