import { addDays, instantOf, today, weekday } from '../calendar-day.ts';
import { now } from '../clock.ts';

/** With neither list, a meeting is for all guests. */
export interface MeetingAudience {
  committeeIds?: string[];
  guestGroups?: string[];
}

export type ReversalMode = 'postpone_date' | 'postpone_open' | 'cancel' | 'restore';

export interface Meeting extends MeetingAudience {
  id: string;
  /** `kamati`, `familia`, or another word for a general meeting. */
  type: string;
  /** Without a leading "Kikao cha", which the messages add. */
  title: string;
  ordinal?: number;
  startsAt: string;
  location?: string;
  /** `postponed` is without a new date: a postponement to a date moves `startsAt` and stays `scheduled`. */
  status?: 'scheduled' | 'postponed' | 'cancelled';
  postponedToAt?: string;
  postponedFromAt?: string;
  lastReversal?: ReversalMode;
  reversalReason?: string;
  smsJobId?: string;
  noticeSentAt?: string;
}

export interface MeetingSeries extends MeetingAudience {
  id: string;
  type: string;
  /** 0 for Sunday. */
  weekday: number;
  intervalWeeks: number;
  timeOfDay: string;
  location?: string;
  startsOn: string;
  until: string;
  enabled: boolean;
  firstOrdinal: number;
  /** How far the schedule has got, so that a meeting is made once even if it is deleted. */
  lastMadeDay?: string;
  madeCount?: number;
}

export const ORDINAL_WORDS = ['Kwanza', 'Pili', 'Tatu', 'Nne', 'Tano', 'Sita', 'Saba', 'Nane', 'Tisa', 'Kumi'];

const TYPE_WORDS: Partial<Record<string, string>> = { kamati: 'Kamati', familia: 'Familia' };

export const isLive = ({ status = 'scheduled' }: Meeting) => status === 'scheduled';

/** "Pili cha Kamati" */
export function meetingTitle(ordinal: number, type: string): string {
  return `${ORDINAL_WORDS[ordinal - 1] ?? ordinal} cha ${TYPE_WORDS[type] ?? 'Maandalizi'}`;
}

function nextDayOf(series: MeetingSeries): string {
  let day = addDays(series.startsOn, (series.weekday - weekday(series.startsOn) + 7) % 7);
  const hasPassed = () => instantOf(`${day}T${series.timeOfDay}`) < now().toISOString();
  while (day && hasPassed()) day = addDays(day, 7 * series.intervalWeeks);
  return day;
}

/** A schedule keeps one meeting ahead: the next is made once the day of the last has passed. */
export function nextMeetingOf(series: MeetingSeries): { meeting: Meeting; series: MeetingSeries } | undefined {
  if (!series.enabled || (series.lastMadeDay ?? '') >= today()) return undefined;
  const day = nextDayOf(series);
  if (!day || day > series.until) return undefined;
  const { type, location, committeeIds, guestGroups, madeCount = 0 } = series;
  const ordinal = series.firstOrdinal + madeCount;
  const startsAt = instantOf(`${day}T${series.timeOfDay}`);
  const title = meetingTitle(ordinal, type);
  return {
    meeting: { id: `${series.id}-${day}`, type, title, ordinal, startsAt, location, committeeIds, guestGroups },
    series: { ...series, lastMadeDay: day, madeCount: madeCount + 1 },
  };
}
