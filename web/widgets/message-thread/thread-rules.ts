import { calendarDay } from '#contract/calendar-day.ts';

const GROUP_WITHIN_MS = 5 * 60_000;

interface Written {
  author: string;
  /** Tells two people of one name apart. */
  authorId?: string | undefined;
  sentAt?: string | Date | undefined;
}

/** The day to name above a message, when it is the first of that day. */
export function newDay(message: Written, previous: Written | undefined): string | undefined {
  const day = message.sentAt && calendarDay(message.sentAt);
  return day && day !== (previous?.sentAt && calendarDay(previous.sentAt)) ? day : undefined;
}

/** A message that closely follows another of its author is drawn without a name and a picture of its own. */
export function continuesGroup(message: Written, previous: Written | undefined): boolean {
  if (!previous?.sentAt || !message.sentAt || newDay(message, previous)) return false;
  const gap = new Date(message.sentAt).getTime() - new Date(previous.sentAt).getTime();
  return (message.authorId ?? message.author) === (previous.authorId ?? previous.author) && gap < GROUP_WITHIN_MS;
}
