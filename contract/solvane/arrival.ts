import { formatDayFirst } from '../calendar-day.ts';
import type { CardSettings } from './card.ts';

const DAY_PARTS = [
  [4, 'usiku'],
  [6, 'alfajiri'],
  [12, 'asubuhi'],
  [16, 'mchana'],
  [19, 'jioni'],
  [24, 'usiku'],
] as const;

/** Swahili hours count from six o'clock: 18:00 is "saa 12:00 jioni (18:00)". */
export function swahiliTimeText(time = ''): string {
  const [, hours, minutes] = /^(\d{1,2}):([0-5]\d)$/.exec(time) ?? [];
  const hour = Number(hours);
  const part = DAY_PARTS.find(([before]) => hour < before)?.[1];
  return part ? `saa ${(hour + 6) % 12 || 12}:${minutes} ${part} (${String(hour).padStart(2, '0')}:${minutes})` : '';
}

/** The arrival as the cards print it; empty without a time. */
export function arrivalText({ arrivalDate = '', arrivalTime }: CardSettings): string {
  const time = swahiliTimeText(arrivalTime);
  return time && [formatDayFirst(arrivalDate), time].filter(Boolean).join(', ');
}
