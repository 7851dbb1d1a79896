/** An entry of the audit trail. Servers differ in where they put its time. */
export interface ActivityRecord {
  action?: string;
  description?: string;
  descriptionSw?: string;
  actorName?: string;
  recordedAt?: string;
  envelope?: { occurredAt?: string; timestamp?: string };
  timestamp?: string;
  createdAt?: string;
  created_at?: string;
}

/** A message from the platform to its tenants. */
export interface Announcement {
  notificationId: string;
  /** `info`, `success`, `warning` or `critical`. */
  level: string;
  title: string;
  body: string;
  createdAt?: string;
  created_at?: string;
}
