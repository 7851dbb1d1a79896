/** One message of the live-event stream. */
export interface RealtimeEvent {
  /** `events.<topic>.<action>` */
  subject?: string;
  envelope?: { eventType?: string; payload?: object };
}

export function topicOf({ envelope, subject }: RealtimeEvent): string {
  return envelope?.eventType || subject?.split('.')[1] || 'message';
}
