import { MINUTE_MS } from '#contract/durations.ts';

const BARE_DAY = /^\d{4}-\d\d-\d\d$/;

export function isBareDay(text: string): boolean {
  return BARE_DAY.test(text);
}

/**
 * The day of a moment on this device's clock, for diaries and timelines. A bare day is taken as
 * written: read as a moment it would land a day early west of UTC.
 */
export function deviceDay(text: string | undefined): string {
  const moment = new Date(text ?? '');
  if (!text || isBareDay(text) || Number.isNaN(moment.getTime())) return text?.slice(0, 10) ?? '';
  return new Date(moment.getTime() - moment.getTimezoneOffset() * MINUTE_MS).toISOString().slice(0, 10);
}
